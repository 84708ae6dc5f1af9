// Four wheels in one mesh. A vertex names its wheel in u and its detail in v.
#tag Wireframe
#include "Car/light.glsl"

#vertex
uniform mat4 BatchData[4];
uniform vec4 _WheelRest[4];  // where the wheel lies in the mesh; w is -1 for one that is turned round
uniform vec4 _CarPaintConstants[2], _CarPaintConstants2[2];
flat out vec3 color;

void main() {
  int wheel = int(vertexUv.x + 0.5), detail = int(vertexUv.y + 0.5);
  mat4 pose = BatchData[wheel];
  vec4 rest = _WheelRest[wheel];
  vec3 flip = vec3(rest.w, 1.0, rest.w);
  PassOn((pose * vec4((vertexPosition - rest.xyz) * flip, 1.0)).xyz, mat3(pose) * (vertexNormal * flip),
         _CarPaintConstants[detail], _CarPaintConstants2[detail].x);
  color = vertexColor.rgb;
}

#fragment
flat in vec3 color;

void main() {
  vec3 n = normalize(normal), toEye = normalize(eye.xyz - world);
  Finish(Lit(color, vec3(0.0), n, toEye, 1.0).rgb, 0.0, 1.0, n, toEye);
}
