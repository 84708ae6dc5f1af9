#pragma once

#include "foundation/upward.h"
#include "platform/core/notification.h"

namespace zr {

class CarController;

// The cameras that show the end of the player's car.
class CrashCameras {
 public:
  class Absent;
  virtual ~CrashCameras() = default;

  virtual bool IsActive() const = 0;
  virtual void Activate(CarController& playerCar, Ref<CarController> opponentCar) = 0;
  virtual void Deactivate() = 0;
  virtual void DelayBeforePlayerRespawnBegin(float seconds) = 0;

  // Raised by the provider.
  static inline Notification<> onActivate, onDeactivate;
  static inline Notification<float /*seconds*/> onDelayBeforePlayerRespawnBegin;
};

class CrashCameras::Absent : public CrashCameras {
  bool IsActive() const override { return false; }
  void Activate(CarController&, Ref<CarController>) override {}
  void Deactivate() override {}
  void DelayBeforePlayerRespawnBegin(float) override {}
};

}  // namespace zr
