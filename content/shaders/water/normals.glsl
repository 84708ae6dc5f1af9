// The slopes of the waves' height map, east in red and north in green.
#vertex
out vec2 uv;

void main() {
  uv = vertexUv;
  gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
#fragment
uniform sampler2D _HeightMap;
uniform float _Step, _HeightScale;
in vec2 uv;

float Height(vec2 shift) { return dot(texture(_HeightMap, uv + shift * _Step).rg, vec2(1.0, 1.0 / 255.0)); }

void main() {
  vec2 slope = vec2(Height(vec2(-1, 0)) - Height(vec2(1, 0)), Height(vec2(0, -1)) - Height(vec2(0, 1))) * _HeightScale;
  fragment = vec4(slope * 0.5 + 0.5, 1.0, 1.0);
}
