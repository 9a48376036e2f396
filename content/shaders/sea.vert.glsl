// The sea. Every triangle is a facet with a tone of its own.
//   DEEP  far from the shore nothing is left for the fragment
//   MESH  waves come with the mesh; a facet's tone from its normal, which is as long as the facet is large
#include "world.glsl"
#include "grade.glsl"
#ifdef MESH
layout(location = 0) in vec3 aPlace;
layout(location = 1) in vec3 aNormal;
uniform mat4 _Place;
#else
layout(location = 0) in vec2 aPlace;
layout(location = 1) in float aChance;  // one number a triangle
layout(location = 2) in vec2 aMiddle;   // of the triangle
#endif
out vec3 vPlace;
out vec4 vTone;  // brightness, glint, haze, light of the sun
out vec3 vColour;
float wave(vec2 x) { return sin(x.x * .55 + air.x * 1.1) * .5 + sin(x.y * .7 - x.x * .2 + air.x * .9) * .5; }
void main() {
#ifdef MESH
  vPlace = (_Place * vec4(aPlace, 1.)).xyz;
  vec2 x = vPlace.xz, slope = aNormal.xz / max(length(aNormal), .001) * .4;
  float chance = fract(aNormal.y * .61);
#else
  vec2 x = aPlace, m = aMiddle;
  float chance = aChance;
#endif
  float t = air.x, inland = shoreOf(textureLod(_GroundMap, mapAt(x), 0.).b);
#ifndef MESH
  float high = sea[4].x * smoothstep(0., -5., inland);
  vPlace = vec3(x.x, wave(x) * high, x.y);
  vec2 slope = vec2(wave(m + vec2(.5, 0.)) - wave(m - vec2(.5, 0.)), wave(m + vec2(0., .5)) - wave(m - vec2(0., .5))) * high;
#endif
  gl_Position = toPicture * vec4(vPlace, 1.);
  float turns = sin(t * .7 + chance * 40.) * .5, flash = max(sin(t * .9 + chance * 91.), 0.);
  flash *= flash; flash *= flash; flash *= flash * flash;
  float off = smoothstep(1., 5., -inland);
  vTone = vec4(1. + (turns * .15 - slope.x * 1.3 + slope.y * .7) * off,
               flash * sea[4].z * .041 * smoothstep(3., 7., -inland), hazeAt(vPlace), textureLod(_SkyMap, mapAt(x), 0.).a);
#ifdef DEEP
  vec3 c = sea[3].rgb * vTone.x * (sunLight.rgb * (min(sun.y * 1.05, 1.) * vTone.w) + skyLight.rgb * .78);
  c += sunLight.rgb * (vTone.y * vTone.w);
  vColour = grade(c, vTone.z, vignetteOfCorner(gl_Position));
#endif
}
