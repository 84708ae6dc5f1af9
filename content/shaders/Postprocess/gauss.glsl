// A bell curve over nine texels along `direction`, from five samples that lie between them.
#include "Postprocess/quad.glsl"
uniform sampler2D _MainTex;
uniform vec4 _TexelSize, uvTransform;

vec4 Tap(vec2 uv) { return texture(_MainTex, Within(uv, _TexelSize.xy, uvTransform)); }

vec4 Blurred(vec2 uv, vec2 direction) {
  vec2 texel = direction * _TexelSize.xy;
  return Tap(uv) * 0.227 + (Tap(uv + texel * 1.385) + Tap(uv - texel * 1.385)) * 0.316 +
         (Tap(uv + texel * 3.231) + Tap(uv - texel * 3.231)) * 0.0705;
}
