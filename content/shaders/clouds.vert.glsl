// The fog of war: instanced cloud domes that slowly pulse.
#include "world.glsl"
layout(location = 0) in vec3 aPosition;   // on a unit hemisphere
layout(location = 1) in vec4 iPosition;   // base centre, radius
layout(location = 2) in vec4 iLook;    // height, phase, thickness
uniform vec2 _Drift;
out vec4 vA;  // sunlight, facing ratio, height, thickness
out vec4 vB;  // point light, haze
out vec2 vUv;
void main() {
  float t = air.x, k = iLook.y;
  vec3 size = vec3(iPosition.w, iLook.x, iPosition.w);
  float lump = 1. + .13 * sin(aPosition.x * 4.3 + k * 3.) * sin(aPosition.z * 3.7 + k * 5.) + .05 * sin(aPosition.y * 6. + k);
  vec3 position = iPosition.xyz + vec3(sin(t * .21 + k), 0., cos(t * .17 + k * 1.7)) * .3 +
               aPosition * size * lump * (1. + .03 * sin(t * .5 + k));
  vec3 normal = normalize(aPosition / size);
  gl_Position = viewProjection * vec4(position, 1.);
  vA = vec4(clamp(dot(normal, sun.xyz) * .58 + .42, 0., 1.) * .78 + aPosition.y * .30, dot(normal, normalize(eye.xyz - position)),
            aPosition.y, iLook.z);
  vB = vec4(pointLightsNear(groundMapUv(position.xz)) * .25 + 1., hazeAt(position));
  vUv = position.xz * .13 + position.y * .15 + _Drift;
}
