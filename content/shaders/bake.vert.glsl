// Bakes the ground texture from above. RGB is albedo times ambient occlusion; alpha is the direct sunlight.
#include "world.glsl"
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 3) in vec4 aLook;  // ground cover, palette index, brightness, sky visibility
uniform vec4 _Patch;                 // origin and size of the patch being baked
uniform vec3 _Shift;                 // x and z offset, and depth; used to dilate the bake around cliffs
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
