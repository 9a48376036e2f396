#include "precision.glsl"
in vec3 vColour;
in vec2 vUv;
out vec4 colour;
void main() {
  float q = max(1. - dot(vUv, vUv), 0.);
  colour = vec4(min(vColour, 1.) * (q * q * q), 1.);
}
