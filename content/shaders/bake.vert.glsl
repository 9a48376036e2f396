// Paints the ground: its colour times the light that reaches it from all sides, and how much of the sun arrives.
#include "world.glsl"
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 3) in vec4 aLook;  // cover, colour in the palette, tone, open sky
uniform vec4 _Patch;                 // its corner and size
uniform vec3 _Shift;                 // x, z; and how far behind what was painted: fills the rim round rock faces
out vec3 vPosition, vNormal;
out vec4 vLook;
flat out vec3 vColour;
void main() {
  vPosition = aPosition;
  vNormal = aNormal;
  vLook = aLook;
  vColour = linear(texelFetch(_Palette, ivec2(int(aLook.y * 255. + .5), int(look.x)), 0).rgb);
  gl_Position = aLook.x < .3 ? vec4(2., 2., 2., 1.)
                             : vec4((aPosition.xz + _Shift.xy - _Patch.xy) / _Patch.zw * 2. - 1., _Shift.z, 1.);
}
