// Darkens the ground by multiplication. The shadow fades where the ground is already in shade or lit by point lights.
//   ROUND  clips the quad to its inscribed circle
#include "world.glsl"
#include "precision.glsl"
in highp vec3 vLit, vShadowMap;  // xy: UVs of the baked ground and of the point light map
out vec4 colour;
uniform vec3 _Shade;
void main() {
#ifdef ROUND
  if (length(vec2(vLit.z, vShadowMap.z)) > 1.) discard;
#endif
  vec3 pointLights = pointLightsNear(vShadowMap.xy);
  float day = min(texture(_BakedGround, vLit.xy).a / look.w, 1.) / (1. + pointLights.r + pointLights.g);
  colour = vec4(mix(vec3(1), _Shade, day), 1.);
}
