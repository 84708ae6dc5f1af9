/*
 * Gives flat layers depth by the tilt of the device and a virtual camera. The controller adds up
 * the gyroscope's rate each frame and publishes rotation and camera position in the world's shared
 * View. Parallax reads the camera from there to shift its element, and cards take the rotation
 * through the static transforms. ParallaxWithShader leaves the effect to its shader and only feeds
 * it values.
 */
#include "graphics/animations/parallax.h"

#include "foundation/objects/canvas_extensions.h"
#include "platform/canvas/graphic.h"
#include "platform/core/log.h"
#include "platform/drawing/material.h"
#include "platform/drawing/shader.h"
#include "platform/input/gyroscope.h"
#include "platform/input/input.h"

namespace zr {

template struct Registered<ParallaxController>;
template struct Registered<Parallax>;
template struct Registered<ParallaxWithShader>;

const ParallaxController::View& ParallaxController::CurrentView() { return WorldState<View>(); }

Vec3 ParallaxController::TransformCardPosition(const Vec3& position) {
  // Moves the pivot to the origin, rotates and moves back, so a card at `relativePosition` stays
  // in place. It needs a controller that has started.
  return CurrentView().rotation * (position - _instance->relativePosition) + _instance->relativePosition;
}

void ParallaxController::OnStarted() {
  Gyroscope::Current().enabled = true;
  if (_instance) LogError("there should be only one ParallaxController\nclick to select");
  // A second controller is reported but still takes over, so cards then tilt around its pivot.
  _instance = this;
}

void ParallaxController::OnFrame() {
  static const ShaderId gyroCameraPosition("_GyroCameraPosition");
  View& view = WorldState<View>();
  const Vec3 rate = Gyroscope::Current().rotationRate;
  // The tilt accumulates from frame to frame and stops at the range: with the defaults, 4.8
  // degrees and a rate of 0.5 give 5, not 5.3.
  view.eulerAngles = {Clamp(view.eulerAngles.x + rate.x * intencity.x, -range.x, range.x),
                      Clamp(view.eulerAngles.y + rate.y * intencity.y, -range.y, range.y)};
  view.rotation = Quat::Euler(view.eulerAngles.x, view.eulerAngles.y, 0);
  // Pixels for the layers, while the shaders below get the depth in screen heights. On a screen
  // 1080 high, a depth of 1 becomes 1080.
  view.canvasCameraPosition = {0, 0, cameraDepth * float(Screen::Height())};
  Shader::Globals().Set(gyroCameraPosition, Vec4{0, 0, cameraDepth, 0});
}

void ParallaxController::Describe(FieldTable& table) {
  using T = ParallaxController;
  table.Field("intencity", &T::intencity).Field("range", &T::range).Field("cameraDepth", &T::cameraDepth);
  table.Field("mainRotations", &T::mainRotations).Field("relativePosition", &T::relativePosition);
}

void Parallax::Copy(const AnchoredRect& from, AnchoredRect& to) { CopyFrom(to, from); }

void Parallax::InitializeDefault(AnchoredRect& rectangle) {
  rectangle.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  rectangle.pivot = {0.5f, 0.5f};
  rectangle.sizeDelta = {100, 100};
  rectangle.anchoredPosition = {};
}

void Parallax::OnStarted() {
  _child = Get<AnchoredRect>();
  SceneObject& wrapper = SceneObject::Create(Name(), Object().Parent());
  wrapper.SetSiblingIndex(Object().SiblingIndex());
  // The layout must be copied before InitializeDefault overwrites it. Afterwards the wrapper holds
  // the place and the element just fills it, free to be shifted.
  Copy(*_child, wrapper.Add<AnchoredRect>());
  Object().SetParent(wrapper, false);
  InitializeDefault(*_child);
  _child->Stretch();
}

// The shift is measured at the wrapper, which stands still; at the element it would feed on itself.
void Parallax::OnFrame() {
  const SceneObject& wrapper = *Object().Parent();
  const Vec3 forward = wrapper.Forward();
  const Vec3 toCamera =
      Normalized(ParallaxController::CurrentView().canvasCameraPosition - wrapper.Position());
  const float facing = Dot(forward, toCamera);
  // Seen exactly edge-on, the division below would be by zero, so the element keeps its last
  // shift.
  if (facing == 0) return;
  // Dividing by `facing` makes both terms equally deep along `forward`, so their difference lies
  // in the layer's plane. With forward (0, 0, 1), toCamera (0.6, 0, 0.8) and depth 10, it is (0,
  // 0, 10) - (7.5, 0, 10) = (-7.5, 0, 0).
  const Vec3 offset = forward * depth - toCamera * (depth / facing);
  _child->anchoredPosition = {offset.x, offset.y};
}

void Parallax::Describe(FieldTable& table) { table.Field("depth", &Parallax::depth); }

Vec3 ParallaxWithShader::GetNormal(AnchoredRect& rectangle) {
  const std::array<Vec3, 4> corners = rectangle.WorldCorners();
  // Two edges that meet at corner 1 span the plane, and their cross product is perpendicular to
  // it.
  return Normalized(Cross(corners[0] - corners[1], corners[2] - corners[1]));
}

void ParallaxWithShader::OnStarted() {
  _material = Material::ForScreen(shader, Material::Blend::Alpha);
  Get<Image>()->material = _material;
}

void ParallaxWithShader::OnLateFrame() {
  static const ShaderId values("_Values");
  const Vec3 normal = GetNormal(*Get<AnchoredRect>());
  // The normal is taken anew each frame because the rectangle may have turned; the depth travels
  // in the fourth component.
  _material->Set(values, Vec4{normal.x, normal.y, normal.z, depth});
}

void ParallaxWithShader::Describe(FieldTable& table) {
  table.Field("shader", &ParallaxWithShader::shader).Field("depth", &ParallaxWithShader::depth);
}

}  // namespace zr
