// Puts a view on the screen. Wave and wobbling move the places at which the corners of a fine grid read the picture.
#vertex
#include "Postprocess/view.glsl"
uniform vec4 DistortionWaveCenter, DistortionWaveParams, WobblingParams;
uniform float AspectRatio;
out vec2 uv;

void main() {
  vec2 point = vertexPosition.xy, toSquare = vec2(AspectRatio, 1.0);
  vec2 way = (point * 2.0 - 1.0 - DistortionWaveCenter.xy) * toSquare;
  float far = length(way);
  float inWave = clamp(far * DistortionWaveParams.y + DistortionWaveParams.z, -1.0, 1.0);
  vec2 shift = way / (far + 0.05) / toSquare * sin(inWave * 3.14159) * DistortionWaveParams.x;
  shift += sin(point.yx * WobblingParams.x + eye.w * WobblingParams.y) * WobblingParams.z;
  uv = point + shift * min(min(point, 1.0 - point) * 10.0, 1.0);  // the edges stay, for there is nothing beyond them
  gl_Position = OnScreen(point);
}

#fragment
#include "edges.glsl"
#include "Postprocess/grade.glsl"
in vec2 uv;

void main() {
#ifdef HDR
  fragment = vec4(Graded(SmoothEdges(_MainTex, uv), uv), 1.0);
#else
  fragment = vec4(Graded(texture(_MainTex, uv).rgb, uv), 1.0);
#endif
}
