// Blends a texture over a target of the same size.
#include "precision.glsl"
out vec4 colour;
uniform sampler2D _MainTex;
uniform float _Opacity;
void main() { colour = vec4(texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0).rgb, _Opacity); }
