/*
 * Fills the model of one race goal and draws it as a line of icon and text. The helper copies the
 * goal's state, texts and rewards, so the view needs no goal. How completion appears depends on
 * the line's EnableTypes setting, except in the overload without a model, where the icon name
 * decides. The derived view adds a currency reward to the same line.
 */
#include "ui/screens/campaign/goals/campaign_goal_view.h"

#include <algorithm>

#include "meta/campaign/active_campaign_race.h"
#include "platform/core/log.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_cells/reward_cells.h"
#include "ui/widgets/reward_data/reward_item_data.h"

namespace zr {

template struct Registered<CampaignGoalView>;
template struct Registered<CampaignExtraGoalWithRewardView>;

void CampaignGoalViewModelHelper::InitModel(const ActiveCampaignRaceGoal* goal,
                                            CampaignGoalViewModel& model) {
  if (!goal) {
    LogError("[CampaignGoalViewModelHelper] Init - campaignRaceGoal is null!");
    return ResetModel(model);
  }
  // The order follows the model's fields; the icon's name is the text of the goal's type.
  model = {goal->isCompleted, ToText(goal->raceGoal.type), goal->raceGoal.ObjectiveText(), goal->rewards};
}

void CampaignGoalView::Repaint(const CampaignGoalViewModel& model, bool isLoading) {
  using enum EnableTypes;
  // The three tests share one setting: IconColor passes the first two, so an unfinished goal gets
  // its type's icon and turns grey. Enable passes only the third and leaves the picture as it is.
  if (_enableIcon == Icon || _enableIcon == IconColor) SetIcon(model.iconName, isLoading);
  if (_enableIcon == Color || _enableIcon == IconColor) SetGrayscale(model.isCompleted);
  if (_enableIcon == Enable) SetActiveSafe(_goalIcon, model.isCompleted);
  _goalLabel->text = model.description;
}

void CampaignGoalView::Repaint(bool isCompleted, const std::string& description, const std::string& iconName,
                               bool isLoading) {
  _goalLabel->text = description;
  // This overload ignores _enableIcon. With an icon name given, isCompleted has no effect.
  if (iconName.empty())
    SetActiveSafe(_goalIcon, isCompleted);
  else
    SetIcon(iconName, isLoading);
}

void CampaignGoalView::SetIcon(const std::string& iconName, bool isLoading) {
  IconManager::GetCampaignGoalIconAsync(iconName, IconInto(_goalIcon), isLoading);
}

void CampaignGoalView::SetGrayscale(bool isCompleted) {
  // The flag is inverted, as grey means unfinished. The component is optional, and without it the
  // line keeps its colours.
  if (_grayscale) _grayscale->SetGrayscale(!isCompleted);
}

void CampaignGoalView::Describe(FieldTable& table) {
  table.Field("goalIcon", &CampaignGoalView::_goalIcon).Field("goalLabel", &CampaignGoalView::_goalLabel);
  table.Field("enableIcon", &CampaignGoalView::_enableIcon);
  table.Field("grayscale", &CampaignGoalView::_grayscale, "none");
}

void CampaignExtraGoalWithRewardView::Repaint(const CampaignGoalViewModel& model, bool isLoading) {
  CampaignGoalView::Repaint(model, isLoading);

  const RewardItemData::List rewards = RewardItemData::GetRewardItemsData(model.rewards, true);
  // Only the first currency among the rewards is shown. Without one, both the mystery object and
  // the currency cell are hidden; with one, exactly one of them is visible, depending on
  // completion.
  const auto currency = std::ranges::find(rewards, DropType::Currency, &RewardItemData::rewardType);
  const bool hasCurrency = currency != rewards.end();
  SetActiveSafe(_mysteriousReawardView, hasCurrency && !model.isCompleted);
  SetActiveSafe(_uiRewardCurrency, hasCurrency && model.isCompleted);
  if (hasCurrency && model.isCompleted) _uiRewardCurrency->Set((*currency)->id, (*currency)->count, true);
}

void CampaignExtraGoalWithRewardView::Describe(FieldTable& table) {
  // The base adds its own fields first; without this call the icon, label and setting of the line
  // would be missing from the table.
  CampaignGoalView::Describe(table);
  table.Field("uiRewardCurrency", &CampaignExtraGoalWithRewardView::_uiRewardCurrency);
  table.Field("mysteriousReawardView", &CampaignExtraGoalWithRewardView::_mysteriousReawardView);
}

}  // namespace zr
