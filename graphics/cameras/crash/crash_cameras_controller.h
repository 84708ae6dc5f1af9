#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/maths/curve.h"
#include "race/upward/looks/crash_cameras.h"

namespace zr {

class CrashCameraAbstract;

// Shows the end of the player's car: it cuts to one of the crash cameras among its children, slows the game down and
// switches to the post-processor with the crash look. The slow motion runs its course even after Deactivate.
class CrashCamerasController : public SingletonDestructible<CrashCamerasController>, public CrashCameras {
 public:
  Ref<CarController> victim, attacker;  // of the last activation

  bool IsActive() const override;
  void Activate(CarController& player, Ref<CarController> opponent) override;
  void Deactivate() override;
  void DelayBeforePlayerRespawnBegin(float seconds) override;
  Ref<CrashCameraAbstract> SelectCamera(const CarController& player, Ref<CarController> opponent) const;
  float AnimationDuration() const { return _slomoDuration; }

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  float _slomoDuration = 1;  // real seconds
  Curve _slomoTimeScale;     // over 0..1 of that

  std::vector<Ref<CrashCameraAbstract>> _crashCameras;
  Ref<CrashCameraAbstract> _activeCamera;
  Ref<Camera> _coveredCamera;  // the race's, which needn't draw meanwhile
};

}  // namespace zr
