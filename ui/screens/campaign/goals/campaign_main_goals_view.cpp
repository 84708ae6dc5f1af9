/*
 * Collects the five goals of a race into one model and hands each part to its own goal view. The
 * helper must get its race through Init before InitModel fills the model. Two flags make each step
 * run once, so repeated updates cost nothing until a reset.
 */
#include "ui/screens/campaign/goals/campaign_main_goals_view.h"

#include "meta/campaign/active_campaign_race.h"
#include "platform/core/log.h"

namespace zr {

template struct Registered<CampaignMainGoalsView>;

void CampaignMainGoalsViewModelHelper::Init(std::shared_ptr<ActiveCampaignRace> race) {
  // The first call counts even if its race was null; another race is taken only after Reset().
  if (_isInitialized) return;
  // Read before the move below, which leaves the parameter empty.
  _isValid = race != nullptr;
  _campaignRace = std::move(race);
  if (!_isValid) LogError("[CampaignMainGoalsViewModelHelper] Init - _campaignRace is null!");
  _isInitialized = true;
}

void CampaignMainGoalsViewModelHelper::InitModel(CampaignMainGoalsViewModel& model) {
  // The flag belongs to the helper, not to the model, so a second model passed without a reset
  // stays unfilled.
  if (_isModelInitialized) return;
  if (_isValid) {
    const auto fill = [](const ActiveCampaignRace::Goal& goal, CampaignGoalViewModel& goalModel) {
      // A goal the race doesn't have becomes a null pointer, which logs an error and leaves that
      // part of the model empty.
      CampaignGoalViewModelHelper::InitModel(goal ? &*goal : nullptr, goalModel);
    };
    fill(_campaignRace->OneStarGoal(), model.oneStarGoalModel);
    fill(_campaignRace->TwoStarGoal(), model.twoStarGoalModel);
    fill(_campaignRace->ThreeStarGoal(), model.threeStarGoalModel);
    fill(_campaignRace->HiddenObjectGoal(), model.hiddenObjectGoalModel);
    fill(_campaignRace->TricksGoal(), model.tricksGoalModel);
  } else {
    ResetModel(model);
  }
  // Set last because ResetModel clears this flag; a missing race would otherwise be handled again
  // on each update.
  _isModelInitialized = true;
}

void CampaignMainGoalsViewModelHelper::ResetModel(CampaignMainGoalsViewModel& model) {
  model = {};
  // Lets the next InitModel fill the model again from the same race, which is kept.
  _isModelInitialized = false;
}

void CampaignMainGoalsView::Repaint(const CampaignMainGoalsViewModel& model) {
  _oneStarGoalView->Repaint(model.oneStarGoalModel, false);
  _twoStarGoalView->Repaint(model.twoStarGoalModel, false);
  _threeStarGoalView->Repaint(model.threeStarGoalModel, false);

  // The loading screen shows these two icons again.
  _hiddenObjectGoalView->Repaint(model.hiddenObjectGoalModel, true);
  _tricksGoalView->Repaint(model.tricksGoalModel, true);
}

void CampaignMainGoalsView::Describe(FieldTable& table) {
  using Self = CampaignMainGoalsView;
  table.Field("oneStarGoalView", &Self::_oneStarGoalView).Field("twoStarGoalView", &Self::_twoStarGoalView);
  table.Field("threeStarGoalView", &Self::_threeStarGoalView);
  table.Field("hiddenObjectGoalView", &Self::_hiddenObjectGoalView)
      .Field("tricksGoalView", &Self::_tricksGoalView);
}

}  // namespace zr
