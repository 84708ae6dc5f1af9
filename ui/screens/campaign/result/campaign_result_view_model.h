#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/content/resources.h"
#include "schema/enumerations/offers.h"
#include "server/rules/currencies.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class ActiveCampaignRace;
class RaceResultLocaleData;

class CampaignResultLocalization : public Asset {
 public:
  std::string RewardBonusGrowInvestDescription() const;

  static void Describe(FieldTable& table);

 private:
  std::string _rewardBonusGrowInvestDescription;  // a text key
};

struct CampaignResultScreenViewModel : ScreenViewModel {
  enum class RewardsState { None, ExtraGoal, BonusOffer, MainGoal, Empty };

  // One page of rewards.
  struct RewardsData {
    RewardsState state = RewardsState::None;
    std::string iconId, description;
    ItemList rewards;
    ItemList adRewards;  // the totals after the ad
    bool isAdSuccessShown = false;
  };
  struct GetGrowInvestModel {
    schema::TOfferType offerType = {};
    std::string title;
    ItemList rewards;
  };

  bool isWin = false;
  std::string raceGoalResult;
  bool isStarsEnable = false;
  int starsCount = 0;  // of this run
  RewardsData currentRewardsData;
  bool isMainRace = false;
  bool showGetGrowInvest = false;
  GetGrowInvestModel currentGetGrowInvestModel;
  std::string resultDescription;

  // A main race's goals; "completed" counts earlier runs too.
  bool isOneStarCompleted = false, isTwoStarCompleted = false, isThreeStarCompleted = false;
  bool isHiddenObjectCompleted = false, isHiddenObjectCompletedDuringRace = false, isTricksCompleted = false;
  std::string oneStarGoalDesc, twoStarGoalDesc, threeStarGoalDesc, hiddenObjectGoalDesc, tricksGoalDesc;

  int costInTickets = 0;  // of a restart
  bool isEnoughTickets = false;
  bool isUpgradeOfUse = false;  // the car that has raced is too weak, and not yet fully upgraded
  bool canUpgradeCar = false;   // at once

  // An optional race's goal.
  bool isAdditionalGoalCompleted = false;
  std::string additionalGoalDesc, additionalGoalIcon;

  // Exactly one of these two and showGetGrowInvest holds.
  bool IsWinState() const { return isWin || isHiddenObjectCompletedDuringRace; }
  bool ShowWinState() const { return IsWinState() && !showGetGrowInvest; }
  bool ShowFailState() const { return !IsWinState() && !showGetGrowInvest; }
};

// Turns the game server's answer into pages of rewards, and knows which of them is shown.
class CampaignResultScreenViewModelHelper {
 public:
  using Model = CampaignResultScreenViewModel;

  // Only the first call after a reset counts.
  void Init(std::shared_ptr<ActiveCampaignRace> race,
            std::shared_ptr<RaceResultLocaleData> raceResultLocaleData,
            std::shared_ptr<CampaignResultLocalization> localization);
  void UpdateModel(Model& model);
  void Reset() { *this = {}; }

  bool TrySwitchRewardsState();        // to the next page
  bool TrySwitchGetGrowInvestState();  // to the offer, once in a run of the program
  void SwitchToFailState(
      Model& model);  // after the pages of a lost race in which the hidden object was found
  void SetCurrentStateAdSuccessShown();
  void SetCurrentStateAdRewards(const ItemList& adRewards);

 private:
  void GenerateRewardsDataStates();
  void InitModel(Model& model) const;
  void UpdateGoals(Model& model) const;
  static void UpdateGetGrowInvestModel(Model::GetGrowInvestModel& model);
  Model::RewardsData* CurrentPage();

  std::shared_ptr<ActiveCampaignRace> _campaignRace;
  std::shared_ptr<RaceResultLocaleData> _raceResultLocaleData;
  std::shared_ptr<CampaignResultLocalization> _localization;
  bool _isInitialized = false, _isValid = false, _isModelInitialized = false;
  std::vector<Model::RewardsData> _allRewardsData;
  int _currentRewardsStateIdx = -1;
  bool _showGetGrowInvest = false;
  bool _isHiddenObjectShown = false;
};

}  // namespace zr
