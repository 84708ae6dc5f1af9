#pragma once

#include <memory>

#include "ui/screens/campaign/goals/campaign_goal_view.h"

namespace zr {

class ActiveCampaignRace;

struct CampaignMainGoalsViewModel {
  CampaignGoalViewModel oneStarGoalModel, twoStarGoalModel, threeStarGoalModel, hiddenObjectGoalModel,
      tricksGoalModel;
};

// Fills the model of the five goals once. It keeps its first race until it is reset.
class CampaignMainGoalsViewModelHelper {
 public:
  void Init(std::shared_ptr<ActiveCampaignRace> race);
  void UpdateModel(CampaignMainGoalsViewModel& model) { InitModel(model); }
  void InitModel(CampaignMainGoalsViewModel& model);
  void ResetModel(CampaignMainGoalsViewModel& model);
  void Reset() { *this = {}; }

 private:
  std::shared_ptr<ActiveCampaignRace> _campaignRace;
  bool _isInitialized = false, _isValid = false, _isModelInitialized = false;
};

// The five goals of a main race.
class CampaignMainGoalsView : public Component {
 public:
  void Repaint(const CampaignMainGoalsViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<CampaignGoalView> _oneStarGoalView, _twoStarGoalView, _threeStarGoalView, _hiddenObjectGoalView,
      _tricksGoalView;
};

}  // namespace zr
