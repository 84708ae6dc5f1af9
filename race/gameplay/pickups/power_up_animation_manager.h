#pragma once

#include "foundation/startup/singletons.h"

namespace zr {

// Turns all pick-ups about their vertical axis in step with each other. Only those that the attached camera can see
// are touched; the others keep the rotation they had.
class PowerUpAnimationManager : public SingletonDestructible<PowerUpAnimationManager> {
 public:
  float rotationSpeed = 0.5f;   // turns per second
  float cullingDistance = 100;  // metres of depth
  float cullingViewX = 1.1f;    // 1 is the edge of the view

  void AttachCamera(Camera& camera) { AttachCamera(camera, cullingDistance); }
  void AttachCamera(Camera& camera, float customCullingDistance);
  void DetachCamera() { _camera = {}; }

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Camera> _camera;
  float _activeCullingDistance = 0;
  float _phase = 0;  // turns, 0..1
};

// Attaches the camera on its object whenever that is switched on: after a crash the chase camera takes over again.
class CameraPowerUpAnimationManagerAttacher : public Component {
 public:
  bool useOverrideCulling = false;
  float overrideCullingDistance = 0;  // metres

  void OnEnabled() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
