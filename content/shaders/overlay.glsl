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
uniform vec4 color;
uniform sampler2D texture0;
in vec2 uv;
in vec4 tint;

void main() { fragment = color * tint * texture(texture0, uv); }
