// Meshes made by code, in the colours they bring along.
layout(location = 0) in vec3 aPlace;
layout(location = 2) in vec2 aAt;
layout(location = 3) in vec4 aColour;
uniform mat4 _ToPicture;
uniform vec4 _Color;
uniform vec4 _MainTex_ST;  // tiling and offset
out vec4 vColour;
out vec2 vAt;
void main() {
  gl_Position = _ToPicture * vec4(aPlace, 1.);
  vColour = aColour * _Color;
  vAt = aAt * _MainTex_ST.xy + _MainTex_ST.zw;
}
