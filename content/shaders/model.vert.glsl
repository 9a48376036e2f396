// Instanced models: buildings, plants and characters.
//   BONES          skinned; without it vertices sway in the wind
//   SHADOW_MAP     depth only, from the sun
//   PLANAR_SHADOW  flattens a dynamic model onto the ground as its shadow
//   GROUNDED       grass takes the colour of the ground below it
//   SNOW           adds snow cover
#include "world.glsl"
#include "grade.glsl"
#include "light.glsl"
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec4 aNormalAndSway;
layout(location = 3) in vec4 aLook;  // palette index, ambient occlusion, brightness, sky visibility
layout(location = 4) in float aBone;
layout(location = 5) in vec4 iX;     // rows of the instance's model matrix
layout(location = 6) in vec4 iY;
layout(location = 7) in vec4 iZ;
layout(location = 8) in vec3 iLook;  // brightness, wind phase, warmth
layout(location = 9) in vec4 iTint;
#ifdef BONES
uniform mat4 _Bones[28];
#endif
#ifdef SHADOW_MAP
uniform mat4 _SunView;
#endif
out vec3 vLit, vShaded, vShadowMap;
out vec3 vFlow;
#ifdef SNOW
out vec3 vSnowLit, vSnowShaded;
out vec4 vSnow;  // normal.y, sky visibility, noise UV
#endif
void main() {
  vec4 p = vec4(aPosition, 1.);
  vec3 n = aNormalAndSway.xyz;
  float sway = aNormalAndSway.w;
#ifdef BONES
  mat4 bone = _Bones[int(aBone + .5)];
  p = bone * p;
  n = mat3(bone) * n;
#endif
  vec3 position = vec3(dot(iX, p), dot(iY, p), dot(iZ, p));
#ifndef BONES
  float t = air.x * 1.7 + iLook.y * 6.28 + position.x * .35 + position.z * .2, wind = tone.x;
  position.xz += sway * (vec2(sin(t), cos(t * .83)) * (.07 * (.4 + wind)) + vec2(.30, .12) * (wind * wind * (.8 + .3 * sin(t * .7))));
#endif
#if defined(SHADOW_MAP)
  gl_Position = _SunView * vec4(position, 1.);
#elif defined(PLANAR_SHADOW)
  position.xz -= sun.xz / sun.y * (position.y - iY.w);
  position.y = iY.w + kShadowLift;
  gl_Position = viewProjection * vec4(position, 1.);
  vLit = vec3(bakedGroundUv(position.xz), 0.);
  vShadowMap = vec3(groundMapUv(position.xz), 0.);
#else
  gl_Position = viewProjection * vec4(position, 1.);
  vec3 normal = normalize(vec3(dot(iX.xyz, n), dot(iY.xyz, n), dot(iZ.xyz, n)));
  vec4 own = texelFetch(_Palette, ivec2(int(aLook.x * 255. + .5), int(look.x)), 0);
  vec3 colour = linear(own.rgb);
  float open = aLook.y, sky = aLook.w;
#ifdef GROUNDED
  if (aLook.x == 0.) colour = linear(textureLod(_BakedGround, bakedGroundUv(vec2(iX.w, iZ.w)), 0.).rgb) * 1.12;
#endif
  colour *= exp2((aLook.z * 2. - 1. + iLook.x) * 1.55) * (1. + iLook.z * vec3(.16, .02, -.18));
  colour *= mix(vec3(.80, .72, .80), vec3(1), sqrt(open));  // deep creases go warm and dark, never grey
  colour *= iTint.rgb;  // linear, so that a dark tint leaves the shape readable
#ifdef BONES
  sky = 0.;
#endif
  colour *= 1. - .26 * air.z * smoothstep(-.1, .6, normal.y) * sky;
  Surface s = Surface(colour, normal, position, open, sway > .01 ? .45 : .18, .35, own.a, vignetteOfVertex(gl_Position));
  shadeVertex(s, vLit, vShaded);
#ifdef SNOW
  vSnow = vec4(normal.y, sky * (1. - own.a), position.xz * .55 + position.y * .3);
  s.colour = linear(GROUND_SNOW);
  s.emission = 0.;
  shadeVertex(s, vSnowLit, vSnowShaded);
#endif
  vShadowMap = shadowMapCoord(position, normal);
  // Falling water has white streaks. They are long, and shifted against each other, so that it never turns white at once.
  float across = dot(position.xz - vec2(iX.w, iZ.w), vec2(normal.z, -normal.x)) / max(length(normal.xz), .001);
  vFlow = vec3(across * 1.6, position.y * .13 + across * .8 + air.x * .33, smoothstep(.9, .5, normal.y) * .75);
#endif
}
