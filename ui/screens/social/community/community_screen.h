#pragma once

#include <any>
#include <memory>
#include <string>
#include <vector>

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/social/friends/friend_list.h"

namespace zr {

class CommunityScreenFriendList;
class CommunityScreenInviteList;
class ToggleBaseGroup;

// The friends' hub: one tab ranks the player among the friends, the other holds the friend requests. It keeps nothing of
// its own and redraws whenever the friend list changes.
class CommunityScreen : public SimpleScreen<CommunityScreen> {
 public:
  static void RedrawIfInStack();
  static std::shared_ptr<FriendList::ItemViewModel> GetFriendListItemViewModel(const FriendList::Item& item);

  void Redraw();
  void OnToggle(int index, const std::any& data);

  void OnShow() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  // --- settings; texts are localisation keys with one value ---
  Ref<ToggleBaseGroup> toggleBaseGroup;
  std::vector<Ref<SceneObject>> toggles;  // the content of each tab
  Ref<Label> playerTagLabel, friendListHeader, inviteListHeader;
  std::string playerTagText = "Player tag: {0}", friendListHeaderText, inviteListHeaderText;
  Ref<CommunityScreenFriendList> friendList;
  Ref<CommunityScreenInviteList> inviteList;
  Ref<SceneObject> friendListNotification, inviteListNotification, inviteListEmpty;
  Ref<Button> friendListEmpty;

  // --- as drawn last ---
  FriendList::Items friendsData, invitesData;
};

// Leads to the search by tag, and shares the player's own tag.
class CommunityScreenLeftPanel : public Component {
 public:
  void Repaint() {}

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> searchByPlayerTagBtn, sendInviteBtn;
};

}  // namespace zr
