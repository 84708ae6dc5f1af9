// Reduces a quarter picture to a sixteenth. The lower half of the target takes only what glows, and in pass 0 lets that
// follow the speed blur; the upper half takes the picture as it is.
#include "Postprocess/quad.glsl"
uniform vec4 vtxPreTransform;
#vertex
out vec2 uv;
void main() {
  uv = vertexPosition.xy;
  gl_Position = ClipPosition(Transformed(uv, vtxPreTransform));
}

#fragment
uniform sampler2D _MainTex, _BlurredTex;
uniform vec4 _TexelSize;
in vec2 uv;

void main() {
  vec4 whole = vec4(0.0);
  vec3 glowing = vec3(0.0);
  for (int i = 0; i < 4; ++i) {
    vec4 color = texture(_MainTex, uv + (vec2(i & 1, i >> 1) * 2.0 - 1.0) * _TexelSize.xy);
    whole += color * 0.25;
    glowing += color.rgb * color.rgb * color.a * 0.25;
  }
#if PASS == 0
  vec4 blurred = texture(_BlurredTex, uv);
  glowing = mix(glowing, blurred.rgb * blurred.rgb * whole.a, blurred.a * 0.5);
#endif
  fragment = vtxPreTransform.w > 0.0 ? whole : vec4(glowing * 2.0, 1.0);
}
