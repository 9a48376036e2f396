#include "world.glsl"
#include "precision.glsl"
#include "grade.glsl"
in vec4 vA, vB;
in highp vec2 vUv;
out vec4 colour;
void main() {
  vec4 n = texture(_Noise, vUv);
  float lit = smoothstep(.28, 1.02, vA.x + (n.g - .5) * .34);
  vec3 c = mix(vec3(.50, .56, .90), vec3(1., .955, .87), lit) * (sunLight.rgb * mix(.30, .74, lit) + skyLight.rgb * .74) * vB.rgb;
  float a = smoothstep(.0, .70, vA.y + (n.b - .5) * .24) * smoothstep(.0, .55, vA.z + (n.b - .5) * .3) * .95;
  a *= mix(a, 1., smoothstep(.3, .8, vA.w));
  colour = vec4(grade(c, vB.w, 0.), a * vA.w);
}
