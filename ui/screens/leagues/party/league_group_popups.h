#pragma once

#include <string>

#include "foundation/time/unbiased_time.h"
#include "schema/types/groups_calls.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/social/friends/friend_list.h"

namespace zr {

class Button;
class Image;
class Label;
class UITimer;

// What the invitation and the request to join share: the friend's card, and the buttons to accept, decline and mute.
template <class Popup>
class LeagueGroupOfferPopup : public SimpleScreen<Popup> {
 public:
  void Decline() { SimpleScreen<Popup>::Close(); }

  void OnCreated() override;
  static void Describe(FieldTable& table);

 protected:
  void BindButtons(Popup& popup);
  // False for somebody who is no friend and has no `profile`.
  bool RepaintSender(const schema::Bytes& profileId);
  bool CheckNotExpired() const;  // tells the player when it is

  Ref<Button> closeBtn, areaCloseBtn, muteBtn, yesBtn, noBtn;
  Ref<Label> descLabel, playerName, trophy, muteLabel;
  Ref<Image> avatar;
  std::string descText, muteLabelText;  // text keys; {0} is the friend's name
  DateTime validUntil;
  FriendList::Preview profile;  // of a sender who isn't in the friend list

 private:
  schema::Bytes _sender;
};

// A friend invites the player into a party.
class LeagueGroupInvitePopup : public LeagueGroupOfferPopup<LeagueGroupInvitePopup> {
 public:
  static void Open(const schema::TInviteEvent& invite, DateTime validUntil, FriendList::Preview profile = {});

  void Repaint();
  void Accept();
  void Mute();
  void DisableInvite();   // it has expired
  void BlockAreaClose();  // for a moment, so that a tap meant for the screen below doesn't decline

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  Routine StartLockTimer(float seconds);

  Ref<UITimer> timer;
  float areaCloseDelay = 1;  // seconds

  schema::TInviteEvent invite;
  bool blockAreaCloseBtn = false;
  Routine _lock;
};

// A friend of somebody in the party, who need not be this player's, asks to join it.
class LeagueGroupRequestPopup : public LeagueGroupOfferPopup<LeagueGroupRequestPopup> {
 public:
  static void Open(const schema::TJoinRequestEvent& joinRequest, DateTime validUntil,
                   FriendList::Preview profile = {});

  void Repaint();
  void Accept();
  void Mute();

  void OnStarted() override;

 private:
  schema::TJoinRequestEvent joinRequest;
};

}  // namespace zr
