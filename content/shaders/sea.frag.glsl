// The sea: a colour ramp by depth, caustics in the shallows, and foam. CRESTS adds whitecaps in bad weather.
#include "world.glsl"
#include "grade.glsl"
#include "sea.glsl"
in vec3 vPosition;
in vec3 vTone;
in vec3 vColour;
out vec4 colour;
void main() {
#ifdef OPEN
  colour = vec4(vColour, 1.);
#else
  vec2 x = vPosition.xz;
  float t = air.x, offshore = -shoreOf(texture(_GroundMap, groundMapUv(x)).b);
  vec4 n = texture(_Noise, x * .05 + t * vec2(.006, .004)), n2 = texture(_Noise, x * .17 - t * vec2(.012, -.009));
  float depth = offshore + (n.r - .5) * 3.2;
  vec3 c = seaColour(depth) * vTone.x;
  c += sea[0].rgb * (max(1. - abs(n2.r + n.g - 1.) * 7., 0.) * .16 * smoothstep(6.5, 1.5, depth));
  float open = min(texture(_BakedGround, bakedGroundUv(x)).a / look.w, 1.);
  vec3 day = sunLight.rgb, sky = skyLight.rgb;
  c *= day * (seaInSun() * mix(.45, 1., open)) + sky * .78 + pointLightsNear(groundMapUv(x)) * .6;

  // Foam: a bright edge at the shore, and lines that roll in and fade.
  float lip = .22 + .12 * sin(t * .8 + x.x * .4 + x.y * .3) + (n2.g - .5) * .55, foam = 1. - smoothstep(lip, lip + .07, offshore);
  float roll = fract(offshore * .34 + t * .07 + (texture(_Noise, x * .021).g - .5) * 1.1);
  float lines = smoothstep(.0, .05, roll) * (1. - smoothstep(.10, .17, roll)) * smoothstep(.40, .50, n2.b);
  foam = max(foam, lines * (1. - smoothstep(2.2, 4.6, offshore)) * .85);
#ifdef CRESTS
  vec2 g = mat2(.86, .50, -.50, .86) * x;
  float big = texture(_Noise, g * vec2(.017, .023) + vec2(t * .003, 0.)).b;
  float crest = texture(_Noise, (g + n.gb * 5.) * vec2(.047, .19) + t * vec2(.013, -.021)).g;
  foam = max(foam, sea[4].y * smoothstep(.74, .80, crest * .72 + big * .34) * smoothstep(1.5, 5., offshore) *
                       (.55 + .45 * smoothstep(.5, .7, n2.b)));
#endif
  foam = clamp(foam, 0., 1.);
  c = mix(c, GROUND_FOAM * (day * (.62 * mix(.4, 1., open)) + sky * .9), foam) + day * sea[0].rgb * (vTone.y * 1.6 * open);
  colour = vec4(grade(c, vTone.z, vignetteOfPixel(gl_FragCoord)), max(mix(.42, 1., smoothstep(-.1, 2.6, offshore)), foam));
#endif
}
