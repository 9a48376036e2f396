// MASK: the texture holds alpha only, as for glyphs.
in vec4 vColour;
in vec2 vUv;
out vec4 colour;
uniform sampler2D _MainTex;
void main() {
  vec4 t = texture(_MainTex, vUv, -.5);  // the LOD bias keeps text sharp
#ifdef MASK
  t.rgb = vec3(1.);
#endif
  colour = t * vColour;
}
