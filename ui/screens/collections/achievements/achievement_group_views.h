#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/canvas/text/label.h"
#include "ui/screens/collections/common/collections_tab_view.h"
#include "ui/screens/collections/common/collections_view_model.h"

// The list from which the player picks a group of achievements. In every format {0} is the number of claimed stages
// and {1} that of all.

namespace zr {

class Button;

using OnSelectAchievementGroup = std::function<void(int group, int subGroup)>;  // -1: the whole group

class CollectionsCommonAchievementSubGroupView : public Component {
 public:
  void Init(std::function<void(int subGroup)> onSelect) { _onSelectSubGroup = std::move(onSelect); }
  void Repaint(const GroupViewModel::ItemWithProgress& item, bool isSelected);
  void OnSelectSubGroup();

  void OnEnabled() override;

  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<Button> _button;
  Ref<Label> _nameLabel, _progressLabel;
  std::string _progressText = "{0}/{1}", _progressSelectedText = "{0}/{1}", _progressDisabledText = "{0}/{1}";
  Ref<Image> _back;
  Color _defaultBackColor, _disabledBackColor, _selectedBackColor;
  Color _nameDefaultColor, _nameDisabledColor, _nameSelectedColor;
  Ref<SceneObject> _notification;

  // --- state ---
  int _sunGroupIndex = 0;
  std::function<void(int)> _onSelectSubGroup;
};

// A group's header, and below it its sub-groups while it is selected.
class CollectionsAchievementGroupView : public Component {
 public:
  void Init(OnSelectAchievementGroup onSelect);
  void Repaint(const GroupViewModel& group, bool isSelected, int selectedSubGroup);
  void UpdateDisable(const GroupViewModel::ItemWithProgress& item);
  void SelectGroup();

  void OnEnabled() override;

  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<Button> _button;
  Ref<Label> _nameLabel, _progressLabel;
  Ref<Image> _progressBar, _back;
  std::string _progressText = "{0}/{1}", _progressDisabledText = "{0}/{1}";
  Ref<SceneObject> _subGroupsHolder, _selectionFrame, _notification;
  Color _nameDefaultColor, _nameDisabledColor, _defaultBackColor;
  Ref<CollectionsCommonAchievementSubGroupView> _subGroupPrefab;

  // --- state ---
  UIPool<CollectionsCommonAchievementSubGroupView> _subGroupItems;
  OnSelectAchievementGroup _onSelectAchievementGroup;
  int _groupIndex = 0;
};

// Groups and sub-groups without any stage are hidden.
class CollectionsAchievementGroupsView : public Component {
 public:
  void Init(OnSelectAchievementGroup onSelect);
  void Repaint(const std::vector<GroupViewModel>& groups, int selectedGroup, int selectedSubGroup);

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionsAchievementGroupView> _groupPrefab;

  UIPool<CollectionsAchievementGroupView> _groupItems;
  OnSelectAchievementGroup _onSelectAchievementGroup;
};

}  // namespace zr
