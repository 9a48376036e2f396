// Meadows, paths and beaches: the painted sheet under moving clouds and lamps. STREAM adds running water,
// CLOSE a grain that is finer than the sheet.
#include "world.glsl"
layout(location = 0) in vec3 aPosition;
out vec4 vUv;   // in the sheet, in the ground map
out vec3 vFar;  // haze, water above it, how much grain shows
void main() {
  vUv = vec4(bakedGroundUv(aPosition.xz), groundMapUv(aPosition.xz));
  gl_Position = viewProjection * vec4(aPosition, 1.);
  float zoom = length(vec3(viewProjection[0].y, viewProjection[1].y, viewProjection[2].y));
  vFar = vec3(hazeAt(aPosition), clamp(-aPosition.y * .5, 0., .8), smoothstep(3.8, 6., zoom) * (1. - .7 * air.y));
}
