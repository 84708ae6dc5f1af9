#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace zr::schema {
struct TCampaignUnlock;
}

namespace zr {

// Markers by which the campaign's screens celebrate new content once: what the server has unlocked and the player has
// not acknowledged yet, and what the player has visited. Those of chapters and tiers live in the local saves; the race's
// lasts only until the next progress record.
class CampaignUnlocks {
 public:
  using Ids = std::vector<std::string>;
  using Refresh = std::function<void(const std::string& id)>;

  void ProcessUnlocks(const std::vector<std::shared_ptr<schema::TCampaignUnlock>>& unlocks,
                      const Refresh& refreshRace, const Refresh& refreshChapter, const Refresh& refreshTier);

  const std::string& RecentlyUnlockedRaceId() const { return _recentlyUnlockedRaceId; }  // empty: none
  static Ids RecentlyUnlockedChapters();
  static Ids RecentlyUnlockedTiers();
  static Ids VisitedChapters();
  static Ids VisitedTiers();

  void ClearUnlockedRace() { _recentlyUnlockedRaceId.clear(); }
  static void ClearUnlockedChapter(const std::string& id);
  static void ClearUnlockedTier(const std::string& id);
  static void AddChapterToVisited(const std::string& id);
  static void AddTierToVisited(const std::string& id);

 private:
  std::string _recentlyUnlockedRaceId;
};

}  // namespace zr
