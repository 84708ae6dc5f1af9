// The interface's pictures, greyed by _GrayscaleAmount. With a tint, its colour shades the picture and the tone the grey.
#vertex
out vec2 uv;
out vec4 tint;

void main() {
  uv = vertexUv;
  tint = vertexColor;
  gl_Position = vec4(vertexPosition.xy / screen.xy * 2.0 - 1.0, 0.0, 1.0);
}
#fragment
uniform float _GrayscaleAmount;
uniform vec4 _Color, _ColorTone;  // alpha 0: none
uniform float _BrightnessAmount;  // 0: as it is
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;

void main() {
  vec4 color = tint * texture(_MainTex, uv);
  color.rgb *= mix(vec3(1.0), _Color.rgb, _Color.a);
  vec3 grey = vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))) * mix(vec3(1.0), _ColorTone.rgb, _ColorTone.a);
  color.rgb = mix(color.rgb, grey, _GrayscaleAmount);
  if (_BrightnessAmount > 0.0) color.rgb *= _BrightnessAmount;
  fragment = color;
}
