// Shafts of light. Each ray has its foot in a box that is wrapped around the camera, and turns its width towards it.
#vertex
uniform vec4 _GodraysAddIn, _GodraysMaddOut, _BlinkingVals, _TextureVals, _FadeOutVals, _Color;
uniform vec3 _Direction;
uniform float _RayWidth, _Density;
out vec2 uv;
out vec4 tint;
out float along;

void main() {
  vec2 inBox = fract(vertexPosition.xz + _GodraysAddIn.xz + 0.5);
  vec3 foot = _GodraysMaddOut.xyz + vec3(inBox.x, 0.0, inBox.y) * _GodraysMaddOut.w;
  float far = length(foot.xz - eye.xz);
  vec2 fades = clamp(far * _FadeOutVals.xz + _FadeOutVals.yw, 0.0, 1.0);
  vec2 toSide = min(inBox, 1.0 - inBox);  // a ray is gone when it jumps to the other side of the box
  float blink = 0.6 + 0.4 * sin(eye.w * (_BlinkingVals.y + _BlinkingVals.x * vertexUv2.x) + vertexUv2.x * 40.0);
  float strength = fades.x * fades.y * min(min(toSide.x, toSide.y) * 10.0, 1.0) * blink * _Density;

  along = vertexUv.y;
  uv = vec2(vertexUv.x * _TextureVals.x + eye.w * _TextureVals.y, vertexPosition.y);
  tint = _Color * vertexColor * vec4(1.0, 1.0, 1.0, strength * vertexUvZw.x);
  vec3 side = normalize(cross(_Direction, foot - eye.xyz)) * _RayWidth * 0.5 * vertexUv2.y;
  vec3 world = foot + _Direction * (along * 0.5 + 0.5) + side * vertexUv.x;
  gl_Position = strength > 0.0 ? worldToClip * vec4(world, 1.0) : vec4(0.0);
}

#fragment
uniform sampler2D _MainTex;
uniform float _MipBias;
in vec2 uv;
in vec4 tint;
in float along;
void main() { fragment = vec4(tint.rgb * texture(_MainTex, uv, _MipBias).rgb, tint.a * (1.0 - along * along)); }
