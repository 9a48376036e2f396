#include "world.glsl"
in vec3 vPlace, vNormal;
in vec4 vLook;
flat in vec3 vColour;
out vec4 colour;
uniform sampler2DShadow _PatchSun;  // the shadow map of this piece of the land
uniform mat4 _SunView;
uniform vec2 _Soft;                 // how far apart its taps are; share of the map in use

// Grass in three greens, sand that is wet at the sea, trodden earth along paths, the bed of streams.
vec3 groundColour(vec2 x, float grass, out float open) {
  vec4 map = texture(_GroundMap, mapAt(x));
  vec4 wide = texture(_Noise, x * .019), middle = texture(_Noise, x * .11), fine = texture(_Noise, x * .43);
  open = map.g;
  float inland = shoreOf(map.b), patches = wide.r * .62 + middle.g * .30 + fine.r * .08;
  vec3 c = mix(GROUND_GRASS_DARK, GROUND_GRASS, smoothstep(.40, .47, patches));
  c = mix(c, GROUND_GRASS_LIGHT, smoothstep(.54, .60, patches)) * (1. + (fine.g - .5) * .10);
  float path = (map.r - .5) * 4. + (middle.b - .5) * .75 + (fine.b - .5) * .22;
  c = mix(c, GROUND_GRASS_DARK * .93, smoothstep(-.55, -.05, path) * .55);
  vec3 earth = mix(GROUND_PATH_DARK, GROUND_PATH, smoothstep(.05, .75, path)) * (1. + (fine.g - .5) * .16);
  vec3 sand = mix(GROUND_SAND, GROUND_SAND_DARK, smoothstep(.50, .62, middle.r * .6 + fine.g * .4) * .6);
  sand = mix(sand, GROUND_SAND_WET, 1. - smoothstep(.15, .75, inland + (middle.g - .5) * .5)) * (1. + (fine.r - .5) * .07);
  c = mix(sand, c, grass);
  c = mix(c, earth, smoothstep(-.03, .09, path) * mix(.55, 1., grass) * step(.9, inland));
  if (map.a > .02 && inland > 0.) {
    float depth = (map.a - .55) * 4. + (fine.b - .5) * .16;
    vec3 bed = mix(GROUND_PATH_DARK * .72, GROUND_STREAM, smoothstep(.02, .30, depth));
    c = mix(c, GROUND_GRASS_DARK * .80, smoothstep(-.42, -.12, depth) * .55 * grass);
    c = mix(c, GROUND_SAND_WET * .86, smoothstep(-.16, -.06, depth));
    c = mix(c, bed, smoothstep(.0, .07, depth));
  }
  return c;
}
float sunAt(vec3 place, vec3 normal) {
  vec3 s = (_SunView * vec4(place + normal * .05, 1.)).xyz * .5 + vec3(.5, .5, .4991);
  s.xy *= _Soft.y;
  vec2 r = vec2(_Soft.x, _Soft.x * .4);
  return (texture(_PatchSun, s + vec3(r, 0.)) + texture(_PatchSun, s - vec3(r, 0.)) +
          texture(_PatchSun, s + vec3(-r.y, r.x, 0.)) + texture(_PatchSun, s + vec3(r.y, -r.x, 0.))) * .25;
}
void main() {
  vec3 normal = normalize(vNormal), own = vColour;
  float open = vLook.w, mapOpen = 1.;
  if (vLook.x > .3) own = linear(groundColour(vPlace.xz, step(.75, vLook.x), mapOpen));
  own *= exp2((vLook.z - .5) * 3.1);
  if (normal.y > .9) open *= mapOpen;
  float around = mix(haze.w, 1., open), facing = clamp((dot(normal, sun.xyz) + .12) / 1.12, 0., 1.);
  float arrives = facing * sunAt(vec3(vPlace.x, max(vPlace.y, 0.), vPlace.z), normal) * mix(.72, 1., open) / around;
  colour = vec4(sqrt(own * around), arrives * .75);
}
