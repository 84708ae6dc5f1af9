// The net of light under a water surface. Pass 0 lays three drifting copies of a pattern over each other; pass 1 keeps
// what is darker than its neighbours, which leaves thin bright lines.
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

void main() {
#if PASS == 0
  fragment = (At(_UvShifts.xy) + At(_UvShifts.zw) + At(_UvShifts2.xy)) / 3.0;
#else
  vec2 aside = vec2(_Offset, 0.0);
  fragment = (At(aside) + At(-aside) + At(aside.yx) + At(-aside.yx)) * _HighPassVals.x + At(vec2(0.0)) * _HighPassVals.y +
             _HighPassVals.z;
#endif
}
