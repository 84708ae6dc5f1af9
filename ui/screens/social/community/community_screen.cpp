/*
 * Shows the player's friends and invites on two tabs and keeps them current while the screen is
 * enabled. Events from the friend list, the friend group and the profile all end in Redraw, which
 * fetches both lists anew and fills whichever is visible. The tab's active state is what decides
 * this, so it has to be set before drawing. The left panel stands apart from this and offers the
 * search for a player and the sharing of the own tag.
 */
#include "ui/screens/social/community/community_screen.h"

#include "foundation/localization/localization.h"
#include "platform/drawing/textures/texture.h"
#include "server/profile/profile.h"
#include "server/rules/currencies.h"
#include "services/social/native_share_service.h"
#include "services/social/social_network_manager.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/social/community/find_player_popup.h"
#include "ui/screens/social/community/friend_rows.h"
#include "ui/screens/social/community/friend_status.h"
#include "ui/screens/social/friends/friend_group.h"

namespace zr {

void CommunityScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("toggleBaseGroup", &CommunityScreen::toggleBaseGroup);
  table.Field("toggles", &CommunityScreen::toggles);
  table.Field("playerTagLabel", &CommunityScreen::playerTagLabel);
  table.Field("playerTagText", &CommunityScreen::playerTagText);
  table.Field("friendList", &CommunityScreen::friendList);
  table.Field("friendListNotification", &CommunityScreen::friendListNotification);
  table.Field("friendListEmpty", &CommunityScreen::friendListEmpty);
  table.Field("friendListHeader", &CommunityScreen::friendListHeader);
  table.Field("friendListHeaderText", &CommunityScreen::friendListHeaderText);
  table.Field("inviteList", &CommunityScreen::inviteList);
  table.Field("inviteListNotification", &CommunityScreen::inviteListNotification);
  table.Field("inviteListEmpty", &CommunityScreen::inviteListEmpty);
  table.Field("inviteListHeader", &CommunityScreen::inviteListHeader);
  table.Field("inviteListHeaderText", &CommunityScreen::inviteListHeaderText);
}
template struct Registered<CommunityScreen>;

// Asks for fresh friends and draws when they arrive. The callback is static and looks for the
// screen itself, because the player may have left by then.
void CommunityScreen::OnShow() { FriendList::Update(&RedrawIfInStack); }

void CommunityScreen::OnEnabled() {
  FriendList::onChange.Add(this, &CommunityScreen::Redraw);
  // A change in the group needs a new request, not just a redraw, so it goes through OnShow.
  FriendGroup::onChanged.Add(this, &CommunityScreen::OnShow);    // friends come and go
  Profile::onProfileUpdate.Add(this, &CommunityScreen::Redraw);  // the player's own row
  toggleBaseGroup->OnSelected.Add(this, &CommunityScreen::OnToggle);
  // Selects the tab that is already active, 0 for the first and 1 otherwise. The handler is added
  // before this, so that it can hear of the selection.
  toggleBaseGroup->Select(toggles.front()->IsActive() ? 0 : 1);
  playerTagLabel->text = Format(Localize(playerTagText), *Profile::Instance()->profile.playerTag);
  UIHelper::SetAction(friendListEmpty, this, &FindPlayerPopup::Show);
  Redraw();
  StartRoutine(KeepFriendsUpToDate());
}

// Takes back each subscription that OnEnabled made. One left behind would draw a disabled screen,
// and enabling it again would add a second.
void CommunityScreen::OnDisabled() {
  FriendList::onChange.Remove(this, &CommunityScreen::Redraw);
  FriendGroup::onChanged.Remove(this, &CommunityScreen::OnShow);
  Profile::onProfileUpdate.Remove(this, &CommunityScreen::Redraw);
  if (toggleBaseGroup) toggleBaseGroup->OnSelected.Remove(this, &CommunityScreen::OnToggle);
}

void CommunityScreen::OnToggle(int index, const std::any&) {
  // Leaves just the chosen tab active. Redraw comes after the loop because it skips a list that
  // isn't active in the hierarchy.
  for (size_t i = 0; i < toggles.size(); i++) toggles[i]->SetActive(int(i) == index);
  Redraw();
}

void CommunityScreen::RedrawIfInStack() {
  if (InStack()) ScreenController::Instance().GetScreen<CommunityScreen>()->Redraw();
}

void CommunityScreen::Redraw() {
  FriendList::MarkFriendsAsKnown();  // also those who accept while the player looks on
  friendsData = FriendList::GetFriendsLeaderboard();
  invitesData = FriendList::GetInvitesList();
  // The leaderboard includes the player, who is no friend of their own: five rows make four
  // friends. The size becomes an int before the subtraction, so an empty list gives -1, which is
  // raised to 0, and not a huge unsigned number.
  friendListHeader->text = Format(Localize(friendListHeaderText), std::max(int(friendsData.size()) - 1, 0));
  inviteListHeader->text = Format(Localize(inviteListHeaderText), int(invitesData.size()));
  friendListNotification->SetActive(false);
  // Asked before the invites are marked as viewed further down, so the badge still appears in the
  // drawing that first shows them.
  inviteListNotification->SetActive(FriendList::Instance()->HaveUnreadInvites());
  friendListEmpty->Object().SetActive(friendsData.empty());
  inviteListEmpty->SetActive(invitesData.empty());

  std::vector<UIScrollController::Entry> models;
  for (const FriendList::ItemPtr& item : friendsData) models.push_back(GetFriendListItemViewModel(*item));
  if (friendList->Object().IsActiveInHierarchy()) friendList->PopulateList(models);
  // Invites count as viewed only when their list is on screen. While the friends' tab is open they
  // stay unread and keep the badge.
  if (inviteList->Object().IsActiveInHierarchy()) {
    inviteList->PopulateList(invitesData);
    FriendList::MarkInvitesAsViewed();
  }
}

// Returns before the name and picture from Facebook need be there. Both callbacks hold the shared
// model, so it stays alive for a late answer even if the row has been replaced. Without a Facebook
// id nothing is requested and those fields stay as they were made.
std::shared_ptr<FriendList::ItemViewModel> CommunityScreen::GetFriendListItemViewModel(
    const FriendList::Item& item) {
  const auto model = std::make_shared<FriendList::ItemViewModel>();
  model->hasFriendsGroup = bool(item.friendship.group);
  model->hasFacebookId = !item.facebookId.empty();
  if (model->hasFacebookId) {
    using Facebook = SocialNetworkManager::Facebook;
    Facebook::GetUserName(item.facebookId).Then([model](const std::string& name) {
      model->facebookName = name;
    });
    Facebook::GetAvatar(item.facebookId).Then([model](const std::shared_ptr<Texture>& picture) {
      model->facebookAvatar = std::make_shared<Sprite>(picture);
    });
  }
  model->trophies = CapAmount(item.friendship.trophies);
  model->lastOnline = CapAmount(item.friendship.lastOnline);
  model->icon = IconManager::GetHelmetIcon(item.friendship.iconId);
  model->name = FriendList::GetFriendName(item);
  model->profileId = item.profileId;
  model->isPlayer = item.profileId == FriendList::PlayerId();
  model->index = item.index;
  model->inTeam = FriendGroup::Instance()->PlayerInTeam(item.profileId);
  return model;
}

void CommunityScreenLeftPanel::Describe(FieldTable& table) {
  table.Field("searchByPlayerTagBtn", &CommunityScreenLeftPanel::searchByPlayerTagBtn);
  table.Field("sendInviteBtn", &CommunityScreenLeftPanel::sendInviteBtn);
}
template struct Registered<CommunityScreenLeftPanel>;

void CommunityScreenLeftPanel::OnCreated() {
  UIHelper::SetAction(searchByPlayerTagBtn, this, &FindPlayerPopup::Show);
  // The tag is read at the press, not when the panel is created, so it is the profile's current
  // one.
  UIHelper::SetAction(sendInviteBtn, this,
                      [] { NativeShareService::ShareText(Profile::Instance()->profile.playerTag); });
}

}  // namespace zr
