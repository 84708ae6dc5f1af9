/*
 * Builds the list of collectible skins from the configuration, marks what the profile owns and has
 * claimed, and sends claims to the server. Init and an accepted claim both end in MarkClaimed, the
 * one place that hands a skin's bonus to the BonusManager. The items are shared pointers that Init
 * replaces, so a reply finds its item again by id.
 */
#include "meta/collections/skins_collection.h"

#include "foundation/containers/lists.h"
#include "meta/cars/car_skin_disable_manager.h"
#include "schema/rows.h"
#include "schema/types/cars.h"
#include "schema/types/cars_calls.h"
#include "schema/types/collections.h"
#include "schema/types/prefabs.h"
#include "server/calls/car_calls.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/progress/collection_objectives.h"

namespace zr {
namespace {

std::shared_ptr<schema::TCarSkinPrefab> FindListedSkin(schema::CarBaseId skin) {
  return FindRow(RemotePrefabsManager::Prefabs().carSkinList, &schema::TCarSkinPrefab::carBaseId, skin);
}

// The skin list's rarity wins. The collection record's own text is used when the skin isn't listed
// or is listed as Special.
std::string RarityTextOf(const schema::SkinCollectionItem& record) {
  const auto listed = FindListedSkin(record.carId);
  return listed && listed->rarity != schema::CarSkinRarity::Special ? ToText(listed->rarity) : *record.rarity;
}

}  // namespace

void SkinsCollection::Init() {
  Reset();
  for (const auto& record : RemotePrefabsManager::Prefabs().skinsCollection) {
    // A disabled skin gets no item, so it is neither counted nor claimable, and its bonus isn't
    // enrolled.
    if (CarSkinDisableManager::IsDisabledSkin(record->carId)) continue;
    SkinsCollectionItem& item = *_collection.emplace_back(std::make_shared<SkinsCollectionItem>());
    item.carBaseId = record->carId;
    item.rarity = RarityTextOf(*record);
    item.collectorPoints = record->collectorPoints;
    item.bonus = {record->bonusId, float(record->bonusValue)};
    item.isOwned = Profile::HasCar(item.carBaseId);
    // A claim in the profile counts here only together with the car itself.
    if (item.isOwned && IsCarClaimed(item.carBaseId)) MarkClaimed(item);
  }
}

SkinsCollection::ItemPtr SkinsCollection::Find(schema::CarBaseId skin) const {
  auto found = std::ranges::find(_collection, skin, &SkinsCollectionItem::carBaseId);
  return found == _collection.end() ? nullptr : *found;
}

void SkinsCollection::MarkClaimed(SkinsCollectionItem& item) {
  const schema::CarModel model = CarInfo::TryGetModelByBaseId(item.carBaseId);
  // The flag is set first, whatever the other conditions say, so a second call adds no second
  // bonus. Without a known model there is no car to hold the bonus.
  if (!std::exchange(item.isClaimed, true) && model != schema::CarModel::None && item.bonus.IsSomething())
    BonusManager::Instance().AddBonus(model, item.bonus);
}

int SkinsCollection::GetCollectorPointsBySkin(schema::CarBaseId skin) const {
  ItemPtr item = Find(skin);
  return item ? item->collectorPoints : 0;
}

schema::CarSkinRarity SkinsCollection::GetRarity(schema::CarBaseId skin) {
  const auto listed = FindListedSkin(skin);
  return listed ? *listed->rarity : schema::CarSkinRarity::Base;
}

void SkinsCollection::OnNewCarAdded(schema::CarBaseId skin) {
  if (ItemPtr item = Find(skin)) item->isOwned = true;
}

// Asks the profile and not the item's flag, so it also answers for skins that have no item.
bool SkinsCollection::IsCarClaimed(schema::CarBaseId skin) {
  return Contains(*Profile::Server().collectionProgress->claimedCarSkins, skin);
}

bool SkinsCollection::CanCarBeClaimed(schema::CarBaseId skin) const {
  ItemPtr item = Find(skin);
  return item && item->CanBeClaimed();
}

void SkinsCollection::ClaimCar(schema::CarBaseId skin, ClaimCallbacks callbacks) {
  // Nothing is sent and no callback runs for a skin that is unknown or can't be claimed.
  if (!CanCarBeClaimed(skin)) return;
  // The reference outlives the temporary pointer because _collection owns the item too. It serves
  // the request alone and isn't captured for the reply.
  const SkinsCollectionItem& asked = *Find(skin);
  AnalyticEventObjectiveCollectionSkin::CompleteBefore(skin);
  const auto call = server::ClaimCarSkin({.carBaseId = skin,
                                          .collectorPoints = asked.collectorPoints,
                                          .bonusId = asked.bonus.bonusId,
                                          .bonusValue = double(asked.bonus.bonusValue)});
  AwaitClaim(this, call, std::move(callbacks), [this](const schema::TClaimCarSkinResponse& reply) {
    if (reply.code != schema::TClaimCarSkinResponseCode::ok) {
      LogError("OnSkinClaimed: server returned NOT ok code: {0}", *reply.code);
      return false;
    }
    // Init may have rebuilt the collection since the request, hence the new search.
    ItemPtr item = Find(reply.carBaseId);
    if (!item) {
      LogError("OnSkinClaimed: server returned OK, but collection car NOT found: {0}", *reply.carBaseId);
      return false;
    }
    // Adds nothing if a rebuild has already marked the skin from the new profile.
    MarkClaimed(*item);
    AnalyticEventObjectiveCollectionSkin::Complete();
    return true;
  });
}

}  // namespace zr
