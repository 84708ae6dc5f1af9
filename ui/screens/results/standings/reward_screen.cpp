#include "ui/screens/results/standings/reward_screen.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_events_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/controls/button.h"
#include "race/session/definitions/race_event.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "schema/types/events.h"
#include "server/rules/currencies.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/events/details/event_details_screen.h"
#include "ui/screens/events/list/events_screen.h"
#include "ui/widgets/kit/image_effects.h"
#include "ui/widgets/reward_lists/copied_reward_lists.h"

namespace zr {

void ResultTitleView::Describe(FieldTable& table) { table.Field("head", &ResultTitleView::_head); }
template struct Registered<ResultTitleView>;

// --- the screen ---

void RewardScreen::OnStarted() {
  UIHelper::SetAction(_collectBtn, this, [this] { OnCollect(); });
  ShowRewards();
  _resultTitle->Repaint();
}

void RewardScreen::ShowRewards() {
  // Only the campaign's races are missions of the configuration; asking for another is an error.
  if (Race::IsCampaign())
    _reward->RepaintMissionReward(RaceEndController::TargetRaceEvent()->codeName);
  else
    _reward->RepaintEmpty();
  SetupTextControl(*_firstClearCardText, true, _firstClearRewardMessage, _activeColor);
  switch (RaceEndController::CurrentMode()) {
    case schema::TRaceMode::Campaign:
    case schema::TRaceMode::DailyChallenge: return;
    case schema::TRaceMode::Event: return ShowEventRewards();
    default: return ShowFakeRewards();
  }
}

void RewardScreen::ShowEventRewards() {
  const int reward = GameEventsManager::Instance()->RaceReward();
  InitRewardForRaceGoal(reward);
  ShowNoFirstClearReward(_notReachedMessage, _passiveColor);
  _transparentForeground->SetActive(false);
  SetRewardText(*_standingRewardNumber, 0);
  SetRewardText(*_totalRewardNumber, reward);
}

void RewardScreen::ShowFakeRewards() {
  _goalReachedField->SetActive(true);
  SetupTextControl(*_goalNotReachedText, false, _notReachedMessage, _passiveColor);
  ShowNoFirstClearReward(_alreadyCollectedMessage, _activeColor);
}

void RewardScreen::ShowNoFirstClearReward(const std::string& message, const Color& color) {
  _firstClearHasReward->SetActive(false);
  _firstClearCardContainer->SetGrayScale(true);
  SetupTextControl(*_firstClearNoRewardText, true, message, color);
  SetupTextControl(*_firstClearCardText, true, message, color);
}

void RewardScreen::InitRewardForRaceGoal(int reward) {
  _goalReachedField->SetActive(reward > 0);
  SetupTextControl(*_goalNotReachedText, reward < 1, _notReachedMessage, _passiveColor);
  if (reward > 0) SetRewardText(*_completionRewardNumber, reward);
}

void RewardScreen::SetupTextControl(Label& text, bool enabled, const std::string& message,
                                    const Color& color) {
  text.Object().SetActive(enabled);
  text.text = Localize(message);
  text.color = color;
}

void RewardScreen::SetRewardText(Label& text, int number) { text.text = std::to_string(number); }

void RewardScreen::GotoGarage() {
  if (!Race::IsEvent()) return LeaveForGarage();
  const GameEventsManager& events = *GameEventsManager::Instance();
  const GameEventPtr& event = events.CurrentEvent();
  const int goalsLeft = events.GetActiveEventTasksLeftToComplete();
  if (goalsLeft == 0 && event && event->EventPrefab()->eventType == schema::TGameEventType::Campaign) {
    EventsScreen::CompletedCampaignEvent() = event;
    return LeaveForGarage("EventsScreen");
  }
  if (goalsLeft > 0) EventDetailsScreen::NeedToShowOfferPopup() = true;
  LeaveForGarage("EventDetailsScreen", event);
}

void RewardScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  using T = RewardScreen;
  table.Field("resultTitle", &T::_resultTitle).Field("collectBtn", &T::_collectBtn);
  table.Field("reward", &T::_reward).Field("goalReachedField", &T::_goalReachedField);
  table.Field("firstClearHasReward", &T::_firstClearHasReward);
  table.Field("transparentForeground", &T::_transparentForeground);
  table.Field("goalNotReachedText", &T::_goalNotReachedText);
  table.Field("completionRewardNumber", &T::_completionRewardNumber);
  table.Field("firstClearNoRewardText", &T::_firstClearNoRewardText);
  table.Field("firstClearCardText", &T::_firstClearCardText);
  table.Field("standingRewardNumber", &T::_standingRewardNumber);
  table.Field("totalRewardNumber", &T::_totalRewardNumber);
  table.Field("firstClearCardContainer", &T::_firstClearCardContainer);
  table.Field("activeColor", &T::_activeColor).Field("passiveColor", &T::_passiveColor);
}
template struct Registered<RewardScreen>;

// --- the popup ---

void RewardPopup::Setup(ItemList rewardList, bool previewMode) {
  SetActiveSafe(_collectBtn, !previewMode);
  SetActiveSafe(_closeBtn, previewMode);
  _rewardList = std::move(rewardList);
  _desc->text = Localize(previewMode ? _descPreviewText : _descCollectText);
  ShowRewards();
}

void RewardPopup::ShowRewards() {
  if (_rewardList) _reward->RepaintReward(*_rewardList, true, false);
}

void RewardPopup::OnEnabled() {
  UIHelper::SetAction(std::vector{_collectBtn, _closeBtn}, this, &CloseScreen);
  ShowRewards();
}

void RewardPopup::OnDisabled() {
  for (const Ref<Button>& button : {_collectBtn, _closeBtn})
    if (button) button->onClick.RemoveAll();
  _rewardList.reset();
}

void RewardPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  using T = RewardPopup;
  table.Field("desc", &T::_desc).Field("descPreviewText", &T::_descPreviewText);
  table.Field("descCollectText", &T::_descCollectText).Field("reward", &T::_reward);
  table.Field("collectBtn", &T::_collectBtn).Field("closeBtn", &T::_closeBtn);
}
template struct Registered<RewardPopup>;

}  // namespace zr
