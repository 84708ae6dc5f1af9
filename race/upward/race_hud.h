#pragma once

#include <string>

#include "foundation/upward.h"

namespace zr {

class CarController;

// The screen that the player sees during a race. HUDScreen describes the operations.
class RaceHud {
 public:
  class Absent;
  virtual ~RaceHud() = default;
  virtual void Show() = 0;
  virtual void Activate() = 0;  // lets it take touches
  virtual void ActivateRpmMinigame() = 0;
  virtual void ActivateRace() = 0;
  virtual void DeactivateRaceContent() = 0;
  virtual void EndRace() = 0;  // hides its content and the controls, and shows the banner
  virtual void ShowWaitingForServerMessage() = 0;
  virtual void ShowOffFocusScreen() = 0;
  virtual void HideOffFocusScreen(bool atOnce) = 0;
  virtual void OnGainedFocus() = 0;
  // The player's, after it was spawned or identified anew.
  virtual void SetCollisionFxCar(CarController& car) = 0;
  virtual std::string RandomHelmet() const = 0;  // an icon id for a bot
};

class RaceHud::Absent : public RaceHud {
  void Show() override {}
  void Activate() override {}
  void ActivateRpmMinigame() override {}
  void ActivateRace() override {}
  void DeactivateRaceContent() override {}
  void EndRace() override {}
  void ShowWaitingForServerMessage() override {}
  void ShowOffFocusScreen() override {}
  void HideOffFocusScreen(bool) override {}
  void OnGainedFocus() override {}
  void SetCollisionFxCar(CarController&) override {}
  std::string RandomHelmet() const override { return {}; }
};

}  // namespace zr
