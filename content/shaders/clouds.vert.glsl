// Banks of cloud over closed land: soft domes that breathe.
#include "world.glsl"
layout(location = 0) in vec3 aPlace;   // on a half ball of radius 1
layout(location = 1) in vec4 iPlace;   // middle of its foot, radius
layout(location = 2) in vec4 iLook;    // height, phase, thickness
uniform vec2 _Drift;
out vec4 vA;  // light from the sun, edge, height, thickness
out vec4 vB;  // light at this place, haze
out vec2 vAt;
void main() {
  float t = air.x, k = iLook.y;
  vec3 size = vec3(iPlace.w, iLook.x, iPlace.w);
  float lump = 1. + .13 * sin(aPlace.x * 4.3 + k * 3.) * sin(aPlace.z * 3.7 + k * 5.) + .05 * sin(aPlace.y * 6. + k);
  vec3 place = iPlace.xyz + vec3(sin(t * .21 + k), 0., cos(t * .17 + k * 1.7)) * .3 +
               aPlace * size * lump * (1. + .03 * sin(t * .5 + k));
  vec3 normal = normalize(aPlace / size);
  gl_Position = toPicture * vec4(place, 1.);
  vA = vec4(clamp(dot(normal, sun.xyz) * .58 + .42, 0., 1.) * .78 + aPlace.y * .30, dot(normal, normalize(eye.xyz - place)),
            aPlace.y, iLook.z);
  vB = vec4(lampsNear(mapAt(place.xz)) * .25 + 1., hazeAt(place));
  vAt = place.xz * .13 + place.y * .15 + _Drift;
}
