#pragma once

#include <functional>
#include <string>

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/hud/screen/off_focus_splash.h"

namespace zr {

class Animator;
class HUDServerErrorMessageBox;
class Label;
class WaitingForServerMessage;

// A race screen for contests: it shows their standings while one runs, and takes on a cinema look during a crash. The
// game's races use HUDScreen instead.
class HUDController : public SimpleScreen<HUDController> {
 public:
  Ref<SceneObject> standingsRoot;
  Ref<Animator> hudStateAnimator;
  std::string hudAnimatorCinematicOutAnimationName = "HUDEnterOutCinemaHide";

  Notification<> onShowHUD;

  void Init() const;
  void ActivateCompetitionStaff(bool active) const { standingsRoot->SetActive(active); }
  void ShowHUD();  // the stack doesn't call it

  void OnStarted() override;
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  bool _isFirstHUDEnabling = true;
  float _hudAnimatorCinematicOutLength = 0;  // seconds
};

// The race screen of the lap-runner mode. It shows crashes by itself; whoever runs that mode calls the rest.
class HUDVantorRunerController : public SimpleScreen<HUDVantorRunerController> {
 public:
  Ref<SceneObject> playerPositionRoot, raceEnd;
  Ref<Animator> hudStateAnimator, finishScreenAnimator;
  Ref<Label> crashByCarLabel, attackerLabel;
  Ref<WaitingForServerMessage> waitingMessage;
  Ref<HUDServerErrorMessageBox> serverErrorMessageBox;
  OffFocusSplash offFocusSplashScreen;
  std::string hudAnimatorCinematicOutAnimationName = "HUDEnterOutCinemaHide";
  std::string destroyedByText = "KNOCKDOWN", jamDestroyedByText = "SANDWICH KNOCKDOWN";
  std::string landingDestroyedByText = "LANDING KNOCKDOWN", abilityCrashedText = "ELIMINATED";
  std::string youCrashedText = "CAR CRASHED", gatorCrashedText = "CROCODILIZED";
  std::string prepositionText = "<color=#FFFFFF>BY <color=#F27821>";

  Notification<> onShowHUD;

  void ShowHUD();  // the stack doesn't call it
  void PlayShowAnimation();
  void PlayHideAnimation(float duration, std::function<void()> onComplete) const;  // at once: it uses neither
  void PlayPauseAnimation();
  void PlayFinishAnimation();
  void ShowEndRaceBanner() const;
  void ShowEndRaceBannerLastStanding() const;
  void DisableEndRaceBanner() const { raceEnd->SetActive(false); }
  void ActivateCrash();
  void DeactivateCrash() const;
  void OnRaceStart() const { ActivateRaceStaff(true); }
  void ActivateRaceStaff(bool active) const { playerPositionRoot->SetActive(active); }
  void ShowWaitingForServerMessage() const;
  void ShowServerErrorMessageBox() const;
  void ShowOffFocusScreen() const { offFocusSplashScreen.Show(); }
  void HideOffFocusScreen(bool atOnce) { offFocusSplashScreen.Hide(*this, atOnce); }
  void OnGainedFocus() { offFocusSplashScreen.OnGainedFocus(*this); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  void OnCrashCameraActivate();
  void OnCrashCameraDeactivate();
  Routine FinishSequence();

  float _hudAnimatorCinematicOutLength = 0;  // seconds
};

}  // namespace zr
