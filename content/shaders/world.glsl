// Declarations shared by all world shaders. The block's layout must match FrameUniforms.h.
layout(std140) uniform Frame {
  mat4 viewProjection, toShadowMap;
  vec4 eye, sun;                           // camera position; direction towards the sun
  vec4 sunLight, skyLight, groundLight;    // linear; groundLight is the bounce light
  vec4 hazeColour;                         // linear
  vec4 haze;                               // start, 1 / range, maximum; minimum ambient light
  vec4 air;                                // time, snow, wet
  vec4 tone;                               // wind, exposure, saturation, night
  vec4 look;                               // palette row, contrast, vignette, sunlight on flat ground
  vec4 viewport;                           // 1 / width, 1 / height, width / height
  vec4 mapArea, bakedGroundArea;           // ground map and baked ground: minimum x and z, 1 / size
  vec4 pointLightPosition[4];              // w: radius
  vec4 pointLightColour[4];
  vec4 ground[12];                         // gamma-space colours; see GROUND_* below
  vec4 sea[5];                             // linear colours from the shore to the deep; waves, crests, glints
};
uniform sampler2D _Noise;        // four channels of tiling noise
uniform sampler2D _Palette;      // a row for each season
uniform sampler2D _GroundMap;    // path, sky visibility, shore distance, stream
uniform sampler2D _BakedGround;  // rgb: baked ground colour, a: direct sunlight
uniform sampler2D _PointLightMap;  // point light on the ground, stored as sqrt(light / 8)
uniform sampler2DShadow _ShadowMap;

#define GROUND_GRASS ground[0].rgb
#define GROUND_GRASS_LIGHT ground[1].rgb
#define GROUND_GRASS_DARK ground[2].rgb
#define GROUND_PATH ground[3].rgb
#define GROUND_PATH_DARK ground[4].rgb
#define GROUND_SAND ground[5].rgb
#define GROUND_SAND_DARK ground[6].rgb
#define GROUND_SAND_WET ground[7].rgb
#define GROUND_SNOW ground[8].rgb
#define GROUND_FOAM ground[9].rgb
#define GROUND_STREAM ground[10].rgb

const float kShadowLift = .04;  // height of planar shadows, enough to clear paving

highp vec2 groundMapUv(highp vec2 x) { return (x - mapArea.xy) * mapArea.z; }
highp vec2 bakedGroundUv(highp vec2 x) { return (x - bakedGroundArea.xy) * bakedGroundArea.z; }
highp float hazeAt(highp vec3 x) { return clamp((distance(x, eye.xyz) - haze.x) * haze.y, 0., 1.) * haze.z; }
// Decodes the signed distance inland, like GroundMap::GetShore.
float shoreOf(float stored) {
  float offshore = .85 - stored, far = max(offshore - .5, 0.);
  return -8. * offshore - 80. * far * far;
}
// Converts from gamma to linear space, with gamma 2; the inverse is sqrt.
vec3 linear(vec3 c) { return c * c; }
vec3 pointLightsNear(highp vec2 atMap) { return linear(textureLod(_PointLightMap, atMap, 0.).rgb) * 8.; }
