in vec2 vUv;
out vec4 colour;
uniform sampler2D _MainTex;
uniform vec4 _Color;
void main() { colour = texture(_MainTex, vUv) * _Color; }
