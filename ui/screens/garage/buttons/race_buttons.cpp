/*
 * Fills, paints and wires the garage buttons that lead to races. For each button a helper copies
 * the managers' state into a view model, the view paints from that model, and the widget's Setup
 * tells the view what a tap does. The leagues helper also needs two format strings, which its
 * widget hands over in Setup, so Setup has to come before the first update. The locked buttons of
 * the leagues and the challenges ask again at the tap whether the mode can be unlocked, then
 * either explain the condition or unlock and open. The background choice and the play rotation
 * live in WorldState, outside the widgets.
 */
#include "ui/screens/garage/buttons/race_buttons.h"
#include "ui/screens/challenges/hub/event_hub_screen.h"

#include "foundation/containers/lists.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/text/text.h"
#include "foundation/upward/screen_stack.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/features/features_locker.h"
#include "meta/leagues/league_manager.h"
#include "meta/leagues/league_progress_bar_service.h"
#include "meta/registry/services_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/core/world_state.h"
#include "schema/types/campaign.h"
#include "server/config/remote_prefabs_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/campaign/tiers/campaign_main_screen.h"
#include "ui/screens/campaign/tiers/ui_campaign_complexity_label.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/reward_cells/universal_reward.h"

namespace zr {

// Explicit instantiations: they instantiate Registered for these types even though nothing else
// here uses it. Each view and widget of this file has its line, the view models and their helpers
// have none.
template struct Registered<CampaignButtonView>;
template struct Registered<CampaignButtonWidget>;
template struct Registered<LeaguesButtonProgressView>;
template struct Registered<LeaguesButtonUnlockedView>;
template struct Registered<LeaguesButtonLockedView>;
template struct Registered<LeaguesButtonView>;
template struct Registered<LeaguesButtonWidget>;
template struct Registered<ChallengesButtonView>;
template struct Registered<ChallengesButtonWidget>;
template struct Registered<PlayButtonView>;
template struct Registered<PlayButtonWidget>;

namespace {

struct CampaignBackgroundChoice {
  static constexpr int variants = 5;
  // The remainder lies between 0 and 4, so the index lies between 1 and 5: a clock at 1003 ms
  // leaves 3 and gives 4.
  int index = 1 + int(UnbiasedTime::ToUnixMiliSeconds() % variants);
};

// Kept in WorldState and not in the play widget, so that the turn doesn't depend on one widget's
// life. RotationModes hands out a reference to the count.
struct PlayRotation {
  int taps = 0;
};

// Adds up the stars of main races over the whole campaign, locked tiers included; other races add
// nothing. Main races with 3, 2 and 1 stars beside a side race with 3 make 6. An empty campaign
// gives 0.
int CountMainRaceStars(const std::vector<CampaignTierPtr>& tiers) {
  int stars = 0;
  for (const CampaignTierPtr& tier : tiers)
    for (const CampaignChapterPtr& chapter : tier->Chapters())
      for (const CampaignRacePtr& race : chapter->Races())
        if (race->IsMainRace()) stars += race->Progress().numStars;
  return stars;
}

}  // namespace

// --- the campaign ---

void CampaignButtonViewModelHelper::UpdateModel(CampaignButtonViewModel& model) {
  const std::vector<CampaignTierPtr>& tiers = CampaignManager::Instance()->Tiers();
  // The first locked tier is the next to open. Tiers behind it aren't looked at, so the code
  // relies on the tiers standing in the order in which they unlock. With everything unlocked, or
  // no tiers at all, this is end() and must not be dereferenced.
  const auto next = std::ranges::find_if_not(tiers, &ActiveCampaignTier::IsUnlocked);
  model.canUnlockNextBlock = next != tiers.end();
  // Without a next tier these fields keep what they held before. That does no harm as long as the
  // view reads them only under canUnlockNextBlock.
  if (model.canUnlockNextBlock) {
    model.nextBlockComplexityIcon = (*next)->GetComplexityIcon();
    model.starsCount = CountMainRaceStars(tiers);
    model.starsToUnlockNextBlock = (*next)->Prefab().unlockParam;
    // A tier that asks for no stars counts as fully reached, which also avoids a division by zero.
    // The share isn't limited here: 12 of 30 stars give 0.4, but 33 of 30 give 1.1, and the view
    // clamps it.
    model.nextBlockProgress =
        model.starsToUnlockNextBlock > 0 ? float(model.starsCount) / float(model.starsToUnlockNextBlock) : 1;
  }
  // The tier just before the first locked one. If tiers 0 and 1 are open and 2 is locked, this is
  // 1; if all four of four are open, next is end() and this is 3. The lower limit of 0 covers a
  // locked first tier and an empty list, where the subtraction gives -1.
  const int highest = std::max(int(next - tiers.begin()) - 1, 0);
  const ColorSettings& colors = GameplaySettings::ColorSettings();
  // The list may be empty, and then the icon stays as it was.
  if (const CampaignTierPtr tier = At(tiers, highest))
    model.highestUnlockedBlockComplexityIcon = tier->GetComplexityIcon();
  // The universal colour stands in for tiers beyond the end of the configured colours.
  model.highestUnlockedBlockColor = At(colors.campaignTierColors, highest, colors.universalTierColor);
  model.backgroundImageIndex = WorldState<CampaignBackgroundChoice>().index;
  model.notificationsCount = CampaignMainScreen::GetNotificationsCount();
}

void CampaignButtonView::Repaint(const CampaignButtonViewModel& model) {
  _progressBarContainer->SetActive(model.canUnlockNextBlock);
  if (model.canUnlockNextBlock) {
    // More stars than needed would give a share above 1, so it is limited for the bar; the text
    // below still shows the real numbers.
    _progressBarImage->fillAmount = Clamp01(model.nextBlockProgress);
    _starsCountText->text = Format("{0}/{1}", model.starsCount, model.starsToUnlockNextBlock);
    _complexityLabel->SetIcon(model.nextBlockComplexityIcon);
  }
  const std::string wanted =
      Format("{0}{1}", model.highestUnlockedBlockComplexityIcon, model.backgroundImageIndex + 1);
  // The first name that contains the wanted text wins. Only the name is put into lower case, so
  // the complexity icon's text has to be in lower case already to match.
  const auto found = std::ranges::find_if(_chapterBackgroundImages, [&](const std::string& name) {
    return ToLower(name).find(wanted) != std::string::npos;
  });
  // If no name fits, the first one is used, so the list must hold at least one: at(0) throws on an
  // empty list.
  IconManager::GetCampaignSmallBackAsync(
      found != _chapterBackgroundImages.end() ? *found : _chapterBackgroundImages.at(0),
      IconInto(_backgroundImage));
  for (const Ref<Image>& image : _tintedImages) image->color = model.highestUnlockedBlockColor;
  _notifications->Repaint(false, false, model.notificationsCount);
}

void CampaignButtonView::Describe(FieldTable& table) {
  using T = CampaignButtonView;
  MenuButtonView::Describe(table);
  table.Field("complexityLabel", &T::_complexityLabel)
      .Field("progressBarContainer", &T::_progressBarContainer);
  table.Field("progressBarImage", &T::_progressBarImage).Field("backgroundImage", &T::_backgroundImage);
  table.Field("starsCountText", &T::_starsCountText).Field("tintedImages", &T::_tintedImages);
  table.Field("chapterBackgroundImages", &T::_chapterBackgroundImages);
}

void CampaignButtonWidget::Setup() {
  View()->Init([] { CampaignMainScreen::Open(); });
}

// --- the leagues ---

namespace {

// Whoever has done what opens a feature needn't wait for its announcement, before which others may come.
constexpr std::string_view openText = "Tap to open";

}  // namespace

void LeaguesButtonViewModelHelper::UpdateModel(LeaguesButtonViewModel& model) {
  LeagueProgressBarService& bar = *ServicesManager::GetLeagueProgressBarService();
  // Brings the service up to date before its state is read below; the reads that follow belong
  // together and should stay after it.
  bar.Update();
  model.isUnlocked = FeaturesLocker::IsUnlocked(Feature::Leagues);
  model.isCollectedProgressReward = bar.IsCollected();
  model.progress = bar.AfterRaceProgress();
  model.progressReward = bar.CurrentReward();
  // A time that has already run out may be negative; the timer gets 0 instead.
  model.nextRewardTimeLeft = std::max(bar.RemainTimeSeconds(), 0);
  const std::string raceName = RemotePrefabsManager::GetCustomSetting("Leagues");
  const CampaignRacePtr race = CampaignManager::Instance()->GetActiveRaceByName(raceName);
  // The remote setting may name a race that the active campaign doesn't have. The condition is
  // then empty, and the formatted texts merely lack the race's id.
  const std::string condition = race ? race->RaceSerialId() : "";
  // Once the player has met the condition, the label invites a tap in place of naming the race.
  // With a serial id of 12 and the default format it otherwise reads "Win race 12".
  model.lockedText =
      LeagueManager::ModeCanBeUnlocked() ? Localize(openText) : Format(Localize(lockedFormatText), condition);
  model.lockedNotificationText = Format(Localize(lockedFormatNotificationText), condition);
  // Both badges ask for isUnlocked first, so a locked button shows neither, whatever rewards the
  // managers report.
  model.hasAnyNewNotification =
      model.isUnlocked && LeagueManager::Instance()->GetLeagueSlotManager().HasRewards();
  model.regularNotificationCount = model.isUnlocked && bar.HasReward() ? 1 : 0;
}

void LeaguesButtonProgressView::Repaint(float progress, const std::string& reward) {
  _barImage->fillAmount = Clamp01(progress);
  // An empty reward leaves the cell with what it showed before.
  if (!reward.empty()) _uiReward->Set(reward);
}

void LeaguesButtonProgressView::Describe(FieldTable& table) {
  table.Field("barImage", &LeaguesButtonProgressView::_barImage);
  table.Field("uiReward", &LeaguesButtonProgressView::_uiReward);
}

// Has three states: locked shows none of the three parts, unlocked with the reward still to earn
// shows the button and the bar, and unlocked with the reward collected shows the button and the
// timer.
void LeaguesButtonUnlockedView::Repaint(const LeaguesButtonViewModel& model) {
  SetActiveSafe(_button, model.isUnlocked);
  SetActiveSafe(_progressView, model.isUnlocked && !model.isCollectedProgressReward);
  SetActiveSafe(_nextLeagueUiTimer, model.isUnlocked && model.isCollectedProgressReward);
  // Painted before the early return, so that a locked model clears the badge too: its values are
  // then false and 0.
  _notifications->Repaint(model.hasAnyNewNotification, false, model.regularNotificationCount);
  if (!model.isUnlocked) return;
  if (model.isCollectedProgressReward)
    _nextLeagueUiTimer->SetTime(model.nextRewardTimeLeft);
  else
    _progressView->Repaint(model.progress, model.progressReward);
}

void LeaguesButtonUnlockedView::Describe(FieldTable& table) {
  MenuButtonView::Describe(table);
  table.Field("progressView", &LeaguesButtonUnlockedView::_progressView);
  table.Field("nextLeagueUiTimer", &LeaguesButtonUnlockedView::_nextLeagueUiTimer);
}

// Tests the opposite of the unlocked view's condition on the same model, so exactly one of the two
// buttons is meant to show after a repaint.
void LeaguesButtonLockedView::Repaint(const LeaguesButtonViewModel& model) {
  SetActiveSafe(_button, !model.isUnlocked);
  _lockedLabel->text = model.lockedText;
}

void LeaguesButtonLockedView::Describe(FieldTable& table) {
  MenuButtonView::Describe(table);
  table.Field("lockedLabel", &LeaguesButtonLockedView::_lockedLabel);
}

// Each half owns its own button and takes its own action. As only one of the buttons shows, a tap
// needs no further test of whether the mode is unlocked.
void LeaguesButtonView::Init(std::function<void()> onClick, std::function<void()> onClickLocked) {
  _unlockedView->Init(std::move(onClick));
  _lockedView->Init(std::move(onClickLocked));
}

// Both halves are repainted each time, because the one that goes out of use has to hide its
// button.
void LeaguesButtonView::Repaint(const LeaguesButtonViewModel& model) {
  _unlockedView->Repaint(model);
  _lockedView->Repaint(model);
}

void LeaguesButtonView::Describe(FieldTable& table) {
  table.Field("unlockedView", &LeaguesButtonView::_unlockedView)
      .Field("lockedView", &LeaguesButtonView::_lockedView);
}

void LeaguesButtonWidget::Setup() {
  // The helper builds the locked texts but has no fields in the scene; the widget has them and
  // copies them over. A change to the widget's strings after Setup doesn't reach the helper.
  ViewModelHelper().lockedFormatText = _lockedFormatText;
  ViewModelHelper().lockedFormatNotificationText = _lockedFormatNotificationText;
  View()->Init([] { LeagueModeScreen::Open(); },
               [this] {
                 // Asked at the tap and not taken from the model, since the condition may have
                 // been met after the last repaint. The message, though, is the text made at that
                 // repaint.
                 if (!LeagueManager::ModeCanBeUnlocked())
                   return NotificationService::Instance()->ShowMessage(ViewModel().lockedNotificationText,
                                                                       true);
                 // The feature is unlocked before its screen opens. If the unlock raises
                 // onNewUnlock, OnNewUnlock repaints this button.
                 FeaturesLocker::Unlock(Feature::Leagues);
                 LeagueModeScreen::Open();
               });
}

void LeaguesButtonWidget::OnEnabled() {
  BaseAutoUpdateWidget::OnEnabled();
  // Added on enabling and removed on disabling, so a hidden button doesn't try to repaint. The two
  // calls have to name the same method, or the removal misses its subscription.
  FeaturesLocker::onNewUnlock.Add(this, &LeaguesButtonWidget::OnNewUnlock);
}

void LeaguesButtonWidget::OnDisabled() {
  FeaturesLocker::onNewUnlock.Remove(this, &LeaguesButtonWidget::OnNewUnlock);
}

// The signal covers all features; the others don't change this button.
void LeaguesButtonWidget::OnNewUnlock(Feature feature) {
  if (feature == Feature::Leagues) StartRepaintAsync();
}

void LeaguesButtonWidget::Describe(FieldTable& table) {
  BaseAutoUpdateWidget::Describe(table);
  table.Field("lockedFormatText", &LeaguesButtonWidget::_lockedFormatText);
  table.Field("lockedFormatNotificationText", &LeaguesButtonWidget::_lockedFormatNotificationText);
}

// --- the challenges ---

void ChallengesButtonViewModelHelper::UpdateModel(ChallengesButtonViewModel& model) {
  const DailyChallengeManager& daily = *DailyChallengeManager::Instance();
  model.isEventUnlocked = FeaturesLocker::IsUnlocked(Feature::Events);
  model.requiredCarLevelToUnlock = daily.carLevelToUnlockMode;
  // Each manager adds at most one, so the badge counts 0, 1 or 2, and it stays at 0 while the
  // events are locked.
  model.notificationsCount =
      model.isEventUnlocked
          ? int(daily.HasNotification()) + int(WeeklyChallengeManager::Instance()->HasNotification())
          : 0;
}

// The lambdas hold a reference to the observer and not a copy, so it must not go away before the
// buttons do.
void ChallengesButtonView::Init(IObserver& observer) {
  MenuButtonView::Init([&observer] { observer.OnClick(); });
  UIHelper::SetAction(_lockedButton, this, [&observer] { observer.OnClickLocked(); });
}

void ChallengesButtonView::Repaint(const ChallengesButtonViewModel& model) {
  SetActiveSafe(_button, model.isEventUnlocked);
  SetActiveSafe(_lockedButton, !model.isEventUnlocked);
  // Written on every repaint, so the level is back in the label if the invitation below no longer
  // applies.
  _lockedLabel->SetText(model.requiredCarLevelToUnlock);
  // Replaces the text just set, and so has to come after it.
  if (DailyChallengeManager::ModeCanBeUnlocked()) {
    _lockedLabel->TextLabel()->text = Localize(openText);
    _lockedLabel->SetAsLocalizated();
  }
  _notifications->Repaint(false, false, model.notificationsCount);
}

void ChallengesButtonView::Describe(FieldTable& table) {
  MenuButtonView::Describe(table);
  table.Field("lockedButton", &ChallengesButtonView::_lockedButton);
  table.Field("lockedLabel", &ChallengesButtonView::_lockedLabel);
}

void ChallengesButtonWidget::OnClick() { EventHUBScreen::Open(); }

void ChallengesButtonWidget::OnClickLocked() {
  // The condition is checked anew at the tap, while the level in the message comes from the last
  // filled model: with level 5 the default text asks for a car of level 5.
  if (!DailyChallengeManager::ModeCanBeUnlocked())
    return NotificationService::Instance()->ShowMessage(
        Format(Localize(_lockedFormatText), ViewModel().requiredCarLevelToUnlock));
  FeaturesLocker::Unlock(Feature::Events);
  EventHUBScreen::Open();
}

void ChallengesButtonWidget::Describe(FieldTable& table) {
  BaseAutoUpdateWidget::Describe(table);
  table.Field("lockedFormatText", &ChallengesButtonWidget::_lockedFormatText);
}

// --- the play button ---

int& PlayButtonViewModelHelper::RotationModes() { return WorldState<PlayRotation>().taps; }

// The order is the priority: UpdateModel takes the first available handler, and the rotation walks
// the same order. The pointers refer to FeaturesManager's own handlers, so the caller must not
// delete them.
std::vector<const BaseFeatureHandler*> PlayButtonViewModelHelper::PlayFeatureHandlerByPriority() {
  return {&FeaturesManager::campaign, &FeaturesManager::dailyChallenge, &FeaturesManager::weeklyChallenge,
          &FeaturesManager::leagues};
}

void PlayButtonViewModelHelper::UpdateModel(PlayButtonViewModel& model) {
  std::vector<const BaseFeatureHandler*> handlers = PlayFeatureHandlerByPriority();
  // A mode that has something for the player comes before the rotation. While there is one, taps
  // don't advance the count, so the rotation later goes on from where it stood.
  const auto available = std::ranges::find_if(handlers, &BaseFeatureHandler::IsAvailable);
  model.incrementRotation = available == handlers.end();
  if (!model.incrementRotation) {
    model.playFeatureType = (*available)->Type();
    return;
  }
  // Modes that can't be raced in now drop out, which changes the length of the round and thus the
  // mode that a given count selects.
  std::erase_if(handlers, [](const BaseFeatureHandler* handler) { return !handler->CanRace(); });
  // The count grows without a limit and the remainder wraps it: with campaign, daily challenge and
  // leagues left, 4 taps give index 1, the daily challenge. If nothing is left, the type stays as
  // it was, at first Campaign; the test also prevents a remainder by zero.
  if (!handlers.empty()) model.playFeatureType = handlers[size_t(RotationModes()) % handlers.size()]->Type();
}

void PlayButtonView::Repaint(const PlayButtonViewModel& model) {
  _textDescription->text = _localizationPlayMode.GetLocalize(model.playFeatureType);
}

void PlayButtonView::Describe(FieldTable& table) {
  MenuButtonView::Describe(table);
  table.Field("textDescription", &PlayButtonView::_textDescription);
  table.Field("localizationPlayMode", &PlayButtonView::_localizationPlayMode);
}

void PlayButtonWidget::Setup() {
  View()->Init([this] {
    // Only a mode chosen by rotation uses up a turn. The increment doesn't alter the model, so the
    // line below still opens the mode named on the button; the next one shows after the model is
    // filled again.
    if (ViewModel().incrementRotation) PlayButtonViewModelHelper::RotationModes()++;
    FeaturesManager::GetFeatureHandler(ViewModel().playFeatureType)->OpenActual();
  });
}

}  // namespace zr
