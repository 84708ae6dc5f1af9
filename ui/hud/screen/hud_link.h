#pragma once

#include <string>

#include "foundation/startup/singletons.h"
#include "race/car/input/car_input.h"
#include "race/upward/race_controls.h"
#include "race/upward/race_hud.h"
#include "race/upward/race_screen_buttons.h"

namespace zr {

class CarController;

// Stands in a race scene and hands what the lower layers ask of the HUD to the screen and its controls, which come and
// go on their own.
class HUDLink : public SingletonDestructible<HUDLink>,
                public RaceHud,
                public RaceControls,
                public RaceScreenButtons {
 public:
  // --- RaceHud ---
  void Show() override;
  void Activate() override;
  void ActivateRpmMinigame() override;
  void ActivateRace() override;
  void DeactivateRaceContent() override;
  void EndRace() override;
  void ShowWaitingForServerMessage() override;
  void ShowOffFocusScreen() override;
  void HideOffFocusScreen(bool atOnce) override;
  void OnGainedFocus() override;
  void SetCollisionFxCar(CarController& car) override;
  std::string RandomHelmet() const override;

  // --- RaceControls ---
  void ShowNitroButton(bool show) override;
  void ShowAccelerationButton(bool show) override;
  void ShowAbilityButton(bool show) override;
  void ShowTurnsAndBrakes(bool show) override;
  void ShowBrakesAccent(bool show) override;
  void ClearAccelerationButton() override;

  // --- RaceScreenButtons ---
  bool CanPress(DriveButton button) const override;
  void Setup(InputType type) override;

  void Init() override;
  void OnBeforeDestroy() override;
};

}  // namespace zr
