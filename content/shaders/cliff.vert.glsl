// Rock faces: lit like things, but with the corners of the land. SUN_MAP: only depth.
#include "world.glsl"
#include "grade.glsl"
#include "light.glsl"
layout(location = 0) in vec3 aPlace;
layout(location = 1) in vec3 aNormal;
layout(location = 3) in vec4 aLook;  // cover, colour in the palette, tone, open sky
#ifdef SUN_MAP
uniform mat4 _SunView;
#endif
out vec3 vLit, vShaded, vSunMap;
out vec3 vFlow;
void main() {
#ifdef SUN_MAP
  gl_Position = _SunView * vec4(aPlace, 1.);
#else
  gl_Position = toPicture * vec4(aPlace, 1.);
  vec3 normal = normalize(aNormal);
  vec3 own = linear(texelFetch(_Palette, ivec2(int(aLook.y * 255. + .5), int(look.x)), 0).rgb) * exp2((aLook.z - .5) * 3.1);
  float rough = textureLod(_Noise, aPlace.xz * .5 + aPlace.y, 0.).g - .5;
  if (aLook.x > .3)
    own = linear(textureLod(_GroundSheet, sheetAt(aPlace.xz), 0.).rgb) * 1.1;
  else
    own = mix(own, linear(GROUND_SNOW), air.y * smoothstep(.25, .6, normal.y + rough * .5));
  own *= 1. - .30 * air.z * smoothstep(0., .7, normal.y);
  paint(Surface(own, normal, aPlace, aLook.w, .12, 0., 0., vignetteOfCorner(gl_Position)), vLit, vShaded);
  vSunMap = inSunMap(aPlace, normal);
#endif
}
