// Gathers what lies over the scene: the final compose shows scene * alpha + colour. Pass 0 has the speed blur, 1 no blur,
// 3 the depth of field; these store half the brightness, so that it can reach twice white. Pass 2 is the simplified one.
#include "Postprocess/quad.glsl"
#include "Postprocess/radial.glsl"
#vertex
out vec2 uv;
void main() {
  uv = vertexPosition.xy;
  gl_Position = ClipPosition(uv);
}

#fragment
uniform sampler2D _MainTex, _BloomTex, _LensTex, _BlurredTex, _DoF_Tex;
uniform vec4 _DoF_TexelSize, uvTransform, radialBlurWeightsConst;
uniform vec4 vignetteIntensityConst, vignetteColor, additiveLayerColor;
uniform float bloomIntensity;
in vec2 uv;

// The blurred picture, and in alpha how much of it shows.
vec4 Blur() {
#if PASS == 0
  vec4 here = texture(_BlurredTex, uv);
  vec2 stride = BlurWay(uv) / 6.0;
  vec4 sum = vec4(here.rgb, 1.0) * (here.a + 0.001) * radialBlurWeightsConst.x;
  for (int i = 1; i < 7; ++i) {
    vec4 there = texture(_BlurredTex, uv + stride * float(i));
    sum += vec4(there.rgb, 1.0) * there.a * radialBlurWeightsConst.y;
  }
  return vec4(sum.rgb / sum.a, here.a);
#elif PASS == 3
  vec4 here = texture(_MainTex, uv);
  float unsharp = min(abs(here.a - 0.5) * 2.0, 1.0);
  vec3 coarse = texture(_DoF_Tex, Within(uv, _DoF_TexelSize.xy * vec2(1.0, 2.0), uvTransform)).rgb;
  return vec4(mix(here.rgb, coarse, unsharp * 0.4), smoothstep(0.1, 0.8, unsharp));
#else
  return vec4(0.0);
#endif
}

void main() {
  vec4 blur = Blur();
  vec4 over = vec4(blur.rgb * blur.a, 1.0 - blur.a);
#if PASS != 2
  over.rgb += texture(_BloomTex, uv).rgb * bloomIntensity * (0.6 + texture(_LensTex, uv).rgb * 0.8);
#endif
  float vignette = clamp(dot(uv - 0.5, uv - 0.5) * vignetteIntensityConst.x + vignetteIntensityConst.y, 0.0, 1.0);
  over *= 1.0 - vignette * vignetteColor.a;
  over.rgb += vignetteColor.rgb * vignette + additiveLayerColor.rgb;
#if PASS != 2
  over.rgb *= 0.5;
#endif
  fragment = over;
}
