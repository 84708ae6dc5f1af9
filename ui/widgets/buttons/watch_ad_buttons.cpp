/*
 * Draws and handles buttons that offer ads with limited attempts or a waiting time.
 * TickingAdButton calls the virtual Repaint about once a second, which keeps timers and
 * availability current. WatchAdButton asks AdsManager about its ShowFor value, and the lootbox
 * variant reuses its availability check and click handling but writes its own labels.
 * WatchAdLimitButton works from an AdsType instead and lets AdsManager claim the reward.
 */
#include "ui/widgets/buttons/watch_ad_buttons.h"

#include "foundation/localization/localization.h"
#include "meta/lootboxes/lootbox_status.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<WatchAdButton>;
template struct Registered<WatchAdLootboxButton>;
template struct Registered<WatchAdLimitButton>;

void TickingAdButton::OnFrame() {
  constexpr float updateDelay = 1;  // seconds
  // Ticks don't wait for Init, so a Repaint must also cope with the initial values of its members.
  // The excess over a second is dropped: 0.99 plus a frame of 0.03 repaints and starts again from
  // 0.
  _timer += Time::Delta();
  if (_timer <= updateDelay) return;
  _timer = 0;
  Repaint();
}

void WatchAdButton::Init(AdsManager::ShowFor showFor, AdsManager::OnAdSuccessShown onAdSuccessShown,
                         std::function<void()> onAdAlternative, std::function<void()> onClick) {
  _showFor = showFor;
  _onAdSuccessShown = std::move(onAdSuccessShown);
  _onAdAlternative = std::move(onAdAlternative);
  _onClick = std::move(onClick);
  // The limit and _showFor have to be set before the Repaint below, which reads both.
  _viewsLimit = AdsManager::GetAttemptsLimit(showFor);
  UpdateAdPlacement();
  // WatchAdButton's own Repaint may show the holder again, but the lootbox variant's never touches
  // it, so there it stays hidden.
  SetActiveSafe(_viewsCountHolder, false);
  Repaint();
}

void WatchAdButton::UpdateAdPlacement() {
  using enum AdsManager::Placement;
  switch (_showFor) {
    case AdsManager::ShowFor::DailyTaskSeason: _placement = DailyTaskSeasonAd; break;
    case AdsManager::ShowFor::DailyTaskNut: _placement = DailyTaskNutAd; break;
    case AdsManager::ShowFor::TrialTaskSeason: _placement = TrialTaskSeasonAd; break;
    // Other kinds keep the placement that is already in the field, such as the one set in the
    // template.
    default: break;
  }
}

bool WatchAdButton::RepaintAvailability() {
  // Both conditions are needed for a cooldown: 0 attempts with 90 seconds to go is one, while 2
  // attempts with 90 seconds, or 0 attempts with 0 seconds, counts as available.
  const bool isAvailable =
      !IsOnCooldown(AdsManager::GetRemainingAttempts(_showFor), AdsManager::TimeToAdsRefresh(_showFor));
  _button->interactable = isAvailable;
  SetActiveSafe(_activeIfHasAttempts, isAvailable);
  SetActiveSafe(_secondLabel, !isAvailable);
  if (!isAvailable) {
    SetTextSafe(_mainLabel, AdsManager::GetWatchAdTimerText(_showFor));
    SetTextSafe(_secondLabel, Localize(_adBtnRefreshTimeText));
  }
  return isAvailable;
}

void WatchAdButton::ShowMainText(const std::string& key) {
  // The prefix is markup for an icon and is not localized; only the key is.
  SetTextSafe(_mainLabel, _adBtnPrefixText + Localize(key));
}

void WatchAdButton::Repaint() {
  const bool isAvailable = RepaintAvailability();
  // A count out of a single view is not shown, and neither is a holder without its label.
  SetActiveSafe(_viewsCountHolder, isAvailable && _viewsCountLabel && _viewsLimit != 1);
  if (!isAvailable) return;
  FormatSafe(_viewsCountLabel, AdsManager::GetAttempts(_showFor), _viewsLimit);
  ShowMainText(_adBtnMainText);
  SetTextSafe(_secondLabel, Format(Localize(_adBtnTriesText), AdsManager::GetRemainingAttempts(_showFor)));
  // RepaintAvailability has just hidden this label for the available state, so it is switched on
  // again here if there is a text for the tries.
  SetActiveSafe(_secondLabel, !_adBtnTriesText.empty());
}

void WatchAdButton::OnClick() {
  // Comes first, so without attempts even the alternative action does not run; the press only
  // refreshes the view.
  if (AdsManager::GetRemainingAttempts(_showFor) == 0) return Repaint();
  // Called through a local copy, because the action may call Init and replace the member while it
  // is still running. The click action below is copied for the same reason.
  if (const auto alternative = _onAdAlternative) return alternative();
  if (const auto onClick = _onClick) onClick();
  AdsManager::PlayAd(_placement, {}, _onAdSuccessShown);
}

void WatchAdButton::Describe(FieldTable& table) {
  table.Field("button", &WatchAdButton::_button);
  table.Field("mainLabel", &WatchAdButton::_mainLabel);
  table.Field("secondLabel", &WatchAdButton::_secondLabel, "none");
  table.Field("activeIfHasAttempts", &WatchAdButton::_activeIfHasAttempts, "none");
  table.Field("placement", &WatchAdButton::_placement);
  table.Field("adBtnTriesText", &WatchAdButton::_adBtnTriesText);
  table.Field("adBtnRefreshTimeText", &WatchAdButton::_adBtnRefreshTimeText);
  table.Field("adBtnPrefixText", &WatchAdButton::_adBtnPrefixText);
  table.Field("adBtnMainText", &WatchAdButton::_adBtnMainText);
  table.Field("viewsCountHolder", &WatchAdButton::_viewsCountHolder, "none");
  table.Field("viewsCountLabel", &WatchAdButton::_viewsCountLabel, "none");
}

void WatchAdLootboxButton::Repaint() {
  if (!RepaintAvailability()) return;
  const std::chrono::seconds cut(
      *RemotePrefabsManager::Prefabs().adsRewardsSettings->lootboxReduceTimeSecondsDelta);
  // Time left is rounded down to whole seconds, and an equal value counts as enough. With a cut of
  // 1800, 3600 seconds left shows the reduction, while 1800.9 becomes 1800 and shows the text for
  // opening.
  if (cut < std::chrono::floor<std::chrono::seconds>(
                LootboxStatus::GetTimeLeft(MenuSelection::Current().lootboxSlot))) {
    SetTextSafe(_showAdButtonTimer,
                UIColor::GetColoredString("-" + CommonScreensManager::GetShortTimerText(TimeSpan(cut)),
                                          UIColor::LightBlue));
    ShowMainText(_adBtnMainText);
  } else {
    // Undoes what RepaintAvailability just switched on. The button itself stays interactable, as
    // the ad is still on offer.
    SetActiveSafe(_activeIfHasAttempts, false);
    ShowMainText(_adBtnMainOpenText);
  }
}

void WatchAdLootboxButton::Describe(FieldTable& table) {
  WatchAdButton::Describe(table);
  table.Field("adBtnMainOpenText", &WatchAdLootboxButton::_adBtnMainOpenText);
  table.Field("showAdButtonTimer", &WatchAdLootboxButton::_showAdButtonTimer);
}

void WatchAdLimitButton::Init(schema::AdsType type, std::function<void()> onAdShow,
                              AdsManager::OnAdShown onAdShown,
                              AdsManager::OnAdSuccessClaimed onAdSuccessClaimed) {
  // Only stores its arguments; the view changes at the next tick or when the caller repaints.
  _adsType = type;
  _onAdShow = std::move(onAdShow);
  _onAdShown = std::move(onAdShown);
  _onAdSuccessClaimed = std::move(onAdSuccessClaimed);
}

void WatchAdLimitButton::Repaint() {
  const bool isReady = AdsManager::CanGetAdReward(_adsType, true);
  _button->interactable = isReady;
  // There are three outcomes: ready shows the main text, passing only the check with false shows
  // the timer, and failing both leaves the last text on a disabled button.
  if (AdsManager::CanGetAdReward(_adsType, false))
    SetTextSafe(_mainLabel, isReady ? Localize(_adBtnMainText) : AdsManager::GetWatchAdTimerText(_adsType));
}

void WatchAdLimitButton::OnEnabled() {
  UIHelper::SetAction(_button, this, [this] { OnClick(); });
}

void WatchAdLimitButton::OnClick() {
  // Readiness is not asked again here; the press relies on the interactable flag from the last
  // Repaint, while the guard stops a double tap.
  if (!_clicks.Accept()) return;
  if (_onAdShow) _onAdShow();
  AdsManager::PlayAdAndClaimRewards(_adsType, _onAdShown, _onAdSuccessClaimed);
}

void WatchAdLimitButton::Describe(FieldTable& table) {
  table.Field("button", &WatchAdLimitButton::_button);
  table.Field("mainLabel", &WatchAdLimitButton::_mainLabel);
  table.Field("adBtnMainText", &WatchAdLimitButton::_adBtnMainText);
}

}  // namespace zr
