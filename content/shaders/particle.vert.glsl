// Corners that stand in the world already.
layout(location = 0) in vec3 aPlace;
layout(location = 1) in vec2 aAt;
layout(location = 2) in vec4 aColour;
layout(location = 3) in float aGlow;
uniform mat4 _ToPicture;
out vec4 vColour;
out vec2 vAt;
out float vGlow;
void main() {
  gl_Position = _ToPicture * vec4(aPlace, 1.);
  vColour = aColour;
  vAt = aAt;
  vGlow = aGlow;
}
