/*
 * Answers questions about an event's goals by combining the goal records of the event's prefab
 * with the player's progress in ActiveGameEvent. The two sides are matched by goal id. The
 * functions hold no state; PaintTier() is the one that writes to widgets passed in.
 */
#include "ui/screens/events/common/event_goals.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/bonuses/bonus_manager.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_event_goals.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/core/log.h"
#include "schema/types/events.h"

namespace zr {

std::string EventGoals::FirstReward(const Record& goal) {
  return goal.reward.empty() ? std::string() : goal.reward->front();
}

// The order of steps matters: a random tier is first replaced by the concrete reward from the
// progress, then the bonus is added, and only then are car parts turned into what the player
// really gains. An empty reward skips the bonus.
std::string EventGoals::NextReward(const Record& goal, const ActiveGameEvent& event) {
  std::string reward = FirstReward(goal);
  // The server tells with the goal's progress which parts stand behind a random tier.
  if (reward.find("random_tier") != std::string::npos)
    for (const auto& progress : event.GoalProgress())
      if (*progress->id == *goal.id && !progress->possibleReward.empty())
        reward = progress->possibleReward->front();
  // The collections raise what goals pay, but not the one-time rewards of the first event.
  if (!reward.empty() && !event.EventPrefab()->initialEvent)
    reward = BonusManager::Instance().AddBonusToRewards({reward}).front();
  const auto parts = RewardsManager::IsCarPartReward(reward);
  return parts ? At(RewardsManager::GetGainedParts(parts->model, parts->count), 0) : reward;
}

void EventGoals::LogNoRewards(const Record& goal) {
  LogError("Race event goal without rewards, Id::{0}", *goal.id);
}

EventGoals::Records EventGoals::WithCards(const ActiveGameEvent& event) {
  Records goals;
  for (const auto& goal : RewardsManager::GetEventRaceGoals(*event.EventPrefab())) {
    // A Vaultbreak goal may lack a reward and is still returned, so callers must be ready for an
    // empty FirstReward().
    if (goal->reward.empty() && goal->type != schema::TRaceGoalType::Vaultbreak)
      LogNoRewards(*goal);
    else
      goals.push_back(goal);
  }
  return goals;
}

const ActiveGameEventGoal* EventGoals::Active(const ActiveGameEvent& event, const Record& goal) {
  return FindEntry(event.Goals(), &ActiveGameEventGoal::id, *goal.id);
}

bool EventGoals::IsComplete(const ActiveGameEvent& event, const Record& goal) {
  const ActiveGameEventGoal* active = Active(event, goal);
  // A goal without an active entry counts as not complete.
  return active && !active->HasRewardsLeft();
}

bool EventGoals::HasSpecificPlace(const ActiveGameEvent& event) {
  // Each listed place acts as an upper bound. With places 1, 3 and 10, a player in place 5 passes
  // because 10 >= 5, while place 12 fails.
  return std::ranges::any_of(*event.EventPrefab()->placeAbs,
                             [&](int place) { return place >= event.placeAbs; });
}

bool EventGoals::PaintTier(const ActiveGameEvent& event, Graphic& plate, Label& label) {
  // Tiers count from zero, so 0 picks the first colour and shows "T1". No limitation at all gives
  // -1, and then plate and label stay untouched.
  const int tier = event.CarLimitations().empty() ? -1 : int(event.CarLimitations().front().allowedCarTier);
  if (tier < 0) return false;
  plate.color = At(GameplaySettings::ColorSettings().tierColors, tier);
  label.text = Format("T{0}", tier + 1);
  return true;
}

std::string EventGoals::TicketsText(bool isEnough, const std::string& amount) {
  // The font and colour tags are left open, so they also apply to text appended after the amount.
  return Format("<sprite=\"Atlas_for_tags\" name=\"icn_ticket\"> <font=\"Oswald Bold SDF\"><color={0}>{1}",
                isEnough ? "#FFFFFF" : "#FF0000", amount);
}

}  // namespace zr
