// Bakes the point lights into the light map of the whole island.
#include "world.glsl"
in vec2 vUv;
out vec4 colour;
uniform vec4 _PointLights[48];  // pairs of (x, height above ground, z, radius) and colour; radius 0 ends the list
void main() {
  vec2 x = vUv / mapArea.z + mapArea.xy;
  vec3 light = vec3(0);
  for (int i = 0; i < 48 && _PointLights[i].w > 0.; i += 2) {
    vec3 way = _PointLights[i].xyz - vec3(x.x, 0., x.y);
    float square = dot(way, way), near = max(1. - square / (_PointLights[i].w * _PointLights[i].w), 0.);
    vec3 own = _PointLights[i + 1].rgb * (near * near * near * (.35 + .65 * way.y * inversesqrt(square + .001)));
    light += own * own;  // summing squares keeps clustered point lights from overexposing the ground
  }
  light = sqrt(light);
  colour = vec4(sqrt(light / 8.), 1.);
}
