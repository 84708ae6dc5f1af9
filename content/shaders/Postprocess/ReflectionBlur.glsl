// Draws a reflection out upwards, as a wet floor does. The vertical blur then fills the gaps between the samples.
#include "Postprocess/quad.glsl"
#vertex
out vec2 uv;
void main() {
  uv = vertexPosition.xy;
  gl_Position = ClipPosition(uv);
}

#fragment
uniform sampler2D _MainTex;
uniform vec4 _TexelSize;
in vec2 uv;
void main() {
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 4; ++i) sum += texture(_MainTex, uv + vec2(0.5, (float(i) - 1.5) * 3.0) * _TexelSize.xy);
  fragment = sum * 0.25;
}
