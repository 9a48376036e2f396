// GROUND: lies on the ground and shares its shade.
#include "world.glsl"
#include "grade.glsl"
in vec4 vColour;
in vec2 vAt;
in vec3 vAround, vSun;
in vec4 vWhere;
out vec4 colour;
uniform sampler2D _MainTex;
void main() {
  vec4 c = texture(_MainTex, vAt) * vColour;
#ifdef LIT
  float arrives = .75;
#ifdef GROUND
  arrives = texture(_GroundSheet, vWhere.xy).a * 1.333;
#endif
  colour = vec4(grade(linear(c.rgb) * (vSun * arrives + vAround), vWhere.z, vWhere.w), c.a);
#else
  colour = vec4(c.rgb * (1. - vWhere.z), c.a);
#endif
}
