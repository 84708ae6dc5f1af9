// Flakes that fall through a cube around the camera, stretched along their way over the screen: see Snowflakes.
#vertex
uniform vec4 _Color, _SnowFlakesAddIn, _SnowFlakesMaddOut, _SnowFlakesSize, _TurbulenceVals, _FallingDerivative, _DoFVals;
uniform mat4 _SnowFlakesCamDerivativeMtx;
uniform float _MotionBlur, _Density;
out vec2 uv;
out vec4 tint;

void main() {
  vec3 inCube = fract(vertexPosition + _SnowFlakesAddIn.xyz);
  vec3 head = inCube * _SnowFlakesMaddOut.w + _SnowFlakesMaddOut.xyz, streak = vec3(0.0);
#ifdef _TURBULENCE
  vec2 phase = _TurbulenceVals.x * vertexUv2.xy + vertexPosition.zx * 40.0;
  head.xz += sin(phase) * _TurbulenceVals.y;
  streak.xz = cos(phase) * _TurbulenceVals.z;
#endif
  vec3 tail = mix(head, (_SnowFlakesCamDerivativeMtx * vec4(head, 1.0)).xyz, _MotionBlur);
#ifdef _SELF_MOTION_BLUR
  tail += streak + _FallingDerivative.xyz * _SnowFlakesMaddOut.w;
#endif
  vec4 from = worldToClip * vec4(tail, 1.0), to = worldToClip * vec4(head, 1.0);
  vec2 along = normalize((to.xy / to.w - from.xy / from.w) / _SnowFlakesSize.xy + vec2(1e-5, 0.0));
  vec2 corner = along * vertexUv.x + vec2(-along.y, along.x) * vertexUv.y;

  // Flakes fade out at the cube's faces, and right before the lens.
  vec3 rim = min(inCube, 1.0 - inCube);
  tint = _Color * vertexColor;
  tint.a *= clamp(min(rim.x, min(rim.y, rim.z)) * 12.0, 0.0, 1.0) * clamp(to.w * 0.5 - 0.5, 0.0, 1.0);
#ifdef _DOF
  float blur = 1.0 + clamp(-(to.w * _DoFVals.x + _DoFVals.y) * 0.2, 0.0, 1.0);
  corner *= blur;
  tint.a /= blur;
#endif
  uv = sign(vertexUv) * 0.5 + 0.5;
  gl_Position = mix(from, to, vertexUvZw.x);
  gl_Position.xy += corner * _SnowFlakesSize.xy;
  // A cut from one camera to the next would draw streaks over the whole picture.
  if (vertexUv2.x - 0.5 > _Density || min(from.w, to.w) < 1.0 || distance(head, tail) > 4.0) gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
}
#fragment
uniform sampler2D _MainTex;
uniform float _MipBias;
in vec2 uv;
in vec4 tint;

void main() { fragment = tint * texture(_MainTex, uv, _MipBias); }
