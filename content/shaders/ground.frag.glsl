#include "world.glsl"
#include "precision.glsl"
#include "grade.glsl"
in highp vec4 vAt;
in vec2 vFar;
out vec4 colour;
void main() {
  vec4 painted = texture(_GroundSheet, vAt.xy);
  vec3 own = linear(painted.rgb);
#ifdef STREAM
  float depth = (texture(_GroundMap, vAt.zw).a - .55) * 4.;
  highp vec2 x = vAt.zw / mapArea.z + mapArea.xy;
  vec4 ripple = texture(_Noise, vec2(x.x * .33 + x.y * .10, x.y * .16 + air.x * .05));
  float line = smoothstep(.60, .66, ripple.r) * (1. - smoothstep(.70, .78, ripple.r));
  own = mix(own, GROUND_FOAM * .93,
            smoothstep(.05, .07, depth) * (line * .55 + smoothstep(.20, .08, depth) * smoothstep(.45, .6, ripple.g) * .7));
#endif
  own *= 1. - .30 * air.z;
  vec3 c = own * (sunLight.rgb * (painted.a * 1.333) + skyLight.rgb + lampsNear(vAt.zw));
  c = mix(c, sea[1].rgb * .8, vFar.y);
  colour = vec4(grade(c, vFar.x, vignetteOfPixel(gl_FragCoord)), 1.);
}
