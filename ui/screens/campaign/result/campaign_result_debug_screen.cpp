/*
 * Prints the server's response to the current campaign race as text, with buttons to go on or to
 * restart. RepaintAsync takes the race from CampaignManager, chooses between the main block
 * (stars, hidden object, tricks) and the additional one, and fills the labels through RepaintStars
 * and RepaintGoal. Both turn item lists into text with RewardsText. The wording comes from the
 * template members, so the methods here supply just the values. Button handlers live from
 * OnEnabled to OnDisabled.
 */
#include "ui/screens/campaign/result/campaign_result_debug_screen.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/deep_link_manager.h"
#include "foundation/text/text.h"
#include "meta/campaign/campaign_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "race/session/flow/race_end_controller.h"
#include "schema/types/campaign_calls.h"
#include "ui/framework/rewards/drop_items_utils.h"

namespace zr {

template struct Registered<CampaignResultDebugScreen>;

Routine CampaignResultDebugScreen::RepaintAsync() {
  _race = CampaignManager::Instance()->CurrentRace();
  // Without a response there is nothing to print, so the labels keep what they had and the reason
  // goes to the log.
  if (!_race || !_race->resultResponse)
    co_return LogInfo(
        "[CampaignResultDebugScreen] RepaintAsync - _race is null or ResultResponse is not set!");

  const Response& response = *_race->resultResponse;
  const bool isMain = _race->IsMainRace();
  // A main race counts as completed from one star on; the other kind has a single goal that
  // decides it.
  _titleLabel->text = (isMain ? *response.oneStarReached : *response.additionalReached) ? _raceCompletedText
                                                                                        : _raceFailedText;
  // The finish time is read from RaceEndController; when that has no instance, zeros fill the
  // template instead.
  _raceTimeLabel->text = RaceEndController::Instance() ? RaceTimeText(RaceEndController::RaceTime())
                                                       : Format(_raceTimeTextTemplate, "0", "00", "000");

  SetActiveSafe(_mainRaceBlock, isMain);
  SetActiveSafe(_additionalRaceBlock, !isMain);
  if (isMain) {
    RepaintStars(response);
    // The hidden object and tricks lines are shown only when reached, so an unreached goal is
    // absent from the screen rather than marked as not complete. The additional goal below has no
    // such switch and can show either text.
    SetActiveSafe(std::vector{_hiddenGoalLabel, _hiddenRewards}, *response.hiddenReached);
    RepaintGoal(*_hiddenGoalLabel, _hiddenObjectGoalTemplate, *response.hiddenReached, *_hiddenRewards,
                _hiddenObjectRewardsTemplate, response.hiddenRewards);
    SetActiveSafe(std::vector{_tricksGoalLabel, _tricksRewards}, *response.tricksReached);
    RepaintGoal(*_tricksGoalLabel, _tricksGoalTemplate, *response.tricksReached, *_tricksRewards,
                _tricksRewardsTemplate, response.tricksRewards);
  } else {
    RepaintGoal(*_additionalGoal, _additionalRaceGoalTemplate, *response.additionalReached,
                *_additionalRewards, _additionalRaceRewardsTemplate, response.additionalRewards);
  }
  co_await NextFrame();
}

std::string CampaignResultDebugScreen::RaceTimeText(float seconds) const {
  // Rounding to whole milliseconds comes before the split, so a carry reaches the seconds and
  // minutes: 59.9996 becomes 60000 and gives 1 minute, 0 seconds, 0 milliseconds. Likewise 83.456
  // gives 1, 23 and 456. A negative time counts as 0, and minutes start again from 0 after 59.
  const int milliseconds = RoundToInt(std::max(seconds, 0.0f) * 1000);
  return Format(_raceTimeTextTemplate, Get2Digits(milliseconds / 60'000 % 60),
                Get2Digits(milliseconds / 1000 % 60), Get3Digits(milliseconds % 1000));
}

void CampaignResultDebugScreen::RepaintStars(const Response& response) {
  // The count starts at 1 because it is used only when the first star was reached. Without the
  // second star the third isn't looked at.
  const int stars = !*response.twoStarsReached ? 1 : *response.threeStarsReached ? 3 : 2;
  _starsGoalLabel->text = *response.oneStarReached ? Format(_starsReceivedTemplate, stars) : _noStarsText;
  // The first-time rewards take precedence; the replay rewards are printed when that list is
  // empty. This line is written even when no star was received.
  _starsRewards->text =
      _starRewardsText +
      RewardsText(response.firstTimeRewards.empty() ? *response.replayRewards : *response.firstTimeRewards);
}

void CampaignResultDebugScreen::RepaintGoal(Label& goal, const std::string& goalTemplate, bool isReached,
                                            Label& rewards, const std::string& rewardsTemplate,
                                            const ItemList& items) const {
  // The goal's template has a slot for the state, while the rewards' one is a plain prefix with
  // the list put after it.
  goal.text = Format(goalTemplate, isReached ? _completeText : _notCompleteText);
  rewards.text = rewardsTemplate + RewardsText(items);
}

// Turns the item strings into one line. An empty list gives _noneText, so a prefix is never left
// without a value.
std::string CampaignResultDebugScreen::RewardsText(const ItemList& rewards) const {
  std::vector<std::string> entries;
  for (const std::string& reward : rewards) {
    const std::optional<DropItem> item = DropItemsInfo::GetOneDropItemInfo(reward);
    const auto label =
        item ? DropItemsUtils::TryGetUIStringForDropItem(*item, true) : DropItemsUtils::CountLabel();
    // A label without a sprite is replaced by the raw item string, so a reward that can't be shown
    // nicely still appears in the list.
    entries.push_back(label.hasSprite ? label.text : reward);
  }
  return entries.empty() ? _noneText : Join(entries, " ,");
}

void CampaignResultDebugScreen::Next() {
  // The race is asked from the manager again rather than taken from _race, which stays empty until
  // a repaint has run.
  DeepLinkManager::OpenScreenAndScene("CampaignChapterScreen", CampaignManager::Instance()->CurrentRace());
}

void CampaignResultDebugScreen::Restart() { CampaignManager::Instance()->TryRestartRace(AwaitRestart()); }

void CampaignResultDebugScreen::OnEnabled() {
  RaceResultScreen::OnEnabled();
  // Added on each enabling and taken off in OnDisabled; without that pairing, reopening the screen
  // would make one tap act several times.
  _button->onClick.Add(this, &CampaignResultDebugScreen::Next);
  _buttonRestart->onClick.Add(this, &CampaignResultDebugScreen::Restart);
}

void CampaignResultDebugScreen::OnDisabled() {
  RaceResultScreen::OnDisabled();
  // RemoveAll clears every handler of the button, including any that other code has added to it.
  for (const Ref<Button>& button : {_button, _buttonRestart})
    if (button) button->onClick.RemoveAll();
}

void CampaignResultDebugScreen::Describe(FieldTable& table) {
  using Self = CampaignResultDebugScreen;
  // The references and texts are listed under their names; _race is left out, being state that
  // RepaintAsync fills.
  BaseScreen::Describe(table);
  table.Field("button", &Self::_button).Field("buttonRestart", &Self::_buttonRestart);
  table.Field("titleLabel", &Self::_titleLabel).Field("raceTimeLabel", &Self::_raceTimeLabel);
  table.Field("starsGoalLabel", &Self::_starsGoalLabel).Field("starsRewards", &Self::_starsRewards);
  table.Field("hiddenGoalLabel", &Self::_hiddenGoalLabel).Field("hiddenRewards", &Self::_hiddenRewards);
  table.Field("tricksGoalLabel", &Self::_tricksGoalLabel).Field("tricksRewards", &Self::_tricksRewards);
  table.Field("mainRaceBlock", &Self::_mainRaceBlock)
      .Field("additionalRaceBlock", &Self::_additionalRaceBlock);
  table.Field("additionalGoal", &Self::_additionalGoal).Field("additionalRewards", &Self::_additionalRewards);

  table.Field("noStarsText", &Self::_noStarsText)
      .Field("starsReceivedTemplate", &Self::_starsReceivedTemplate);
  table.Field("starRewardsText", &Self::_starRewardsText).Field("noneText", &Self::_noneText);
  table.Field("completeText", &Self::_completeText).Field("notCompleteText", &Self::_notCompleteText);
  table.Field("raceTimeTextTemplate", &Self::_raceTimeTextTemplate);
  table.Field("hiddenObjectGoalTemplate", &Self::_hiddenObjectGoalTemplate);
  table.Field("hiddenObjectRewardsTemplate", &Self::_hiddenObjectRewardsTemplate);
  table.Field("tricksGoalTemplate", &Self::_tricksGoalTemplate);
  table.Field("tricksRewardsTemplate", &Self::_tricksRewardsTemplate);
  table.Field("additionalRaceGoalTemplate", &Self::_additionalRaceGoalTemplate);
  table.Field("additionalRaceRewardsTemplate", &Self::_additionalRaceRewardsTemplate);
  table.Field("raceCompletedText", &Self::_raceCompletedText).Field("raceFailedText", &Self::_raceFailedText);
}

}  // namespace zr
