// Where a point of a view lies on the screen, which it may share with another.
#include "Postprocess/quad.glsl"
uniform vec4 preVtxTransformMul, preVtxTransformAdd;

vec4 OnScreen(vec2 point) {
  return ClipPosition(vec2(dot(preVtxTransformMul.xy, point), dot(preVtxTransformMul.zw, point)) + preVtxTransformAdd.xy);
}
