/*
 * Builds the two lists of the screen after an event's race: the statistics and the reward cards.
 * RepaintTasks turns the sorted records of CollectStats into lines. RepaintRewards chooses between
 * the goal progress in the server's reply, the goals achieved in the tutorial and the reward for a
 * championship place. Cards for goals go through AddReward, which also reports newly reached goals
 * to analytics. Both lists destroy their earlier copies first, so a repaint does not pile up
 * duplicates.
 */
#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/race_stats_type.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_event_goals.h"
#include "meta/events/game_events_manager.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_stats.h"
#include "schema/find_record.h"
#include "schema/types/events.h"
#include "schema/types/events_calls.h"
#include "schema/types/leagues_calls.h"
#include "services/events/progress/analytic_event_objective.h"
#include "ui/hud/screen/hud_helpers.h"
#include "ui/screens/events/common/event_goals.h"
#include "ui/screens/events/common/event_reward_item.h"
#include "ui/screens/events/result/event_race_task_item.h"
#include "ui/screens/events/result/events_race_reward_screen.h"

namespace zr {

// --- statistics ---

std::vector<EventsRaceRewardScreen::StatItem> EventsRaceRewardScreen::CollectStats() const {
  using Type = schema::TRaceGoalType;
  using Stat = RaceStatsType;
  // The air time is counted in hundredths of a second, so a count of 250 is shown as 2.50 with the
  // postfix for seconds.
  constexpr float secondsPerCount = 0.01f;  // of the time in the air
  // True if the current event has a goal of this type that needs more than zero. Without an event
  // nothing is asked for, and so no line is highlighted on this ground.
  const auto asksFor = [event = GameEventsManager::Instance()->CurrentEvent()](Type type) {
    return event && std::ranges::any_of(event->Goals(), [type](const ActiveGameEventGoal& goal) {
             return goal.raceGoal.need > 0 && goal.raceGoal.type == type;
           });
  };
  const auto count = [](Stat stat) { return RaceStats::GetCountByAllCars(PlayerContext::PlayerId(), stat); };
  const bool drifts = asksFor(Type::DriftTrial);

  // The leading number is the place within the highlighted or the plain group. Numbers 0 and 1 are
  // left for the position and the tokens, which are added below only when they apply.
  std::vector<StatItem> stats = {
      {2, _statNearMisses, count(Stat::NearMiss), false},
      {3, _statAirTime, count(Stat::JumpDuration), asksFor(Type::AirTrial), _secText, secondsPerCount},
      {4, _statTakedown, count(Stat::DestroyCar),
       asksFor(Type::TakedownTrial) || asksFor(Type::TakedownCompetition)},
      {5, _statNiceDrifts, count(Stat::DriftNice), drifts},
      {6, _statGreatDrifts, count(Stat::DriftGreat), drifts},
      {7, _statPerfectDrifts, count(Stat::DriftPerfect), drifts},
      {8, _statTripleNitro, count(Stat::TripleNitro), asksFor(Type::NitroTriple)},
      {9, _statNitroFlash, count(Stat::NitroFlash), asksFor(Type::NitroFlash)}};
  if (Race::Instance() && Race::Instance()->OpponentsExist())
    stats.push_back({0, _statPosition, PlayerContext::Player().positionOnFinish, true});
  if (asksFor(Type::ScoreTrial)) stats.push_back({1, _statTokens, count(Stat::Coin), true});
  // False sorts before true, so the highlighted lines come first, each group by its number. In an
  // air trial against opponents the order begins with 0 and 3, followed by the plain 2, 4, 5 and
  // so on. The numbers are distinct, so the sort needs no stability.
  std::ranges::sort(stats, {},
                    [](const StatItem& stat) { return std::pair(!stat.highlighted, stat.sortIndex); });
  return stats;
}

void EventsRaceRewardScreen::RepaintTasks() {
  DestroyAndClear(_tasks);
  for (const StatItem& stat : CollectStats()) {
    const auto line = _tasks.emplace_back(Copy(_taskItemPrefab, _taskItemPrefab->Object().Parent()));
    SetActiveSafe(line, true);
    line->Repaint(stat.statName, stat.statValue, stat.highlighted, stat.factor, stat.postfix);
  }
}

// --- rewards ---

void EventsRaceRewardScreen::RepaintRewards() {
  DestroyAndClear(_rewards);
  // The championship card is a single object that is reused, not copied, so it is hidden here
  // instead of destroyed. RepaintChampionshipReward shows it again if there is a reward.
  SetActiveSafe(_rewardChampItemPrefab, false);
  SetActiveSafe(_rewardsTitleLabel, true);
  _rewardsTitleLabel->text = Localize(_rewardsText);
  const GameEventsManager& events = *GameEventsManager::Instance();
  const GameEventPtr& event = events.CurrentEvent();
  if (!event) return;
  if (IsTutorialRace()) return RepaintTutorialRewards();

  // An ordinary event without a reply gets no cards. A championship whose reply is absent or
  // carries no goal progress falls back to the reward for the player's place.
  if (!event->IsChampionship()) {
    if (const auto& reply = events.EndEventRaceResponse()) RepaintProgressRewards(reply->raceGoalProgresses);
  } else if (const auto& reply = events.EndChampEventRaceResponse();
             reply && reply->raceGoalProgresses.IsSet()) {
    RepaintProgressRewards(reply->raceGoalProgresses);
  } else {
    RepaintChampionshipReward(*event);
  }
}

void EventsRaceRewardScreen::RepaintProgressRewards(const GoalProgressList& progresses) {
  const GameEventPtr event = WeeklyChallengeManager::Instance()->IsRaceActive()
                                 ? RunningEvent()
                                 : GameEventsManager::Instance()->GetUpdatedCurrentActiveGameEvent();
  if (!event) return HideRestart();
  // The server also lists the goals that this race has missed, but without a reward.
  const auto gained = [&](const schema::TGameEventRaceGoal& goal) {
    // Yields the first reward of the goal's progress record, or an empty string if the reply has
    // no record for this goal. An empty result means "not gained in this race" in the code below.
    const auto progress = FindRecord(progresses, &schema::TGameEventRaceGoalProgress::id, goal.id);
    return progress ? At(*progress->reward, 0) : std::string();
  };
  EventGoals::Records goals = EventGoals::WithCards(*event);
  // The key puts the goals gained in this race first, then those still open, then those completed
  // earlier: (false, *) < (true, false) < (true, true). The stable sort keeps the event's own
  // order among equals.
  std::ranges::stable_sort(goals, {}, [&](const auto& goal) {
    return std::pair(gained(*goal).empty(), EventGoals::IsComplete(*event, *goal));
  });
  for (const auto& goal : goals) {
    const std::string reward = gained(*goal);
    const bool isNew = !reward.empty();
    // A goal not gained now shows the reward that it would bring next, on a dimmed card.
    AddReward(*goal, *event, isNew ? reward : EventGoals::NextReward(*goal, *event), isNew);
  }
  // The test also holds for an empty list, so an event without cards loses its restart button too.
  if (std::ranges::all_of(_rewards, [](const auto& card) { return card->IsFinished(); })) HideRestart();
}

void EventsRaceRewardScreen::RepaintTutorialRewards() {
  HideRestart();
  const GameEventPtr event = GameEventsManager::Instance()->GetUpdatedCurrentActiveGameEvent();
  const EventGoals::Records& achieved = TutorialProcessor::Utils::EventGoalsAchieved();
  EventGoals::Records goals = RewardsManager::GetEventRaceGoals(*event->EventPrefab());
  const auto isAchieved = [&](const auto& goal) {
    // The achieved goals may be other objects than the event's records, so they are matched by id
    // and not by address.
    return std::ranges::any_of(achieved, [&](const auto& other) { return *other->id == *goal->id; });
  };
  // Only the new order matters, achieved goals first, so the returned range is not needed.
  std::ranges::stable_partition(goals, isAchieved);
  for (const auto& goal : goals)
    AddReward(*goal, *event, EventGoals::FirstReward(*goal),
              isAchieved(goal) || EventGoals::IsComplete(*event, *goal));
}

void EventsRaceRewardScreen::RepaintChampionshipReward(const ActiveGameEvent& event) {
  // The title changes before the check for a reward, so it stays even when the place brings none
  // and the card remains hidden.
  _rewardsTitleLabel->text = Localize(_endEventRewardText);
  const std::string reward = GameEventsManager::GetEventPlaceOrRankReward(event);
  if (reward.empty()) return;
  const bool isSpecific = EventGoals::HasSpecificPlace(event);
  SetActiveSafe(_rewardChampItemPrefab, true);
  // There is no goal behind this card, hence the null. A specific place is shown as placeAbs, and
  // otherwise the card gets place; the flags must agree with that choice.
  _rewardChampItemPrefab->Repaint(reward, nullptr, event, isSpecific ? event.placeAbs : event.place,
                                  isSpecific, isSpecific);
}

void EventsRaceRewardScreen::AddReward(const schema::TGameEventRaceGoal& goal, const ActiveGameEvent& event,
                                       const std::string& reward, bool isNew) {
  constexpr auto objective = AnalyticEventObjective::ObjectiveType::ChallengeTask;
  const Ref<EventRewardItem> card = _rewards.emplace_back(Copy(_rewardItemPrefab, _rewardContent));
  SetActiveSafe(card, true);
  card->Repaint(reward, &goal, event, 0, false, true);
  // Dimmed cards leave here, so the analytics below see only goals counted as new.
  if (!isNew) return card->Dim();
  card->MarkAsNew();
  AnalyticEventObjective::CompleteBefore(objective);
  // The objective is identified by the goal's first reward, even if the card shows a different
  // one. The parameters are filled in before Complete is called.
  AnalyticEventObjective::FillParamsBasedOnRewardId(objective, EventGoals::FirstReward(goal));
  AnalyticEventObjective::Complete(objective);
}

void EventsRaceRewardScreen::HideRestart() {
  SetActiveSafe(_restartBtn, false);
  _tickets->SetActive(false);
}

}  // namespace zr
