/*
 * Runs a popup that introduces a token and pays a one-time reward when the player confirms. Show
 * blocks the calling screen and opens the popup after a delay; enabling it binds the buttons,
 * fills the view model and starts a repaint, which fades the button in. Confirming gives input
 * back to the caller, closes the popup and asks the profile for the reward. Disabling resets the
 * view, so that the next showing fades in afresh.
 */
#include "ui/screens/profile/token_info_popup.h"

#include <algorithm>

#include "foundation/saves/local_saves.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/canvas/canvas.h"
#include "platform/core/log.h"
#include "schema/types/leagues.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/economy/analytic_event_income.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

void TarnelTokenInfoViewModelHelper::UpdateModel(TarnelTokenInfoViewModel& model, float delay,
                                                 float duration) {
  model.delayButtonOkAnimateSeconds = delay;
  model.durationButtonOkAnimateSeconds = duration;
}

void TarnelTokenInfoView::Describe(FieldTable& table) {
  table.Field("buttonFade", &TarnelTokenInfoView::_buttonFade);
  table.Field("buttonOkCanvasGroup", &TarnelTokenInfoView::_buttonOkCanvasGroup);
  table.Field("buttonOk", &TarnelTokenInfoView::_buttonOk);
}
template struct Registered<TarnelTokenInfoView>;

void TarnelTokenInfoView::Init(const std::function<void()>& onOk) {
  // Both buttons run the same action, so a tap on either one confirms.
  UIHelper::SetAction({_buttonFade, _buttonOk}, this, onOk);
}

void TarnelTokenInfoView::Repaint(const TarnelTokenInfoViewModel& model) {
  // A second repaint in the same showing must not restart the fade, or the button would vanish
  // again under the player's finger.
  if (_isButtonOkAnimated) return;
  ResetButtonOkAnimate();
  // Set after the reset, because the reset clears this flag.
  _isButtonOkAnimated = true;
  // The buttons wake when the fade begins and not when it ends: with the defaults, taps count from
  // 1 s and the button is opaque at 1.4 s.
  _buttonOkAnimateTween = Tween::Run(this, 0.0f, 1.0f, model.durationButtonOkAnimateSeconds,
                                     [this](float alpha) { _buttonOkCanvasGroup->alpha = alpha; })
                              .SetDelay(model.delayButtonOkAnimateSeconds)
                              .OnStart([this] { SetButtonOkInteractable(true); });
}

// The tween is killed first, so that it can't write its own alpha over the 0 or enable the buttons
// later.
void TarnelTokenInfoView::ResetButtonOkAnimate() {
  _buttonOkAnimateTween.Kill();
  _buttonOkCanvasGroup->alpha = 0;
  SetButtonOkInteractable(false);
  _isButtonOkAnimated = false;
}

void TarnelTokenInfoView::SetButtonOkInteractable(bool interactable) {
  // The two change together; if one stayed enabled, the popup could be confirmed before the delay
  // is over.
  _buttonOk->interactable = _buttonFade->interactable = interactable;
}

void TarnelTokenInfoPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &TarnelTokenInfoPopup::_view);
  table.Field("delayShowSeconds", &TarnelTokenInfoPopup::_delayShowSeconds);
  table.Field("delayButtonOkAnimateSeconds", &TarnelTokenInfoPopup::_delayButtonOkAnimateSeconds);
  table.Field("durationButtonOkAnimateSeconds", &TarnelTokenInfoPopup::_durationButtonOkAnimateSeconds);
}
template struct Registered<TarnelTokenInfoPopup>;

bool TarnelTokenInfoPopup::NeedShow() { return !LocalSaves::Saves().isTarnelTokenInfoPopupShown; }

Ref<TarnelTokenInfoPopup> TarnelTokenInfoPopup::Show(Ref<BaseScreen> callingScreen) {
  const auto popup = ScreenController::Instance().GetScreen<TarnelTokenInfoPopup>();
  popup->_callingScreen = callingScreen;
  // Input stops here and not at the opening, so the player can't start anything else during the
  // delay. OnOk gives it back.
  if (callingScreen) callingScreen->SetAcceptInput(false);
  // The popup is returned before it is open. The saved flag is written by the callback given to
  // OpenAsync, so NeedShow stays true during the delay.
  CoroutineStarter::InvokeAfterDelay(popup.Get(), popup->_delayShowSeconds, [] {
    OpenAsync([] { LocalSaves::Saves().UpdateIsTarnelTokenInfoPopupShown(true); });
  });
  return popup;
}

void TarnelTokenInfoPopup::OnShow() {
  _view->Init([this] { OnOk(); });
  TarnelTokenInfoViewModelHelper::UpdateModel(_model, _delayButtonOkAnimateSeconds,
                                              _durationButtonOkAnimateSeconds);
}

void TarnelTokenInfoPopup::OnEnabled() {
  // The model must have its timings before the repaint reads them.
  OnShow();
  if (!IsRepaint()) StartRepaintAsync();
}

void TarnelTokenInfoPopup::OnDisabled() {
  if (_view) _view->ResetView();
}

Routine TarnelTokenInfoPopup::RepaintAsync() { co_return _view->Repaint(_model); }

// Going back doesn't close the popup, because closing without OnOk would leave the caller's input
// blocked and the reward unpaid.
void TarnelTokenInfoPopup::HandleBackPressed(OnComplete onComplete) {
  if (onComplete) onComplete();
}

// Input and closing come first, so a missing reward group costs the player only the reward and not
// the use of the screen.
void TarnelTokenInfoPopup::OnOk() {
  if (_callingScreen) _callingScreen->SetAcceptInput(true);
  Close();
  const auto& groups = *RemotePrefabsManager::Prefabs().oneTimeRewards;
  const auto group =
      std::ranges::find_if(groups, [](const auto& each) { return *each->id == rewardForToket; });
  if (group == groups.end())
    return LogError("TarnelTokenInfoPopup: there is no reward group \"{0}\"", rewardForToket);
  AnalyticEventIncome::BeforeIncome();
  // The lambda holds its own copy of the pool for the time when the result arrives, and income is
  // logged only if the reward was collected.
  Profile::Instance()->CollectOneTimeReward(
      std::string(rewardForToket), [pool = *(*group)->rewardPool](bool collected) {
        if (collected) AnalyticEventIncome::LogOnTutorial(std::string(rewardForToket), pool);
      });
}

}  // namespace zr
