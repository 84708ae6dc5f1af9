// Pass 0 finds the lines in the picture of normals and distances. Red: how strong the line is. Green: how far the surface
// faces up. Blue: 1 on the road. Alpha: how much of the look is left here. Pass 3 adds the lines to what the bloom reads.
#vertex
out vec2 uv;
void main() {
  uv = vertexPosition.xy;
  gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}

#fragment
uniform sampler2D _MainTex;
uniform vec4 _Blend, _BackgroundValues, _LineColorA, _LineColorB, _PixelSize;
uniform float _Transition, _TransitionSoftness, _LinesLife, _BackgroundGridScale, _GridLight;
in vec2 uv;

#if PASS == 0
// Meridians and parallels on the sky.
float SkyGrid(vec3 way) {
  vec2 place = vec2(atan(way.x, way.z), asin(way.y)) * _BackgroundGridScale;
  vec2 line = 1.0 - min(abs(fract(place + 0.5) - 0.5) / min(fwidth(place), 0.1), 1.0);
  return max(line.x, line.y) * _GridLight * 0.4;
}

void main() {
  vec4 here = texture(_MainTex, uv);
  vec3 change = abs(textureOffset(_MainTex, uv, ivec2(1, 0)).rgb - here.rgb) +
                abs(textureOffset(_MainTex, uv, ivec2(0, 1)).rgb - here.rgb);
  float outline = max(smoothstep(0.12, 0.3, change.r + change.g), smoothstep(0.01, 0.02, change.b * _Blend.z / 6.0));
  float road = step(0.5, here.a);
  vec3 way = normalize(viewForward.xyz + viewRight.xyz * (uv.x * 2.0 - 1.0) + viewUp.xyz * (uv.y * 2.0 - 1.0));
  bool isSky = here.b == 0.0;
  float sky = SkyGrid(way);
  float line = min(max(outline * _Blend.y, isSky ? sky : (here.a - road * 0.52) / 0.45), 1.0);
  float far = isSky ? _BackgroundValues.y + (1.0 - way.y) * _BackgroundValues.x : here.b * 64.0;
  float left = (far - _Transition) * _TransitionSoftness + _LinesLife * line;
  fragment = vec4(line, max(here.g * 2.0 - 1.0, 0.0), road, left);
}
#else
void main() {
  vec4 lines = (texture(_MainTex, uv + _PixelSize.xy) + texture(_MainTex, uv - _PixelSize.xy)) * 0.5;
  vec4 glow = _LineColorA + _LineColorB * lines.b;
  fragment = vec4(glow.rgb, lines.r * lines.a * glow.a);
}
#endif
