// Quads on the screen that grow and shrink as a wave passes them: see RandomQuadsController.
#vertex
uniform vec4 _Fade, _Center, _Values, _Direction;
uniform float _T;

void main() {
  vec2 way = vertexPosition.xy - _Center.xy;
  float clock = _T - length(way) * _Values.y - dot(way, _Direction.xy) - vertexColor.r * _Values.x;
  vec2 fade = clamp((clock - _Fade.zw) * _Fade.xy, 0.0, 1.0);
  float size = fade.x * fade.y * clamp(length(vertexPosition.xy) * _Values.z + _Values.w, 0.0, 1.0) * vertexColor.r;
  gl_Position = vec4(vertexPosition.xy + vertexUv * size, -0.999, 1.0);
}
#fragment
uniform vec4 _Color;

void main() { fragment = _Color; }
