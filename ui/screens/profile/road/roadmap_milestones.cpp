/*
 * Merges leagues and trophy rewards into one list sorted by trophies, and converts trophies into a
 * position along the road. Positions count in segments, with each milestone in the middle of its
 * own. The remaining methods answer whether rewards can be or have been collected.
 */
#include <algorithm>

#include "meta/leagues/league_manager.h"
#include "meta/leagues/trophy_road.h"
#include "meta/rewards/rewards_manager.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "ui/screens/profile/road/roadmap.h"

namespace zr {

void Roadmap::Milestones::BuildMilestoneData(std::vector<Milestone> milestones) {
  list = std::move(milestones);
  trophy = {0};
  trackPos = {0};
  for (const Milestone& milestone : list) {
    // Read before the trophy is pushed, so the first milestone gets 1 - 0.5 = 0.5, the second 1.5.
    trackPos.push_back(float(trophy.size()) - 0.5f);
    trophy.push_back(milestone.trophy);
  }
}

// Needs the milestones sorted. With milestones at 100 and 300, 200 trophies lie halfway between
// 0.5 and 1.5, at 1.0; beyond 300 the result stays 1.5. The search skips the leading zero, so next
// - 1 is valid and the two trophy counts always differ, even among duplicate milestones.
float Roadmap::Milestones::TrackPos(int trophies) const {
  if (trophies < 1 || list.empty()) return 0;
  const auto next = size_t(std::lower_bound(trophy.begin() + 1, trophy.end(), trophies) - trophy.begin());
  if (next == trophy.size()) return trackPos.back();
  return Lerp(trackPos[next - 1], trackPos[next],
              InverseLerp(float(trophy[next - 1]), float(trophy[next]), float(trophies)));
}

std::vector<Roadmap::Milestone> Roadmap::GetMilestonesList() {
  std::vector<Milestone> list;
  for (const auto& league : *RemotePrefabsManager::Prefabs().leagues)
    if (league->rating != 0) list.push_back({.trophy = CapAmount(league->rating), .leaguePrefab = league});
  for (const auto& reward : *RemotePrefabsManager::Prefabs().trophyRoad)
    list.push_back({.trophy = reward->trophy, .milestonePrefab = reward});
  // Being stable, the sort keeps a league ahead of a reward at the same trophies.
  std::ranges::stable_sort(list, {}, &Milestone::trophy);
  return list;
}

std::optional<Roadmap::Milestone> Roadmap::GetFirstMilestone() {
  if (!LeagueManager::Instance() || !LeagueManager::Instance()->LeagueStatus()) return {};
  for (const Milestone& milestone : GetMilestonesList())
    if (milestone.milestonePrefab) return milestone;
  return {};
}

bool Roadmap::WasCollectTutorialReward(const std::optional<Milestone>& first) {
  return first && IsMilestoneRewardCollected(*first);
}

bool Roadmap::CanCollectTutorialReward() {
  const std::optional<Milestone> first = GetFirstMilestone();
  return first && !IsMilestoneRewardCollected(*first) && TrophyRoad::WasReached(first->trophy);
}

bool Roadmap::CanCollectAnyReward(bool checkLeagueStatus) {
  const Ref<LeagueManager> leagues = LeagueManager::Instance();
  return leagues && (!checkLeagueStatus || leagues->LeagueStatus()) && TrophyRoad::CanCollectAnyReward();
}

// A league's milestone has nothing to claim and counts as collected. Callers rely on this to
// dereference milestonePrefab after a false result.
bool Roadmap::IsMilestoneRewardCollected(const Milestone& milestone) {
  return !milestone.milestonePrefab || TrophyRoad::IsRewardCollected(*milestone.milestonePrefab);
}

// The list ascends and emplace keeps an existing entry, so a car offered at 500 and 900 is
// recorded with 500.
void Roadmap::FillCarModelRewardToMilestoneTrophy(std::map<int, int>& trophiesByModel) {
  trophiesByModel.clear();
  for (const Milestone& milestone : GetMilestonesList())
    if (!IsMilestoneRewardCollected(milestone))
      for (const schema::CarModel car : RewardsManager::GetWholeCars(milestone.milestonePrefab->awardItemIds))
        trophiesByModel.emplace(int(car), milestone.trophy);
}

}  // namespace zr
