// The flat-shaded sea. Every triangle has its own brightness.
//   OPEN  open water, shaded entirely per vertex
#include "world.glsl"
#include "grade.glsl"
#include "sea.glsl"
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec4 aNormalAndRandom;  // w is the same in all corners of a triangle
out vec3 vPosition;
out vec3 vTone;  // brightness, glint, haze
out vec3 vColour;
void main() {
  vec3 normal = aNormalAndRandom.xyz;
  float random = aNormalAndRandom.w;
  vec2 x = aPosition.xz;
  float t = air.x, offshore = -shoreOf(textureLod(_GroundMap, groundMapUv(x), 0.).b), off = smoothstep(1., 5., offshore);
  // The mesh's waves are 0.1 units high.
  vPosition = vec3(x.x, aPosition.y * sea[4].x * 10. * smoothstep(0., 5., offshore), x.y);
  gl_Position = viewProjection * vec4(vPosition, 1.);
  float turns = sin(t * .7 + random * 40.) * .5, flash = max(sin(t * .9 + random * 91.), 0.);
  flash *= flash; flash *= flash; flash *= flash * flash;
  vTone = vec3(1. + (turns * .15 - normal.x * .13 + normal.z * .07) * off, flash * sea[4].z * .03 * smoothstep(3., 7., offshore),
               hazeAt(vPosition));
#ifdef OPEN
  float rough = textureLod(_Noise, x * .05 + t * vec2(.006, .004), 0.).r - .5;
  vec3 c = seaColour(offshore + rough * 3.2) * vTone.x;
  c *= sunLight.rgb * seaInSun() + skyLight.rgb * .78 + pointLightsNear(groundMapUv(x)) * .6;
  vColour = grade(c + sunLight.rgb * sea[0].rgb * (vTone.y * 1.6), vTone.z, vignetteOfVertex(gl_Position));
#endif
}
