// Unlit procedural meshes with vertex colours.
layout(location = 0) in vec3 aPosition;
layout(location = 2) in vec2 aUv;
layout(location = 3) in vec4 aColour;
uniform mat4 _ViewProjection;
uniform vec4 _Color;
uniform vec4 _MainTex_ST;  // tiling and offset
out vec4 vColour;
out vec2 vUv;
void main() {
  gl_Position = _ViewProjection * vec4(aPosition, 1.);
  vColour = aColour * _Color;
  vUv = aUv * _MainTex_ST.xy + _MainTex_ST.zw;
}
