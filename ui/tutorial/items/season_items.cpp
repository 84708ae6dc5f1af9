#include "ui/tutorial/items/season_items.h"

#include "platform/controls/scroll_view.h"
#include "ui/screens/race_pass/season_tasks/season_task_view.h"
#include "ui/screens/race_pass/seasons_screen_bar_item.h"

namespace zr {

template struct Registered<DynamicTutorialUISeasonReward>;
template struct Registered<DynamicTutorialUILayerDailyTaskItem>;

Ref<SceneObject> DynamicTutorialUISeasonReward::FindCard() const {
  for (const Ref<SeasonsScreenBarItem>& item : Object().GetAllInChildren<SeasonsScreenBarItem>())
    if (item->Level() == _level && item->RewardIndex() == _rewardIndex) return item->RewardHolder();
  return {};
}

// The bar opens at the player's level, from where the first rewards, which the lesson shows, may be out of sight.
void DynamicTutorialUISeasonReward::HoldList(bool isHeld) {
  if (const Ref<ScrollView> bar = Object().GetInChildren<ScrollView>(); bar && isHeld)
    bar->SetNormalizedPosition(Axis::Horizontal, 0);
}

void DynamicTutorialUISeasonReward::OnCardChanged() {
  if (_item) _item->ResetGrayTint();
  _item = Card() ? Card()->GetInParents<SeasonsScreenBarItem>() : nullptr;
}

// A repaint greys the reward again, and one begins whenever the hint before this one closes.
void DynamicTutorialUISeasonReward::OnLateFrame() {
  DynamicTutorialUICardItem::OnLateFrame();
  if (_item) _item->SetGrayTint(false);
}

void DynamicTutorialUISeasonReward::Describe(FieldTable& table) {
  DynamicTutorialUICardItem::Describe(table);
  table.Field("level", &DynamicTutorialUISeasonReward::_level);
  table.Field("rewardIndex", &DynamicTutorialUISeasonReward::_rewardIndex);
}

void DynamicTutorialUILayerDailyTaskItem::SetActive(bool state) {
  DynamicTutorialUILayerItem::SetActive(state && _viewDailyTask->Model() &&
                                        _viewDailyTask->Model()->type == _typeDailyTask);
}

void DynamicTutorialUILayerDailyTaskItem::Describe(FieldTable& table) {
  DynamicTutorialUILayerItem::Describe(table);
  table.Field("typeDailyTask", &DynamicTutorialUILayerDailyTaskItem::_typeDailyTask);
  table.Field("viewDailyTask", &DynamicTutorialUILayerDailyTaskItem::_viewDailyTask);
}

}  // namespace zr
