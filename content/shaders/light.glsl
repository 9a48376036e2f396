// Per-vertex lighting. It yields a lit and a shadowed colour, which the fragment shader blends by the shadow map.
vec3 pointLightsAt(vec3 normal, vec3 position, float ambientOcclusion) {
  vec3 light = vec3(0);
  for (int i = 0; i < 4; i++) {
    vec3 toLight = pointLightPosition[i].xyz - position;
    float square = dot(toLight, toLight), near = max(1. - square / max(pointLightPosition[i].w * pointLightPosition[i].w, .01), 0.);
    light += pointLightColour[i].rgb * (near * near * near * (.35 + .65 * max(dot(normal, toLight) * inversesqrt(square + .001), 0.)));
  }
  // More distant point lights, from the light map.
  if (tone.w > .2) light = max(light, pointLightsNear(groundMapUv(position.xz)) * (.55 + .3 * normal.y));
  return light * mix(.5, 1., ambientOcclusion);
}

struct Surface {
  vec3 colour, normal, position;
  float ambientOcclusion;  // 0 is fully occluded
  float wrap;              // wrap lighting: higher for leaves than for stone
  float rim;               // rim light from the sky
  float emission;
  float vignette;
};
void shadeVertex(Surface s, out vec3 lit, out vec3 shaded) {
  float facing = clamp((dot(s.normal, sun.xyz) + s.wrap) / (1. + s.wrap), 0., 1.);
  float hazed = hazeAt(s.position);
  float graze = 1. - max(dot(s.normal, normalize(eye.xyz - s.position)), 0.);
  vec3 ambient = mix(groundLight.rgb, skyLight.rgb, s.normal.y * .5 + .5) * mix(haze.w, 1., s.ambientOcclusion) +
                pointLightsAt(s.normal, s.position, s.ambientOcclusion) + skyLight.rgb * (graze * graze * graze * s.rim * s.ambientOcclusion);
  vec3 inShade = s.colour * ambient, inSun = inShade + s.colour * sunLight.rgb * (facing * mix(.72, 1., s.ambientOcclusion));
  vec3 emitted = s.colour * vec3(1.22, 1., .72) * (1. + .45 * tone.w);
  float emission = clamp(s.emission * 1.6, 0., 1.) * mix(.55, 1., tone.w);
  lit = grade(mix(inSun, emitted, emission), hazed, s.vignette);
  shaded = grade(mix(inShade, emitted, emission), hazed, s.vignette);
}
vec3 shadowMapCoord(vec3 position, vec3 normal) {
  return (toShadowMap * vec4(position + normal * .09, 1.)).xyz * .5 + vec3(.5, .5, .4988);
}
