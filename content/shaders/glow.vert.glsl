// Imitates bloom with a soft sprite of constant screen size over each emissive spot.
#include "world.glsl"
layout(location = 0) in vec4 aPosition;   // w: emissive area
layout(location = 1) in vec4 aColour;  // a: strength
uniform vec2 _Glow;                    // screen size, strength
out vec3 vColour;
out vec2 vUv;
void main() {
  vUv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2. - 1.;
  vec3 towards = normalize(eye.xyz - aPosition.xyz);
  vec4 p = viewProjection * vec4(aPosition.xyz + towards * .8, 1.);
  vColour = aColour.rgb * (aColour.a * aPosition.w * _Glow.y / (p.w * p.w));
  if (max(vColour.r, vColour.g) < .012) p = vec4(2., 2., 2., 1.);
  gl_Position = p + vec4(vUv * vec2(_Glow.x / viewport.z, _Glow.x) * p.w, 0., 0.);
}
