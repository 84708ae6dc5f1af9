#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ui/framework/lists/ui_scroll_controller.h"
#include "ui/framework/popups/context_menu.h"
#include "ui/screens/social/friends/friend_list.h"

// The two lists of the community screen, and their rows.
namespace zr {

class CommunityScreenFriendStatus;
class PlayerHelmetIcon;

// A cup and the number, in one colour ("#RRGGBB").
std::string TrophiesText(int64_t trophies, std::string_view color = "#FFFFFF");

struct FriendList::ItemViewModel : UIScrollItemData {
  bool hasFacebookId = false;
  std::string facebookName;  // this and the picture arrive later
  std::shared_ptr<Sprite> facebookAvatar;
  bool isPlayer = false;
  std::string name;
  int index = 0;
  int lastOnline = 0;  // Unix seconds
  bool inTeam = false, hasFriendsGroup = false;
  int trophies = 0;
  std::shared_ptr<Sprite> icon;
  ProfileId profileId;
};

// A place in the friends' leaderboard. A tap on a friend opens a menu.
class CommunityScreenFriendListItem : public Component, public IUIScrollItem {
 public:
  static constexpr const char* cupsColorTag = "#002A50";  // of the texts on the player's own, white row

  void Repaint(const UIScrollItemData& data) override;
  Component& ItemComponent() override { return *this; }
  void Redraw(const FriendList::ItemViewModel& model);
  void OnClick();
  std::vector<UIContextMenu::Item> GetMenu() const;

  static void Describe(FieldTable& table);

 private:
  static void OnMenu(const std::string& id, const schema::Bytes& profileId);

  Ref<Label> placeLabel, ingameNameLabel, facebookNameLabel, cupsLabel;
  Ref<Image> placeBkg, facebookAvatar, bkg;
  Color placeOnlineColor, placeOfflineColor, cupsBgColor;
  Ref<SceneObject> facebookAvatarRoot;
  Ref<PlayerHelmetIcon> helmetIcon;
  Ref<CommunityScreenFriendStatus> status;
  Ref<UIContextMenu> contextMenu;
  Ref<Button> contextMenuBtn;
  UIContextMenu::Item contextMenu_profile, contextMenu_joinGroup, contextMenu_remove;

  FriendList::ItemViewModel _itemViewModel;
};

class CommunityScreenFriendList : public Component {
 public:
  void PopulateList(const std::vector<UIScrollController::Entry>& models);

  static void Describe(FieldTable& table);

 private:
  Ref<UIScrollController> scrollController;
};

// A friend request, to accept or decline.
class CommunityScreenInviteListItem : public Component {
 public:
  void Init(FriendList::ItemPtr item) { data = std::move(item); }
  void Redraw();
  void AcceptInvite(bool answer);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Label> ingameNameLabel, cupsLabel;
  Ref<PlayerHelmetIcon> helmetIcon;
  Ref<Button> acceptButton, declineButton;

  FriendList::ItemPtr data;
};

class CommunityScreenInviteList : public Component {
 public:
  void PopulateList(const FriendList::Items& requests);
  void Clear();

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> contentRect;
  Ref<CommunityScreenInviteListItem> itemPrefab;

  std::vector<Ref<CommunityScreenInviteListItem>> items;
};

}  // namespace zr
