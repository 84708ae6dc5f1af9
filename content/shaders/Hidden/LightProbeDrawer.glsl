// A quad that faces the camera, shaded as a ball from `bottom` to `top`.
#vertex
out vec2 place;

void main() {
  place = vertexPosition.xy;
  gl_Position = worldToClip * vec4(WorldPosition(), 1.0);
}

#fragment
uniform vec3 top, bottom, roadUp;
in vec2 place;

void main() {
  float depth = 1.0 - dot(place, place);
  if (depth < 0.0) discard;
  vec3 normal = normalize(viewRight.xyz) * place.x + normalize(viewUp.xyz) * place.y - viewForward.xyz * sqrt(depth);
  fragment = vec4(mix(bottom, top, dot(normal, roadUp) * 0.5 + 0.5), SceneAlpha(eye.xyz, 0.0, _MotionBlurDepthValuesCar));
}
