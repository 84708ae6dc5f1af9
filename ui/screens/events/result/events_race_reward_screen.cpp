/*
 * Runs the screen after an event's race, from its labels to the way out. OnEnabled wires the
 * buttons and then calls Repaint, which fills the labels, rewards and statistics and finally
 * decides about the ad; OnDisabled undoes the wiring. While an ad reward is on offer, the other
 * buttons may start locked, until a delay has passed or the ad has been shown. The restart button
 * also depends on the player's tickets, so its state is set through SetRestartInteractable. OnNext
 * picks the destination from the kind of race and the state of its event.
 */
#include "ui/screens/events/result/events_race_reward_screen.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/time/late_callback.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_events_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "race/session/definitions/race_event.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "schema/types/ads.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "services/ads/ad_network.h"
#include "services/ads/ads_manager.h"
#include "ui/framework/rewards/drop_items_utils.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/hud/screen/hud_helpers.h"
#include "ui/screens/events/common/event_goals.h"
#include "ui/screens/events/common/event_reward_item.h"
#include "ui/screens/events/details/event_details_screen.h"
#include "ui/screens/events/result/event_race_task_item.h"
#include "ui/screens/results/common/race_result_locale_data.h"
#include "ui/screens/results/common/race_result_screen.h"
#include "ui/screens/shop/boosters/boosters_helper.h"
#include "ui/widgets/buttons/watch_ad_action_button.h"

namespace zr {

void EventsRaceRewardScreen::OnEnabled() {
  RaceResultScreen::OnEnabled();
  UIHelper::SetAction(_showCarBtn, this, [this] { OnShowCar(); });
  UIHelper::SetAction(_restartBtn, this, [this] { OnRestart(); });
  UIHelper::SetAction(_nextBtn, this, [this] { OnNext(); });
  WatchAdActionButton::Actions actions = AdActions();
  // Once an ad has been shown, the player need not wait any longer: passing true stops a pending
  // delay and unlocks the buttons, whatever the result says.
  actions.onAdShown = LateCallback<const AdVideoResult&>(this, [this](const AdVideoResult&) {
    SetAcceptInput(true);
    EnableNonAdButtons(true);
  });
  _watchAdActionBtn->Init(std::move(actions));
  // This comes after Init because RepaintButtons sets the label and the state of the ad button.
  Repaint();
}

void EventsRaceRewardScreen::OnDisabled() {
  RaceResultScreen::OnDisabled();
  // A delayed unlock must not reach the buttons after the screen has gone. The loop below releases
  // them itself, so that a lock is not carried over to the next showing.
  _nonAdButtonsAnimateTween.Stop();
  for (const Ref<Button>& button : {_showCarBtn, _restartBtn, _nextBtn}) {
    if (!button) continue;
    button->onClick.RemoveAll();
    button->interactable = true;
  }
  if (_watchAdActionBtn) _watchAdActionBtn->ResetView();
}

// --- painting ---

void EventsRaceRewardScreen::Repaint() {
  const GameEventPtr event = RunningEvent();
  if (RaceEndController::CurrentMode() == schema::TRaceMode::Event && event) {
    RepaintEventLabels(*event);
  } else if (RaceEndController::CurrentMode() == schema::TRaceMode::DailyChallenge) {
    // A daily challenge gets only its name and colours from the prefab of its race; the text that
    // counts the tasks is left alone.
    RepaintName(*DailyChallengeManager::Instance()->CurrentRace()->gameEventPrefab);
  }
  const RefillableResource& tickets = Profile::Instance()->Tickets();
  const bool hasTickets = tickets.Current() > 0;
  _ticketsLabel->text =
      EventGoals::TicketsText(hasTickets, Format("{0}/{1}", tickets.Current(), tickets.Max()));
  RepaintBoosters();
  // The goal's text and the price of a restart both come from the event, so without one these two
  // labels keep what they had.
  if (event) {
    _raceTimeLabel->text = _raceResultLocaleData->GetEventMainGoalText(*event, true);
    _restartPriceLabel->text =
        EventGoals::TicketsText(hasTickets, std::to_string(*event->EventPrefab()->costInTickets));
  }
  RepaintRewards();
  RepaintTasks();
  // An event that ended during the race offers nothing more to win, so the restart goes even if
  // some of its cards are unfinished.
  if (event && IsOver(*event)) HideRestart();
  RepaintButtons();
}

// The weekly challenge keeps its own count of tasks, so while one of its races is active the event
// manager is not asked.
int EventsRaceRewardScreen::OpenRewardsCount() {
  const WeeklyChallengeManager& weekly = *WeeklyChallengeManager::Instance();
  return weekly.IsRaceActive() ? weekly.GetActiveRaceTasksLeftToComplete()
                               : GameEventsManager::Instance()->GetActiveEventTasksLeftToComplete();
}

bool EventsRaceRewardScreen::IsTutorialRace() {
  return !WeeklyChallengeManager::Instance()->IsRaceActive() &&
         GameEventsManager::IsTutorialEventRace(GameEventsManager::Instance()->CurrentEvent());
}

// A weekly challenge race is not treated as over here, whatever the event manager says about the
// event's id.
bool EventsRaceRewardScreen::IsOver(const ActiveGameEvent& event) {
  return !WeeklyChallengeManager::Instance()->IsRaceActive() &&
         GameEventsManager::Instance()->IsEventFinished(event.Id());
}

void EventsRaceRewardScreen::RepaintName(const schema::TGameEventPrefab& record) {
  _eventTypeLabel->text = Localize(*record.nameInGame);
  _eventTypeLabel->color = GameplaySettings::ColorSettings().GetEventColor(record.eventType);
  // This resets the colour that RepaintEventLabels changes once all tasks are done. The name
  // therefore has to be painted before the count.
  _eventTasksCountLabel->color = _tasksColor;
}

void EventsRaceRewardScreen::RepaintEventLabels(const ActiveGameEvent& event) {
  RepaintName(*event.EventPrefab());
  std::string& text = _eventTasksCountLabel->text;
  // The order of the cases matters. An ended event hides its open tasks, and a championship shows
  // the player's place only when no task is open; what remains is an event with everything
  // completed.
  if (IsOver(event)) {
    text = Localize("The event is over");  // it ended during the race, so no more rewards can be won
  } else if (const int open = OpenRewardsCount(); open > 0) {
    text = Localize(_tasksText);
    // Only the first placeholder is replaced. If it were "#" and 3 rewards were open, "# left"
    // would become "3 left". A translation without the placeholder is shown unchanged.
    if (const size_t at = text.find(_replaceSimbol); at != std::string::npos)
      text.replace(at, _replaceSimbol.size(), std::to_string(open));
  } else if (event.IsChampionship()) {
    text = Format(Localize("Your place in the event: {0}"), event.placeAbs);  // not the one in this race
  } else {
    _eventTasksCountLabel->color = _tasksCompletedColor;
    text = Localize(_tasksCompletedText);
  }
}

void EventsRaceRewardScreen::RepaintBoosters() {
  constexpr auto type = schema::BoosterType::Vaziruru;
  using Rules = BoostersHelper::BoosterManager;
  // The boosters appear if one is already active or can still be bought; otherwise the whole
  // container is hidden.
  _boostersContainer->SetActive(Rules::IsBoosterActivated(type) || Rules::IsBoosterCanBePurchased(type));
  _boostersLabel->text = BoostersHelper::TextGen().GetBoostersText(
      type, BoostersHelper::BoosterRaceTypes::Events, false, false, false);
}

// --- the ad, for whose sake the other buttons wait a moment ---

void EventsRaceRewardScreen::RepaintButtons() {
  SetActiveSafe(_watchAdActionBtn, !IsTutorialRace());
  // The tutorial offers no ad, so there is nothing to hold the other buttons back for.
  if (IsTutorialRace()) return EnableNonAdButtons(true);
  const std::optional<DropItem> reward = DropItemsInfo::GetOneDropItemInfo(
      *RemotePrefabsManager::Prefabs().adsRewardsSettings->eventRaceRewardItemId);
  // Without a reward to offer, the other buttons are free at once and the ad button is disabled
  // below. With one, they may be held back for a moment.
  EnableNonAdButtons(!reward);
  const auto label =
      reward ? DropItemsUtils::TryGetUIStringForDropItem(*reward, true) : DropItemsUtils::CountLabel();
  // The reward's own text is used only if it comes with a sprite; otherwise the button gets the
  // general claim text.
  _watchAdActionBtn->SetActionButtonLabel(label.hasSprite ? label.text : _adClaimText, false);
  _watchAdActionBtn->SetInteractable(reward.has_value());
}

void EventsRaceRewardScreen::EnableNonAdButtons(bool instant) {
  _nonAdButtonsAnimateTween.Stop();
  // The exchange stands first so that it runs on every call and marks the wait as used, even for
  // an instant call. With the flag clear, a call with false locks the buttons; the next such call
  // finds the flag set and unlocks them immediately. This way a repaint does not start the wait
  // again.
  const bool holdsBack = !std::exchange(_isNonAdButtonsAnimated, true) && !instant;
  SetNonAdButtonsInteractable(!holdsBack);
  if (!holdsBack) return;
  const auto delay = float(RemotePrefabsManager::Prefabs().adsRewardsSettings->eventRaceBtnsFadeDelaySeconds);
  // The handle is kept so that an instant unlock, or the screen being disabled, can stop the wait.
  _nonAdButtonsAnimateTween =
      CoroutineStarter::InvokeAfterDelay(this, delay, [this] { SetNonAdButtonsInteractable(true); });
}

void EventsRaceRewardScreen::SetNonAdButtonsInteractable(bool interactable) {
  _nextBtn->interactable = _showCarBtn->interactable = interactable;
  SetRestartInteractable(interactable);
}

void EventsRaceRewardScreen::SetRestartInteractable(bool interactable) {
  // The change is applied a frame later, and the tickets and the event are read at that moment,
  // not at the call. An unlock is only a request: with a cost of 2 and 1 ticket left, the button
  // stays locked. Without a running event the cost is 0, so the tickets are no obstacle.
  CoroutineStarter::InvokeAfterFrames(this, 1, [this, interactable] {
    const GameEventPtr event = RunningEvent();
    const int cost = event ? *event->EventPrefab()->costInTickets : 0;
    _restartBtn->interactable = interactable && Profile::Instance()->Tickets().Current() >= cost;
  });
}

void EventsRaceRewardScreen::OnAdSuccessShown(AdsManager::Done done) {
  const GameEventPtr& event = GameEventsManager::Instance()->CurrentEvent();
  // The claim also works without a current event and then carries an empty id. The button changes
  // to its claimed state in the reply's callback, not when the ad ends.
  ClaimRaceAdRewards(event ? event->Id() : "", AdsManager::Placement::EventResult, done,
                     [this](const AdReply&) {
                       _watchAdActionBtn->SetActionButtonLabel(_adClaimedText, false);
                       _watchAdActionBtn->SetInteractable(false);
                     });
}

// --- the other buttons ---

void EventsRaceRewardScreen::OnShowCar() {
  // The old value of the flag equals the new visibility, so the objects must be switched before it
  // is flipped: with the flag at false, they are hidden and the flag becomes true.
  SetActiveSafe(_objectToHide, _hidden);
  _hidden = !_hidden;
  _showCarBtn->Object().GetInChildren<Label>()->text =
      Localize(_hidden ? _raceResultLocaleData->StatsText() : _raceResultLocaleData->ShowCarText());
}

void EventsRaceRewardScreen::OnRestart() {
  SetRestartInteractable(false);
  GameEventsManager& events = *GameEventsManager::Instance();
  if (Race::IsCampaign())
    CampaignManager::Instance()->TryRestartRace(AwaitRestart());
  else if (Race::IsEvent() && events.IsEventFinished(RaceEndController::TargetRaceEvent()->eventId))
    OnNext();
  else if (Race::IsEvent())
    events.TryToRestartRace(AwaitRestart());
}

void EventsRaceRewardScreen::OnNext() {
  // OnRestart also calls this method directly, without a click on the Next button, so the lock has
  // to be checked here as well.
  if (!_nextBtn->interactable) return;
  const CampaignManager& campaign = *CampaignManager::Instance();
  const GameEventPtr& event = GameEventsManager::Instance()->CurrentEvent();
  const bool isFirstEvent = Tutorial().EnableTutorial() && event && event->EventPrefab()->initialEvent;
  const bool isOver = event && GameEventsManager::Instance()->IsEventFinished(event->Id());
  // The first event of the tutorial and an ended event both skip the details screen and lead
  // straight to the garage.
  if (Race::IsEvent() && (isFirstEvent || isOver)) return LeaveForGarage();
  if (Race::IsEvent()) {
    // The flag is set before leaving, so that it is in place by the time the details screen opens.
    // It is raised only while rewards are still open.
    if (OpenRewardsCount() > 0) EventDetailsScreen::NeedToShowOfferPopup() = true;
    LeaveForGarage("EventDetailsScreen", event);
  } else if (Race::IsCampaign() && campaign.raceStartedFromCampaignScreen) {
    LeaveForGarage("CampaignChapterScreen", campaign.CurrentRace());
  } else {
    LeaveForGarage();
  }
}

// The names are plain strings that the compiler cannot check against the members. Renaming a
// member does not change its name here, so spellings such as replaceSimbol have to be kept as they
// are.
void EventsRaceRewardScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  using T = EventsRaceRewardScreen;
  table.Field("ticketsLabel", &T::_ticketsLabel).Field("raceTimeLabel", &T::_raceTimeLabel);
  table.Field("eventTypeLabel", &T::_eventTypeLabel);
  table.Field("eventTasksCountLabel", &T::_eventTasksCountLabel).Field("boostersLabel", &T::_boostersLabel);
  table.Field("restartPriceLabel", &T::_restartPriceLabel);
  table.Field("rewardsTitleLabel", &T::_rewardsTitleLabel).Field("showCarBtn", &T::_showCarBtn);
  table.Field("restartBtn", &T::_restartBtn).Field("nextBtn", &T::_nextBtn);
  table.Field("watchAdActionBtn", &T::_watchAdActionBtn).Field("taskItemPrefab", &T::_taskItemPrefab);
  table.Field("rewardItemPrefab", &T::_rewardItemPrefab);
  table.Field("rewardChampItemPrefab", &T::_rewardChampItemPrefab);
  table.Field("rewardContent", &T::_rewardContent).Field("tickets", &T::_tickets);
  table.Field("boostersContainer", &T::_boostersContainer).Field("objectToHide", &T::_objectToHide);
  table.Field("tasksColor", &T::_tasksColor).Field("tasksCompletedColor", &T::_tasksCompletedColor);
  table.Field("raceResultLocaleData", &T::_raceResultLocaleData).Field("replaceSimbol", &T::_replaceSimbol);
  table.Field("tasksText", &T::_tasksText).Field("tasksCompletedText", &T::_tasksCompletedText);
  table.Field("rewardsText", &T::_rewardsText).Field("endEventRewardText", &T::_endEventRewardText);
  table.Field("adClaimText", &T::_adClaimText).Field("adClaimedText", &T::_adClaimedText);
  table.Field("secText", &T::_secText).Field("statPosition", &T::_statPosition);
  table.Field("statTokens", &T::_statTokens).Field("statNearMisses", &T::_statNearMisses);
  table.Field("statAirTime", &T::_statAirTime).Field("statTakedown", &T::_statTakedown);
  table.Field("statNiceDrifts", &T::_statNiceDrifts).Field("statGreatDrifts", &T::_statGreatDrifts);
  table.Field("statPerfectDrifts", &T::_statPerfectDrifts).Field("statTripleNitro", &T::_statTripleNitro);
  table.Field("statNitroFlash", &T::_statNitroFlash);
}
template struct Registered<EventsRaceRewardScreen>;

}  // namespace zr
