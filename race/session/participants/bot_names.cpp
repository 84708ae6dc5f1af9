/*
 * Supplies bot names, either put together from configured parts or lent from the scene's list.
 * GetName moves a name from the free list to the lent set, and ReleaseName moves it back.
 */
#include "race/session/participants/bot_names.h"

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

template struct Registered<BotNames>;

void BotNames::Init() {
  SingletonDestructible::Init();
  _freeNames = names;
}

std::string BotNames::GetGeneratedName() {
  const auto& parts = *RemotePrefabsManager::Prefabs().namePrefabs;
  if (parts.empty()) return "Unknown";
  // The parts are drawn independently, so both may be the same. Nothing records the result, so it
  // can come up again and needs no release.
  const std::string first = AtRandom(parts)->id, second = AtRandom(parts)->id;
  return Format("{0}{1}{2}", first, second, Random::Shared().Range(1, 99));
}

std::optional<std::string> BotNames::GetName() {
  const Ref<BotNames> pool = Instance();
  if (!pool || pool->_freeNames.empty()) {
    LogError(pool ? "No free name!" : "Instance is null!");
    return {};
  }
  const std::string name = AtRandom(pool->_freeNames);
  pool->_freeNames.erase(std::ranges::find(pool->_freeNames, name));
  pool->_retainNames.insert(name);
  return name;
}

void BotNames::ReleaseName(const std::string& name) {
  const Ref<BotNames> pool = Instance();
  if (!pool) return LogInfo("Instance is null!");
  // Only a lent name returns, so releasing one twice doesn't add it twice.
  if (pool->_retainNames.erase(name)) pool->_freeNames.push_back(name);
}

void BotNames::Describe(FieldTable& table) { table.Field("names", &BotNames::names); }

}  // namespace zr
