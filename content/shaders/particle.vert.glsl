// Particle vertices arrive in world space.
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aColour;
layout(location = 3) in float aGlow;
uniform mat4 _ViewProjection;
out vec4 vColour;
out vec2 vUv;
out float vGlow;
void main() {
  gl_Position = _ViewProjection * vec4(aPosition, 1.);
  vColour = aColour;
  vUv = aUv;
  vGlow = aGlow;
}
