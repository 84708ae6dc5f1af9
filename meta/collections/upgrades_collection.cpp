/*
 * Builds the car sets from the configuration, counts the levels of the owned cars towards their
 * entries, and claims the entries one by one. FollowClaimedLevel takes the claimed level from the
 * profile and enrols bonuses; RecountSet works out how far the points reach. CreateSet runs both,
 * a new or upgraded car runs the recount, and an accepted claim runs the first. Neither function
 * lowers a level.
 */
#include "meta/collections/upgrades_collection.h"

#include "foundation/containers/lists.h"
#include "meta/cars/car_skin_disable_manager.h"
#include "schema/rows.h"
#include "schema/types/cars.h"
#include "schema/types/cars_calls.h"
#include "schema/types/collections.h"
#include "schema/types/prefabs.h"
#include "server/calls/car_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/progress/collection_objectives.h"

namespace zr {
namespace {

// Level 1 comes with the first owned car and pays nothing, so the entry for level n stands at
// index n - 2.
constexpr int firstRewardedSetLevel = 2;

// Raises the claimed level to the profile's and enrols the bonus of every entry on the way.
void FollowClaimedLevel(CarsSet& set) {
  const int claimed = Profile::Server().collectionProgress->upgradesCollectionProgress[set.id];
  // A profile level beyond the list is cut to the last entry. With three entries the highest
  // rewarded level is 4.
  const int lastRewarded = std::min(claimed, int(set.levels.size()) + 1);
  // Starts above what is already claimed, so a second call adds no bonus again. Going from 1 to 3
  // enrols the entries at 0 and 1.
  for (int level = std::max(set.claimedLevel + 1, firstRewardedSetLevel); level <= lastRewarded; level++) {
    const BonusReward& bonus = set.levels[size_t(level - firstRewardedSetLevel)].bonus;
    if (bonus.IsSomething()) BonusManager::Instance().AddBonus(set.Models(), bonus);
  }
  set.claimedLevel = std::max(set.claimedLevel, claimed);
}

void RecountSet(CarsSet& set) {
  set.currentPoints = UpgradesCollection::CountUpgradePoints(set.cars);
  // This must come before the next line, so that an active set starts the count at level 1; at
  // level 0 the loop below doesn't run.
  if (set.IsActive()) set.claimedLevel = std::max(set.claimedLevel, 1);
  set.maxUnlockedLevel = std::max(set.maxUnlockedLevel, set.claimedLevel);
  // Thresholds are compared with the whole sum, not with what is left over. With entries at 5 and
  // 10 and 7 points, level 1 rises to 2 and stops there.
  while (set.maxUnlockedLevel >= 1 && set.maxUnlockedLevel <= int(set.levels.size()) &&
         set.currentPoints >= set.levels[size_t(set.maxUnlockedLevel - 1)].pointsToGain)
    set.maxUnlockedLevel++;
}

std::shared_ptr<CarsSet> CreateSet(const schema::UpgradesCollectionItem& record) {
  auto set = std::make_shared<CarsSet>();
  set->id = record.id;
  set->name = record.name;
  set->iconId = record.iconId;
  for (schema::CarModel model : record.cars)
    if (!CarSkinDisableManager::IsDisabledCar(model))
      set->cars.push_back({model, Profile::HasCarModel(model)});
  // An unknown entry is skipped, yet the later ones keep their configured position as level. The
  // code picks entries by index, not by that number.
  for (size_t i = 0; i < record.levels.size(); i++)
    if (auto entry = FindRow(RemotePrefabsManager::Prefabs().upgradesCollectionLevels,
                             &schema::UpgradesCollectionLevel::id, record.levels[i]))
      set->levels.push_back(
          {int(i) + 1, entry->points, entry->collectorPoints, {entry->bonusId, float(entry->bonusValue)}});
  // The claimed level has to be known first, because the recount starts from it.
  FollowClaimedLevel(*set);
  RecountSet(*set);
  return set;
}

}  // namespace

bool CarsSet::IsActive() const { return std::ranges::any_of(cars, &CarFromSet::isOwned); }

std::vector<schema::CarModel> CarsSet::Models() const {
  std::vector<schema::CarModel> models;
  for (const CarFromSet& car : cars) models.push_back(car.carModel);
  return models;
}

int CarsSet::GetIndexLevel(int level) const {
  // With three entries, levels 0 to 2 give index 0, level 3 gives 1, and level 4 or more gives 2.
  // An empty list also gives 0, so a caller must know that an entry exists.
  return std::max(0, std::min(level - firstRewardedSetLevel, int(levels.size()) - 1));
}

void UpgradesCollection::Init() {
  Reset();
  for (const auto& record : RemotePrefabsManager::Prefabs().upgradesCollection)
    _sets.push_back(CreateSet(*record));
  LogInfo("[Collections]: UpgradesCollection.Init: num sets = {0}", _sets.size());
}

std::shared_ptr<CarsSet> UpgradesCollection::Find(std::string_view id) const {
  auto found = std::ranges::find(_sets, id, &CarsSet::id);
  return found == _sets.end() ? nullptr : *found;
}

// Sums the levels of the models that the profile owns. Two owned cars at levels 3 and 4 give 7,
// and a car that isn't owned adds nothing.
int UpgradesCollection::CountUpgradePoints(const std::vector<CarsSet::CarFromSet>& cars) {
  int points = 0;
  for (const CarsSet::CarFromSet& car : cars)
    if (auto upgrades = Profile::GetPlayerModelUpgradeInfo(car.carModel);
        upgrades && Profile::HasCarModel(car.carModel))
      points += upgrades->level;
  return points;
}

void UpgradesCollection::OnCarAddedOrLevelIncreased(schema::CarModel model) {
  for (const auto& set : _sets) {
    // The new model counts as owned even if the profile doesn't show it yet. The other cars are
    // refreshed as well, and ownership once seen stays.
    for (CarsSet::CarFromSet& car : set->cars)
      car.isOwned |= car.carModel == model || Profile::HasCarModel(car.carModel);
    RecountSet(*set);
  }
}

void UpgradesCollection::ClaimLevel(int setIndex, ClaimCallbacks callbacks) {
  const std::shared_ptr<CarsSet> asked = At(_sets, setIndex);
  // A claimable set has a reached level above the claimed one, which the recount grants only for
  // an existing entry, so the index below is valid.
  if (!asked || !asked->CanBeClaimed()) return;
  const CarsSet::CarSetLevel& entry = asked->levels[size_t(asked->NextIndexLevel())];
  AnalyticEventObjectiveCollectionCarSet::CompleteBefore(asked->Models(), asked->NextIndexLevel(),
                                                         entry.pointsToGain);
  const auto call = server::ClaimCarSetLevel({.carSetId = asked->id,
                                              .setLevel = asked->claimedLevel + 1,
                                              .collectorPoints = entry.collectorPoints,
                                              .bonusId = entry.bonus.bonusId,
                                              .bonusValue = double(entry.bonus.bonusValue)});
  AwaitClaim(this, call, std::move(callbacks), [this](const schema::TClaimCarSetLevelResponse& reply) {
    if (reply.code != schema::TClaimCarSetLevelResponseCode::ok) {
      LogError("OnSetLevelClaimed: server returned NOT ok code: {0}", *reply.code);
      return false;
    }
    // Searched by id, as Init may have replaced the sets while the request was on its way.
    const std::shared_ptr<CarsSet> set = Find(*reply.carSetId);
    if (!set) {
      LogError("OnSetLevelClaimed: server returned OK, but set with given id not found: {0}", reply.carSetId);
      return false;
    }
    // The new level is read from the profile, not from the reply. A set rebuilt from that profile
    // already has it, and nothing is added twice.
    FollowClaimedLevel(*set);
    AnalyticEventObjectiveCollectionCarSet::Complete();
    return true;
  });
}

}  // namespace zr
