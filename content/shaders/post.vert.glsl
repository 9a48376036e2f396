// A grid over the whole target: each instance is a row of cells, drawn as a strip. Cloud shadows are soft enough to be
// interpolated between its corners, which is much faster than a texture lookup per pixel in a software rasteriser.
uniform sampler2D _ShadowTex;
uniform vec2 _Cells;  // columns and rows; the last ones may be cut off
out vec2 vUv;
out vec3 vShade;
void main() {
  vec2 corner = vec2(gl_VertexID >> 1, gl_InstanceID + (gl_VertexID & 1));
  vUv = min(corner / _Cells, 1.);
  vUv.y = 1. - vUv.y;
  vShade = textureLod(_ShadowTex, vUv, 0.).rgb;
  gl_Position = vec4(vUv * 2. - 1., 0., 1.);
}
