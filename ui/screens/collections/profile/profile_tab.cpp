/*
 * Gathers the player's bonuses, collector level and two leaderboards into the profile's view model
 * and answers the taps on that tab. The leaderboards are downloaded apart from the repaints: a
 * repaint shows the rows already held, and a finished download asks for another one if the profile
 * is open. Shown positions are indexes into these rows, so taps are looked up in the same lists. A
 * level claim starts from the level-up page, holds the screen's claim lock until the result is in,
 * and closes that page on either result.
 */
#include "ui/screens/collections/profile/profile_tab.h"

#include "foundation/containers/lists.h"
#include "foundation/time/late_callback.h"
#include "meta/bonuses/bonus_lists.h"
#include "meta/collections/collections_manager.h"
#include "schema/types/friends.h"
#include "schema/types/friends_calls.h"
#include "server/calls/car_calls.h"
#include "ui/screens/collections/levels/level_up_ads_screen.h"
#include "ui/screens/collections/levels/level_up_screen.h"
#include "ui/screens/collections/levels/next_level_screen.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/social/community/find_player_popup.h"
#include "ui/screens/social/community/friend_profile_popup.h"
#include "ui/screens/social/friends/friend_list.h"

namespace zr {

namespace {

constexpr float largestLevelFraction = 0.999f;  // so that three decimals never read as the next level

bool IsOwnRow(const std::shared_ptr<schema::TCollectorLeaderboardPlayer>& row) {
  return *row->profileId == FriendList::PlayerId();
}

// Both ends of a claim come through here: a failure at once, a success from the callback given to
// the ads screen.
void DismissLevelUpScreen() {
  CollectionsProfileLevelUpScreen::Close();
  ScreenController::Instance().DestroyScreen<CollectionsProfileLevelUpScreen>();
}

}  // namespace

// --- the view model ---

ProfileTabViewModel CollectionsProfileTab::GetProfileViewModel() {
  // Besides building the model, this updates the tab: it finds the player's row again and renews
  // the points in it.
  ProfileTabViewModel model;
  const BonusItems allBonuses = CollectionsUtils::GetAllBonuses();
  const auto count = [&](BonusCategoryType category, int& value, int& maxValue) {
    value = BonusManager::Instance().GetCategoryLevel(category);
    maxValue = int(std::ranges::count(allBonuses, category, &BonusItem::category));
  };
  count(BonusCategoryType::Acceleration, model.accelerationValue, model.accelerationMaxValue);
  count(BonusCategoryType::Drift, model.driftValue, model.driftMaxValue);
  count(BonusCategoryType::Economy, model.economyValue, model.economyMaxValue);
  count(BonusCategoryType::Nitro, model.nitroValue, model.nitroMaxValue);
  count(BonusCategoryType::Speed, model.speedValue, model.speedMaxValue);

  model.selectedLeaderboard = _selectedLeaderboard;
  SelectPlayerItem();
  model.selectedLeaderbordItem = _selectedLeaderboardItem;

  const CollectorLevelManager& levels = CollectionsManager::Instance().CollectorLevels();
  const CollectorLevelPoints points = CollectorLevelPoints::OfPlayer();
  model.playerLevel = levels.CollectorLevel();
  model.levelProgress = levels.ProgressAtCurrentLevel();
  model.currentCollectorPoints = points.reached;
  model.nextLevelCollectorPoints = points.needed;
  model.hasNextLevel = levels.HasNextLevel();

  // Has to come before the rows are copied, or the model would carry the points from the last
  // download.
  UpdateCurrentPlayerLeaderboard();
  FillLeaderboardData(model);
  return model;
}

void CollectionsProfileTab::SelectPlayerItem() {
  _selectedLeaderboardItem = IndexWhere(ShownLeaderboard(), IsOwnRow);
}

void CollectionsProfileTab::UpdateCurrentPlayerLeaderboard() {
  // Only the friends' rows are searched, and only the points are changed. Without a row of the
  // player nothing happens; points below 0 count as 0.
  if (const auto own = At(_friendsLeaderboard, IndexWhere(_friendsLeaderboard, IsOwnRow)))
    own->collectorPoints = std::max(0, CollectionsManager::Instance().CollectorLevels().CollectorPoints());
}

void CollectionsProfileTab::FillLeaderboardData(ProfileTabViewModel& model) const {
  const auto fill = [](std::vector<ProfileTabViewModel::FriendItem>& items, const Leaderboard& rows) {
    // The size before the insertion is the position, so the third row gets 2. The order stays that
    // of the reply, as a tap uses this position to find its row.
    for (const auto& row : rows)
      items.push_back({int(items.size()), *row->name, GetFracLevel(*row), *row->collectorPoints});
  };
  fill(model.friends, _friendsLeaderboard);
  fill(model.world, _globalLeaderboard);
}

// Level 7 with a progress of 0.25 gives 7.25. A full bar gives 7.999 and not 8, because the next
// level still has to be claimed.
float CollectionsProfileTab::GetFracLevel(const schema::TCollectorLeaderboardPlayer& row) {
  return float(*row.level) +
         std::min(CollectorLevelManager::GetProgressAtLevel(row.level, row.collectorPoints),
                  largestLevelFraction);
}

// --- the leaderboards ---

void CollectionsProfileTab::UpdateLeaderboardAsync() {
  if (!_leaderboardDataIsLoading)
    _leaderboardUpdate = CoroutineStarter::StartCoroutine(UpdateAndRepaintLeaderboardAsync(this));
}

void CollectionsProfileTab::StopLeaderboardUpdate() {
  // A stopped routine does not reach the line that clears the flag; left set, it would block all
  // later downloads.
  _leaderboardUpdate.Stop();
  _leaderboardDataIsLoading = false;
}

Routine CollectionsProfileTab::UpdateAndRepaintLeaderboardAsync(Ref<CollectionsProfileTab> self) {
  self->_leaderboardDataIsLoading = true;
  co_await self->UpdateLeaderboard();
  // The tab may be gone after the wait, so nothing of it is touched before this test.
  if (!self) co_return;
  self->_leaderboardDataIsLoading = false;
  // On another tab the new rows just wait for the next profile model.
  if (CollectionsMainScreen::CurrentTab() == CollectorScreenTabs::Profile) self->_screen.Repaint();
}

Routine CollectionsProfileTab::UpdateLeaderboard() {
  // Both outcomes must call done, or the wait would not end and the loading flag would stay set.
  // After an error the old rows remain.
  co_await WaitForCallback([this](std::function<void()> done) {
    server::GetCollectionsLeaderboard({})
        .OnResult(this,
                  [this, done](const schema::TCollectorLeaderboardResponse& reply) {
                    _globalLeaderboard = *reply.globalLeaderboard;
                    _friendsLeaderboard = *reply.friendsLeaderboard;
                    done();
                  })
        .OnError([done](const std::exception& error) {
          LogError("{0}", error.what());
          done();
        });
  });
}

void CollectionsProfileTab::OnFriendListChange() {
  FriendList::onChange.Remove(this, &CollectionsProfileTab::OnFriendListChange);
  if (!CollectionsMainScreen::IsActive()) return;  // It refreshes anyway when it is shown again.
  // A repaint still running would otherwise go on beside the new one.
  _screen.StopAllRoutines();
  _screen.StartRoutine(_screen.RepaintAndUpdateLeaderboard());
}

void CollectionsProfileTab::OnSwitchLeaderboard(int index) {
  if (index == _selectedLeaderboard) return;
  _selectedLeaderboard = index;
  _selectedLeaderboardItem = -1;
  _screen.Repaint();
}

void CollectionsProfileTab::OnSelectLeadrboardItem(int position, LeaderboardActions action) {
  const auto row = At(ShownLeaderboard(), position);
  if (!row) return LogError("Leaderboar item not found");
  // Each choice may gain or lose a friend; the profile has buttons for both.
  FriendList::onChange.Remove(this, &CollectionsProfileTab::OnFriendListChange);
  // Removed just before, so several choices in a row leave one subscription.
  FriendList::onChange.Add(this, &CollectionsProfileTab::OnFriendListChange);
  if (action == LeaderboardActions::Remove)
    return FriendList::OpenRemoveFriendPopup(*row->profileId, _screen.RepaintLater());
  if (action == LeaderboardActions::Add)
    return FriendList::SendInvite(*row->profileId, _screen.RepaintLater());
  FriendList::GetProfile(*row->profileId,
                         [](FriendList::Preview preview) { FriendProfilePopup::Open(std::move(preview)); });
}

void CollectionsProfileTab::OnAddFriends() { FindPlayerPopup::Show(); }

// --- the level ---

void CollectionsProfileTab::OnNextLevel() { CollectionsProfileNextLevelScreen::OpenAsync(); }

void CollectionsProfileTab::OnLevelUp() {
  if (_screen.IsClaimingReward()) return;
  _screen.StopAllRoutines();
  CollectionsProfileLevelUpScreen::Open(LateCallback<>(this, [this] { ClaimLevel(); }));
}

// The claim begins only now, because the player may be led away from the page that announces the level.
void CollectionsProfileTab::ClaimLevel() {
  _screen.SetIsClaimingReward(true);
  // Blocks a second tap on the page while the server is asked.
  ScreenController::Instance().GetScreen<CollectionsProfileLevelUpScreen>()->SetAcceptInput(false);
  ClaimCallbacks callbacks = _screen.WhenClaimed([this] {
    _screen.SetIsClaimingReward(false);
    CollectionsProfileLevelUpAdsScreen::Show(
        [](CollectionsProfileLevelUpAdsScreen&) { DismissLevelUpScreen(); }, {});
  });
  // The old handler is copied into the capture before the member is replaced, so the new one calls
  // it rather than itself.
  callbacks.onFail = [endClaim = callbacks.onFail] {
    endClaim();
    DismissLevelUpScreen();
  };
  CollectorLevelManager& levels = CollectionsManager::Instance().CollectorLevels();
  // With no level left no request is sent, but the callbacks still have to end, or the lock and
  // the blocked page would stay.
  if (levels.HasNextLevel())
    levels.ClaimNextLevel(std::move(callbacks));
  else
    callbacks.End(false);
}

}  // namespace zr
