#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/content/resources.h"
#include "ui/screens/leagues/party/player_menu.h"
#include "ui/screens/social/friends/friend_group.h"

namespace zr {

class CarRankView;
class UICarClassIcon;
class UICarSlot;
class UITimer;

// The texts of a party member's states. The cards only tell the ready ones from all others.
class LocFriendStatus : public Asset {
 public:
  struct StatusData {
    FriendGroup::ReadyState status = {};
    std::string statusName;

    static void Describe(FieldTable& table);
  };

  std::vector<StatusData> statusList;
  std::string ready = "Player ready", notReady = "not ready";
  std::map<FriendGroup::ReadyState, std::string> statusDict;  // made from the list

  const std::string& GetStatusName(FriendGroup::ReadyState state) const;  // a text key

  void OnRestored() override;
  static void Describe(FieldTable& table);
};

// One place of the party on the league screen: a member, an invitation that is waiting for its answer, or a free place.
class LeagueGroupPlayerCard : public Component {
 public:
  void Repaint(const FriendGroup::Slot& slot);
  void RepaintEmpty();
  void Repaint(const FriendGroup::Member& member);  // null paints a free place
  void RepaintInvite(const FriendGroup::Invite& invite);
  void RepaintSuggestedFriend(const FriendList::Item& item);
  void Clear();

  std::vector<UIContextMenu::Item> GetMenuFor(const schema::TGroupPlayerInfo& member) const;
  static void OnMenu(const schema::TGroupPlayerInfo& member, const std::string& itemId);
  static void ChangeCar();
  static void InviteFriend();

  void OnDisabled() override { Clear(); }
  static void Describe(FieldTable& table);

 private:
  void ShowName(const std::string& name, int64_t trophyCount);
  void RepaintCar(const FriendGroup::Member& member, bool isMe);
  void RepaintState(FriendGroup::ReadyState state);

  // --- settings ---
  Ref<SceneObject> titleCarRoot, selectedCarRoot;
  Ref<Label> playerName, trophies, playerState;
  Ref<UICarSlot> carView;
  Ref<UICarClassIcon> carClassWidget;
  Ref<CarRankView> carRank;
  Ref<CanvasGroup> emptyCarRoot;
  Ref<Button> button;
  Ref<UITimer> timer;
  Ref<Image> playerStateBkg;
  Ref<UIContextMenu> contextMenu;
  PlayerMenuItems contextMenuItems;
  UIContextMenu::Item contextMenu_kick{"kick", UIContextMenu::Item::ButtonStyle::Purple, "Kick"};
  UIContextMenu::Item contextMenu_newLeader{"newLeader", UIContextMenu::Item::ButtonStyle::Blue,
                                            "Make leader"};
  Color readyTitleColor, notReadyTitleColor;
  float alphaForLockedState = 0.45f;
  std::string cannotInviteFriendInSingleText = "Friends can only join team races";  // a text key
  std::string onlineText, inviteFriendText, inviteSentText;  // without effect: the layout has these texts
  std::shared_ptr<LocFriendStatus> statusNames;

  FriendGroup::Member _shownMember;  // a late profile is for this one only
};

}  // namespace zr
