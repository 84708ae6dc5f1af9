/*
 * Turns the unlocks of a progress record into markers and calls back to have the objects concerned
 * refreshed. The lists in the local saves are written out when an id is really added or removed,
 * not on every call. A chapter or tier keeps its marker through later records and rebuilds of the
 * model until a Clear call drops it, and visits are kept in lists of their own.
 */
#include "meta/campaign/campaign_unlocks.h"

#include "foundation/containers/lists.h"
#include "foundation/saves/local_saves.h"
#include "platform/core/log.h"
#include "schema/types/campaign.h"

namespace zr {
namespace {

// False when the marker was there already.
bool StoreMarker(CampaignUnlocks::Ids& markers, const std::string& id) {
  if (!AddOnce(markers, id)) return false;
  LocalSaves::Save();
  return true;
}

void DropMarker(CampaignUnlocks::Ids& markers, const std::string& id) {
  // erase returns how many ids it removed, so clearing one that isn't there costs no write.
  if (std::erase(markers, id) > 0) LocalSaves::Save();
}

}  // namespace

void CampaignUnlocks::ProcessUnlocks(const std::vector<std::shared_ptr<schema::TCampaignUnlock>>& unlocks,
                                     const Refresh& refreshRace, const Refresh& refreshChapter,
                                     const Refresh& refreshTier) {
  ClearUnlockedRace();
  for (const auto& unlock : unlocks) {
    const std::string& id = unlock->elementId;
    switch (*unlock->unlockType) {
      case schema::TCampaignUnlockType::RaceUnlock:
        LogInfo("[CAMPAIGN UNLOCK] race unlocked: {0}", id);
        refreshRace(id);
        // With several races in one record the last one stays: race_1_2 followed by race_1_3
        // leaves race_1_3.
        _recentlyUnlockedRaceId = id;
        break;
      case schema::TCampaignUnlockType::ChapterUnlock:
        LogInfo("[CAMPAIGN UNLOCK] chapter unlocked: {0}", id);
        // A chapter that is still marked isn't refreshed again. If one record names it twice, the
        // second entry finds the marker of the first.
        if (StoreMarker(LocalSaves::Saves().unlockedCampaignChapters, id))
          refreshChapter(id);
        else
          LogInfo("[ChapterUnlocked]: chapter is already in unlocked list");
        break;
      case schema::TCampaignUnlockType::TierUnlock:
        LogInfo("[CAMPAIGN UNLOCK] tier unlocked: {0}", id);
        if (StoreMarker(LocalSaves::Saves().unlockedCampaignTiers, id))
          refreshTier(id);
        else
          LogInfo("[TierUnlocked]: tier is already in unlocked list");
        break;
      // An unlock of another type is passed over without a log line.
      default: break;
    }
  }
}

// Returned as a copy, so that a caller can filter the list without touching the saves, as NewTiers
// does with the tiers.
CampaignUnlocks::Ids CampaignUnlocks::RecentlyUnlockedChapters() {
  return LocalSaves::Saves().unlockedCampaignChapters;
}
CampaignUnlocks::Ids CampaignUnlocks::RecentlyUnlockedTiers() {
  return LocalSaves::Saves().unlockedCampaignTiers;
}
CampaignUnlocks::Ids CampaignUnlocks::VisitedChapters() {
  return LocalSaves::Saves().visitedCampaignChapters;
}
CampaignUnlocks::Ids CampaignUnlocks::VisitedTiers() { return LocalSaves::Saves().visitedCampaignTiers; }

// If a later record names the chapter again, it is marked as new again. The visited list isn't
// touched.
void CampaignUnlocks::ClearUnlockedChapter(const std::string& id) {
  DropMarker(LocalSaves::Saves().unlockedCampaignChapters, id);
}
void CampaignUnlocks::ClearUnlockedTier(const std::string& id) {
  DropMarker(LocalSaves::Saves().unlockedCampaignTiers, id);
}
void CampaignUnlocks::AddChapterToVisited(const std::string& id) {
  // The result is ignored, since a repeated visit changes nothing.
  StoreMarker(LocalSaves::Saves().visitedCampaignChapters, id);
}
void CampaignUnlocks::AddTierToVisited(const std::string& id) {
  StoreMarker(LocalSaves::Saves().visitedCampaignTiers, id);
}

}  // namespace zr
