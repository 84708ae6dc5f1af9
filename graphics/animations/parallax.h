#pragma once

#include <memory>

#include "platform/scene/object.h"

// Depth for flat layers of the interface: each is shifted as if it lay behind the screen and were seen from a camera in
// front of it.

namespace zr {

class AnchoredRect;
class Material;
class Shader;

// Places that camera, and turns the gyroscope into a small tilt. A scene has one.
class ParallaxController : public Component {
 public:
  struct View {
    Quat rotation;
    Vec2 eulerAngles;           // degrees of the tilt
    Vec3 canvasCameraPosition;  // pixels from the middle of the screen
  };

  Vec2 intencity{1, 1};     // of the gyroscope's rate
  Vec2 range{5, 5};         // degrees
  float cameraDepth = 1;    // heights of the screen
  float mainRotations = 0;  // only stored
  Vec3 relativePosition;    // around which cards tilt

  static Ref<ParallaxController> Instance() { return _instance; }
  static const View& CurrentView();
  static Vec3 TransformCardPosition(const Vec3& position);
  static Quat TransformCardRotation(const Quat& rotation) { return CurrentView().rotation * rotation; }

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  static inline Ref<ParallaxController> _instance;
};

// Shifts its element by its depth. At its start it wraps the element in a parent that takes its place in the layout.
class Parallax : public Component {
 public:
  float depth = 0;  // behind the screen, in the layer's units

  static void Copy(const AnchoredRect& from, AnchoredRect& to);
  static void InitializeDefault(AnchoredRect& rectangle);

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<AnchoredRect> _child;
};

// Gives the image on its object a material of its own, and hands that the normal of its plane and its depth.
class ParallaxWithShader : public Component {
 public:
  std::shared_ptr<Shader> shader;
  float depth = 0;

  static Vec3 GetNormal(AnchoredRect& rectangle);

  void OnStarted() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Material> _material;
};

}  // namespace zr
