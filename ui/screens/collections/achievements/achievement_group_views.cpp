/*
 * Paints the list of achievement groups with their sub-groups and reports the player's choice.
 * Models go down from the list to its groups and from a group to its sub-groups, each level taking
 * its views from a pool. The handler goes down the same way through Init, and a group binds its
 * own index to it for the sub-groups. A click thus comes back as a pair of group and sub-group,
 * with -1 for a header. Init must run before Repaint at each level, since it prepares the pool or
 * sets the handler that Repaint passes on.
 */
#include "ui/screens/collections/achievements/achievement_group_views.h"

#include "platform/core/format.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

template struct Registered<CollectionsCommonAchievementSubGroupView>;
template struct Registered<CollectionsAchievementGroupView>;
template struct Registered<CollectionsAchievementGroupsView>;

// --- a sub-group ---

void CollectionsCommonAchievementSubGroupView::Repaint(const GroupViewModel::ItemWithProgress& item,
                                                       bool isSelected) {
  // The model's index, not the view's place in the list, is what a click reports.
  _sunGroupIndex = item.index;
  _nameLabel->text = item.name;
  _notification->SetActive(item.notification);
  // A disabled item shows 0 claimed whatever its current value is. It can still be the selected
  // one, so the background follows the selection while the name keeps the disabled colour.
  if (item.IsDisabled()) {
    _back->color = isSelected ? _selectedBackColor : _disabledBackColor;
    _nameLabel->color = _nameDisabledColor;
    _progressLabel->text = Format(_progressDisabledText, 0, item.targetValue);
  } else {
    _back->color = isSelected ? _selectedBackColor : _defaultBackColor;
    _nameLabel->color = isSelected ? _nameSelectedColor : _nameDefaultColor;
    _progressLabel->text =
        Format(isSelected ? _progressSelectedText : _progressText, item.currentValue, item.targetValue);
  }
}

void CollectionsCommonAchievementSubGroupView::OnEnabled() {
  UIHelper::SetAction(_button, this, [this] { OnSelectSubGroup(); });
}

// Does nothing as long as Init has given no handler.
void CollectionsCommonAchievementSubGroupView::OnSelectSubGroup() {
  if (const auto onSelect = _onSelectSubGroup) onSelect(_sunGroupIndex);  // a copy: the repaint replaces it
}

void CollectionsCommonAchievementSubGroupView::Describe(FieldTable& table) {
  using T = CollectionsCommonAchievementSubGroupView;
  table.Field("button", &T::_button).Field("nameLabel", &T::_nameLabel);
  table.Field("progressLabel", &T::_progressLabel).Field("progressText", &T::_progressText);
  table.Field("progressSelectedText", &T::_progressSelectedText);
  table.Field("progressDisabledText", &T::_progressDisabledText);
  table.Field("defaultBackColor", &T::_defaultBackColor).Field("disabledBackColor", &T::_disabledBackColor);
  table.Field("selectedBackColor", &T::_selectedBackColor).Field("back", &T::_back);
  table.Field("nameDefaultColor", &T::_nameDefaultColor).Field("nameDisabledColor", &T::_nameDisabledColor);
  table.Field("nameSelectedColor", &T::_nameSelectedColor).Field("notification", &T::_notification);
}

// --- a group ---

void CollectionsAchievementGroupView::Init(OnSelectAchievementGroup onSelect) {
  _onSelectAchievementGroup = std::move(onSelect);
  // The list calls Init at each of its repaints, so this runs again for a view that already has
  // its sub-groups.
  InitPoolBeside(_subGroupItems, _subGroupPrefab);
}

void CollectionsAchievementGroupView::Repaint(const GroupViewModel& group, bool isSelected,
                                              int selectedSubGroup) {
  const GroupViewModel::ItemWithProgress& header = group.mainGroup;
  _groupIndex = header.index;
  _nameLabel->text = header.name;
  _progressBar->fillAmount = ShareOf(header.currentValue, header.targetValue);
  _selectionFrame->SetActive(isSelected);
  // A selected group without sub-groups keeps the holder off, so no empty block opens below its
  // header.
  _subGroupsHolder->SetActive(isSelected && !group.subGroups.empty());
  _notification->SetActive(header.notification);
  UpdateDisable(header);

  // The loop pairs views[i] with subGroups[i], so it needs one view for each sub-group, hidden
  // ones included.
  const auto views = TakeInOrder(_subGroupItems, group.subGroups.size(), _subGroupPrefab->Object().Parent());
  for (size_t i = 0; i < views.size(); i++) {
    views[i]->Object().SetActive(group.subGroups[i].targetValue != 0);
    // Fixes the first argument, so a click on sub-group 2 of group 1 calls the handler with (1,
    // 2).
    views[i]->Init(std::bind_front(_onSelectAchievementGroup, _groupIndex));
    // The index is compared in every group, selected or not. A match in an unselected group stays
    // out of sight, because its holder is off.
    views[i]->Repaint(group.subGroups[i], group.subGroups[i].index == selectedSubGroup);
  }
}

// Unlike a sub-group, a header keeps one background in all states; its selection shows in the
// frame, and being disabled in the name's colour and the progress text.
void CollectionsAchievementGroupView::UpdateDisable(const GroupViewModel::ItemWithProgress& item) {
  _back->color = _defaultBackColor;
  _nameLabel->color = item.IsDisabled() ? _nameDisabledColor : _nameDefaultColor;
  _progressLabel->text = item.IsDisabled() ? Format(_progressDisabledText, 0, item.targetValue)
                                           : Format(_progressText, item.currentValue, item.targetValue);
}

void CollectionsAchievementGroupView::OnEnabled() {
  UIHelper::SetAction(_button, this, [this] { SelectGroup(); });
}

// Sends -1 in place of a sub-group, which matches no sub-group whose index counts from 0.
void CollectionsAchievementGroupView::SelectGroup() {
  if (const auto onSelect = _onSelectAchievementGroup)
    onSelect(_groupIndex, -1);  // a copy: the repaint replaces it
}

void CollectionsAchievementGroupView::Describe(FieldTable& table) {
  using T = CollectionsAchievementGroupView;
  table.Field("button", &T::_button).Field("nameLabel", &T::_nameLabel);
  table.Field("progressBar", &T::_progressBar).Field("progressLabel", &T::_progressLabel);
  table.Field("progressText", &T::_progressText).Field("progressDisabledText", &T::_progressDisabledText);
  table.Field("subGroupsHolder", &T::_subGroupsHolder).Field("selectionFrame", &T::_selectionFrame);
  table.Field("notification", &T::_notification).Field("back", &T::_back);
  table.Field("nameDefaultColor", &T::_nameDefaultColor).Field("nameDisabledColor", &T::_nameDisabledColor);
  table.Field("defaultBackColor", &T::_defaultBackColor).Field("subGroupPrefab", &T::_subGroupPrefab);
}

// --- the list ---

void CollectionsAchievementGroupsView::Init(OnSelectAchievementGroup onSelect) {
  _onSelectAchievementGroup = std::move(onSelect);
  InitPoolBeside(_groupItems, _groupPrefab);
}

// The selected group is found by its position in the vector, while a click reports
// mainGroup.index. The two agree only if the model gives each group its position as its index.
void CollectionsAchievementGroupsView::Repaint(const std::vector<GroupViewModel>& groups, int selectedGroup,
                                               int selectedSubGroup) {
  const auto views = TakeInOrder(_groupItems, groups.size(), _groupPrefab->Object().Parent());
  for (size_t i = 0; i < views.size(); i++) {
    // A group with a target of 0 still takes a view, so the positions don't shift: with targets 5,
    // 0 and 3 the second view is off and the third is still painted as group 2.
    views[i]->Object().SetActive(groups[i].mainGroup.targetValue != 0);
    // Must come before Repaint, which binds this handler into the sub-groups.
    views[i]->Init(_onSelectAchievementGroup);
    views[i]->Repaint(groups[i], int(i) == selectedGroup, selectedSubGroup);
  }
}

void CollectionsAchievementGroupsView::Describe(FieldTable& table) {
  table.Field("groupPrefab", &CollectionsAchievementGroupsView::_groupPrefab);
}

}  // namespace zr
