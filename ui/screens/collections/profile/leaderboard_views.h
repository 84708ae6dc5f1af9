/*
 * Declares a row and the list that keeps a pool of such rows. The owner gives its callback to the
 * list, and a menu choice in a row calls it with the row's position, which has to be valid in the
 * leaderboard that was painted last.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/popups/context_menu.h"
#include "ui/screens/collections/common/collections_tab_view.h"
#include "ui/screens/collections/common/collections_view_model.h"

namespace zr {

using OnLeaderboardAction = std::function<void(int position, LeaderboardActions action)>;

// One collector in a leaderboard. A tap on anybody but the player opens a small menu.
class CollectionsProfileLeaderboardItemView : public Component {
 public:
  void Init(OnLeaderboardAction onSelect) { _onSelect = std::move(onSelect); }
  void Repaint(int position, const std::string& name, float level, bool isSelected);
  Color GetTextColorByPosition(int position) const;
  std::vector<UIContextMenu::Item> GetMenu() const;
  void OnMenu(const std::string& name);

  // Paired with OnDisabled, so the click is connected only while the row is enabled.
  void OnEnabled() override { _button->onClick.Add(this, &CollectionsProfileLeaderboardItemView::OnClick); }
  void OnDisabled() override;

  static void Describe(FieldTable& table);

 private:
  void OnClick();

  // --- settings ---
  Ref<Label> _positionLabel, _nameLabel, _levelLabel;
  Ref<Image> _back;
  Ref<Button> _button;
  Ref<UIContextMenu> _contextMenu;
  UIContextMenu::Item _contextMenuProfile, _contextMenuJoinGroup;  // the second is left out without a name
  // The selected color wins over the ones by position, so a player in first place gets the
  // selected one.
  Color _selectedTextColor, _firstPositionColor, _secondPositionColor, _thirdPositionColor,
      _defaultPositionColor;
  Color _selectedBackColor, _defaultBackColor;

  // --- state ---
  OnLeaderboardAction _onSelect;
  int _position = 0;  // from 0
  bool _isSelected = false;
};

// Shows one row for each item and reuses the rows at the next repaint.
class CollectionsProfileLeaderboardView : public Component {
 public:
  // A callback set later reaches the rows only at the next repaint.
  void Init(OnLeaderboardAction onSelect) { _onSelect = std::move(onSelect); }
  Routine Repaint(const std::vector<ProfileTabViewModel::FriendItem>& items, int selected);

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionsProfileLeaderboardItemView> _itemPrototype;
  Ref<SceneObject> _layout;

  UIPool<CollectionsProfileLeaderboardItemView> _itemsPool;
  OnLeaderboardAction _onSelect;
};

}  // namespace zr
