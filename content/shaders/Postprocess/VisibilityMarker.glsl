// Marks a flare's source in the scene texture. It adds no colour, and raises the alpha above all that a surface writes.
#vertex
#include "Postprocess/quad.glsl"
uniform vec4 zTransform;
out vec2 uv;
void main() {
  uv = vertexUv;
  gl_Position = ClipPosition(vertexPosition.xy);
  gl_Position.z = vertexPosition.z * zTransform.x + zTransform.y;
}

#fragment
uniform sampler2D _MainTex;
uniform vec4 _MarkerAmp;
in vec2 uv;
void main() { fragment = vec4(0.0, 0.0, 0.0, texture(_MainTex, uv).a * _MarkerAmp.a); }
