// Blurs sideways.
#include "Postprocess/gauss.glsl"
#vertex
uniform vec4 vtxPreTransform;  // the part of the target that is drawn
out vec2 uv;
void main() {
  uv = vertexPosition.xy;
  gl_Position = ClipPosition(Transformed(uv, vtxPreTransform));
}

#fragment
in vec2 uv;
void main() { fragment = Blurred(uv, vec2(1.0, 0.0)); }
