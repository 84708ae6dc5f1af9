/*
 * Declares the screen for inviting friends and the card that it copies for each of them.
 */
#pragma once

#include <string>
#include <vector>

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/social/friends/friend_list.h"

namespace zr {

class CommunityScreenFriendStatus;
class PlayerHelmetIcon;

// Shows one friend with a button to invite them. Init must come first, since Repaint dereferences
// the friend without a check.
class LeagueGroupSelectFriendToInviteCard : public Component {
 public:
  void Init(FriendList::ItemPtr item);
  void Repaint();
  void OnClick();

  static void Describe(FieldTable& table);

 private:
  Ref<Label> ingameNameLabel, facebookNameLabel, cupsLabel;
  Ref<PlayerHelmetIcon> helmetIcon;
  Ref<Button> inviteBtn;
  Ref<CommunityScreenFriendStatus> status;

  FriendList::ItemPtr _friend;
};

// The friends who are online, each with a button that invites into the party.
class LeagueGroupSelectFriendToInvite : public SimpleScreen<LeagueGroupSelectFriendToInvite> {
 public:
  void Repaint();
  void Clear();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> closeBtn, areaCloseBtn, friendsBtn;
  // The pattern for the cards, which is copied and never filled itself.
  Ref<LeagueGroupSelectFriendToInviteCard> cardProto;
  Ref<SceneObject> content, noFriendsState;
  Ref<Label> freeSlotsLabel;
  std::string freeSlotsText = "Free places: {0} of {1}";  // a text key

  // The copies now under content. They belong to this screen, and Clear destroys them together
  // with their list entries, so keep no reference to one across a Repaint.
  std::vector<Ref<LeagueGroupSelectFriendToInviteCard>> items;
};

}  // namespace zr
