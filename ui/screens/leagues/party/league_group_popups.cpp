/*
 * Asks the player whether to join a friend's party or to let somebody into theirs, and sends a yes
 * to the server. Open stores the event, its end and the sender's profile before Repaint reads
 * them; OnStarted binds the buttons. Accept sends its call and closes at once, so the reply is
 * handled by code that uses nothing of the popup and leads to the league screen or a message.
 * Declining closes the popup and sends nothing.
 */
#include "ui/screens/leagues/party/league_group_popups.h"

#include "foundation/time/late_callback.h"
#include "platform/canvas/quick_taps.h"
#include "schema/enumerations/groups_calls.h"
#include "server/calls/social_calls.h"
#include "server/rules/generated_name.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/popups/message_box.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

namespace {

// On a slow line the answer may come when the player has gone on into a race, which neither may cover. Nor may the page cover
// the next friend's popup, or a new league that was announced meanwhile.
void ShowLeagueScreen() {
  FriendGroup::Instance()->DoInGarage(
      [] { FriendGroup::Instance()->DoOnceUndisturbing(&FriendGroup::ShowLeagueScreen); });
}

void TellJoinFailed() {
  FriendGroup::Instance()->DoInGarage([] { MessageBox::Open(FriendGroup::Instance()->joinTeamFailed); });
}

}  // namespace

// --- both ---

// Two friends may have asked each other, or two members of a party the same friend.
template <class Popup>
void LeagueGroupOfferPopup<Popup>::OnCreated() {
  // _sender is read when the party changes and not when the handler is added, so a popup reused
  // for another friend watches that one.
  FriendGroup::onChanged.Add(this, [this] {
    if (FriendGroup::Instance()->PlayerInTeam(_sender)) SimpleScreen<Popup>::Close();
  });
}

// Accept and Mute belong to the concrete popup, hence the reference to it. The area around the
// popup is left to each OnStarted, because the invitation ignores taps there for a moment.
template <class Popup>
void LeagueGroupOfferPopup<Popup>::BindButtons(Popup& popup) {
  closeBtn->onClick.Add(this, &LeagueGroupOfferPopup::Decline);
  noBtn->onClick.Add(this, &LeagueGroupOfferPopup::Decline);
  yesBtn->onClick.Add(&popup, &Popup::Accept);
  muteBtn->onClick.Add(&popup, &Popup::Mute);
}

// The friend list comes first and the profile given to Open is the substitute; with neither there
// is no name to show, and the callers hide the popup.
template <class Popup>
bool LeagueGroupOfferPopup<Popup>::RepaintSender(const schema::Bytes& profileId) {
  const FriendList::ItemPtr item = FriendList::Find(FriendList::GetFriendsList(), profileId);
  if (!item && !profile) return false;
  const schema::TFriendship sender =
      item ? item->friendship
           : schema::TFriendship{.iconId = profile->icon,
                                 .generatedName = NameText(profile->generatedName),
                                 .trophies = profile->trophies};
  _sender = profileId;
  QuickTaps::End();  // they may have answered another friend, whose popup this takes over

  const std::string name = EscapeRichText(*sender.generatedName);
  descLabel->text = Format(Localize(descText), name);
  playerName->text = name;
  muteLabel->text = Format(Localize(muteLabelText), name);
  trophy->text = std::to_string(*sender.trophies);
  IconManager::GetHelmetIconAsync(*sender.iconId, avatar);
  // The list of friends can be older than the friend's last race.
  if (item)
    FriendList::GetProfile(
        item, LateCallback<FriendList::Preview>(this, [this, profileId](const FriendList::Preview& current) {
          // The answer may come after the popup has passed to another sender, whose trophies it
          // must not replace.
          if (current && _sender == profileId) trophy->text = std::to_string(*current->trophies);
        }));
  return true;
}

template <class Popup>
bool LeagueGroupOfferPopup<Popup>::CheckNotExpired() const {
  if (UnbiasedTime::Now() <= validUntil) return true;
  TellJoinFailed();
  return false;
}

template <class Popup>
void LeagueGroupOfferPopup<Popup>::Describe(FieldTable& table) {
  using Self = LeagueGroupOfferPopup;
  BaseScreen::Describe(table);
  table.Field("closeBtn", &Self::closeBtn)
      .Field("areaCloseBtn", &Self::areaCloseBtn)
      .Field("muteBtn", &Self::muteBtn);
  table.Field("yesBtn", &Self::yesBtn).Field("noBtn", &Self::noBtn).Field("descLabel", &Self::descLabel);
  table.Field("playerName", &Self::playerName)
      .Field("trophy", &Self::trophy)
      .Field("muteLabel", &Self::muteLabel);
  table.Field("avatar", &Self::avatar)
      .Field("descText", &Self::descText)
      .Field("muteLabelText", &Self::muteLabelText);
}

// The bodies of the template's methods are in this file, so both popups' versions have to be
// instantiated here for other files to link against.
template class LeagueGroupOfferPopup<LeagueGroupInvitePopup>;
template class LeagueGroupOfferPopup<LeagueGroupRequestPopup>;
template struct Registered<LeagueGroupInvitePopup>;
template struct Registered<LeagueGroupRequestPopup>;

// --- an invitation ---

void LeagueGroupInvitePopup::Open(const schema::TInviteEvent& invite, DateTime validUntil,
                                  FriendList::Preview profile) {
  const Ref<LeagueGroupInvitePopup> popup = SimpleScreen::Open();
  popup->invite = invite;
  popup->validUntil = validUntil;
  // Set on each opening, even to null, so that a profile from an earlier sender can't stand in for
  // this one.
  popup->profile = std::move(profile);
  popup->BlockAreaClose();
  popup->Repaint();
}

void LeagueGroupInvitePopup::OnStarted() {
  BindButtons(*this);
  areaCloseBtn->onClick.Add(this, [this] {
    if (!blockAreaCloseBtn) Decline();
  });
}

void LeagueGroupInvitePopup::Repaint() {
  if (!RepaintSender(*invite.inviterId)) return Hide();
  // DisableInvite may have turned them off for an earlier invitation.
  yesBtn->interactable = noBtn->interactable = true;
  SetActiveSafe(timer, true);
  timer->Init(validUntil - UnbiasedTime::Now(), {}, [this] { DisableInvite(); });
}

void LeagueGroupInvitePopup::DisableInvite() {
  // The close and mute buttons keep working, so the player can still leave the popup.
  yesBtn->interactable = noBtn->interactable = false;
  SetActiveSafe(timer, false);
}

void LeagueGroupInvitePopup::BlockAreaClose() {
  // An older countdown would lift the new lock early: with a delay of 1 second and openings at 0
  // and 0.6, the first would end it at 1.0 instead of 1.6.
  _lock.Stop();
  _lock = StartRoutine(StartLockTimer(areaCloseDelay));
}

Routine LeagueGroupInvitePopup::StartLockTimer(float seconds) {
  blockAreaCloseBtn = true;
  co_await Seconds(seconds);
  blockAreaCloseBtn = false;
}

// Once it is closed, it may already hold the next invitation.
void LeagueGroupInvitePopup::Accept() {
  // After the end nothing is sent: CheckNotExpired tells the player, and the popup closes all the
  // same.
  if (CheckNotExpired())
    server::GroupAcceptInvite({.groupId = *invite.groupId})
        .OnResult([](const schema::TGroupAcceptInviteResponse& reply) {
          using Code = schema::TGroupAcceptInviteResponseCode;
          LogInfo("GroupAcceptInvite {0}", *reply.code);
          if (reply.code == Code::ok)
            ShowLeagueScreen();
          else if (reply.code == Code::wrong_server_version)
            MessageBox::Open(FriendGroup::Instance()->wrongVersionPopup);
          else
            TellJoinFailed();
        });
  Close();
}

void LeagueGroupInvitePopup::Mute() {
  FriendGroup::Instance()->MutePlayer(*invite.inviterId);
  Decline();
}

void LeagueGroupInvitePopup::Describe(FieldTable& table) {
  LeagueGroupOfferPopup::Describe(table);
  table.Field("timer", &LeagueGroupInvitePopup::timer)
      .Field("areaCloseDelay", &LeagueGroupInvitePopup::areaCloseDelay);
}

// --- a request to join ---

void LeagueGroupRequestPopup::Open(const schema::TJoinRequestEvent& joinRequest, DateTime validUntil,
                                   FriendList::Preview profile) {
  const Ref<LeagueGroupRequestPopup> popup = SimpleScreen::Open();
  popup->joinRequest = joinRequest;
  popup->validUntil = validUntil;
  popup->profile = std::move(profile);
  popup->Repaint();
}

void LeagueGroupRequestPopup::OnStarted() {
  BindButtons(*this);
  // No lock as on the invitation: a tap beside the popup declines from the start.
  areaCloseBtn->onClick.Add(this, [this] { Decline(); });
}

void LeagueGroupRequestPopup::Repaint() {
  // No timer runs here, so an expired request is noticed when the player accepts.
  if (!RepaintSender(*joinRequest.requestPlayerId)) Hide();
}

void LeagueGroupRequestPopup::Accept() {
  if (CheckNotExpired())
    server::GroupAcceptRequest({.player = *joinRequest.requestPlayerId})
        .OnResult([](const schema::TGroupAcceptRequestResponse& reply) {
          // Any code but ok counts as a failure with the same message; unlike for an invitation, a
          // wrong version isn't told apart.
          reply.code == schema::TGroupAcceptRequestResponseCode::ok ? ShowLeagueScreen() : TellJoinFailed();
        });
  Close();
}

void LeagueGroupRequestPopup::Mute() {
  FriendGroup::Instance()->MutePlayer(*joinRequest.requestPlayerId);
  Decline();
}

}  // namespace zr
