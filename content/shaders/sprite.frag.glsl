// MASK: the texture is only the opacity, as for glyphs.
in vec4 vColour;
in vec2 vUv;
out vec4 colour;
uniform sampler2D _MainTex;
void main() {
  vec4 t = texture(_MainTex, vUv, -.5);  // always from the larger of two levels: letters stay sharp
#ifdef MASK
  t.rgb = vec3(1.);
#endif
  colour = t * vColour;
}
