// Meadows, paths and beaches: the painted sheet under moving clouds and lamps. STREAM adds running water.
#include "world.glsl"
layout(location = 0) in vec3 aPlace;
out vec4 vAt;   // in the sheet, in the ground map
out vec2 vFar;  // haze, water above it
void main() {
  vAt = vec4(sheetAt(aPlace.xz), mapAt(aPlace.xz));
  vFar = vec2(hazeAt(aPlace), clamp(-aPlace.y * .5, 0., .8));
  gl_Position = toPicture * vec4(aPlace, 1.);
}
