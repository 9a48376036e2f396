// Meshes made by code that stand in the world: decals, billboards, flames, bolts. Their light is known at the corners.
//   LIT  by sun and sky; without it they shine in their own colours
#include "world.glsl"
#include "grade.glsl"
layout(location = 0) in vec3 aPosition;
layout(location = 2) in vec2 aUv;
layout(location = 3) in vec4 aColour;
uniform mat4 _Model;
uniform vec4 _Color;
uniform vec4 _MainTex_ST;  // tiling and offset
out vec4 vColour;
out vec2 vUv;
out vec3 vAround;  // light from all sides, and of the sun
out vec3 vSun;
out vec4 vWhere;  // in the painted ground, haze, vignette
void main() {
  vec3 position = (_Model * vec4(aPosition, 1.)).xyz;
#ifdef FLAME
  // Its square foot is drawn in among the logs.
  position = (_Model * vec4(aPosition * mix(vec3(.5, 1., .5), vec3(1.), smoothstep(-.25, .45, aPosition.y)), 1.)).xyz;
#endif
#ifdef PLOT
  position.y += .04;  // clear of the ground that it lies on
#endif
  gl_Position = viewProjection * vec4(position, 1.);
  vColour = aColour * _Color;
  vUv = aUv * _MainTex_ST.xy + _MainTex_ST.zw;
  vAround = skyLight.rgb + lampsNear(groundMapUv(position.xz));
  vSun = sunLight.rgb;
  vWhere = vec4(bakedGroundUv(position.xz), hazeAt(position), vignetteOfVertex(gl_Position));
#ifdef FLAME
  vAround = aPosition;  // it needs no light
#endif
}
