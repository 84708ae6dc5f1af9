// The final compose for a screen that is cut into slices, with red and blue pulled apart.
#vertex
#include "Postprocess/view.glsl"
out vec4 slice;  // the place in the picture, the colour shift, the brightness
void main() {
  slice = vec4(vertexUv, vertexUvZw);
  gl_Position = OnScreen(vertexPosition.xy);
}

#fragment
#include "Postprocess/grade.glsl"
in vec4 slice;
void main() {
  vec2 uv = slice.xy, apart = vec2(slice.z, 0.0);
  vec3 scene = vec3(texture(_MainTex, uv + apart).r, texture(_MainTex, uv).g, texture(_MainTex, uv - apart).b);
  fragment = vec4(Graded(scene, uv) * slice.w, 1.0);
}
