#pragma once

#include <memory>
#include <vector>

#include "meta/bonuses/bonus_manager.h"
#include "meta/collections/claimable.h"
#include "platform/core/notification.h"

namespace zr {

// A car or a skin that can be claimed once when the player owns it.
struct OwnableCollectionItem : IClaimable {
  int collectorPoints = 0;
  BonusReward bonus;
  bool isOwned = false, isClaimed = false;

  bool CanBeClaimed() const override { return isOwned && !isClaimed; }
};

// The collection of car models. A claimed model's bonus holds for every car.
class CarsCollection : public Living {
 public:
  struct CollectionItem : OwnableCollectionItem {
    schema::CarModel carModel = schema::CarModel::None;
  };
  using ItemPtr = std::shared_ptr<CollectionItem>;

  Notification<const CollectionItem&> onRewardClaimed;

  void Init();  // from the configuration and the profile; enrols the bonuses of what is claimed
  void Reset() { _collection.clear(); }
  const std::vector<ItemPtr>& Collection() const { return _collection; }
  ItemPtr Find(schema::CarModel model) const;  // may be none

  void OnNewCarAdded(schema::CarModel model);
  static bool IsCarClaimed(schema::CarModel model);  // by the profile
  bool CanCarBeClaimed(schema::CarModel model) const;
  void ClaimCar(schema::CarModel model, ClaimCallbacks callbacks);

 private:
  static void MarkClaimed(CollectionItem& item);

  std::vector<ItemPtr> _collection;
};

}  // namespace zr
