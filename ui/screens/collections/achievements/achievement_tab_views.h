/*
 * Shares one layout between the tabs that show groups of achievements; a tab differs in its type
 * of cell and in the model it paints. Init prepares the cell pool and passes the group handler on,
 * and must run before Paint. Paint then goes from the title to the groups, the cells and last the
 * scroll position.
 */
#pragma once

#include <string>

#include "foundation/localization/localization.h"
#include "platform/controls/scroll_view.h"
#include "ui/screens/collections/achievements/achievement_cells.h"
#include "ui/screens/collections/achievements/achievement_group_views.h"

namespace zr {

// A tab with a title, the groups, and the cells of the selected group.
template <class Cell>
class CollectionsGroupedTabView : public CollectionsTabView {
 public:
  void Init(OnCollectAchievement onCollect, OnSelectAchievementGroup onSelectGroup) {
    InitPoolBeside(_achievementViewPool, _achievementViewPrefab);
    _achievementGroups->Init(std::move(onSelectGroup));
    _onCollectAchievement = std::move(onCollect);
  }
  void CenterScrollOnSelectedSet(const Cell& cell) { GlideToItem(_achievementViewScroll, cell); }

  static void Describe(FieldTable& table) {
    using T = CollectionsGroupedTabView;
    table.Field("achievementViewPrefab", &T::_achievementViewPrefab);
    table.Field("achievementViewScroll", &T::_achievementViewScroll);
    table.Field("achievementGroups", &T::_achievementGroups).Field("titleLabel", &T::_titleLabel);
    table.Field("titleText", &T::_titleText);
  }

 protected:
  // Fits any model with these members, as long as Cell::Repaint takes an element of its
  // achievements.
  template <class Model>
  void Paint(const Model& model, int completedStages, int stages) {
    _titleLabel->text = Format(Localize(_titleText), completedStages, stages);
    _achievementGroups->Repaint(model.groups, model.selectedGroup, model.selectedSubGroup);
    const auto cells = TakeInOrder(_achievementViewPool, model.achievements.size(),
                                   _achievementViewPrefab->Object().Parent());
    for (size_t i = 0; i < cells.size(); i++) {
      // Repeated at each painting, since a cell new to the pool has no handler yet.
      cells[i]->Init(_onCollectAchievement);
      cells[i]->Repaint(model.achievements[i]);
    }
    // Comes after the loop, so the scroll goes to a cell that already shows its achievement. The
    // check for an empty list keeps the dereference from running when there is no cell to find.
    if (model.scrollToSelectedItem && !cells.empty())
      CenterScrollOnSelectedSet(*NearestItem(cells, model.selectedItem));
  }

 private:
  Ref<Cell> _achievementViewPrefab;
  Ref<ScrollView> _achievementViewScroll;
  Ref<CollectionsAchievementGroupsView> _achievementGroups;
  Ref<Label> _titleLabel;
  std::string _titleText = "Stages {0}/{1}";

  // Holds the cells between paintings, so they are taken again instead of being made anew.
  UIPool<Cell> _achievementViewPool;
  OnCollectAchievement _onCollectAchievement;
};

class CollectionsCommonTabView : public CollectionsGroupedTabView<CollectionsAchievementView> {
 public:
  Routine Repaint(const CommonTabViewModel& model);
};

class CollectionsCoilerTabView : public CollectionsGroupedTabView<CollectionsCoilerAchievementView> {
 public:
  Routine Repaint(const CoilerTabViewModel& model);
};

}  // namespace zr
