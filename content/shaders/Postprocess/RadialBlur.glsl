// The fine steps of the speed blur, between those that the pre-compose takes. The alpha is the blur's strength.
#include "Postprocess/quad.glsl"
#include "Postprocess/radial.glsl"
#vertex
out vec2 uv;
void main() {
  uv = vertexPosition.xy;
  gl_Position = ClipPosition(uv);
}

#fragment
uniform sampler2D _MainTex;
in vec2 uv;

void main() {
  vec4 here = texture(_MainTex, uv);
  vec2 stride = BlurWay(uv) / 28.0;
  vec4 sum = vec4(here.rgb, 1.0) * (here.a + 0.001);
  for (int i = 1; i < 4; ++i) {
    vec4 there = texture(_MainTex, uv + stride * float(i));
    sum += vec4(there.rgb, 1.0) * there.a;  // cars must not smear into the road
  }
  fragment = vec4(sum.rgb / sum.a, BlurMask(uv, here.a));
}
