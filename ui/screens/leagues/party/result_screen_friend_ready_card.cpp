/*
 * Shows on one card how a party member stands after a race: still deciding, ready for another, or
 * gone elsewhere; a slot without a member hides the card.
 */
#include "ui/screens/leagues/party/result_screen_friend_ready_card.h"

#include "schema/enumerations/groups.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<ResultScreenFriendReadyCard>;

void ResultScreenFriendReadyCard::Repaint(const FriendGroup::Slot& slot) {
  // A slot of the member type can still have no data, and the other Repaint needs a member to
  // read.
  const bool hasMember = slot.type == FriendGroup::Slot::Type::PlayerInfo && slot.playerInfo;
  Object().SetActive(hasMember);
  if (hasMember) Repaint(*slot.playerInfo);
}

void ResultScreenFriendReadyCard::Repaint(const schema::TGroupPlayerInfo& member) {
  playerName->text = EscapeRichText(FriendGroup::GetPlayerName(member));
  IconManager::GetHelmetIconAsync(*member.icon, avatar);

  // Three outcomes: result_screen shows the waiting icon, a ready state the label with readyText,
  // and any other state the label with playerLeftText.
  const bool isDeciding = member.state == FriendGroup::ReadyState::result_screen;
  SetActiveSafe(waitingIcon, isDeciding);
  SetActiveSafe(readyLabel, !isDeciding);
  readyLabel->text = Localize(FriendGroup::IsReady(member.state) ? readyText : playerLeftText);
}

void ResultScreenFriendReadyCard::Describe(FieldTable& table) {
  using Self = ResultScreenFriendReadyCard;
  table.Field("playerName", &Self::playerName)
      .Field("avatar", &Self::avatar)
      .Field("readyLabel", &Self::readyLabel);
  table.Field("waitingIcon", &Self::waitingIcon).Field("readyText", &Self::readyText);
  table.Field("playerLeftText", &Self::playerLeftText);
}

}  // namespace zr
