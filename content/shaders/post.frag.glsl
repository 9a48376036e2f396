// Composites the rendered world with the cloud shadows. ENLARGE upscales and sharpens a lower-resolution frame.
#include "precision.glsl"
in vec2 vUv;
in vec3 vShade;
out vec4 colour;
uniform sampler2D _MainTex;
uniform vec2 _Texel;
void main() {
#ifdef ENLARGE
  vec3 c = texture(_MainTex, vUv).rgb;
  vec3 round = texture(_MainTex, vUv + _Texel * .7).rgb + texture(_MainTex, vUv + _Texel * vec2(-.7, .7)).rgb +
               texture(_MainTex, vUv + _Texel * vec2(.7, -.7)).rgb + texture(_MainTex, vUv - _Texel * .7).rgb;
  c += (c - round * .25) * .6;
#else
  vec3 c = texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0).rgb;  // faster in a software rasteriser
#endif
  colour = vec4(c * vShade, 1.);
}
