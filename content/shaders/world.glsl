// What all shaders of the world share. The block is filled by WorldLight, in this order.
layout(std140) uniform Frame {
  mat4 viewProjection, toShadowMap;
  vec4 eye, sun;                           // where they are; the sun is a direction
  vec4 sunLight, skyLight, groundLight;    // linear; the last one is thrown back by the ground
  vec4 hazeColour;                         // linear
  vec4 haze;                               // start, 1 / range, most; light that reaches a deep corner
  vec4 air;                                // time, snow, wet
  vec4 tone;                               // wind, exposure, saturation, night
  vec4 look;                               // row of the palette, contrast, vignette, sun that arrives on level ground
  vec4 viewport;                            // 1 / width, 1 / height, width / height
  vec4 mapArea, bakedGroundArea;                 // of the ground map and the painted ground: lowest x and z, 1 / side
  vec4 lampPosition[4];                       // and reach
  vec4 lampLight[4];
  vec4 ground[12];                         // colours as they look on the screen: see GROUND_ below
  vec4 sea[5];                             // linear colours from the shore to the deep; waves, crests, glints
};
uniform sampler2D _Noise;        // four kinds of soft noise
uniform sampler2D _Palette;      // a row for each season
uniform sampler2D _GroundMap;    // path, open sky, shore, stream
uniform sampler2D _BakedGround;  // the painted ground: its colour and how much of the sun arrives
uniform sampler2D _LampMap;      // light of lamps on the ground, a root of an eighth of it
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

const float kShadowLift = .04;  // of lying shadows above the ground, units: they fall on paving, too

highp vec2 groundMapUv(highp vec2 x) { return (x - mapArea.xy) * mapArea.z; }
highp vec2 bakedGroundUv(highp vec2 x) { return (x - bakedGroundArea.xy) * bakedGroundArea.z; }
highp float hazeAt(highp vec3 x) { return clamp((distance(x, eye.xyz) - haze.x) * haze.y, 0., 1.) * haze.z; }
// Units inland; the map tells near ones finely and far ones roughly.
float shoreOf(float stored) {
  float q = clamp(stored * 2. - 1., -.9, .9);
  return 4. * q / (1. - abs(q));
}
// From the colour on the screen to light; the way back is sqrt.
vec3 linear(vec3 c) { return c * c; }
vec3 lampsNear(highp vec2 atMap) { return linear(textureLod(_LampMap, atMap, 0.).rgb) * 8.; }
