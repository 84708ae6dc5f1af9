/*
 * Turns a finished daily race into the model that the result views paint. Init checks the race
 * once and decides whether it can be used; UpdateModel then derives goal, win, rewards and buttons
 * from it on each repaint. The reward state is different: it is chosen once and then moved on by
 * the ad's outcome or a skip, so it has to survive later updates. Reset lets the helper accept
 * another race.
 */
#include "ui/screens/results/challenges/daily_challenge_result_model.h"

#include <algorithm>

#include "meta/challenges/daily_challenge_manager.h"
#include "platform/core/log.h"
#include "race/car/rating/rating_influence.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/events.h"
#include "ui/screens/results/common/race_result_locale_data.h"

namespace zr {

void DailyChallengeResultViewModelHelper::Init(DailyRacePtr race) {
  if (std::exchange(_isInitialized, true)) return;
  _race = std::move(race);
  _isValid = true;
  // Logs each missing part by name and lets a single one spoil _isValid for good.
  const auto require = [this](bool isThere, std::string_view what) {
    if (!isThere) LogError("[DailyChallengeResultViewModelHelper] Init - {0} is null!", what);
    _isValid &= isThere;
  };
  require(_race != nullptr, "_race");
  // The checks below dereference the race, so a null one must leave here.
  if (!_race) return;
  require(_race->resultResponse != nullptr, "_race response");
  require(_race->Goal() != nullptr, "_race goal");
  if (_isValid) _buttonsModelHelper.Init(DailyChallengeManager::Instance()->RestartCost());
}

void DailyChallengeResultViewModelHelper::InitModel(Model& model) {
  if (std::exchange(_isModelInitialized, true)) return;
  // Reset clears the helper but not the model, so the first update of a new showing wipes what the
  // last one left, including its reward state.
  model = {};
  model.needShowTripleRewardsAnim = _isValid;
}

void DailyChallengeResultViewModelHelper::UpdateModel(Model& model,
                                                      const ChallengeResultScreenLocalization& localization,
                                                      const RaceResultLocaleData& raceResultTexts) {
  InitModel(model);
  if (!_isValid) return;
  // The order matters: UpdateRaceResult sets isWin, which SetInitialState and the check for a lost
  // lesson both read.
  UpdateGoal(model, raceResultTexts);
  UpdateRaceResult(model);
  SetInitialState(model);
  // The ad settings are loaded here, ahead of the buttons' own UpdateModel, so that clearing
  // adsReward below lasts. That later call finds the model initialized and doesn't load them
  // again.
  _buttonsModelHelper.InitModel(model.buttonsModel);
  // The game server pays no video for a lost lesson, which is free.
  if (!model.isWin && DailyChallengeManager::Instance()->RestartCost() == 0)
    model.buttonsModel.adsReward.clear();
  _buttonsModelHelper.UpdateModel(model.buttonsModel, DailyChallengeManager::Instance()->CanRestart(),
                                  localization);
}

void DailyChallengeResultViewModelHelper::UpdateGoal(Model& model,
                                                     const RaceResultLocaleData& raceResultTexts) const {
  const RaceGoal& goal = _race->Goal()->raceGoal;
  model.goalIconName = ToText(goal.type);
  model.goalDescription = goal.ObjectiveText();
  model.raceGoalResult = raceResultTexts.GetDailyChallengeMainGoalText(*_race, false);
  model.isCarTooWeak = RatingInfluence::CalculateDeltaRating(_race->RecommendedRank()) < 0;
}

void DailyChallengeResultViewModelHelper::UpdateRaceResult(Model& model) const {
  model.isWin = _race->IsAnyResultResponseGoalReached();
  UpdateRewards(model);
}

void DailyChallengeResultViewModelHelper::UpdateRewards(Model& model) const {
  model.isTripleRewards = model.isWin && _race->resultResponse->tripleReward;
  // A loss gets an empty list, and the response's rewards are dereferenced only for a win.
  model.raceRewards = model.isWin ? *_race->resultResponse->rewards : ItemList();
}

void DailyChallengeResultViewModelHelper::SetInitialState(Model& model) {
  using enum Model::RewardState;
  // Only None is replaced, so a repaint after TripleBonusReceived or TripleBonusSkipped can't
  // offer the ad again. With 2 triple rewards left a win starts as TripleBonus, with 0 as
  // NoTripleBonus; a loss stays None.
  if (model.currentState == None && model.isWin)
    model.currentState =
        DailyChallengeManager::Instance()->TripleRewardsLeft() > 0 ? TripleBonus : NoTripleBonus;
}

// Joins what the ad granted with what the race had already given. If the race gave 100 of an item
// and the ad 200, the list holds the entry of 200 followed by that of 100. raceRewards stays as it
// is, since the view counts up from it.
void DailyChallengeResultViewModelHelper::AddTripleReward(Model& model, const ItemList& rewards) {
  model.rewardsWithTripleBonus = rewards;
  std::ranges::copy(model.raceRewards, std::back_inserter(model.rewardsWithTripleBonus));
  model.currentState = Model::RewardState::TripleBonusReceived;
}

void DailyChallengeResultViewModelHelper::ResetModelOnRepainted(Model& model) const {
  // InitModel sets the flag again only after a Reset, so later paints of the same showing find it
  // off.
  if (_isValid) model.needShowTripleRewardsAnim = false;
}

}  // namespace zr
