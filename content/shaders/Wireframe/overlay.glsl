// Lays the lines over the scene. The quad stands at the distance up to which the look has dissolved, so that the depth
// test spares those pixels.
#vertex
#include "Postprocess/quad.glsl"
uniform float _ClosestDepth;
out vec2 uv;
void main() {
  uv = vertexPosition.xy;
  gl_Position = ClipPosition(uv);
  vec4 closest = worldToClip * vec4(eye.xyz + viewForward.xyz * _ClosestDepth, 1.0);
  gl_Position.z = _ClosestDepth > 0.0 ? min(closest.z / closest.w, 1.0) : -1.0;
}

#fragment
uniform sampler2D _MainTex;
uniform vec4 _LineColor, _BackgroundColor, _YNormalColor, _UVShifts;
uniform float _ThresholdForAdditive;
in vec2 uv;

vec4 Lines(vec2 place);

void main() {
  vec4 lines = Lines(uv);
  // The surfaces let the scene through before the lines do, which then only add their light.
  float cover = clamp(lines.a * _ThresholdForAdditive - (_ThresholdForAdditive - 1.0), 0.0, 1.0) * _BackgroundColor.a;
  vec3 surface = _BackgroundColor.rgb + _YNormalColor.rgb * lines.g;
  fragment = vec4(surface * cover + _LineColor.rgb * lines.r * lines.a, cover);
}
