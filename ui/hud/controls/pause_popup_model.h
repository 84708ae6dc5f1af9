#pragma once

#include <string>
#include <vector>

#include "meta/challenges/weekly_challenge_screen_model.h"
#include "meta/events/game_event_goals.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// What the pause popup shows. Texts are in the player's language.
struct PausePopupViewModel : public ScreenViewModel {
  struct BackgroundModel {
    float soundVolume = 1, musicVolume = 1;
    std::string tickets;  // what a restart costs; red when the player has too few
    std::string cityIcon, cityName, trackName, challengeName, raceName;
    bool isRestartInteractable = true;
  };
  struct CampaignModel {
    bool isMainRace = false, isHiddenObjectCompleted = false, isTricksCompleted = false;
    int stars = 0;  // won in earlier runs
    std::string oneStarGoalDesc, twoStarGoalDesc, threeStarGoalDesc, hiddenObjectGoalDesc, tricksGoalDesc;
    std::string mainGoalDesc;  // of an additional race
  };
  struct DailyChallengeModel {
    std::string goalDescription, goalIconName, bestResult;
    int rewardBonuseMax = 0, rewardBonuseCurrent = 0;
  };
  struct WeeklyChallengeModel {
    std::vector<std::string> goalDescription;
    std::vector<WeeklyChallengeScreenModel::BestScoreModel::CarModel> cars;  // today's best
  };

  BackgroundModel background;
  CampaignModel campaign;
  DailyChallengeModel dailyChallenge;
  WeeklyChallengeModel weeklyChallenge;
};

struct PausePopupViewModelHelper {
  static void UpdateModel(PausePopupViewModel& model);  // the background, and the part of the race's mode

  // Of the goals that aren't reached, by type.
  static std::vector<std::string> GetWeeklyChallengeGoalsDescriptions(const ActiveGameEventGoals& goals,
                                                                      int mostOfOneType);

 private:
  static void UpdateBackgroundModel(PausePopupViewModel::BackgroundModel& model);
  static void UpdateChampaignModel(PausePopupViewModel::CampaignModel& model);
  static void UpdateDailyChallengeModel(PausePopupViewModel::DailyChallengeModel& model);
  static void UpdateWeeklyChallengeModel(PausePopupViewModel::WeeklyChallengeModel& model);
};

}  // namespace zr
