/*
 * Declares the data that the race popup paints and the helper that fills it. The model holds plain
 * values, so the view needs neither the campaign nor the profile. The helper takes a chapter and a
 * race with Init(), can update the model any number of times, and takes another pair only after
 * Reset().
 */
#pragma once

#include <memory>
#include <string>

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/campaign/goals/campaign_main_goals_view.h"
#include "ui/screens/campaign/race_info/race_info_player_car_view.h"
#include "ui/screens/campaign/race_info/race_info_rewards_view.h"

namespace zr {

class ActiveCampaignChapter;
struct CampaignRaceProgress;

struct CampaignRaceInfoPopUpViewModel : ScreenViewModel {
  // None belongs to an empty model and hides the status; the others rise with the player's
  // progress.
  enum class Status { None, New, Good, Great, AllClear };

  std::string raceNumberText, raceName;
  Status currentStatus = Status::None;
  bool isMainRace = false;
  CampaignMainGoalsViewModel mainGoalsViewModel;
  CampaignGoalViewModel additionalGoalModel;  // of an optional race
  RaceInfoPlayerCarViewModel carViewModel;
  UICampaignRaceInfoPopUp::RewardsViewModel rewardsViewModel;
  int costInTickets = 0;
  // The two ticket flags only colour the prices and steer taps; they lock no button.
  bool isEnoughTickets = false;
  int costInAutoTickets = 0;
  bool isEnoughAutoTickets = false;
  bool isRaceAvaliable = false;  // it has tries left today
  int requiredAutoRaceStars = 0;
  bool isAutoRaceAvaliable = false;  // it has those stars
  int chapterNumber = 0;
  schema::CarTier campaignTier = schema::CarTier::None;
};

class CampaignRaceInfoPopUpViewModelHelper {
 public:
  using Model = CampaignRaceInfoPopUpViewModel;

  // Only the first call after a reset counts. Without a chapter or a race the model stays empty.
  void Init(std::shared_ptr<ActiveCampaignChapter> chapter, std::shared_ptr<ActiveCampaignRace> race);
  void UpdateModel(Model& model);
  void ResetModel(Model& model);
  // Assigning a fresh helper releases the chapter and the race and lets the next Init() count. It
  // leaves the model alone, which ResetModel() empties.
  void Reset() { *this = {}; }

  // Depends on its arguments only, so it needs no Init().
  static Model::Status GetStatus(bool isMainRace, const CampaignRaceProgress& progress);

 private:
  void InitModel(Model& model);
  void InitGoals(Model& model);
  void InitCarViewModel(RaceInfoPlayerCarViewModel& model) const;
  void InitRewardsModel(UICampaignRaceInfoPopUp::RewardsViewModel& model) const;
  static void InitOfferGrowInvestPackRewardsModel(UICampaignRaceInfoPopUp::RewardsViewModel& model);
  void UpdateRewardsModelTodayTries(UICampaignRaceInfoPopUp::RewardsViewModel& model) const;
  void UpdateCostInTickets(Model& model) const;
  void UpdateCostInAutoTickets(Model& model) const;

  std::shared_ptr<ActiveCampaignChapter> _campaignChapter;
  std::shared_ptr<ActiveCampaignRace> _campaignRace;
  // The first says that Init() has run, the second that it got both a chapter and a race.
  bool _isInitialized = false, _isValid = false;
  CampaignMainGoalsViewModelHelper _mainGoalsViewModelHelper;
};

}  // namespace zr
