// Multiplies what lies below. Where no sun arrives there is no shadow, and lamps fill it.
//   ROUND  only the circle within a square
#include "world.glsl"
#include "precision.glsl"
in highp vec3 vLit, vShadowMap;  // places in the painted ground and in the map of lamps
out vec4 colour;
uniform vec3 _Shade;
void main() {
#ifdef ROUND
  if (length(vec2(vLit.z, vShadowMap.z)) > 1.) discard;
#endif
  vec3 lamps = lampsNear(vShadowMap.xy);
  float day = min(texture(_BakedGround, vLit.xy).a / look.w, 1.) / (1. + lamps.r + lamps.g);
  colour = vec4(mix(vec3(1), _Shade, day), 1.);
}
