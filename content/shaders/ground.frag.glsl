#include "world.glsl"
#include "precision.glsl"
#include "grade.glsl"
in highp vec4 vUv;
in vec3 vFar;
out vec4 colour;
void main() {
  vec4 painted = texture(_BakedGround, vUv.xy);
  vec3 own = linear(painted.rgb);
#ifdef STREAM
  float depth = (texture(_GroundMap, vUv.zw).a - .55) * 4.;
  highp vec2 x = vUv.zw / mapArea.z + mapArea.xy;
  vec4 ripple = texture(_Noise, vec2(x.x * .42 + x.y * .06, x.y * .09 + air.x * .05));
  float streak = smoothstep(.66, .80, ripple.r) * smoothstep(.35, .65, ripple.b);
  own = mix(own, linear(GROUND_FOAM) * .85,
            smoothstep(.03, .08, depth) * (streak * .5 + smoothstep(.22, .06, depth) * smoothstep(.3, .7, ripple.g) * .45));
#endif
#ifdef CLOSE
  vec4 grain = texture(_Noise, vUv.xy * vec2(230., 120.));
  own *= 1. + vFar.z * (smoothstep(.58, .68, grain.r) * .11 - smoothstep(.6, .7, grain.g) * .10);
#endif
  own *= 1. - .30 * air.z;
  vec3 c = own * (sunLight.rgb * (painted.a * 1.333) + skyLight.rgb + pointLightsNear(vUv.zw));
  c = mix(c, sea[1].rgb * .8, vFar.y);
  colour = vec4(grade(c, vFar.x, vignetteOfPixel(gl_FragCoord)), 1.);
}
