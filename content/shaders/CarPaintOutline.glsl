// The back of a body, blown up so that it shows as a line round the car, equally thick at any distance.
#vertex
#include "Car/details.glsl"
uniform float _Thickness;
out vec3 world;

void main() {
  world = Placed(vertexPosition);
  world += Turned(vertexNormal) * _Thickness * clamp(distance(world, eye.xyz), 6.0, 50.0);
  // Set back along the view, so that the body hides the lines round its lamps, mirrors and arches.
  world += normalize(world - eye.xyz) * 0.6;
  gl_Position = worldToClip * vec4(world, 1.0);
}

#fragment
uniform vec4 _OutlineColor;
in vec3 world;

void main() {
#if defined(CAR_DISOLVE) || defined(CAR_GHOST)
  discard;  // it would fill the holes in the body
#endif
  fragment = vec4(_OutlineColor.rgb, SceneAlpha(world, 0.3, _MotionBlurDepthValuesCar));
}
