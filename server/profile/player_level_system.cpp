/*
 * Reads the player's level and experience from the server half against the configuration's level
 * table. Nothing here raises a level: when the experience changes, the listener added by Init
 * compares it with the next entry and opens the level-up screen if it is enough. Levels that
 * arrive already raised go through TellOfLevelsSince, which gathers their rewards for one screen.
 */
#include "server/profile/player_level_system.h"

#include <algorithm>
#include <iterator>
#include <limits>

#include "foundation/dev/automatic_popups.h"
#include "foundation/localization/localization.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/core/world_state.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/upward/level_up_popup.h"
#include "server/upward/reward_screens.h"

namespace zr {
namespace {

const std::vector<std::shared_ptr<schema::PlayerLevel>>& LevelTable() {
  return *RemotePrefabsManager::Prefabs().playerLevels;
}

}  // namespace

PlayerLevelSystem& PlayerLevelSystem::Instance() { return WorldState<PlayerLevelSystem>(); }

int PlayerLevelSystem::CurrentLevel() { return std::max(1, int(Profile::Server().level)); }
int PlayerLevelSystem::CurrentExp() { return Profile::GetCashByType(schema::TCashType::Exp); }

std::shared_ptr<schema::PlayerLevel> PlayerLevelSystem::GetLevelInfoByLevel(int level) {
  const auto& table = LevelTable();
  if (table.empty()) return nullptr;
  // The index is the distance from the first number, which relies on levels numbered without gaps.
  // In a table of 1 to 50, level 0 gives index 0 and level 51 gives index 49.
  return table[size_t(std::clamp(level - table.front()->number, 0, int(table.size()) - 1))];
}

PlayerLevelSystem::LevelInfo PlayerLevelSystem::GetPlayerLevelInfo() {
  auto entry = [](int level) {
    std::shared_ptr<schema::PlayerLevel> info = GetLevelInfoByLevel(level);
    return info ? Level{info->number, info->experience} : Level{};
  };
  int level = CurrentLevel();
  return {entry(level), entry(level - 1), entry(level + 1)};
}

bool PlayerLevelSystem::IsCanLevelUp() {
  Level next = GetPlayerLevelInfo().next;
  // At the last level the next entry is that level again, and with an empty table its number is 0;
  // the second condition turns both away.
  return CurrentExp() >= next.experience && CurrentLevel() < next.number;
}

int PlayerLevelSystem::GetXpGained(int previousXp, int previousLevel) {
  if (CurrentLevel() <= previousLevel && CurrentExp() < previousXp) return 0;
  int sum = 0;
  // From level 3 with 80 experience to level 5 with 20, where levels 4 and 5 need 100 and 150: 100
  // - 80 = 20, then 150, then the 20 within level 5, which makes 190.
  while (previousLevel < CurrentLevel()) {
    std::shared_ptr<schema::PlayerLevel> info = GetLevelInfoByLevel(++previousLevel);
    sum += (info ? int(info->experience) : 0) - previousXp;
    previousXp = 0;
  }
  return sum + std::max(0, CurrentExp() - previousXp);
}

int PlayerLevelSystem::GetLevelForUnlock(schema::TUnlockByLevel unlock) {
  if (LevelTable().empty()) return std::numeric_limits<int>::max();
  for (const auto& level : LevelTable())
    if (std::ranges::find(*level->unlocks, unlock) != level->unlocks->end()) return level->number;
  // An unlock that no level lists counts as coming with the last level.
  return LevelTable().back()->number;
}

void PlayerLevelSystem::TellOfLevelsSince(int earlier) {
  if (CurrentLevel() <= earlier || !AutomaticPopups::AreOn()) return;
  std::vector<std::string> rewards;
  for (int level = earlier + 1; level <= CurrentLevel(); ++level)
    if (const std::shared_ptr<schema::PlayerLevel> info = GetLevelInfoByLevel(level))
      std::ranges::copy(*info->awardItemIds, std::back_inserter(rewards));
  // In the next frame, when the spinner of the call that has brought the level is gone.
  CoroutineStarter::InvokeAfterFrames(1, [rewards, level = CurrentLevel()] {
    Upward<RewardScreens>::Get().Open(
        {.rewards = rewards, .filterCars = false, .reason = Format(Localize("Driver level {0}"), level)});
  });
}

void PlayerLevelSystem::Init() {
  // Removed first so that a repeated Init leaves one subscription, not two.
  Profile::onChangedCash.Remove(this, &PlayerLevelSystem::OnChangedCash);
  Profile::onChangedCash.Add(this, &PlayerLevelSystem::OnChangedCash);
}

void PlayerLevelSystem::OnChangedCash(schema::TCashType type) {
  if (type == schema::TCashType::Exp) CheckNewLevel();
}

void PlayerLevelSystem::CheckNewLevel() {
  if (IsCanLevelUp()) Upward<LevelUpPopup>::Get().ShowLevelUp();
}

}  // namespace zr
