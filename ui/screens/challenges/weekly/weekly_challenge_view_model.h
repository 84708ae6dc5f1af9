#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/localization/localization.h"
#include "meta/challenges/weekly_challenge_screen_model.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/content/resources.h"
#include "ui/screens/challenges/challenge_views.h"
#include "ui/screens/results/challenges/weekly_challenge_goal_view.h"

namespace zr {

// The icon and the count of a reward; none, with an error, for one that has no such form.
std::optional<RewardsManager::TextView> ReadRewardText(const std::string& reward);

struct WeeklyChallengeScreenLocalization : Asset {
  // Two text keys for a bracket of the leader board; {0} is its limit.
  struct PlaceText {
    std::string defaultPlace, playerPlace;

    const std::string& GetText(bool isPlayer) const { return isPlayer ? playerPlace : defaultPlace; }
    static void Describe(FieldTable& table);
  };

  PlaceText beInTopPercent{"Be in the top {0}%", "You are in the top {0}%"};
  PlaceText finishInTop{"Finish in the top {0}", "You are in the top {0}"};
  PlaceText top1StPlace{"1st place", "You are in 1st place"},
      top2NdPlace{"2nd place", "You are in 2nd place"}, top3RdPlace{"3rd place", "You are in 3rd place"};
  std::string lockedRaceText = "Today's race is for {0} cars";
  // These two are not translated: {0} is a reward's icon, {1} its count.
  std::string rankRewardTemplate = " {0} {1} ", rankRewardInfoTemplate = "{0} {1}";
  LocalizationEnum<DayOfWeek> dayOfWeekLocalization;

  const PlaceText& AbsolutePlace(int place) const;  // from 1
  static void Describe(FieldTable& table);
};

struct WeeklyChallengeViewModel : ChallengeViewModel {
  enum class TabTypes { Points, Rewards, BestScore };

  using CarViewModel = WeeklyChallengeScreenModel::OfferCarModel;

  struct CarsPanelViewModel {
    std::vector<CarViewModel> cars;
    bool bonusIcon = false;
  };

  struct InstantRewardViewModel {
    bool isCollected = false;
    int points = 0;
    std::vector<std::string> rewards;
  };

  struct BestScoreViewModel {
    using BestScoreCar = WeeklyChallengeScreenModel::BestScoreModel::CarModel;

    bool playUnlockVfx = false, isSelected = false;
    std::string title;
    schema::CarTier tier = schema::CarTier::None;
    int points = 0;
    std::vector<BestScoreCar> cars;
  };

  struct RankRewardViewModel {
    std::string title, rewards;  // both empty without a place on the leader board
  };

  schema::CarTier tier = schema::CarTier::None;  // None: any car may race
  RaceInfoPlayerCarViewModel playerCarViewModel;
  bool bonusForCar = false;
  CarsPanelViewModel carsPanel;
  RankRewardViewModel rankReward;
  std::vector<WeeklyChallengeGoalModel> scoreModels;
  std::vector<InstantRewardViewModel> instantRewardsModels;
  std::vector<BestScoreViewModel> bestScoreModels;
  TabTypes selectedTab = TabTypes::Points;
};

class WeeklyChallengeViewModelHelper {
 public:
  void Init(std::shared_ptr<WeeklyChallengeScreenLocalization> localization) {
    _localization = std::move(localization);
  }
  void UpdateModel(WeeklyChallengeViewModel& viewModel, const WeeklyChallengeScreenModel& model) const;

 private:
  WeeklyChallengeViewModel::RankRewardViewModel GetRankReward(
      const WeeklyChallengeScreenModel::RankInfo& rank) const;

  std::shared_ptr<WeeklyChallengeScreenLocalization> _localization;
};

}  // namespace zr
