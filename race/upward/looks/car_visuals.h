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

  virtual void AddCameraCutRemover(CarController& car) = 0;
  virtual void AddOutlineTo(CarController& car) = 0;
  // None for a car without a visual.
  virtual std::optional<std::vector<int>> PresetIds(const CarController& car) const = 0;
  virtual void ApplyPreset(CarController& car, int presetId) = 0;
  virtual void HideVisual(CarController& car, bool hide) = 0;  // around a respawn on a client
  virtual void ShowWheels(CarController& car, bool show) = 0;
};

class CarVisuals::Absent : public CarVisuals {
  void AddCameraCutRemover(CarController&) override {}
  void AddOutlineTo(CarController&) override {}
  std::optional<std::vector<int>> PresetIds(const CarController&) const override { return {}; }
  void ApplyPreset(CarController&, int) override {}
  void HideVisual(CarController&, bool) override {}
  void ShowWheels(CarController&, bool) override {}
};

}  // namespace zr
