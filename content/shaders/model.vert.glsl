// Buildings, plants, people.
//   BONES    moving parts; without it the wind moves what sways
//   SUN_MAP  only depth, seen from the sun
//   LYING    the shadow of something that moves, flat on the ground
//   GROUNDED grass takes the colour of the ground below it
//   SNOW     snow lies on it
#include "world.glsl"
#include "grade.glsl"
#include "light.glsl"
layout(location = 0) in vec3 aPlace;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in float aSway;
layout(location = 3) in vec4 aLook;  // colour in the palette, baked shade, tone, open sky
layout(location = 4) in float aBone;
layout(location = 5) in vec4 iX;     // rows of this copy's matrix
layout(location = 6) in vec4 iY;
layout(location = 7) in vec4 iZ;
layout(location = 8) in vec3 iLook;  // tone, phase in the wind, warmth
layout(location = 9) in vec4 iTint;
#ifdef BONES
uniform mat4 _Bones[28];
#endif
#ifdef SUN_MAP
uniform mat4 _SunView;
#endif
out vec3 vLit, vShaded, vSunMap;
out vec3 vFlow;
#ifdef SNOW
out vec3 vSnowLit, vSnowShaded;
out vec4 vSnow;  // how level it is, how open the sky, place in the noise
#endif
void main() {
  vec4 p = vec4(aPlace, 1.);
  vec3 n = aNormal;
#ifdef BONES
  mat4 bone = _Bones[int(aBone + .5)];
  p = bone * p;
  n = mat3(bone) * n;
#endif
  vec3 place = vec3(dot(iX, p), dot(iY, p), dot(iZ, p));
#ifndef BONES
  float t = air.x * 1.7 + iLook.y * 6.28 + place.x * .35 + place.z * .2, wind = tone.x;
  place.xz += aSway * (vec2(sin(t), cos(t * .83)) * (.07 * (.4 + wind)) + vec2(.30, .12) * (wind * wind * (.8 + .3 * sin(t * .7))));
#endif
#if defined(SUN_MAP)
  gl_Position = _SunView * vec4(place, 1.);
#elif defined(LYING)
  place.xz -= sun.xz / sun.y * (place.y - iY.w);
  place.y = iY.w + kShadowLift;
  gl_Position = toPicture * vec4(place, 1.);
  vLit = vec3(sheetAt(place.xz), 0.);
  vSunMap = vec3(mapAt(place.xz), 0.);
#else
  gl_Position = toPicture * vec4(place, 1.);
  vec3 normal = normalize(vec3(dot(iX.xyz, n), dot(iY.xyz, n), dot(iZ.xyz, n)));
  vec4 own = texelFetch(_Palette, ivec2(int(aLook.x * 255. + .5), int(look.x)), 0);
  vec3 colour = linear(own.rgb);
  float open = aLook.y, sky = aLook.w;
#ifdef GROUNDED
  if (aLook.x == 0.) colour = linear(textureLod(_GroundSheet, sheetAt(vec2(iX.w, iZ.w)), 0.).rgb) * 1.12;
#endif
  colour *= exp2((aLook.z * 2. - 1. + iLook.x) * 1.55) * (1. + iLook.z * vec3(.16, .02, -.18));
  colour *= mix(vec3(.80, .72, .80), vec3(1), sqrt(open));  // deep creases go warm and dark, never grey
  colour *= linear(iTint.rgb);
#ifdef BONES
  sky = 0.;
#endif
  colour *= 1. - .26 * air.z * smoothstep(-.1, .6, normal.y) * sky;
  Surface s = Surface(colour, normal, place, open, aSway > .01 ? .45 : .18, .35, own.a, vignetteOfCorner(gl_Position));
  paint(s, vLit, vShaded);
#ifdef SNOW
  vSnow = vec4(normal.y, sky * (1. - own.a), place.xz * .55 + place.y * .3);
  s.colour = linear(GROUND_SNOW);
  s.shine = 0.;
  paint(s, vSnowLit, vSnowShaded);
#endif
  vSunMap = inSunMap(place, normal);
  vFlow = vec3((place.x - place.z) * .42, place.y * .13 + air.x * .33, smoothstep(.9, .5, normal.y) * .75);
#endif
}
