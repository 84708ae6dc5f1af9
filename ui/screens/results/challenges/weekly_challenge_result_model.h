#pragma once

#include <vector>

#include "meta/events/active_game_event.h"
#include "server/rules/currencies.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/results/challenges/challenge_result_buttons.h"
#include "ui/screens/results/challenges/weekly_challenge_goal_view.h"

namespace zr {

struct WeeklyChallengeResultModel : ScreenViewModel {
  enum class WinScreenState { None, Score, Rewards, Goals };  // the pages of a win, in their order

  bool isWin = false;
  int racePoints = 0, bonusRacePoints = 0;
  int beforeRaceTotalPoints = 0, totalPoints = 0;
  WinScreenState winState = WinScreenState::None;
  ItemList raceRewards;
  std::vector<ItemList> convertedRaceRewards;  // what each of them has become
  std::vector<WeeklyChallengeGoalModel> goalModels;
  ChallengeResultButtonsModel buttonsModel;
};

// Fills the model from a race that the game server has answered. Any other race leaves it empty.
class WeeklyChallengeResultModelHelper {
 public:
  using Model = WeeklyChallengeResultModel;

  void Init(GameEventPtr race);  // only the first call after a reset counts
  void InitModel(Model& model);
  void UpdateModel(Model& model, const ChallengeResultScreenLocalization& localization);
  static bool TrySwitchWinState(Model& model);  // to the next page that has something to show
  static bool IsWinStateValid(const Model& model, Model::WinScreenState state);
  void Reset() { *this = {}; }

 private:
  void UpdateTotalPoints(Model& model) const;
  void UpdateRacePoints(Model& model) const;
  void UpdateState(Model& model) const;
  void UpdateGoals(Model& model) const;

  ChallengeResultButtonsModelHelper _buttonsModelHelper;
  bool _isInitialized = false, _isValid = false, _isModelInitialized = false;
  GameEventPtr _race;
};

}  // namespace zr
