// The net of light under a water surface. Pass 0 lays three drifting copies of a pattern over each other: it is dark along
// the lines where one of them is of medium brightness. Pass 1 turns these lines bright and sharpens them.
#vertex
out vec2 uv;
void main() {
  uv = vertexUv;
  gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}

#fragment
uniform sampler2D _MainTex;
uniform vec4 _UvShifts, _UvShifts2, _HighPassVals;
uniform float _Offset;
in vec2 uv;

vec4 At(vec2 shift) { return texture(_MainTex, uv + shift); }
vec4 FromMedium(vec2 shift) { return abs(At(shift) * 2.0 - 1.0); }

void main() {
#if PASS == 0
  fragment = min(min(FromMedium(_UvShifts.xy), FromMedium(_UvShifts.zw)), FromMedium(_UvShifts2.xy));
#else
  vec2 aside = vec2(_Offset, 0.0);
  fragment = (At(aside) + At(-aside) + At(aside.yx) + At(-aside.yx)) * _HighPassVals.x + At(vec2(0.0)) * _HighPassVals.y +
             _HighPassVals.z;
#endif
}
