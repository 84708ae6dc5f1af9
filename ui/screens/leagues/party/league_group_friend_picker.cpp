/*
 * Lists the friends who are online and sends them invitations to the party. The screen does not
 * update single cards: when the friend list or the party changes, it destroys them all and builds
 * new ones. Each card therefore reads its button and status afresh from the party, and a tap
 * merely sends the invitation without touching the card.
 */
#include "ui/screens/leagues/party/league_group_friend_picker.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/social/community/friend_status.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/widgets/kit/player_values.h"

namespace zr {

template struct Registered<LeagueGroupSelectFriendToInviteCard>;
template struct Registered<LeagueGroupSelectFriendToInvite>;

void LeagueGroupSelectFriendToInviteCard::Init(FriendList::ItemPtr item) {
  // The friend has to be stored first, because Repaint reads it without a check.
  _friend = std::move(item);
  UIHelper::SetAction(inviteBtn, this, [this] { OnClick(); });
  Repaint();
}

void LeagueGroupSelectFriendToInviteCard::Repaint() {
  const schema::TFriendship& friendship = _friend->friendship;
  // Names may contain markup characters, which are escaped so that they show as plain text.
  facebookNameLabel->text = EscapeRichText(*friendship.name);
  // Hidden if it is empty or equals the generated name, so that the same name does not stand on
  // the card twice.
  facebookNameLabel->Object().SetActive(!friendship.name.empty() &&
                                        *friendship.name != *friendship.generatedName);
  ingameNameLabel->text = EscapeRichText(*friendship.generatedName);
  cupsLabel->text = std::to_string(*friendship.trophies);
  helmetIcon->Setup(*friendship.iconId);

  FriendGroup& party = *FriendGroup::Instance();
  const bool isInParty = party.PlayerInTeam(_friend->profileId);
  const std::optional<FriendGroup::Invite> invite = party.InviteFor(*_friend);
  // A friend can be invited unless they are in the party or hold an invitation that is still
  // valid. One valid until 12:00 blocks the button at 11:59 and no longer at 12:00. The clock is
  // read only here, so the button changes at the next Repaint and not at the moment of expiry.
  inviteBtn->interactable = !isInParty && !(invite && invite->validUntil > UnbiasedTime::Now());
  status->Setup(*friendship.lastOnline, isInParty);
}

void LeagueGroupSelectFriendToInviteCard::OnClick() { FriendGroup::Instance()->SendInvite(_friend); }

void LeagueGroupSelectFriendToInviteCard::Describe(FieldTable& table) {
  using Self = LeagueGroupSelectFriendToInviteCard;
  table.Field("ingameNameLabel", &Self::ingameNameLabel).Field("facebookNameLabel", &Self::facebookNameLabel);
  table.Field("cupsLabel", &Self::cupsLabel).Field("helmetIcon", &Self::helmetIcon);
  table.Field("inviteBtn", &Self::inviteBtn).Field("status", &Self::status);
}

void LeagueGroupSelectFriendToInvite::OnCreated() {
  UIHelper::SetAction({closeBtn, areaCloseBtn}, this, [] { Close(); });
  UIHelper::SetAction(friendsBtn, this, [] {
    // The picker closes first, so that it does not stay on the stack beneath the community screen.
    Close();
    ScreensByName::Push("CommunityScreen");
  });
}

void LeagueGroupSelectFriendToInvite::OnEnabled() {
  // The listeners are added before Update is called, so a change that it brings is not missed.
  // Until then the list already at hand is shown.
  FriendList::onChange.Add(this, &LeagueGroupSelectFriendToInvite::Repaint);
  FriendGroup::onChanged.Add(this, &LeagueGroupSelectFriendToInvite::Repaint);
  Repaint();
  FriendList::Update();
  StartRoutine(KeepFriendsUpToDate());
}

void LeagueGroupSelectFriendToInvite::OnDisabled() {
  // The cards go with the screen and are built again in OnEnabled.
  Clear();
  FriendList::onChange.Remove(this, &LeagueGroupSelectFriendToInvite::Repaint);
  FriendGroup::onChanged.Remove(this, &LeagueGroupSelectFriendToInvite::Repaint);
}

void LeagueGroupSelectFriendToInvite::Clear() { DestroyAndClear(items); }

void LeagueGroupSelectFriendToInvite::Repaint() {
  // Without this the new cards would be added after the old ones.
  Clear();
  for (const FriendList::ItemPtr& item : FriendList::GetOnlineFriends()) {
    items.push_back(Copy(cardProto, content));
    // The card is filled before it is switched on, so an empty copy of the prototype is not shown.
    items.back()->Init(item);
    SetActiveSafe(items.back(), true);
  }
  SetActiveSafe(noFriendsState, items.empty());

  constexpr int capacity = FriendGroup::maxCapacity;
  // The clamp keeps both numbers sensible whatever size the party reports. With a capacity of 4
  // and a size of 3 the text says 1 of 4, and a size of 5 gives 0 instead of -1.
  const int taken = std::clamp(FriendGroup::Instance()->GetGroupSize(), 0, capacity);
  freeSlotsLabel->text = Format(Localize(freeSlotsText), capacity - taken, capacity);
}

void LeagueGroupSelectFriendToInvite::Describe(FieldTable& table) {
  using Self = LeagueGroupSelectFriendToInvite;
  BaseScreen::Describe(table);
  table.Field("closeBtn", &Self::closeBtn).Field("areaCloseBtn", &Self::areaCloseBtn);
  table.Field("cardProto", &Self::cardProto).Field("content", &Self::content);
  table.Field("freeSlotsLabel", &Self::freeSlotsLabel).Field("noFriendsState", &Self::noFriendsState);
  table.Field("friendsBtn", &Self::friendsBtn).Field("freeSlotsText", &Self::freeSlotsText);
}

}  // namespace zr
