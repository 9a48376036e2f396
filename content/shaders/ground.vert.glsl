// The terrain: the baked ground texture, lit by sun, sky and point lights. STREAM adds running water; CLOSE adds detail
// noise for close views.
#include "world.glsl"
layout(location = 0) in vec3 aPosition;
out vec4 vUv;   // xy: baked ground UV, zw: ground map UV
out vec3 vFar;  // haze, water coverage, detail strength
void main() {
  vUv = vec4(bakedGroundUv(aPosition.xz), groundMapUv(aPosition.xz));
  gl_Position = viewProjection * vec4(aPosition, 1.);
  float zoom = length(vec3(viewProjection[0].y, viewProjection[1].y, viewProjection[2].y));
  vFar = vec3(hazeAt(aPosition), clamp(-aPosition.y * .5, 0., .8), smoothstep(3.8, 6., zoom) * (1. - .7 * air.y));
}
