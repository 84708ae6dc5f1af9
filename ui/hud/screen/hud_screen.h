#pragma once

#include <string>

#include "platform/scene/object.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/hud/screen/hud_content.h"
#include "ui/hud/screen/off_focus_splash.h"

namespace zr {

class Button;
class CarController;
class HUDRaceIntro;

// The screen of a running race, and the one door through which the rest of the game switches the HUD; lower layers come
// through HUDLink. The operations do nothing while there is no such screen, as on the race server.
class HUDScreen : public SimpleScreen<HUDScreen> {
 public:
  HUDContent content;
  OffFocusSplash offFocusSplashScreen;

  static Ref<HUDScreen> Instance() { return _instance; }  // the one that was created last
  static Ref<HUDRaceIntro> RaceIntro();

  // --- through the race ---
  static void Activate();             // lets it take touches
  static void ActivateRpmMinigame();  // the countdown, with the launch gauge and the accelerator
  static void ActivateRace();         // the widgets of the race's mode and goal
  static void DeactivateRaceContent();
  static void EndRace();  // after this, crashes and respawns no longer switch the HUD

  // Refused on a race server's client, and while the player has no living car.
  static void Pause(bool state);
  static bool IsPause() { return _instance && _instance->_isPause; }

  // --- waiting ---
  static void ShowWaitingForServerMessage();
  static void ShowWaitingForPlayersMessage();
  static void HideWaitingMessage();
  static void ShowOffFocusScreen();
  static void HideOffFocusScreen(bool atOnce);
  static void OnGainedFocus();

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  static void ShowWaitingMessage(const std::string& key);
  static void ShowDrivingControls();
  static void HideControls();
  void ReleaseListeners();
  void CrashCameraOnActivate() { DeactivateRaceContent(); }
  void OnAttachParticipant(CarController& car, bool pitStop);

  static inline Ref<HUDScreen> _instance;
  bool _isPause = false;
};

// Tells of a server error in a race, and leads back to the garage.
class HUDServerErrorMessageBox : public Component {
 public:
  Ref<Button> continueBtn;

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnContinue();
};

}  // namespace zr
