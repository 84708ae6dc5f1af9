#pragma once

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/late_callback.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_result.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/popups/restart_request.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// A screen at the end of a race. There is nothing behind it to go back to, so the device's back key does what its next
// button does; a popup above it gets the key instead.
template <class T>
class RaceResultScreen : public SimpleScreen<T> {
 public:
  void HandleBackPressed(std::function<void()> onComplete) override {
    if (onComplete) onComplete();
  }

  void OnEnabled() override {
    this->UpdateCanvasScaler(true);  // the layouts fill 16:9
    CommonScreensManager::Instance()->ClearOnAndroidBackEvent();
    CommonScreensManager::Instance()->onAndroidBackPressed.Add(this, &RaceResultScreen::RouteBackKey);
  }

  void OnPush() override { RaceResult::onShown.SafetyInvoke(); }

  void OnDisabled() override {
    if (const Ref<CommonScreensManager> common = CommonScreensManager::Instance())
      common->onAndroidBackPressed.Remove(this, &RaceResultScreen::RouteBackKey);
  }

 protected:
  virtual void OnBackKey() = 0;

  // Takes no more input, so that a second press does nothing.
  void LeaveForGarage(std::string screen = "GarageScreen", std::any context = {}) {
    this->SetAcceptInput(false);
    CommonScreensManager::Instance()->GotoGarage(std::move(screen), std::move(context));
  }

  // The continuation for the manager's request to restart.
  std::function<void()> AwaitRestart() {
    this->StartRoutine(WaitForRestart());
    return LateCallback<>(this, [this] { Restart(); });
  }
  virtual void OnNotRestarted() {}  // the player has been told why

  void Restart() {
    this->Object().SetActive(false);
    ScreenController::Instance().HideAllScreens();
    LoadingSceneManager::StartLoading(
        GetSceneNameEnum(RaceEndController::TargetRaceEvent()->trackLocation.sceneName), false, true);
  }

 private:
  Routine WaitForRestart() {
    co_await zr::AwaitRestart(*this);
    OnNotRestarted();
  }

  void RouteBackKey() {
    const Ref<BaseScreen> top = ScreenController::Instance().Top();
    if (!top || !top->AcceptInput() || WaitPopupScreen::IsActive()) return;
    if (top.Get() == this)
      OnBackKey();
    else
      top->HandleBackPressed({});
  }
};

}  // namespace zr
