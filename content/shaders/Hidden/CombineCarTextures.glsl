// Makes a picture with a clear background of two that were drawn on black (_MainTex) and on white (_MaskTex).
#vertex
out vec2 uv;
void main() {
  uv = vertexUv;
  gl_Position = vec4(vertexPosition.xy * 2.0 - 1.0, 0.0, 1.0);
}

#fragment
uniform sampler2D _MainTex, _MaskTex;
in vec2 uv;
void main() {
  vec3 onBlack = texture(_MainTex, uv).rgb, onWhite = texture(_MaskTex, uv).rgb;
  float coverage = clamp(1.0 - dot(onWhite - onBlack, vec3(1.0 / 3.0)), 0.0, 1.0);
  fragment = vec4(onBlack / max(coverage, 0.004), coverage);
}
