// The light of lamps on the ground, for the whole island at once.
#include "world.glsl"
in vec2 vAt;
out vec4 colour;
void main() {
  vec2 x = vAt / mapArea.z + mapArea.xy;
  vec3 light = vec3(0);
  for (int i = 0; i < 4; i++) {
    vec3 way = vec3(lampPlace[i].x - x.x, lampLight[i].w, lampPlace[i].z - x.y);
    float square = dot(way, way), near = max(1. - square / max(lampPlace[i].w * lampPlace[i].w, .01), 0.);
    light += lampLight[i].rgb * (near * near * near * (.35 + .65 * way.y * inversesqrt(square + .001)));
  }
  colour = vec4(sqrt(light / 8.), 1.);
}
