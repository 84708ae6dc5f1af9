/*
 * Holds the car models that can be collected and lets the player claim each one that is owned.
 * Init builds the elements from the prefabs and the profile, OnNewCarAdded refreshes ownership,
 * and ClaimCar asks the server and changes the element only when the reply accepts. Both Init and
 * an accepted claim go through MarkClaimed, where the bonus is handed to BonusManager.
 */
#include "meta/collections/cars_collection.h"

#include "foundation/containers/lists.h"
#include "meta/cars/car_skin_disable_manager.h"
#include "schema/types/cars_calls.h"
#include "schema/types/collections.h"
#include "schema/types/prefabs.h"
#include "server/calls/car_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/progress/collection_objectives.h"

namespace zr {

void CarsCollection::Init() {
  Reset();
  for (const auto& record : RemotePrefabsManager::Prefabs().carsCollection) {
    // A disabled car gets no element, so Find returns null for it and it can't be claimed.
    if (CarSkinDisableManager::IsDisabledCar(record->carModel)) continue;
    // The reference is to the shared object, not to the vector's slot, so it stays valid while the
    // vector grows.
    CollectionItem& item = *_collection.emplace_back(std::make_shared<CollectionItem>());
    item.carModel = record->carModel;
    item.collectorPoints = record->collectorPoints;
    item.bonus = {record->bonusId, float(record->bonusValue)};
    item.isOwned = Profile::HasBaseSkin(item.carModel);
    // Needs both: a model that the profile lists as claimed but whose base skin is not owned stays
    // unclaimed here and adds no bonus.
    if (item.isOwned && IsCarClaimed(item.carModel)) MarkClaimed(item);
  }
}

CarsCollection::ItemPtr CarsCollection::Find(schema::CarModel model) const {
  auto found = std::ranges::find(_collection, model, &CollectionItem::carModel);
  return found == _collection.end() ? nullptr : *found;
}

void CarsCollection::MarkClaimed(CollectionItem& item) {
  // The exchange returns the old flag, so the bonus is added on the first call only. A rebuild
  // between request and reply may have marked the element already, and a second bonus would then
  // count twice.
  if (!std::exchange(item.isClaimed, true) && item.bonus.IsSomething())
    BonusManager::Instance().AddBonus(item.bonus);
}

void CarsCollection::OnNewCarAdded(schema::CarModel model) {
  if (ItemPtr item = Find(model))
    item->isOwned = Profile::HasBaseSkin(model);  // the new car may be only a skin
}

bool CarsCollection::IsCarClaimed(schema::CarModel model) {
  return Contains(*Profile::Server().collectionProgress->claimedCars, model);
}

bool CarsCollection::CanCarBeClaimed(schema::CarModel model) const {
  ItemPtr item = Find(model);
  return item && item->CanBeClaimed();
}

void CarsCollection::ClaimCar(schema::CarModel model, ClaimCallbacks callbacks) {
  if (!CanCarBeClaimed(model)) return;
  // Find can't return null here, because CanCarBeClaimed has just found the element.
  const CollectionItem& asked = *Find(model);
  AnalyticEventObjectiveCollectionCar::CompleteBefore(model);
  const auto call = server::ClaimCarModel({.carModel = model,
                                           .collectorPoints = asked.collectorPoints,
                                           .bonusId = asked.bonus.bonusId,
                                           .bonusValue = double(asked.bonus.bonusValue)});
  AwaitClaim(this, call, std::move(callbacks), [this](const schema::TClaimCarModelResponse& reply) {
    if (reply.code != schema::TClaimCarModelResponseCode::ok) {
      LogError("OnItemClaimed: server retured NOT ok code: {0}", *reply.code);
      return false;
    }
    // Looked up anew instead of capturing `asked`, whose object may be gone after a rebuild.
    ItemPtr item = Find(reply.carModel);
    if (!item) {
      LogError("OnItemClaimed: server returned OK, but collection car NOT found: {0}", *reply.carModel);
      return false;
    }
    LogInfo("OnItemClaimed: server returned OK! Claiming car: {0}", item->carModel);
    // Marked before the notification, so listeners see the element as claimed and its bonus added.
    // They run before onSuccess, which follows when this returns true.
    MarkClaimed(*item);
    AnalyticEventObjectiveCollectionCar::Complete();
    onRewardClaimed.SafetyInvoke(*item);
    return true;
  });
}

}  // namespace zr
