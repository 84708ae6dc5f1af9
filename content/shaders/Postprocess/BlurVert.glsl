// Blurs upwards.
#include "Postprocess/gauss.glsl"
#vertex
out vec2 uv;
void main() {
  uv = vertexPosition.xy;
  gl_Position = ClipPosition(uv);
}

#fragment
in vec2 uv;
void main() { fragment = Blurred(uv, vec2(0.0, 1.0)); }
