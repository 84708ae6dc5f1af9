/*
 * Gathers what the pause panel shows from the race's mode, the player's tickets and the sound
 * settings. UpdateModel refreshes the background part for every race, then the part of the mode
 * that is running; a part whose mode isn't running keeps its former values. An event that is no
 * weekly challenge goes through the weekly part too, but gets no list of cars.
 */
#include "ui/hud/controls/pause_popup_model.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/text/text.h"
#include "foundation/time/unbiased_time.h"
#include "meta/campaign/active_campaign_race.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/daily_challenge_table.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/active_game_event.h"
#include "platform/core/format.h"
#include "race/session/definitions/race_goal.h"
#include "race/session/scene/race.h"
#include "rendering/quality/quality_profile.h"
#include "schema/types/campaign.h"
#include "schema/types/events.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "sound/sound_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

void PausePopupViewModelHelper::UpdateModel(PausePopupViewModel& model) {
  UpdateBackgroundModel(model.background);
  if (Race::IsCampaign()) UpdateChampaignModel(model.campaign);
  if (Race::IsDailyChallenge()) UpdateDailyChallengeModel(model.dailyChallenge);
  if (Race::IsEvent()) UpdateWeeklyChallengeModel(model.weeklyChallenge);
}

void PausePopupViewModelHelper::UpdateBackgroundModel(PausePopupViewModel::BackgroundModel& model) {
  // Clears the names and the icon, since a race in none of the three modes sets only the volumes
  // and the restart's price.
  model = {};
  model.soundVolume = SoundManager::GetVolume(SoundManager::SoundType::Sfx);
  model.musicVolume = SoundManager::GetVolume(SoundManager::SoundType::Music);
  int cost = 0;
  // Generic, so that any race type with these fields will do. The fields it dereferences have to
  // be set.
  const auto take = [&](const auto& race, std::string_view challenge) {
    cost = *race.costInTickets;
    model.challengeName = Localize(challenge);
    model.raceName = Localize(*race.nameInGame);
    model.cityIcon = IconManager::CityIconOf(*race.scene, *race.track);
    model.cityName = Localize(*race.scene);
    model.trackName = Localize(*race.track);
  };
  if (Race::IsCampaign()) take(RunningCampaignRace()->Prefab(), "CAMPAIGN");
  if (Race::IsDailyChallenge()) {
    take(*DailyChallengeManager::Instance()->CurrentRace()->gameEventPrefab, "DAILY CHALLENGE");
    // Has to follow take, which puts the race's own price into cost.
    cost = DailyChallengeManager::Instance()->RestartCost();
  }
  if (Race::IsEvent())
    take(*RunningEvent()->EventPrefab(),
         WeeklyChallengeManager::Instance()->IsRaceActive() ? "WEEKLY CHALLENGE" : "EVENT");
  // A free restart needs no look at the profile. A cost of 3 with 2 tickets left disables the
  // button and turns the number red.
  model.isRestartInteractable = cost == 0 || Profile::Instance()->Tickets().Current() >= cost;
  model.tickets =
      model.isRestartInteractable ? GetDigits(cost) : UIColor::GetColoredString(GetDigits(cost), "#ff0000");
}

void PausePopupViewModelHelper::UpdateChampaignModel(PausePopupViewModel::CampaignModel& model) {
  const ActiveCampaignRace& race = *RunningCampaignRace();
  // A goal may be absent, in which case its text is empty.
  const auto objective = [](const ActiveCampaignRace::Goal& goal) {
    return goal ? goal->raceGoal.ObjectiveText() : "";
  };
  model.isMainRace = race.IsMainRace();
  model.stars = race.Progress().numStars;
  model.isTricksCompleted = race.IsTricksGoalCompleted();
  model.isHiddenObjectCompleted = race.IsHiddenObjecGoalAlreadyCompleted();
  model.oneStarGoalDesc = objective(race.OneStarGoal());
  model.twoStarGoalDesc = objective(race.TwoStarGoal());
  model.threeStarGoalDesc = objective(race.ThreeStarGoal());
  model.tricksGoalDesc = objective(race.TricksGoal());
  model.hiddenObjectGoalDesc = objective(race.HiddenObjectGoal());
  model.mainGoalDesc = objective(race.AdditionalRaceGoal());
}

void PausePopupViewModelHelper::UpdateDailyChallengeModel(PausePopupViewModel::DailyChallengeModel& model) {
  // Without a running goal the description and the icon stay as they were, while the bonus counts
  // are set regardless.
  if (const RaceGoal* goal = RunningDailyChallengeGoal()) {
    model.goalDescription = goal->ObjectiveText();
    model.goalIconName = ToText(goal->type);
  }
  model.rewardBonuseMax = DailyChallengeManager::Instance()->TripleRewardsMaxCount();
  model.rewardBonuseCurrent = DailyChallengeManager::Instance()->TripleRewardsLeft();
}

void PausePopupViewModelHelper::UpdateWeeklyChallengeModel(PausePopupViewModel::WeeklyChallengeModel& model) {
  const WeeklyChallengeManager& challenge = *WeeklyChallengeManager::Instance();
  const ActiveGameEventGoals& goals = RunningEvent()->Goals();
  // Outside a weekly challenge the limit equals the number of goals, which no single type can
  // exceed, so nothing is cut.
  const int mostOfOneType = challenge.IsRaceActive() ? 2 : int(goals.size());  // the best cars need room too
  // Assigning the whole model empties the cars, so none are left over from an earlier call when
  // the day has no scores or this is a plain event.
  model = {.goalDescription = GetWeeklyChallengeGoalsDescriptions(goals, mostOfOneType), .cars = {}};
  if (!challenge.IsRaceActive()) return;
  const WeeklyChallengeScreenModel week = WeeklyChallengeScreenModel::CreateModel(challenge);
  // A weekday is made from whole days, so the time is first rounded down to its day.
  const std::chrono::weekday today(std::chrono::floor<std::chrono::days>(UnbiasedTime::Now()));
  if (const auto* scores = week.GetScoreModelToDay(today)) model.cars = scores->cars;
}

std::vector<std::string> PausePopupViewModelHelper::GetWeeklyChallengeGoalsDescriptions(
    const ActiveGameEventGoals& goals, int mostOfOneType) {
  std::vector<GoalType> types;
  // Lists the types of the unreached goals in the order in which they first appear.
  for (const ActiveGameEventGoal& goal : goals)
    if (!goal.raceGoal.IsReached() && std::ranges::count(types, goal.raceGoal.type) == 0)
      types.push_back(goal.raceGoal.type);
  std::vector<std::string> texts;
  // Groups the texts by type and starts a new count for each. Unreached goals of types A, B, A, A
  // with a limit of 2 give A, A, B; reached ones drop out before the count rises.
  for (const GoalType type : types)
    for (int count = 0; const ActiveGameEventGoal& goal : goals)
      if (goal.raceGoal.type == type && !goal.raceGoal.IsReached() && ++count <= mostOfOneType)
        texts.push_back(goal.raceGoal.ObjectiveText());
  return texts;
}

}  // namespace zr
