// Cloud shadows, white where the sun shines. They multiply the graded frame, so they are kept light and bluish.
in vec4 vColour;
in vec2 vUv;
out vec4 colour;
uniform sampler2D _MainTex;
void main() { colour = vec4(mix(vec3(.62, .68, .82), vec3(1.), texture(_MainTex, vUv).r), vColour.a); }
