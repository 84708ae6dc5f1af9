/*
 * Owns the parts of the collections and rebuilds or clears them together, BonusManager included.
 * Init fills them at once or, during a race, only notes that a rebuild is due, which OnRaceLeft
 * then carries out. Added cars are passed on to the parts they concern, and the badge counts are
 * computed afresh from the parts whenever they are asked for.
 */
#include "meta/collections/collections_manager.h"

#include <algorithm>

#include "foundation/upward/features.h"
#include "meta/campaign/campaign_manager.h"
#include "platform/core/world_state.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {
namespace {

template <class List>
int CountClaimable(const List& elements) {
  return int(std::ranges::count_if(elements, [](const auto& element) { return element->CanBeClaimed(); }));
}

}  // namespace

CollectionsManager& CollectionsManager::Instance() { return WorldState<CollectionsManager>(); }

CollectionsManager::CollectionsManager() {
  Upward<CollectionUpdates>::Offer(this);
  Upward<CollectionBonusSource>::Offer(&BonusManager::Instance());
  // The garage has a race object too, but nothing that ends a race.
  Race::onSwitchStateToOn.Add(this, [this] { _isInRace = bool(RaceEndController::Instance()); });
  Race::onDisable.Add(this, &CollectionsManager::OnRaceLeft);
}

void CollectionsManager::Init() {
  // Set on every call, so several calls during one race still lead to a single rebuild, and a call
  // outside a race clears the mark.
  _isRebuildDue = _isInRace;
  if (_isRebuildDue) return _achievementsManager.KeepCounts();
  LogInfo("[Collections]: CollectionsManager.Init()");
  BonusManager::Instance().Init();  // first, because every part enrols what is claimed already
  _collectorLevelManager.Init();
  _achievementsManager.Init();
  _carsCollection.Init();
  _skinsCollection.Init();
  _upgradesCollection.Init();
  // Comes last because it is given four of the parts that are set up above.
  _hiddenCoilerLevelCalculator.Init(_collectorLevelManager, _carsCollection, _upgradesCollection,
                                    _achievementsManager);
}

void CollectionsManager::OnRaceLeft() {
  // Has to be cleared before Init, which would otherwise postpone the rebuild again.
  _isInRace = false;
  if (_isRebuildDue) Init();
}

void CollectionsManager::Reset() {
  LogInfo("[Collections]: CollectionsManager.Reset()");
  // Drops a postponed rebuild, or leaving the race would fill the parts again after they were
  // cleared. _isInRace is left alone, since a reset doesn't end the race.
  _isRebuildDue = false;
  BonusManager::Instance().Reset();
  _collectorLevelManager.Reset();
  _achievementsManager.Reset();
  _carsCollection.Reset();
  _skinsCollection.Reset();
  _upgradesCollection.Reset();
  _hiddenCoilerLevelCalculator.Reset();
}

CollectionsNotificationInfo CollectionsManager::NotificationInfo() const {
  // Counts what can be claimed now: two owned, unclaimed cars and one claimed car give 2.
  return {.cars = CountClaimable(_carsCollection.Collection()),
          .skins = CountClaimable(_skinsCollection.Collection()),
          .upgrades = CountClaimable(_upgradesCollection.Sets()),
          .achievements = CountClaimable(_achievementsManager.Achievements()),
          .collectorLevel = _collectorLevelManager.HasNextLevel()};
}

void CollectionsManager::OnCarAdded(schema::CarBaseId car) {
  // Cars and upgrades are kept by model, skins by base id, so the id is translated for two of the
  // three. A car that is only a skin is passed to all of them as well; the car collection checks
  // the base skin itself.
  const schema::CarModel model = CarInfo::TryGetModelByBaseId(car);
  _carsCollection.OnNewCarAdded(model);
  _skinsCollection.OnNewCarAdded(car);
  _upgradesCollection.OnCarAddedOrLevelIncreased(model);
}

void CollectionsManager::OnCarsAdded(const std::vector<schema::CarBaseId>& cars) {
  for (schema::CarBaseId car : cars) OnCarAdded(car);
}

bool CollectionsManager::ModeCanBeUnlocked() {
  const std::string raceName = RemotePrefabsManager::GetCustomSetting(ToText(Feature::Collections));
  Ref<CampaignManager> campaign = CampaignManager::Instance();
  // False when the setting is empty or there is no campaign manager; both are tested before the
  // campaign is asked.
  return !raceName.empty() && campaign && campaign->IsRaceWithNameComplete(raceName);
}

}  // namespace zr
