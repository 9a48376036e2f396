// Cliffs: lit like models, but with the terrain's vertex format. SHADOW_MAP writes depth only.
#include "world.glsl"
#include "grade.glsl"
#include "light.glsl"
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 3) in vec4 aLook;  // ground cover, palette index, brightness, sky visibility
#ifdef SHADOW_MAP
uniform mat4 _SunView;
#endif
out vec3 vLit, vShaded, vShadowMap;
out vec3 vFlow;
void main() {
#ifdef SHADOW_MAP
  gl_Position = _SunView * vec4(aPosition, 1.);
#else
  gl_Position = viewProjection * vec4(aPosition, 1.);
  vec3 normal = normalize(aNormal);
  vec3 own = linear(texelFetch(_Palette, ivec2(int(aLook.y * 255. + .5), int(look.x)), 0).rgb) * exp2((aLook.z - .5) * 3.1);
  float rough = textureLod(_Noise, aPosition.xz * .5 + aPosition.y, 0.).g - .5;
  if (aLook.x > .3)
    own = linear(textureLod(_BakedGround, bakedGroundUv(aPosition.xz), 0.).rgb) * 1.1;
  else
    own = mix(own, linear(GROUND_SNOW), air.y * smoothstep(.25, .6, normal.y + rough * .5));
  own *= 1. - .30 * air.z * smoothstep(0., .7, normal.y);
  shadeVertex(Surface(own, normal, aPosition, aLook.w, .12, 0., 0., vignetteOfVertex(gl_Position)), vLit, vShaded);
  vShadowMap = shadowMapCoord(aPosition, normal);
#endif
}
