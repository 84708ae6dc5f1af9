// One point for each flare element: its colour times the visibility of its source.
#vertex
uniform sampler2D _MainTex;
flat out vec4 result;
void main() {
  float visibility = vertexUv.x < 0.0 ? 0.0 : texture(_MainTex, vertexUv).b;
  result = vec4(vertexColor.rgb * vertexColor.a * visibility, 1.0);
  gl_Position = vec4(vertexPosition, 1.0);
  gl_PointSize = 1.0;
}

#fragment
flat in vec4 result;
void main() { fragment = result; }
