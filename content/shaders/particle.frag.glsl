// Outputs premultiplied alpha. vGlow fades from alpha blending (0) to additive blending (1).
in vec4 vColour;
in vec2 vUv;
in float vGlow;
out vec4 colour;
uniform sampler2D _MainTex;
void main() {
  vec4 c = texture(_MainTex, vUv) * vColour;
  colour = vec4(c.rgb * c.a, c.a * (1. - vGlow));
}
