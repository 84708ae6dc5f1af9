#pragma once

#include <memory>
#include <vector>

#include "ui/screens/collections/common/collections_view_model.h"

namespace zr::schema {
struct TCollectorLeaderboardPlayer;
}

namespace zr {

class CollectionsMainScreen;

// The first tab of the collections: the collector level and its claim, the bonus categories, and the two leaderboards.
class CollectionsProfileTab : public Living {
 public:
  explicit CollectionsProfileTab(CollectionsMainScreen& screen) : _screen(screen) {}

  ProfileTabViewModel GetProfileViewModel();
  static bool ProfileTabHasNotification(const ProfileTabViewModel& model) { return model.hasNextLevel; }
  static float GetFracLevel(const schema::TCollectorLeaderboardPlayer& row);

  // The request runs on the shared host, so the screen's repaints don't cut it short. One runs at a time.
  void UpdateLeaderboardAsync();
  void StopLeaderboardUpdate();

  // --- taps ---
  void OnSwitchLeaderboard(int index);
  void OnSelectLeadrboardItem(int position, LeaderboardActions action);
  static void OnAddFriends();
  void OnLevelUp();
  static void OnNextLevel();

 private:
  using Leaderboard = std::vector<std::shared_ptr<schema::TCollectorLeaderboardPlayer>>;

  const Leaderboard& ShownLeaderboard() const {
    return _selectedLeaderboard == 0 ? _friendsLeaderboard : _globalLeaderboard;
  }
  void SelectPlayerItem();
  void UpdateCurrentPlayerLeaderboard();
  void FillLeaderboardData(ProfileTabViewModel& model) const;
  static Routine UpdateAndRepaintLeaderboardAsync(Ref<CollectionsProfileTab> self);
  Routine UpdateLeaderboard();
  void OnFriendListChange();
  void ClaimLevel();

  CollectionsMainScreen& _screen;
  int _selectedLeaderboard = 0;                         // 0 friends, 1 world
  int _selectedLeaderboardItem = -1;                    // the player's own row
  Leaderboard _globalLeaderboard, _friendsLeaderboard;  // as the game server last sent them
  bool _leaderboardDataIsLoading = false;
  Routine _leaderboardUpdate;
};

}  // namespace zr
