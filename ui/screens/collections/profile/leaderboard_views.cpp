/*
 * Paints a leaderboard into pooled rows and turns a tap on a row into an action for the owner. The
 * list hands its callback to the rows while it repaints, so its Init has to come first. Each row
 * remembers its position and whether it is the player's; a tap on another player's row opens the
 * menu, and the choice goes back with that position.
 */
#include "ui/screens/collections/profile/leaderboard_views.h"

#include <cmath>

#include "foundation/containers/lists.h"
#include "foundation/localization/numbers.h"
#include "foundation/time/late_callback.h"

namespace zr {

template struct Registered<CollectionsProfileLeaderboardItemView>;
template struct Registered<CollectionsProfileLeaderboardView>;

// A level of 12.97 becomes floor(129.7) / 10 and shows as 12.9.
void CollectionsProfileLeaderboardItemView::Repaint(int position, const std::string& name, float level,
                                                    bool isSelected) {
  _position = position;
  _isSelected = isSelected;
  _positionLabel->color = _nameLabel->color = _levelLabel->color =
      isSelected ? _selectedTextColor : GetTextColorByPosition(position);
  _back->color = isSelected ? _selectedBackColor : _defaultBackColor;
  _positionLabel->text = std::to_string(position + 1);
  // A player's name could hold rich text tags; escaped, they show as plain characters.
  _nameLabel->text = EscapeRichText(name);
  // Three decimals would read as thousands. Cut off, so that no next level shows before it is reached.
  _levelLabel->text = LocalizeNumber(Format("{0:0.0}", std::floor(level * 10) / 10));
}

// Positions 0, 1 and 2 have colors of their own; from 3 on the default is used.
Color CollectionsProfileLeaderboardItemView::GetTextColorByPosition(int position) const {
  return At(std::vector{_firstPositionColor, _secondPositionColor, _thirdPositionColor}, position,
            _defaultPositionColor);
}

std::vector<UIContextMenu::Item> CollectionsProfileLeaderboardItemView::GetMenu() const {
  if (_contextMenuJoinGroup.name.empty()) return {_contextMenuProfile};
  return {_contextMenuProfile, _contextMenuJoinGroup};
}

void CollectionsProfileLeaderboardItemView::OnClick() {
  if (_isSelected) return;
  _contextMenu->Setup(
      GetMenu(), _nameLabel->Get<AnchoredRect>(),
      LateCallback<const std::string&>(this, [this](const std::string& name) { OnMenu(name); }));
}

// Whatever is not the profile entry counts as Add, so the two entries need different names.
void CollectionsProfileLeaderboardItemView::OnMenu(const std::string& name) {
  _onSelect(_position,
            name == _contextMenuProfile.name ? LeaderboardActions::Profile : LeaderboardActions::Add);
}

// Clears the button of every handler; OnEnabled adds the click again, so a row that is reused does
// not answer one tap twice.
void CollectionsProfileLeaderboardItemView::OnDisabled() {
  if (_button) _button->onClick.RemoveAll();
}

void CollectionsProfileLeaderboardItemView::Describe(FieldTable& table) {
  using T = CollectionsProfileLeaderboardItemView;
  table.Field("positionLabel", &T::_positionLabel).Field("nameLabel", &T::_nameLabel);
  table.Field("levelLabel", &T::_levelLabel).Field("back", &T::_back).Field("button", &T::_button);
  table.Field("contextMenu", &T::_contextMenu, "none").Field("contextMenuProfile", &T::_contextMenuProfile);
  table.Field("contextMenuJoinGroup", &T::_contextMenuJoinGroup);
  table.Field("selectedTextColor", &T::_selectedTextColor);
  table.Field("firstPositionColor", &T::_firstPositionColor);
  table.Field("secondPositionColor", &T::_secondPositionColor);
  table.Field("thirdPositionColor", &T::_thirdPositionColor);
  table.Field("defaultPositionColor", &T::_defaultPositionColor);
  table.Field("selectedBackColor", &T::_selectedBackColor).Field("defaultBackColor", &T::_defaultBackColor);
}

Routine CollectionsProfileLeaderboardView::Repaint(const std::vector<ProfileTabViewModel::FriendItem>& items,
                                                   int selected) {
  InitPoolBeside(_itemsPool, _itemPrototype);
  // The loop counts rows but also indexes items, which relies on getting no more rows than were
  // asked for.
  const auto rows = TakeInOrder(_itemsPool, items.size(), _layout);
  for (size_t i = 0; i < rows.size(); i++) {
    // The selected number is an index into items, not the position stored in them; -1 matches no
    // row.
    rows[i]->Repaint(items[i].position, items[i].name, items[i].level, int(i) == selected);
    rows[i]->Init(_onSelect);
  }
  // The items are not read after this wait.
  co_await NextFrame();
}

void CollectionsProfileLeaderboardView::Describe(FieldTable& table) {
  using T = CollectionsProfileLeaderboardView;
  table.Field("itemPrototype", &T::_itemPrototype).Field("layout", &T::_layout);
}

}  // namespace zr
