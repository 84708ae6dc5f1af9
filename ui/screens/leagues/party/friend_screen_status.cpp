#include "ui/screens/leagues/party/friend_screen_status.h"

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/social/friends/friend_group.h"

namespace zr {

template struct Registered<FriendScreenStatus>;

void FriendScreenStatus::OnCreated() { myScreen = Object().GetInParents<BaseScreen>(); }

// A push tells of its beginning before its screen is shown, so its end is what counts.
void FriendScreenStatus::OnEnabled() {
  ScreenController::Instance().onScreenStackChangedAndRepainted.Add(
      this, &FriendScreenStatus::OnScreenStackChanged);
}

void FriendScreenStatus::OnDisabled() {
  ScreenController::Instance().onScreenStackChangedAndRepainted.Remove(
      this, &FriendScreenStatus::OnScreenStackChanged);
}

void FriendScreenStatus::OnScreenStackChanged() {
  using enum schema::TGroupPlayerReadyState;
  const Ref<FriendGroup> party = FriendGroup::Instance();
  if (ScreenController::Instance().Top() != myScreen || !party || party->GetGroupSize() <= 1) return;

  // On a slow line a wait popup closes here while READY is still on its way.
  const FriendGroup::Member me = party->GetMyInfo();
  const bool isReady =
      party->LastSetState() == league_screen_ready || (me && me->state == league_screen_ready);
  const bool staysReady = userStatus == league_screen && isReady;
  if (!staysReady) party->SetReady(userStatus);
}

void FriendScreenStatus::Describe(FieldTable& table) {
  table.Field("userStatus", &FriendScreenStatus::userStatus);
}

}  // namespace zr
