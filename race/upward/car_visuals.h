#pragma once

#include <optional>
#include <vector>

#include "foundation/upward.h"

namespace zr {

class CarController;

// A car's looks, as far as its life in a race changes them.
class CarVisuals {
 public:
  class Absent;
  virtual ~CarVisuals() = default;

  virtual void CreateVfxData(CarController& car) = 0;  // once, when the car is created
  virtual void AddCameraCutRemover(CarController& car) = 0;
  virtual void AddOutlineTo(CarController& car) = 0;
  // None for a car without a visual.
  virtual std::optional<std::vector<int>> PresetIds(const CarController& car) const = 0;
  virtual void ApplyPreset(CarController& car, int presetId) = 0;
  virtual void StartCountdownEffects(CarController& car) = 0;  // switches an existing one on
  virtual void StopBoostEffect(CarController& car) = 0;
  virtual void HideVisual(CarController& car, bool hide) = 0;  // around a respawn on a client
  virtual void PlayFadeOutFor(CarController& car) = 0;
  // Moves running effects out of a car that is removed.
  virtual void ReleaseParticles(CarController& car) = 0;
};

class CarVisuals::Absent : public CarVisuals {
  void CreateVfxData(CarController&) override {}
  void AddCameraCutRemover(CarController&) override {}
  void AddOutlineTo(CarController&) override {}
  std::optional<std::vector<int>> PresetIds(const CarController&) const override { return {}; }
  void ApplyPreset(CarController&, int) override {}
  void StartCountdownEffects(CarController&) override {}
  void StopBoostEffect(CarController&) override {}
  void HideVisual(CarController&, bool) override {}
  void PlayFadeOutFor(CarController&) override {}
  void ReleaseParticles(CarController&) override {}
};

}  // namespace zr
