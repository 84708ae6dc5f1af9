// Puts a view on the screen. Wave and wobbling move the places at which the corners of a fine grid read the picture.
// Pass 0 does all at once. Pass 1 only colours and smooths, at the scene's own size, and pass 2 puts that on the screen.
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
#if PASS == 1
  uv = point;
  gl_Position = ClipPosition(point);
#endif
}

#fragment
#include "edges.glsl"
#include "Postprocess/grade.glsl"
in vec2 uv;

void main() {
#if PASS == 2
  fragment = texture(_MainTex, uv);
#elif defined(HDR)
  const float reach = PASS == 1 ? 2.0 : 6.0;  // scaled up, names over the cars would be smeared by more
  fragment = vec4(Graded(SmoothEdges(_MainTex, uv, reach), uv), 1.0);
#else
  fragment = vec4(Graded(texture(_MainTex, uv).rgb, uv), 1.0);
#endif
}
