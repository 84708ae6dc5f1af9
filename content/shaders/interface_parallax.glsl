// A picture of the interface that seems to lie behind its own plane: see ParallaxWithShader. Its corners move rather
// than its texture coordinates, which point into an atlas.
#vertex
uniform vec4 _Values;              // the plane's normal, and the picture's depth in heights of the screen
uniform vec4 _GyroCameraPosition;  // heights of the screen, from its middle
out vec2 uv;
out vec4 tint;

void main() {
  uv = vertexUv;
  tint = vertexColor;
  vec3 toCamera = normalize(_GyroCameraPosition.xyz - vec3((vertexPosition.xy - screen.xy * 0.5) / screen.y, 0.0));
  vec2 shift = toCamera.xy * _Values.w / max(abs(dot(toCamera, _Values.xyz)), 0.1);
  gl_Position = vec4((vertexPosition.xy + shift * screen.y) / screen.xy * 2.0 - 1.0, 0.0, 1.0);
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;

void main() { fragment = tint * texture(_MainTex, uv); }
