#pragma once

#include "schema/enumerations/tasks.h"
#include "ui/tutorial/items/list_items.h"

namespace zr {

class SeasonsScreenBarItem;
class SeasonTaskView;

// Stands on the race pass's bar, and shows one of its rewards lifted and in colour.
class DynamicTutorialUISeasonReward : public DynamicTutorialUICardItem {
 public:
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> FindCard() const override;
  void HoldList(bool isHeld) override;
  void OnCardChanged() override;

  int _level = 0, _rewardIndex = 0;
  Ref<SeasonsScreenBarItem> _item;  // while it is shown in colour
};

// Lifts the card of a task only if it shows a task of one type.
class DynamicTutorialUILayerDailyTaskItem : public DynamicTutorialUILayerItem {
 public:
  void SetActive(bool state) override;
  static void Describe(FieldTable& table);

 private:
  schema::TDailyTaskType _typeDailyTask = {};
  Ref<SeasonTaskView> _viewDailyTask;
};

}  // namespace zr
