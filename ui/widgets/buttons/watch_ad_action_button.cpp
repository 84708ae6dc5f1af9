/*
 * Runs the ad button of a reward screen together with its delayed way to decline. Init stores the
 * callbacks and timings, SetInteractable or Repaint then starts the cancel fade, and OnEnabled
 * connects the presses to PlayAd or to the cancel action. The fade is one shared state of tween,
 * alpha, cancel button and flag, which ResetCancelFade puts back as a whole.
 */
#include "ui/widgets/buttons/watch_ad_action_button.h"

#include "platform/core/time.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<WatchAdActionButton>;

bool AdClickGuard::Accept() {
  constexpr double pause = 1;  // seconds
  // A refused press does not move the stored time. Presses at 10.0, 10.6 and 11.0 are accepted,
  // refused and accepted, as the last is a full second after the first. The initial minus infinity
  // lets the first press through.
  if (Time::Now() - _lastClickAdTime < pause) return false;
  _lastClickAdTime = Time::Now();
  return true;
}

void WatchAdActionButton::Init(Actions actions) {
  // Has to precede the next line, because it empties _actions. It also renews the click guard, so
  // a press right after Init counts.
  ResetView();
  _actions = std::move(actions);
  const schema::TAdsRewardsSettings& settings = *RemotePrefabsManager::Prefabs().adsRewardsSettings;
  cancelAnimateDelay = float(settings.adBtnCancelFadeDelaySeconds);
  cancelAnimateDuration = float(settings.adBtnCancelFadeDurationSeconds);
  SetActiveSafe(_actionButtonIcon, true);
  SetActiveSafe(_actionButtonLabel, true);
  SetActionButtonLabel(_actionButtonLabelText, true);
}

void WatchAdActionButton::ResetView() {
  ResetCancelFade();
  _clicks = {};
  _actions = {};
}

void WatchAdActionButton::SetActionButtonLabel(const std::string& key, bool withPostfix) {
  SetTextSafe(_actionButtonLabel, Localize(key) + (withPostfix ? _actionButtonLabelPostfixText : ""));
}

void WatchAdActionButton::SetInteractable(bool interactable) {
  // Set before Repaint, which returns at once while the main button is off; passing false thus
  // leaves the cancel button hidden and disabled.
  _actionButton->interactable = interactable;
  for (const Ref<Button>& button : _additionalActionButtons)
    if (button) button->interactable = interactable;
  // Clears the flag as well, so that Repaint starts the fade from the beginning.
  ResetCancelFade();
  Repaint(true);
}

void WatchAdActionButton::Repaint(bool showCancel) {
  if (!_actionButton->interactable) return;
  // The 1 lasts only if a fade was started before; on a first call ResetCancelFade below puts the
  // alpha back to 0.
  _cancelCanvasGroup->alpha = showCancel ? 1 : 0;
  if (!showCancel || _isCancelAnimated) return;
  ResetCancelFade();
  // Set after the reset, which clears it. Later calls with true then leave the running fade alone.
  _isCancelAnimated = true;
  _cancelAnimateTween = Tween::Run(this, 0.0f, 1.0f, cancelAnimateDuration,
                                   [this](float alpha) { _cancelCanvasGroup->alpha = alpha; });
  // The button can't be pressed until the tween starts, so an invisible one takes no early tap.
  _cancelAnimateTween.SetDelay(cancelAnimateDelay).OnStart([this] { _cancelButton->interactable = true; });
}

void WatchAdActionButton::ResetCancelFade() {
  // Killed first, since a live tween could still raise the alpha or enable the button after the
  // reset.
  _cancelAnimateTween.Kill();
  _cancelCanvasGroup->alpha = 0;
  _cancelButton->interactable = false;
  _isCancelAnimated = false;
}

void WatchAdActionButton::OnEnabled() {
  UIHelper::SetAction(_actionButton, this, [this] { PlayAd("Button"); });
  UIHelper::SetAction(_additionalActionButtons, this, [this] { PlayAd("Art"); });
  UIHelper::SetAction(_cancelButton, this, [this] {
    if (const auto onCancel = _actions.onAdCancel) onCancel();  // a copy: it may reset the button
  });
}

void WatchAdActionButton::PlayAd(const std::string& source) {
  // The main button and the artwork share this guard, so tapping one just after the other starts a
  // single ad.
  if (!_clicks.Accept()) return;
  if (_actions.onAdShow) _actions.onAdShow();
  AdsManager::PlayAd(_placement, _actions.onAdShown, _actions.onAdSuccessShown, {}, source);
}

void WatchAdActionButton::Describe(FieldTable& table) {
  table.Field("actionButton", &WatchAdActionButton::_actionButton);
  table.Field("actionButtonIcon", &WatchAdActionButton::_actionButtonIcon, "none");
  table.Field("actionButtonLabel", &WatchAdActionButton::_actionButtonLabel);
  table.Field("additionalActionButtons", &WatchAdActionButton::_additionalActionButtons, "none");
  table.Field("cancelCanvasGroup", &WatchAdActionButton::_cancelCanvasGroup);
  table.Field("cancelButton", &WatchAdActionButton::_cancelButton);
  table.Field("placement", &WatchAdActionButton::_placement);
  table.Field("actionButtonLabelText", &WatchAdActionButton::_actionButtonLabelText);
  table.Field("actionButtonLabelPostfixText", &WatchAdActionButton::_actionButtonLabelPostfixText);
}

}  // namespace zr
