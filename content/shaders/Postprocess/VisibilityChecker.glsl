// One point for each flare. Green is how visible its source is, eased over time; blue is that times the global factor.
#vertex
uniform sampler2D _MainTex, _PrevVisibilityTex;
uniform vec4 _TexelToTexcoord, _VisibilityPassConst;
uniform float _VisibilityFactor;
flat out vec4 result;

void main() {
  float previous = texture(_PrevVisibilityTex, vertexUv2.xy).g;
  float response = 0.0;
  for (int i = 0; i < 4; ++i) {
    vec2 pixel = vertexUv + 1.5 + vec2(i & 1, i >> 1) * 3.0;
    response += step(0.97, texture(_MainTex, pixel * _TexelToTexcoord.xy).a) * _VisibilityPassConst.w;
  }
  float wanted = clamp(response * _VisibilityPassConst.x + _VisibilityPassConst.y, 0.0, 1.0);
  // Beyond the screen's edge a source stays as it was last seen.
  vec2 source = (vertexUv + 3.0) * _TexelToTexcoord.xy;
  if (source != clamp(source, _TexelToTexcoord.xy * 2.0, 1.0 - _TexelToTexcoord.xy * 2.0)) wanted = previous;
  if (vertexUv == vec2(-2.0)) wanted = 0.0;  // nobody has asked

  float visibility = previous + clamp(wanted - previous, -_VisibilityPassConst.z, _VisibilityPassConst.z);
  result = vec4(0.0, visibility, visibility * _VisibilityFactor, 1.0);
  gl_Position = vec4(vertexPosition, 1.0);
  gl_PointSize = 1.0;
}

#fragment
flat in vec4 result;
void main() { fragment = result; }
