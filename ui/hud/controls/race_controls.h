#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/canvas/pointer.h"
#include "platform/scene/object.h"
#include "race/car/input/car_input.h"
#include "race/upward/race_screen_buttons.h"

namespace zr {

class HUDAbilityButtonV2;
class HUDAcceleationButton;
class HUDBrakeButton;
class HUDNitroButton;
class HUDTurnButton;
class Image;

// The touch controls of one control scheme. Any of them may be left out.
class HUDRaceControls : public Component {
 public:
  Ref<HUDTurnButton> buttonTurnLeft, buttonTurnRight;
  Ref<HUDNitroButton> buttonNitro;
  Ref<HUDBrakeButton> buttonBrake01, buttonBrake02;
  Ref<HUDAcceleationButton> buttonAccelerate;
  Ref<HUDAbilityButtonV2> buttonAbility;

  void ShowAll(bool show) const;  // always hides the ability button
  void ShowNitroButton(bool show) const;
  void ShowAccelerationButton(bool show) const;
  void ShowAbilityButton(bool show) const;
  void ShowTurnsAndBrakes(bool show) const;
  void ShowBrakesAccent(bool show) const;
  bool CanPress(DriveButton button) const;

  static void Describe(FieldTable& table);
};

// Shows the controls of the scheme that the player has chosen.
class HUDInputButtons : public SingletonWhileEnabled<HUDInputButtons> {
 public:
  struct InputCollectUI {
    InputType typeInput = InputType::InputD;
    Ref<HUDRaceControls> ui;
    static void Describe(FieldTable& table);
  };

  std::vector<InputCollectUI> collectionUI;
  float sizeJoyStick = 3;  // centimetres across

  static Ref<HUDRaceControls> RaceControls();  // those that are shown, if any
  static void Setup(InputType type);
  void SetupHUD(InputType type);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<HUDRaceControls> _raceControls;
  InputType _currentInputType = InputType::InputD;
};

// Shows where a held finger came down and where it is now.
class HUDJoyStick : public Component {
 public:
  Ref<Image> bgImage, stickImage;  // anchored at its middle

  void OnLateFrame() override;
  static void Describe(FieldTable& table);
};

// Pauses a race that the player drives alone: by touch, by the back key, and when the player turns to another program.
// Hides itself in every other race.
class HUDPauseButton : public Component, public PointerDownHandler {
 public:
  Ref<SceneObject> canvas;  // what is seen and touched; shown from the start of the race on

  void OnPointerDown(PointerEvent& event) override;
  void OnCreated() override;
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  bool HideIfUnwanted();
  void UpdateCanvas();
  void OnBackKey() const;
  void TogglePause() const;
  void OnFocusChanged(bool hasFocus) const;
};

}  // namespace zr
