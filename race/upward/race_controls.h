#pragma once

#include "foundation/upward.h"

namespace zr {

// The touch controls of the race screen.
class RaceControls {
 public:
  class Absent;
  virtual ~RaceControls() = default;

  virtual void ShowNitroButton(bool show) = 0;
  virtual void ShowAccelerationButton(bool show) = 0;
  virtual void ShowAbilityButton(bool show) = 0;
  virtual void ShowTurnsAndBrakes(bool show) = 0;
  virtual void ShowBrakesAccent(bool show) = 0;  // highlights both brake buttons
  virtual void ClearAccelerationButton() = 0;    // forgets who listens to it
};

class RaceControls::Absent : public RaceControls {
  void ShowNitroButton(bool) override {}
  void ShowAccelerationButton(bool) override {}
  void ShowAbilityButton(bool) override {}
  void ShowTurnsAndBrakes(bool) override {}
  void ShowBrakesAccent(bool) override {}
  void ClearAccelerationButton() override {}
};

}  // namespace zr
