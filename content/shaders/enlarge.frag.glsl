// Brings a smaller picture to full size and gives its edges back.
#include "precision.glsl"
in vec2 vAt;
out vec4 colour;
uniform sampler2D _MainTex;
uniform vec2 _Texel;
void main() {
  vec3 c = texture(_MainTex, vAt).rgb;
  vec3 round = texture(_MainTex, vAt + _Texel * .7).rgb + texture(_MainTex, vAt + _Texel * vec2(-.7, .7)).rgb +
               texture(_MainTex, vAt + _Texel * vec2(.7, -.7)).rgb + texture(_MainTex, vAt - _Texel * .7).rgb;
  colour = vec4(c + (c - round * .25) * .6, 1.);
}
