// From the scene and what lies over it to the colour on the screen.
uniform sampler2D _MainTex, _PreComposeTex;
uniform vec4 colorizeConst, _HDRConst;

vec3 Graded(vec3 scene, vec2 uv) {
  vec4 over = texture(_PreComposeTex, uv);
#ifdef HDR
  vec3 color = scene * over.a + over.rgb * 2.0;
  color = _HDRConst.z / (1.0 + exp(color * _HDRConst.x + _HDRConst.y)) + _HDRConst.w;
#else
  vec3 color = scene * over.a + over.rgb;
#endif
  return color * colorizeConst.w + dot(color, vec3(0.3, 0.59, 0.11)) * colorizeConst.rgb;
}
