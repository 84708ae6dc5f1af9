// Takes a picture over as it is.
#vertex
out vec2 uv;
void main() {
  uv = vertexUv;
  gl_Position = vec4(vertexPosition.xy * 2.0 - 1.0, 0.0, 1.0);
}

#fragment
uniform sampler2D _MainTex;
in vec2 uv;
void main() { fragment = texture(_MainTex, uv); }
