#pragma once

#include <string>
#include <vector>

#include "platform/canvas/graphic.h"
#include "ui/screens/social/friends/friend_list.h"

// How friends show on the trophy road. The width of an icon's rectangle is that of the circle in which it overlaps others.
namespace zr {

class TooltipWithArrows;
class UIContextMenu;
class UIContextMenuSpawner;

int AverageTrophies(const FriendList::Items& friends);  // rounded down; there must be at least one

// One friend's helmet.
class RoadmapFriendIcon : public Component {
 public:
  Notification<const FriendList::ItemPtr&> onClick;

  const FriendList::ItemPtr& Friend() const { return _friend; }
  void Set(FriendList::ItemPtr item);
  void Repaint();

  static void Describe(FieldTable& table);

 private:
  Ref<Image> icon;
  FriendList::ItemPtr _friend;
};

// A friend's name and trophies, below the road or in a group's list.
class RoadmapFriendLabel : public Component {
 public:
  const FriendList::ItemPtr& Friend() const { return _friend; }  // null: the slot is free
  void Set(FriendList::ItemPtr item) { _friend = std::move(item); }
  void SetContextMenu(Ref<UIContextMenu> menu);
  void Repaint(bool selected);
  void OnMenu(const std::string& choice);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Image> icon;
  Ref<Label> nameLabel, trophiesLabel;
  std::vector<Ref<Image>> bkg;
  Color normalBkgColor, selectedBkgColor;
  Ref<UIContextMenuSpawner> contextMenuSpawner;

  FriendList::ItemPtr _friend;
};

// Several friends in one place. A tap lists them.
class RoadmapFriendGroupIcon : public Component {
 public:
  const FriendList::Items& Friends() const { return friends; }
  // Each takes the friends over and hides what it was given.
  void Add(const std::vector<Ref<RoadmapFriendIcon>>& icons);
  void Add(RoadmapFriendIcon& icon);
  void Add(RoadmapFriendGroupIcon& other);

  void OnClick() { OpenFriendList(); }
  void OpenFriendList();
  void CloseFriendList();
  void ClearList();
  void SetOffset();  // puts the list on the side where the display has room

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void Take(const FriendList::Items& more, SceneObject& from);

  Ref<Label> countLabel;
  Ref<SceneObject> friendListPanelRoot, friendListPanel, listContent;
  Ref<RoadmapFriendLabel> listItemProto;
  Ref<Button> hideFriendListBtn;
  Ref<TooltipWithArrows> tooltip;

  FriendList::Items friends;
  std::vector<Ref<RoadmapFriendLabel>> friendLabels;
};

}  // namespace zr
