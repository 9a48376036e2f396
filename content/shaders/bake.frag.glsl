#include "world.glsl"
in vec3 vPosition, vNormal;
in vec4 vLook;
flat in vec3 vColour;
out vec4 colour;
uniform sampler2DShadow _PatchSun;  // the shadow map of the patch being baked
uniform mat4 _SunView;
uniform vec2 _Soft;                 // PCF tap spacing; fraction of the shadow map in use

// Brush dabs, at most one per grid cell. Returns 0 outside a dab, and a random value from -1 to 1 inside it.
float dabAt(vec2 x, vec2 size) {
  vec2 cell = floor(x);
  vec3 chance = fract(sin(vec3(dot(cell, vec2(12.9, 78.2)), dot(cell, vec2(39.3, 11.1)), dot(cell, vec2(73.1, 52.2)))) * 437.585);
  vec2 off = (x - cell - mix(size, 1. - size, chance.xy)) / size;
  return (1. - smoothstep(.35, 1., dot(off, off))) * (chance.z * 2. - 1.);
}
// Nothing can be built on a slope, so it must not look like lawn: its grass is dry and rough, and breaks into small
// earth steps along the contour lines, with a few stones. The steps also show through snow.
vec3 bankColour(vec3 lawn, float bank, vec4 middle, vec4 fine) {
  vec2 x = vPosition.xz;
  vec3 soil = GROUND_PATH_DARK * .76;
  vec3 dry = mix(mix(GROUND_GRASS_DARK, GROUND_PATH_DARK, .36) * .95, GROUND_GRASS_DARK * vec3(.84, .86, .91), air.y);
  dry *= 1. + dabAt(x * vec2(5.3, 3.4), vec2(.3, .45)) * mix(.2, .08, air.y);
  vec3 c = mix(lawn, dry, smoothstep(.0, .45, bank * (.25 + 2.2 * fine.r * middle.r) - .08));

  float contour = vPosition.y * 5.5 + middle.b * 1.3 + fine.g * .25, rise = fract(contour);
  float gaps = textureLod(_Noise, x * .17 + floor(contour) * .37, 0.).r;
  float riser = smoothstep(.28, .6, gaps) * smoothstep(.2, .6, bank) * .6;  // the share of a step that is bare earth
  float bare = smoothstep(0., .1, riser - abs(rise - .5) * 2.);
  c *= 1. + .3 * riser * smoothstep(.5, .7, rise) * (1. - smoothstep(.8, 1., rise));  // the lit turf above it
  c = mix(c, soil * mix(1.22, .76, smoothstep(.3, .7, rise)), bare);

  vec2 cell = x * 1.1, size = vec2(.19, .15);
  float stony = smoothstep(.4, .7, bank);
  c *= 1. - .3 * stony * smoothstep(.35, .55, dabAt(cell + vec2(-.04, .07), size));
  return mix(c, mix(vec3(.74, .71, .64), vec3(.58, .58, .63), air.y), stony * smoothstep(.35, .55, dabAt(cell, size)));
}
// The ground's albedo: three greens of grass, dry and wet sand, paths and stream beds. `relief` is the extra sunlight
// relative to flat ground, which suggests snow drifts and sand ripples.
vec3 groundColour(vec2 x, float grass, out float open, out float relief) {
  vec4 map = texture(_GroundMap, groundMapUv(x));
  vec4 wide = texture(_Noise, x * .019), middle = texture(_Noise, x * .11), fine = texture(_Noise, x * .43);
  open = map.g;
  float inland = shoreOf(map.b), patches = wide.r * .58 + middle.g * .30 + fine.r * .12;
  float dab = dabAt(mat2(.98, .17, -.17, .98) * x * vec2(3.1, 2.2), vec2(.24, .36));
  vec3 c = mix(GROUND_GRASS_DARK, GROUND_GRASS, smoothstep(.38, .45, patches));
  c = mix(c, GROUND_GRASS_LIGHT, smoothstep(.56, .62, patches)) * (1. + (fine.g - .5) * .06);
  c *= 1. + dab * vec3(.17, .13, .08) * smoothstep(.25, .7, middle.a) * (1. - air.y);
  // The land compiler halves the tilt of meadow normals. Steeper normals belong to the grass lips of cliffs.
  float tilt = length(normalize(vNormal).xz), bank = smoothstep(.05, .1, tilt) * (1. - smoothstep(.36, .44, tilt));
  if (bank > 0.) c = bankColour(c, bank, middle, fine);
  float path = (map.r - .5) * 4. + (middle.b - .5) * .55 + (fine.b - .5) * .26, trodden = smoothstep(-.02, .05, path);
  c = mix(c, GROUND_GRASS_DARK * .93, smoothstep(-.55, -.05, path) * .55);
  vec3 earth = mix(GROUND_PATH_DARK, GROUND_PATH, smoothstep(.05, .6, path)) * (1. + (fine.g - .5) * .10);
  earth *= 1. + dab * .14 * step(.55, abs(dab)) - .16 * (1. - smoothstep(.05, .16, path));
  vec3 sand = mix(GROUND_SAND, GROUND_SAND_DARK, smoothstep(.50, .62, middle.r * .6 + fine.g * .4) * .6);
  sand = mix(sand, GROUND_SAND_WET, 1. - smoothstep(.15, .75, inland + (middle.g - .5) * .5)) * (1. + (fine.r - .5) * .07);
  c = mix(sand, c, grass);
  c = mix(c, earth, trodden * mix(.55, 1., grass) * step(.9, inland));

  float wave = dot(x, vec2(1.1, .75)) * mix(5., 1.1, grass) + wide.g * mix(22., 9., grass) + middle.r * 2.6;
  relief = sin(wave + .7 * sin(wave)) * smoothstep(.15, .6, wide.b) * mix(.13, .3 * air.y, grass) * (1. - trodden);
  if (map.a > .02 && inland > 0.) {
    float depth = (map.a - .55) * 4. + (fine.b - .5) * .16;
    vec3 water = GROUND_STREAM * mix(vec3(1.04, 1.02, .98), vec3(.56, .80, .93), smoothstep(.12, .62, depth));
    c = mix(c, GROUND_GRASS_DARK * .80, smoothstep(-.42, -.12, depth) * .55 * grass);
    c = mix(c, GROUND_SAND_WET * .86, smoothstep(-.16, -.06, depth));
    c = mix(c, water, smoothstep(.0, .12, depth));
    relief *= 1. - smoothstep(-.4, -.1, depth);
  }
  return c;
}
float sunAt(vec3 position, vec3 normal) {
  vec3 s = (_SunView * vec4(position + normal * .05, 1.)).xyz * .5 + vec3(.5, .5, .4991);
  s.xy *= _Soft.y;
  vec2 r = vec2(_Soft.x, _Soft.x * .4);
  return (texture(_PatchSun, s + vec3(r, 0.)) + texture(_PatchSun, s - vec3(r, 0.)) +
          texture(_PatchSun, s + vec3(-r.y, r.x, 0.)) + texture(_PatchSun, s + vec3(r.y, -r.x, 0.))) * .25;
}
void main() {
  vec3 normal = normalize(vNormal), own = vColour;
  float open = vLook.w, mapOpen = 1., relief = 0.;
  if (vLook.x > .3) own = linear(groundColour(vPosition.xz, step(.75, vLook.x), mapOpen, relief));
  own *= exp2((vLook.z - .5) * 3.1);
  if (normal.y > .9) open *= mapOpen;
  float around = mix(haze.w, 1., open), facing = clamp((dot(normal, sun.xyz) + .12) / 1.12, 0., 1.) * (1. + relief);
  float arrives = facing * sunAt(vec3(vPosition.x, max(vPosition.y, 0.), vPosition.z), normal) * mix(.72, 1., open) / around;
  // The sea samples this texture beyond its edge too, where clamping repeats the edge texels. So shadows fade out.
  vec2 toEdge = .5 - abs(bakedGroundUv(vPosition.xz) - .5);
  float inside = smoothstep(0., 2.5 * bakedGroundArea.z, min(toEdge.x, toEdge.y));
  colour = vec4(sqrt(own * around), mix(look.w, arrives * .75, inside));
}
