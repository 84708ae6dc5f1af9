// For pictures that cameras draw straight to the screen.
#vertex
out vec2 uv;
void main() {
  vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
  uv = corner * 0.5 + 0.5;
  gl_Position = vec4(corner, 0.0, 1.0);
}

#fragment
#include "edges.glsl"
uniform sampler2D _MainTex;
in vec2 uv;
void main() { fragment = vec4(SmoothEdges(_MainTex, uv, 6.0), 1.0); }
