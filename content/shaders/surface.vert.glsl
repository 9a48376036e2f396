// Meshes made by code that stand in the world: decals, billboards, flames, bolts. Their light is known at the corners.
//   LIT  by sun and sky; without it they shine in their own colours
#include "world.glsl"
#include "grade.glsl"
layout(location = 0) in vec3 aPlace;
layout(location = 2) in vec2 aAt;
layout(location = 3) in vec4 aColour;
uniform mat4 _Place;
uniform vec4 _Color;
uniform vec4 _MainTex_ST;  // tiling and offset
out vec4 vColour;
out vec2 vAt;
out vec3 vAround;  // light from all sides, and of the sun
out vec3 vSun;
out vec4 vWhere;  // in the painted ground, haze, vignette
void main() {
  vec3 place = (_Place * vec4(aPlace, 1.)).xyz;
#ifdef FLAME
  // Its square foot is drawn in among the logs.
  place = (_Place * vec4(aPlace * mix(vec3(.5, 1., .5), vec3(1.), smoothstep(-.25, .45, aPlace.y)), 1.)).xyz;
#endif
#ifdef PLOT
  place.y += .04;  // clear of the ground that it lies on
#endif
  gl_Position = toPicture * vec4(place, 1.);
  vColour = aColour * _Color;
  vAt = aAt * _MainTex_ST.xy + _MainTex_ST.zw;
  vAround = skyLight.rgb + lampsNear(mapAt(place.xz));
  vSun = sunLight.rgb;
  vWhere = vec4(sheetAt(place.xz), hazeAt(place), vignetteOfCorner(gl_Position));
#ifdef FLAME
  vAround = aPlace;  // it needs no light
#endif
}
