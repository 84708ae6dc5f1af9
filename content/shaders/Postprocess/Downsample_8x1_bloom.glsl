// Brings the bright parts to the bloom's size. Half of the last frame's stays, so that small lights don't flicker.
#include "Postprocess/quad.glsl"
uniform vec4 vtxPreTransform;
#vertex
out vec2 uv;
void main() {
  uv = vertexPosition.xy;
  gl_Position = ClipPosition(Transformed(uv, vtxPreTransform));
}

#fragment
uniform sampler2D _MainTex, prevBrightPass;
uniform vec4 _TexelSize, uvTransform;
in vec2 uv;

void main() {
  vec2 texel = vec2(1.0, 2.0) / vec2(textureSize(_MainTex, 0)), aside = vec2(_TexelSize.x, 0.0);
  vec3 bright = texture(_MainTex, Within(uv - aside, texel, uvTransform)).rgb +
                texture(_MainTex, Within(uv + aside, texel, uvTransform)).rgb;
  vec3 previous = texture(prevBrightPass, Transformed(uv, vtxPreTransform)).rgb;
  fragment = vec4(bright * 0.25 + previous * 0.5 - 0.002, 1.0);  // the constant lets the last of it die out
}
