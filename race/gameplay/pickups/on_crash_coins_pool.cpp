/*
 * Keeps switched-off coins in a queue and moves them to the active list while they are in use.
 * Coins are reused, so whatever a use changes has to be reset when the coin is enabled.
 */
#include "race/gameplay/pickups/on_crash_coins_pool.h"

namespace zr {

void OnCrashCoinsPool::Init() {
  SingletonDestructible::Init();
  for (int i = 0; i < count; ++i) _inactiveCollection.emplace_back(CreateNewCoin());
}

SceneObject& OnCrashCoinsPool::CreateNewCoin() {
  SceneObject& coin = *Copy(prefab, Object());
  coin.SetActive(false);
  return coin;
}

SceneObject& OnCrashCoinsPool::GetCoin() {
  if (_inactiveCollection.empty()) _inactiveCollection.emplace_back(CreateNewCoin());
  SceneObject& coin = *_inactiveCollection.front();
  _inactiveCollection.pop_front();
  _activeCollection.emplace_back(coin);
  coin.SetActive(true);
  return coin;
}

void OnCrashCoinsPool::ReleaseCoin(SceneObject& coin) {
  // A coin can be given back by its timer or by its collection; only the first counts, so it never
  // queues twice.
  if (std::erase(_activeCollection, Ref(coin)) == 0) return;
  coin.SetActive(false);
  _inactiveCollection.emplace_back(coin);
}

void OnCrashCoinsPool::Describe(FieldTable& table) {
  table.Field("prefab", &OnCrashCoinsPool::prefab).Field("count", &OnCrashCoinsPool::count);
}
template struct Registered<OnCrashCoinsPool>;

}  // namespace zr
