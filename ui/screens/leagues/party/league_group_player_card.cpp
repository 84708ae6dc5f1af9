/*
 * Paints one place of the party and decides what a tap on it does. A slot is sent to the paint
 * that fits its type, and each of these paints begins with Clear, which hides the parts and drops
 * the old tap handler, so nothing of the last occupant shows through. A friend's rank needs a
 * profile that can arrive late, so _shownMember remembers whom the card is for. Taps lead to the
 * friend picker, the choice of cars or a context menu.
 */
#include "ui/screens/leagues/party/league_group_player_card.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/text/text.h"
#include "foundation/time/late_callback.h"
#include "meta/leagues/league_manager.h"
#include "server/calls/race_calls.h"
#include "server/cars/rating_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/rules/generated_name.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/screens/garage/car_list/car_list_screen.h"
#include "ui/screens/leagues/party/league_group_friend_picker.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<LocFriendStatus>;
template struct Registered<LeagueGroupPlayerCard>;

const std::string& LocFriendStatus::GetStatusName(FriendGroup::ReadyState state) const {
  return FriendGroup::IsReady(state) ? ready : notReady;
}

void LocFriendStatus::OnRestored() {
  for (const StatusData& entry : statusList) statusDict[entry.status] = entry.statusName;
}

void LocFriendStatus::StatusData::Describe(FieldTable& table) {
  table.Field("status", &StatusData::status).Field("statusName", &StatusData::statusName);
}

void LocFriendStatus::Describe(FieldTable& table) {
  table.Field("statusList", &LocFriendStatus::statusList);
  table.Field("ready", &LocFriendStatus::ready).Field("notReady", &LocFriendStatus::notReady);
}

// --- painting ---

void LeagueGroupPlayerCard::Clear() {
  SetActiveSafe(std::vector{titleCarRoot, selectedCarRoot}, false);
  SetActiveSafe(emptyCarRoot, false);
  SetActiveSafe(timer, false);
  // RepaintInvite adds no handler of its own, so without this a tap on a waiting invitation would
  // still open the menu of the member shown before.
  if (button) button->onClick.RemoveAll();
  _shownMember = nullptr;
}

// The type tells which field holds the data: invite and friendItem must be set for their types,
// while a playerInfo that is null ends up as a free place.
void LeagueGroupPlayerCard::Repaint(const FriendGroup::Slot& slot) {
  switch (slot.type) {
    case FriendGroup::Slot::Type::Empty: return RepaintEmpty();
    case FriendGroup::Slot::Type::PlayerInfo: return Repaint(slot.playerInfo);
    case FriendGroup::Slot::Type::SentInvite: return RepaintInvite(*slot.invite);
    case FriendGroup::Slot::Type::SuggestedFriend: return RepaintSuggestedFriend(*slot.friendItem);
  }
}

void LeagueGroupPlayerCard::RepaintEmpty() {
  Clear();
  SetActiveSafe(emptyCarRoot, true);
  if (LeagueManager::Instance()->IsTutorial()) return;  // the lesson points elsewhere

  const RaceEventPtr race = LeagueManager::Instance()->GetLeagueSlotManager().GetCurrentRaceEvent();
  // While there is no current race a friend may come; a race that isn't for teams dims the place
  // and answers a tap with a message instead of the picker.
  const bool canInvite = !race || race->goal.IsTeamRace();
  emptyCarRoot->alpha = canInvite ? 1 : alphaForLockedState;
  button->onClick.Add(this, [this, canInvite] {
    canInvite ? InviteFriend()
              : NotificationService::Instance()->ShowMessage(cannotInviteFriendInSingleText, true);
  });
}

void LeagueGroupPlayerCard::Repaint(const FriendGroup::Member& member) {
  if (!member) return RepaintEmpty();
  Clear();
  _shownMember = member;

  const bool isMe = *member->playerId == FriendList::PlayerId();
  ShowName(FriendGroup::GetNameForList(*member), *member->trophies);
  RepaintCar(member, isMe);
  RepaintState(*member->state);

  // The menu is put together at the tap and not at the paint, so it goes by the friend list and
  // the party leader of that moment.
  button->onClick.Add(this, [this, member, isMe] {
    if (isMe) return ChangeCar();
    contextMenu->Setup(GetMenuFor(*member), Get<AnchoredRect>(),
                       [member](const std::string& itemId) { OnMenu(*member, itemId); });
  });
}

void LeagueGroupPlayerCard::RepaintCar(const FriendGroup::Member& member, bool isMe) {
  SetActiveSafe(selectedCarRoot, true);
  const CarInfo::DataPtr car = CarInfo::GetDataById(*member->car);
  if (!car) return;
  carClassWidget->Set(car->carClass);
  carView->Set(car);

  // The player's own car is at hand in the profile, so its rank needs no request. Should it not be
  // found there, the rank is worked out as for any other member.
  if (const Profile::CarPtr owned = isMe ? Profile::GetCarById(*member->car) : nullptr)
    return carRank->Set(*owned);

  // The rating comes from level and stars, and the member's gain for this model, rounded up, is
  // added: a rating of 500 and a gain of 12.3 make 513. A model without a gain adds 0.
  const auto showRank = [this, member, model = car->model](FriendList::Preview preview) {
    // By now the card may have been cleared or show another member, whose rank this must not
    // overwrite.
    if (!preview || member != _shownMember) return;
    const double* gain = preview->carsRankGain->Find(model);
    const int bonus = gain ? ToInteger<int>(std::ceil(*gain)) : 0;
    carRank->Set(
        CarRankView::Numbers{RatingManager::GetRating(model, *member->carLevel, *member->carStars) + bonus});
  };
  FriendList::GetProfile(*member->playerId, LateCallback<FriendList::Preview>(this, showRank));
}

void LeagueGroupPlayerCard::RepaintState(FriendGroup::ReadyState state) {
  playerStateBkg->color = FriendGroup::IsReady(state) ? readyTitleColor : notReadyTitleColor;
  // Localize needs the key as it is written, so the capitals come after it. An empty key leaves
  // the old text.
  if (const std::string& name = statusNames->GetStatusName(state); !name.empty())
    playerState->text = ToUpper(Localize(name));
}

void LeagueGroupPlayerCard::RepaintInvite(const FriendGroup::Invite& invite) {
  Clear();
  ShowName(FriendList::GetFriendName(*invite.friendItem), *invite.friendItem->friendship.trophies);

  // The timer counts whole seconds and calls back up to one of them early.
  SetActiveSafe(timer, true);
  // With 30 seconds left the timer is given 31, so even when it calls one second early the
  // invitation has run out before UpdateState runs.
  timer->Init(invite.validUntil - UnbiasedTime::Now() + std::chrono::seconds(1), {},
              &FriendGroup::UpdateState);
}

void LeagueGroupPlayerCard::RepaintSuggestedFriend(const FriendList::Item& item) {
  Clear();
  ShowName(FriendList::GetFriendName(item), *item.friendship.trophies);
  SetActiveSafe(emptyCarRoot, true);
  emptyCarRoot->alpha = 1;
  // The tap opens the picker and doesn't pass on the friend shown here.
  button->onClick.Add(this, [] { InviteFriend(); });
}

void LeagueGroupPlayerCard::ShowName(const std::string& name, int64_t trophyCount) {
  SetActiveSafe(titleCarRoot, true);
  playerName->text = EscapeRichText(name);
  trophies->text = UIFontSprite::CupString(std::to_string(trophyCount));
}

// --- taps ---

std::vector<UIContextMenu::Item> LeagueGroupPlayerCard::GetMenuFor(
    const schema::TGroupPlayerInfo& member) const {
  std::vector<UIContextMenu::Item> items = FriendList::Find(FriendList::GetFriendsList(), *member.playerId)
                                               ? contextMenuItems.GetFriendContextMenu()
                                               : contextMenuItems.GetStrangerContextMenu();
  // Removing a member and passing on the lead are for the leader alone, so these two follow the
  // common items only then.
  if (FriendGroup::Instance()->ThisPlayerIsOwner())
    items.insert(items.end(), {contextMenu_kick, contextMenu_newLeader});
  return items;
}

// The ids are compared in turn and then handed on: PlayerMenuItems knows neither kick nor
// newLeader and does nothing for them, while it deals with the profile and friend items.
void LeagueGroupPlayerCard::OnMenu(const schema::TGroupPlayerInfo& member, const std::string& itemId) {
  if (itemId == "kick") FriendGroup::Instance()->OpenKickPopup(member);
  if (itemId == "newLeader") FriendGroup::ChangeOwner(member);
  PlayerMenuItems::OnMenu(*member.playerId, itemId);
}

void LeagueGroupPlayerCard::ChangeCar() { CarListScreen::OpenCommon(server::CurrentCarBaseId()); }

void LeagueGroupPlayerCard::InviteFriend() { LeagueGroupSelectFriendToInvite::Show(); }

void LeagueGroupPlayerCard::Describe(FieldTable& table) {
  using Self = LeagueGroupPlayerCard;
  table.Field("titleCarRoot", &Self::titleCarRoot).Field("playerName", &Self::playerName);
  table.Field("selectedCarRoot", &Self::selectedCarRoot).Field("carView", &Self::carView);
  table.Field("carClassWidget", &Self::carClassWidget).Field("trophies", &Self::trophies);
  table.Field("carRank", &Self::carRank).Field("emptyCarRoot", &Self::emptyCarRoot);
  table.Field("button", &Self::button).Field("timer", &Self::timer);
  table.Field("playerState", &Self::playerState).Field("playerStateBkg", &Self::playerStateBkg);
  table.Field("contextMenu", &Self::contextMenu, "none").Field("contextMenuItems", &Self::contextMenuItems);
  table.Field("contextMenu_kick", &Self::contextMenu_kick)
      .Field("contextMenu_newLeader", &Self::contextMenu_newLeader);
  table.Field("readyTitleColor", &Self::readyTitleColor)
      .Field("notReadyTitleColor", &Self::notReadyTitleColor);
  table.Field("alphaForLockedState", &Self::alphaForLockedState).Field("statusNames", &Self::statusNames);
  table.Field("onlineText", &Self::onlineText).Field("inviteFriendText", &Self::inviteFriendText);
  table.Field("inviteSentText", &Self::inviteSentText);
  table.Field("cannotInviteFriendInSingleText", &Self::cannotInviteFriendInSingleText);
}

}  // namespace zr
