// Procedural meshes in the world: decals, billboards, flames and lightning. Lighting is per vertex.
//   LIT  lit by sun and sky; otherwise unlit
#include "world.glsl"
#include "grade.glsl"
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec2 aUv;
layout(location = 3) in vec4 aColour;
uniform mat4 _Model;
uniform vec4 _Color;
uniform vec4 _MainTex_ST;  // tiling and offset
out vec4 vColour;
out vec2 vUv;
out vec3 vAmbient;
out vec3 vSun;
out vec4 vGroundUvAndHaze;  // xy: baked ground UV, z: haze, w: vignette
void main() {
  vec3 position = (_Model * vec4(aPosition, 1.)).xyz;
#ifdef FLAME
  // Narrows the square base so that it fits between the logs.
  position = (_Model * vec4(aPosition * mix(vec3(.5, 1., .5), vec3(1.), smoothstep(-.25, .45, aPosition.y)), 1.)).xyz;
#endif
#ifdef PLOT
  position.y += .04;  // avoids z-fighting with the ground
#endif
  gl_Position = viewProjection * vec4(position, 1.);
  vColour = aColour * _Color;
#ifdef SHAFT
  // A plane fades out as it turns its edge to the view. Two crossed planes thus have the same brightness from any side.
  vec3 axis = normalize(_Model[1].xyz), view = eye.xyz - _Model[3].xyz;
  view -= axis * dot(view, axis);
  float facing = dot(normalize(view), normalize(mat3(_Model) * aNormal));
  vColour.a *= facing * facing;
#endif
  vUv = aUv * _MainTex_ST.xy + _MainTex_ST.zw;
  vAmbient = skyLight.rgb + pointLightsNear(groundMapUv(position.xz));
  vSun = sunLight.rgb;
  vGroundUvAndHaze = vec4(bakedGroundUv(position.xz), hazeAt(position), vignetteOfVertex(gl_Position));
#ifdef FLAME
  vAmbient = aPosition;  // flames are unlit, so this carries the model-space position
#endif
}
