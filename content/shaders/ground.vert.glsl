// Meadows, paths and beaches: the painted sheet under moving clouds and lamps. STREAM adds running water,
// CLOSE a grain that is finer than the sheet.
#include "world.glsl"
layout(location = 0) in vec3 aPlace;
out vec4 vAt;   // in the sheet, in the ground map
out vec3 vFar;  // haze, water above it, how much grain shows
void main() {
  vAt = vec4(sheetAt(aPlace.xz), mapAt(aPlace.xz));
  gl_Position = toPicture * vec4(aPlace, 1.);
  float zoom = length(vec3(toPicture[0].y, toPicture[1].y, toPicture[2].y));
  vFar = vec3(hazeAt(aPlace), clamp(-aPlace.y * .5, 0., .8), smoothstep(3.8, 6., zoom) * (1. - .7 * air.y));
}
