//   GROUND  a decal that takes the ground's baked shadows
//   SHAFT   a light shaft; uses only the vertex alpha
//   PLOT    the placement grid, one tile per cell
//   BOLT    lightning, brightest along the middle of the strip
//   FLAME   the camp fire's flame, eroded by noise towards the top
#include "world.glsl"
#include "grade.glsl"
in vec4 vColour;
in vec2 vUv;
in vec3 vAmbient, vSun;
in vec4 vGroundUvAndHaze;
out vec4 colour;
uniform sampler2D _MainTex;
void main() {
#if defined(SHAFT)
  float across = sin(vUv.x * 3.1416), along = smoothstep(.04, .25, vUv.y) * (1. - smoothstep(.35, 1., vUv.y));
  float streaks = .6 + .4 * sin(vUv.x * 22.);
  colour = vec4(1., .9, .6, vColour.a * across * across * along * streaks * .32);
#elif defined(BOLT)
  float near = 1. - abs(vUv.y * 2. - 1.), core = smoothstep(.45, .8, near);
  colour = vec4(mix(vec3(.45, .55, 1.), vec3(1.), core), vColour.a * max(core, near * near * .6));
#elif defined(FLAME)
  vec3 position = vAmbient;
  float torn = texture(_Noise, vec2(position.x * .42 + position.z * .3, position.y * .13 - air.x * .3)).r, heat = torn + .5 - position.y * .5;
  if (heat < .12) discard;
  colour = vec4(mix(vColour.rgb * vec3(1., .8, .7), vec3(1., .9, .42), smoothstep(.35, 1.5, heat)) * (1. - vGroundUvAndHaze.z), vColour.a);
#elif defined(PLOT)
  vec2 edge = .5 - abs(fract(vUv) - .5), soft = fwidth(vUv);
  vec2 tile = smoothstep(vec2(.04), .04 + soft, edge), rim = 1. - smoothstep(vec2(.1), .1 + soft, edge);
  colour = vec4(vColour.rgb * (1. - vGroundUvAndHaze.z), vColour.a * tile.x * tile.y * mix(.5, 1., max(rim.x, rim.y)));
#else
  vec4 c = texture(_MainTex, vUv) * vColour;
#ifdef LIT
  float sunlight = .75;
#ifdef GROUND
  sunlight = texture(_BakedGround, vGroundUvAndHaze.xy).a * 1.333;
#endif
  colour = vec4(grade(linear(c.rgb) * (vSun * sunlight + vAmbient), vGroundUvAndHaze.z, vGroundUvAndHaze.w), c.a);
#else
  colour = vec4(c.rgb * (1. - vGroundUvAndHaze.z), c.a);
#endif
#endif
}
