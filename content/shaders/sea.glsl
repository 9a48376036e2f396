// The water colour at `depth` units from the shore, and the diffuse sunlight on a flat sea.
vec3 seaColour(float depth) {
  vec3 c = mix(sea[0].rgb, sea[1].rgb, smoothstep(.1, 2.8, depth));
  c = mix(c, sea[2].rgb, smoothstep(2.6, 7.5, depth));
  return mix(c, sea[3].rgb, smoothstep(7., 14.5, depth));
}
float seaInSun() { return min(sun.y * 1.05, 1.); }
