// Reduces the scene to a quarter and takes its alpha apart: the first target gets the depth in its alpha, the second the
// glow. What is very bright glows too.
#include "Postprocess/quad.glsl"
#vertex
out vec2 uv;
void main() {
  uv = vertexPosition.xy;
  gl_Position = ClipPosition(uv);
}

#fragment
uniform sampler2D _MainTex;
uniform vec4 _TexelSize, _LuminanceConst;
layout(location = 1) out vec4 withEmission;
in vec2 uv;

void main() {
  vec3 color = vec3(0.0);
  float depth = 1.0, glow = 0.0;
  for (int i = 0; i < 4; ++i) {
    vec2 place = uv + vec2(i & 1, i >> 1) * 2.0 * _TexelSize.xy - _TexelSize.xy;
    color += texture(_MainTex, place).rgb * 0.25;
    // Packed values must not be blended with their neighbours.
    float data = texelFetch(_MainTex, ivec2(place / _TexelSize.xy - 0.5), 0).a;
    float band = floor(data / _HighBufferInteractionConstants.y + 0.01);
    depth = min(depth, band / _HighBufferInteractionConstants.x);
    glow += min((data - band * _LowBufferInteractionConstants.z) * _LowBufferInteractionConstants.y, 1.0) * 0.25;
  }
  fragment = vec4(color, depth);
  withEmission = vec4(color, glow + 0.2 * smoothstep(0.85, 1.0, dot(color, _LuminanceConst.rgb)));
}
