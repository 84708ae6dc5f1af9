/*
 * Carries out the item that was tapped in another player's menu, chosen by its id.
 */
#include "ui/screens/leagues/party/player_menu.h"

#include "ui/screens/social/community/friend_profile_popup.h"
#include "ui/screens/social/friends/friend_list.h"

namespace zr {

// The ids must equal those given to the items in the header; an unknown one, such as the party
// leader's kick, matches no line and does nothing.
void PlayerMenuItems::OnMenu(const schema::Bytes& profileId, const std::string& itemId) {
  if (itemId == "profile") FriendProfilePopup::Open(profileId);
  if (itemId == "addFriend") FriendList::SendInvite(profileId);
  if (itemId == "removeFriend") FriendList::OpenRemoveFriendPopup(profileId);
}

void PlayerMenuItems::Describe(FieldTable& table) {
  table.Field("contextMenu_profile", &PlayerMenuItems::contextMenu_profile)
      .Field("contextMenu_addFriend", &PlayerMenuItems::contextMenu_addFriend);
  table.Field("contextMenu_removeFriend", &PlayerMenuItems::contextMenu_removeFriend);
}

}  // namespace zr
