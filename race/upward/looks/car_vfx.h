/*
 * Lets race code show effects on a car without knowing the class that draws them. Lasting states
 * such as shield, boost, ghost mode and dissolve are switched with a flag, while moments such as a
 * mine explosion have a call of their own. The nested Absent fills the whole interface with empty
 * bodies and negative answers.
 */
#pragma once

#include "foundation/upward.h"
#include "platform/maths/maths.h"

namespace zr {

class CarController;

// What power-ups and abilities show on a car, answered by the manager of the car effects.
class CarVfx {
 public:
  virtual ~CarVfx() = default;
  virtual void SetShieldActive(CarController& car, bool on) = 0;
  virtual void SetBoostActive(CarController& car, bool on) = 0;
  virtual void ActivateNitroCollect(CarController& car) = 0;
  virtual void ShowNitroMinigame(CarController& car) = 0;

  virtual void ActivateSpeedUpZone(CarController& car) = 0;  // prolongs it when it shows already
  virtual bool HaveLightningChargeVfx(const CarController& car) const = 0;
  virtual void ActivateLightningCharge(CarController& car) = 0;
  virtual void ActivateLightningMiss(CarController& car) = 0;
  virtual bool HaveLightningBoltVfx(const CarController& car) const = 0;
  virtual void ActivateLightningBolt(CarController& car) = 0;
  // Takes a position and a rotation instead of a car, for a bolt that is tied to none.
  virtual void ActivateLightningBolt(const Vec3& position, const Quat& rotation) = 0;

  virtual void ActivateMineDrop(CarController& car) = 0;
  virtual void ActivateMineExplosion(CarController& car) = 0;
  virtual void SetGhostModeActive(CarController& car, bool on, float seconds) = 0;
  virtual void SetDissolveActive(CarController& car, bool on) = 0;

  // Only declared here, because it derives from CarVfx, which must be complete before Absent can
  // be defined.
  class Absent;
};

class CarVfx::Absent : public CarVfx {
 public:
  void SetShieldActive(CarController&, bool) override {}
  void SetBoostActive(CarController&, bool) override {}
  void ActivateNitroCollect(CarController&) override {}
  void ShowNitroMinigame(CarController&) override {}
  void ActivateSpeedUpZone(CarController&) override {}
  // Stays false even right after ActivateLightningCharge, so a caller must not wait for it to turn
  // true.
  bool HaveLightningChargeVfx(const CarController&) const override { return false; }
  void ActivateLightningCharge(CarController&) override {}
  void ActivateLightningMiss(CarController&) override {}
  bool HaveLightningBoltVfx(const CarController&) const override { return false; }
  void ActivateLightningBolt(CarController&) override {}
  void ActivateLightningBolt(const Vec3&, const Quat&) override {}
  void ActivateMineDrop(CarController&) override {}
  void ActivateMineExplosion(CarController&) override {}
  void SetGhostModeActive(CarController&, bool, float) override {}
  void SetDissolveActive(CarController&, bool) override {}
};

}  // namespace zr
