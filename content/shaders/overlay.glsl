// Flat parts of the interface; positions are pixels.
#vertex
out vec2 uv;
out vec4 tint;

void main() {
  uv = vertexUv;
  tint = vertexColor;
  gl_Position = vec4(vertexPosition.xy / screen.xy * 2.0 - 1.0, 0.0, 1.0);
}
#fragment
uniform vec4 _Color;
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;

void main() { fragment = _Color * tint * texture(_MainTex, uv); }
