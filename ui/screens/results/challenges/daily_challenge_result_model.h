#pragma once

#include <string>

#include "meta/challenges/daily_challenge_table.h"
#include "server/rules/currencies.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/results/challenges/challenge_result_buttons.h"

namespace zr {

class RaceResultLocaleData;

struct DailyChallengeResultViewModel : ScreenViewModel {
  enum class RewardState { None, NoTripleBonus, TripleBonus, TripleBonusReceived, TripleBonusSkipped };

  bool isWin = false;
  std::string raceGoalResult, goalIconName, goalDescription;
  bool isCarTooWeak = false;  // for the recommended rank
  bool isTripleRewards = false;
  bool needShowTripleRewardsAnim = false;  // until the first paint
  ItemList raceRewards, rewardsWithTripleBonus;
  ChallengeResultButtonsModel buttonsModel;
  RewardState currentState = RewardState::None;
};

// Fills the model from a race that the game server has answered. Any other race leaves it empty.
class DailyChallengeResultViewModelHelper {
 public:
  using Model = DailyChallengeResultViewModel;

  void Init(DailyRacePtr race);  // only the first call after a reset counts
  void InitModel(Model& model);
  void UpdateModel(Model& model, const ChallengeResultScreenLocalization& localization,
                   const RaceResultLocaleData& raceResultTexts);
  static void SkipAdForTripleBonus(Model& model) {
    model.currentState = Model::RewardState::TripleBonusSkipped;
  }
  static void AddTripleReward(Model& model, const ItemList& rewards);
  void ResetModelOnRepainted(Model& model) const;
  void Reset() { *this = {}; }

 private:
  void UpdateGoal(Model& model, const RaceResultLocaleData& raceResultTexts) const;
  void UpdateRaceResult(Model& model) const;
  void UpdateRewards(Model& model) const;
  static void SetInitialState(Model& model);

  DailyRacePtr _race;
  bool _isInitialized = false, _isValid = false, _isModelInitialized = false;
  ChallengeResultButtonsModelHelper _buttonsModelHelper;
};

}  // namespace zr
