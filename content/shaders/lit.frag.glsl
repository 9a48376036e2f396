// Blends the lit and shadowed vertex colours by the shadow map. WATER adds flowing streaks; SNOW adds snow cover.
#include "world.glsl"
#include "precision.glsl"
in vec3 vLit, vShaded;
in highp vec3 vShadowMap, vFlow;
out vec4 colour;
#ifdef SNOW
in vec3 vSnowLit, vSnowShaded;
in highp vec4 vSnow;
#endif
void main() {
  float day = texture(_ShadowMap, vShadowMap);
  vec3 c = mix(vShaded, vLit, day);
#ifdef SNOW
  float level = vSnow.x + texture(_Noise, vSnow.zw).g * .45 - .225;
  c = mix(c, mix(vSnowShaded, vSnowLit, day), smoothstep(.42, .70, level) * smoothstep(.35, .75, vSnow.y) * air.y * .96);
#endif
#ifdef WATER
  c = mix(c, vec3(.97), smoothstep(.50, .58, texture(_Noise, vFlow.xy).r) * vFlow.z);
#endif
  colour = vec4(c, 1.);
}
