/*
 * Draws one task as a row with its points, progress, description, reward and the one button or
 * mark that fits its state. Repaint sets the visibility of every changing part anew, so a row can
 * be reused for another task. The reward string is parsed to choose at most one reward widget, and
 * the buttons get callbacks with the task's own values already bound.
 */
#include "ui/screens/tasks/new_user_task_item_view.h"

#include "platform/core/log.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/buttons/watch_ad_buttons.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/card_holders.h"
#include "ui/widgets/reward_cells/reward_cells.h"
#include "ui/widgets/reward_data/reward_item_data.h"

namespace zr {

template struct Registered<NewUserTasksDayTaskItemView>;

void NewUserTasksDayTaskItemView::Repaint(const Task& task, const Actions& actions) {
  _pointsLabel->SetText(task.rewardPoints);
  SetActiveSafe(_countLabel, task.showCount);
  _countLabel->SetText(task.currentParameter, task.neededParameter);
  RepaintReward(task.reward);
  _descriptionLabel->text = task.description;
  RepaintButtons(task, actions);
}

void NewUserTasksDayTaskItemView::RepaintReward(const std::string& reward) {
  // A reused row may still show another task's reward, so all five go dark before one is lit.
  // Paths below that light none leave the area empty.
  SetActiveSafe(std::vector<Ref<Component>>{_rewardCurrency, _rewardTools, _rewardTierBlueprints,
                                            _rewardClassMaterials, _rewardCarUpgradeParts},
                false);
  const RewardItemData::Ptr item = RewardItemData::GetRewardItem(reward);
  if (!item) return LogError("No reward data for {0}", reward);

  if (item->rewardType == DropType::Currency) {
    SetActiveSafe(_rewardCurrency, true);
    // Currency takes the raw reward string, while the other widgets take the parsed id and count.
    return _rewardCurrency->Set(reward, false);
  }
  // These two types show nothing and, unlike the unsupported ones below, log no error.
  if (item->rewardType == DropType::Lootbox || item->rewardType == DropType::UniversalPart) return;
  if (item->rewardType != DropType::UpgradePart)
    return LogError("New User Tasks Screen. Unsupported reward type detected: {0}", item->rewardType);

  const UpgradePartType partType = GetItemTypeByName(item->id);
  if (partType == UpgradePartType::CarModel) {
    SetActiveSafe(_rewardCarUpgradeParts, true);
    _rewardCarUpgradeParts->Set(item->id, item->count, false);
  } else if (const auto cell =
                 ByMaterialKind(partType, _rewardClassMaterials, _rewardTierBlueprints, _rewardTools)) {
    SetActiveSafe(cell, true);
    cell->Set(item->id, item->count);
  } else {
    LogError("New User Tasks Screen. Unsupported reward with upgrade type: {0}", partType);
  }
}

void NewUserTasksDayTaskItemView::RepaintButtons(const Task& task, const Actions& actions) {
  // One of the four parts shows at a time. A completed task has the mark if rewarded and the claim
  // button if not. An uncompleted one has the ad button if it is an advertising task, and
  // otherwise "Go".
  const bool isDone = task.completed && task.rewarded, offersAd = !task.completed && task.isAdvertising;
  SetActiveSafe(_doneMark, isDone);
  _doneMark->Set(isDone);

  SetActiveSafe(_buttonClaim, task.completed && !task.rewarded);
  // The id and day are bound by copy, so the handler does not depend on the task list, which is
  // rebuilt on each model update.
  UIHelper::SetAction(_buttonClaim, this, std::bind_front(actions.onClaim, task.taskId, task.day));

  SetActiveSafe(_buttonAdsClaim, offersAd);
  // Two arguments are bound here, and the ad button supplies the third, the AdDone callback.
  if (offersAd)
    _buttonAdsClaim->Init(AdsManager::ShowFor::DailyTaskNut,
                          std::bind_front(actions.onAdSuccessShown, task.taskId, task.day));

  SetActiveSafe(_buttonGo, !task.completed && !task.isAdvertising);
  // When the target screen is unavailable the button stays visible but can't be pressed.
  _buttonGo->interactable = task.screenToGoIsAvailable;
  UIHelper::SetAction(_buttonGo, this, std::bind_front(actions.onGo, task.taskType, task.screenToGo));
}

void NewUserTasksDayTaskItemView::Describe(FieldTable& table) {
  using T = NewUserTasksDayTaskItemView;
  table.Field("pointsLabel", &T::_pointsLabel).Field("rewardCurrency", &T::_rewardCurrency);
  table.Field("rewardTools", &T::_rewardTools).Field("rewardTierBlueprints", &T::_rewardTierBlueprints);
  table.Field("rewardClassMaterials", &T::_rewardClassMaterials);
  table.Field("rewardCarUpgradeParts", &T::_rewardCarUpgradeParts)
      .Field("descriptionLabel", &T::_descriptionLabel);
  table.Field("buttonGo", &T::_buttonGo).Field("buttonClaim", &T::_buttonClaim);
  table.Field("buttonAdsClaim", &T::_buttonAdsClaim)
      .Field("countLabel", &T::_countLabel)
      .Field("doneMark", &T::_doneMark);
}

}  // namespace zr
