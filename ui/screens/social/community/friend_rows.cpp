/*
 * Draws the rows of the friends' leaderboard and of the friend requests, and carries out what the
 * player chooses on them. The leaderboard hands its entries to a scroll controller, whose rows are
 * filled through Repaint and keep a copy of the model for the context menu. The requests need no
 * such reuse: each one gets its own copy of a prefab, which must be given its item before it is
 * drawn. An answer to a request, and a removal from the menu, pass on a redraw of the community
 * screen, so the rows never edit the lists themselves.
 */
#include "ui/screens/social/community/friend_rows.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/upward/features.h"
#include "platform/canvas/quick_taps.h"
#include "platform/input/input.h"
#include "server/rules/currencies.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/social/community/community_screen.h"
#include "ui/screens/social/community/friend_profile_popup.h"
#include "ui/screens/social/community/friend_status.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/widgets/kit/player_values.h"

namespace zr {

std::string TrophiesText(int64_t trophies, std::string_view color) {
  return UIFontSprite::GetSpriteTag(UIFontSprite::Cup, color) + " " +
         UIColor::GetColoredOswaldString(color, CapAmount(trophies));
}

// --- friends ---

void CommunityScreenFriendListItem::Describe(FieldTable& table) {
  table.Field("placeLabel", &CommunityScreenFriendListItem::placeLabel);
  table.Field("placeBkg", &CommunityScreenFriendListItem::placeBkg);
  table.Field("placeOnlineColor", &CommunityScreenFriendListItem::placeOnlineColor);
  table.Field("placeOfflineColor", &CommunityScreenFriendListItem::placeOfflineColor);
  table.Field("cupsBgColor", &CommunityScreenFriendListItem::cupsBgColor);
  table.Field("ingameNameLabel", &CommunityScreenFriendListItem::ingameNameLabel);
  table.Field("facebookNameLabel", &CommunityScreenFriendListItem::facebookNameLabel);
  table.Field("facebookAvatarRoot", &CommunityScreenFriendListItem::facebookAvatarRoot);
  table.Field("facebookAvatar", &CommunityScreenFriendListItem::facebookAvatar);
  table.Field("cupsLabel", &CommunityScreenFriendListItem::cupsLabel);
  table.Field("helmetIcon", &CommunityScreenFriendListItem::helmetIcon);
  table.Field("bkg", &CommunityScreenFriendListItem::bkg);
  table.Field("status", &CommunityScreenFriendListItem::status);
  table.Field("contextMenu", &CommunityScreenFriendListItem::contextMenu);
  table.Field("contextMenuBtn", &CommunityScreenFriendListItem::contextMenuBtn);
  table.Field("contextMenu_profile", &CommunityScreenFriendListItem::contextMenu_profile);
  table.Field("contextMenu_joinGroup", &CommunityScreenFriendListItem::contextMenu_joinGroup);
  table.Field("contextMenu_remove", &CommunityScreenFriendListItem::contextMenu_remove);
}
template struct Registered<CommunityScreenFriendListItem>;

void CommunityScreenFriendListItem::Repaint(const UIScrollItemData& data) {
  // The scroll list passes its items by their base type. An item of another type leaves the row as
  // it was.
  if (const auto* model = dynamic_cast<const FriendList::ItemViewModel*>(&data)) Redraw(*model);
}

void CommunityScreenFriendListItem::Redraw(const FriendList::ItemViewModel& model) {
  // The row keeps its own copy, since OnClick and GetMenu read it long after this call has
  // returned.
  _itemViewModel = model;
  Object().SetActive(true);
  // The picture's frame depends on the name alone, so it stays hidden until the name has arrived.
  facebookAvatarRoot->SetActive(!model.facebookName.empty());
  facebookNameLabel->text = EscapeRichText(model.facebookName);
  facebookAvatar->sprite = model.facebookAvatar;

  // The player's own row is white and needs dark text; the other rows have white text on
  // cupsBgColor.
  const char* textColor = model.isPlayer ? cupsColorTag : UIColor::White;
  cupsLabel->text = TrophiesText(model.trophies, textColor);
  // The name is escaped before the colour is added. In the reverse order the colour markup itself
  // would be escaped and appear as text.
  ingameNameLabel->text = UIColor::GetColoredString(EscapeRichText(model.name), textColor);
  bkg->color = model.isPlayer ? Color{1, 1, 1, 1} : cupsBgColor;
  // The index counts from zero, so index 0 is shown as place 1.
  placeLabel->text = std::to_string(model.index + 1);
  helmetIcon->Set(model.icon);
  // Setup has to run before the next line, which asks the status whether the friend is online. The
  // player's own row is never marked as being in the team.
  status->Setup(model.lastOnline, model.inTeam && !model.isPlayer);
  placeBkg->color = status->IsOnline() ? placeOnlineColor : placeOfflineColor;
  UIHelper::SetAction(contextMenuBtn, this, [this] { OnClick(); });
}

// The row may show another friend by the time of the choice, so the menu keeps the id.
void CommunityScreenFriendListItem::OnClick() {
  // The player's own row opens no menu.
  if (_itemViewModel.isPlayer) return;
  contextMenu->Setup(
      GetMenu(), helmetIcon->Get<AnchoredRect>(),
      [profileId = _itemViewModel.profileId](const std::string& id) { OnMenu(id, profileId); });
}

std::vector<UIContextMenu::Item> CommunityScreenFriendListItem::GetMenu() const {
  std::vector<UIContextMenu::Item> menu = {contextMenu_profile};
  // Joining is offered only if the friend has a group, is not in the team already, was online when
  // the row was last drawn, and Leagues are unlocked for the player.
  if (_itemViewModel.hasFriendsGroup && !_itemViewModel.inTeam && status->IsOnline() &&
      Features().IsUnlocked(Feature::Leagues))
    menu.push_back(contextMenu_joinGroup);
  if (_itemViewModel.hasFacebookId) menu.push_back(contextMenu_remove);
  return menu;
}

void CommunityScreenFriendListItem::OnMenu(const std::string& id, const schema::Bytes& profileId) {
  // These strings must match the ids of the menu items that the layout sets up. A choice with any
  // other id does nothing.
  if (id == "profile") FriendProfilePopup::Open(profileId);
  if (id == "joinGroup") FriendGroup::AskToJoinTo(profileId);
  if (id == "remove") FriendList::OpenRemoveFriendPopup(profileId, &CommunityScreen::RedrawIfInStack);
}

void CommunityScreenFriendList::Describe(FieldTable& table) {
  table.Field("scrollController", &CommunityScreenFriendList::scrollController);
}
template struct Registered<CommunityScreenFriendList>;

void CommunityScreenFriendList::PopulateList(const std::vector<UIScrollController::Entry>& models) {
  // AddRange adds to what is there, so without Clear the old entries would remain above the new
  // ones.
  scrollController->Clear();
  scrollController->AddRange(models);
}

// --- requests ---

void CommunityScreenInviteListItem::Describe(FieldTable& table) {
  table.Field("ingameNameLabel", &CommunityScreenInviteListItem::ingameNameLabel);
  table.Field("cupsLabel", &CommunityScreenInviteListItem::cupsLabel);
  table.Field("helmetIcon", &CommunityScreenInviteListItem::helmetIcon);
  table.Field("acceptButton", &CommunityScreenInviteListItem::acceptButton);
  table.Field("declineButton", &CommunityScreenInviteListItem::declineButton);
}
template struct Registered<CommunityScreenInviteListItem>;

void CommunityScreenInviteListItem::OnCreated() {
  // The buttons are wired once, at creation, before the row has its request. The handlers read the
  // data only when tapped, so Init may follow later.
  UIHelper::SetAction(acceptButton, this, [this] { AcceptInvite(true); });
  UIHelper::SetAction(declineButton, this, [this] { AcceptInvite(false); });
}

void CommunityScreenInviteListItem::Redraw() {
  Object().SetActive(true);
  // Init must have come first, because the request is read here without a check.
  ingameNameLabel->text = EscapeRichText(data->friendship.generatedName);
  cupsLabel->text = TrophiesText(data->friendship.trophies);
  helmetIcon->Setup(data->friendship.iconId);
}

void CommunityScreenInviteListItem::AcceptInvite(bool answer) {
  QuickTaps::End();  // the next request moves up under the finger
  // The callback captures nothing of this row, which may have been destroyed by the time the
  // answer arrives.
  FriendList::AnswerInvite(data->profileId, answer, [] {
    CommunityScreen::RedrawIfInStack();
    // From now on it can be seen, and soon be answered. Whoever has left meanwhile keeps his taps.
    if (CommunityScreen::IsActive()) Input::DropEarlyPresses();
  });
}

void CommunityScreenInviteList::Describe(FieldTable& table) {
  table.Field("contentRect", &CommunityScreenInviteList::contentRect);
  table.Field("itemPrefab", &CommunityScreenInviteList::itemPrefab);
}
template struct Registered<CommunityScreenInviteList>;

void CommunityScreenInviteList::PopulateList(const FriendList::Items& requests) {
  // The old rows go first, so the list always mirrors the requests passed in, and an empty list
  // leaves no rows.
  Clear();
  for (const FriendList::ItemPtr& request : requests) {
    items.push_back(Copy(itemPrefab, contentRect));
    items.back()->Init(request);
    items.back()->Redraw();
  }
}

void CommunityScreenInviteList::Clear() { DestroyAndClear(items); }

}  // namespace zr
