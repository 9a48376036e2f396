// Colour grading: haze, exposure, tone mapping, saturation, contrast and vignette. Each shader applies it itself, which
// saves a full-screen pass.
float vignette(vec2 fromCentre) { return max(dot(fromCentre, fromCentre) * 2.6 - .312, 0.) * look.z; }
// Clamped, because a vertex far outside the view would darken the visible part of its triangle.
float vignetteOfVertex(vec4 p) { return vignette(clamp(p.xy / p.w, -1.2, 1.2) * vec2(.5, .425)); }
float vignetteOfPixel(vec4 pixel) { return vignette((pixel.xy * viewport.xy - .5) * vec2(1., .85)); }
vec3 grade(vec3 c, float hazed, float dark) {
  c = mix(c, hazeColour.rgb, hazed) * tone.y;
  vec3 bright = max(c - .62, 0.);
  c = sqrt(min(c, .62) + bright / (1. + bright / .42));
  c = mix(vec3(dot(c, vec3(.3, .55, .15))), c, tone.z);
  c = mix(c, c * c * (3. - 2. * c), look.y);
  return c * (1. - dark * vec3(.30, .32, .18));
}
