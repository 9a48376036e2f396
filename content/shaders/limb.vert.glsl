// Projects an ellipsoid along the sunlight to an ellipse on the ground.
#include "world.glsl"
layout(location = 0) in vec4 iCentre;  // w: ground height
layout(location = 1) in vec3 iX;       // the ellipsoid's three semi-axes
layout(location = 2) in vec3 iY;
layout(location = 3) in vec3 iZ;
out vec3 vLit, vShadowMap;  // xy: texture coordinates; the two z form the position within the ellipse
vec2 onGround(vec3 v) { return v.xz - sun.xz / sun.y * v.y; }
void main() {
  // The ellipse's axes are the Cholesky factor of the projected axes' covariance.
  vec2 a = onGround(iX), b = onGround(iY), c = onGround(iZ), spread = a * a + b * b + c * c;
  vec2 first = vec2(spread.x, a.x * a.y + b.x * b.y + c.x * c.y) * inversesqrt(spread.x + 1e-8);
  vec2 second = vec2(0., sqrt(max(spread.y - first.y * first.y, 0.)));

  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2. - 1.;
  vec2 position = onGround(iCentre.xyz - vec3(0., iCentre.w, 0.)) + first * corner.x + second * corner.y;
  gl_Position = viewProjection * vec4(position.x, iCentre.w + kShadowLift, position.y, 1.);
  vLit = vec3(bakedGroundUv(position), corner.x);
  vShadowMap = vec3(groundMapUv(position), corner.y);
}
