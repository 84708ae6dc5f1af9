#pragma once

#include "foundation/startup/singletons.h"
#include "meta/inventory/inventory_collections.h"
#include "schema/enumerations/common.h"

namespace zr {

// The player's stocks of upgrade parts, as the profile's server half has them. It lives with a scene and follows every
// change of the profile. Its first load also registers the configuration's packs and cards as reward items.
class Inventory : public SingletonDestructible<Inventory> {
 public:
  CardsCollection collectionCards;  // loaded only by whoever needs the cards
  UpgradePartsCollection upgradeParts;

  void Load(const schema::ServerProfile& profile);
  bool HasEnoughPartsForUnlockCar(schema::CarModel model) const;
  // The first car that the player lacks and could unlock with parts now, or None. With `ignoreSkipped` it passes over
  // the cars that the player has chosen to unpack later.
  schema::CarBaseId HasEnoughPartsForUnlockCar(bool ignoreSkipped) const;

  void LateInit() override;

 private:
  bool _wasProfileInited = false;
};

}  // namespace zr
