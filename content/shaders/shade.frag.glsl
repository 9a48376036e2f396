// Shadows of clouds: white where the sun shines. They are laid over the finished picture, so they are light and cool.
in vec4 vColour;
in vec2 vUv;
out vec4 colour;
uniform sampler2D _MainTex;
void main() { colour = vec4(mix(vec3(.62, .68, .82), vec3(1.), texture(_MainTex, vUv).r), vColour.a); }
