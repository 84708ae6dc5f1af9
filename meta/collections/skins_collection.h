#pragma once

#include <memory>
#include <string>
#include <vector>

#include "meta/collections/cars_collection.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"

namespace zr {

struct SkinsCollectionItem : OwnableCollectionItem {
  schema::CarBaseId carBaseId = schema::CarBaseId::None;
  std::string rarity;  // the name of a CarSkinRarity, or what the configuration calls a special skin
};

// The collection of skins. A claimed skin's bonus holds for its car model.
class SkinsCollection : public Living {
 public:
  using ItemPtr = std::shared_ptr<SkinsCollectionItem>;

  void Init();  // from the configuration and the profile; enrols the bonuses of what is claimed
  void Reset() { _collection.clear(); }
  const std::vector<ItemPtr>& Collection() const { return _collection; }
  ItemPtr Find(schema::CarBaseId skin) const;  // may be none
  int TotalSkinsCount() const { return int(_collection.size()); }
  int GetCollectorPointsBySkin(schema::CarBaseId skin) const;      // 0 for one that isn't in the collection
  static schema::CarSkinRarity GetRarity(schema::CarBaseId skin);  // Base for one that isn't listed

  void OnNewCarAdded(schema::CarBaseId skin);
  static bool IsCarClaimed(schema::CarBaseId skin);  // by the profile
  bool CanCarBeClaimed(schema::CarBaseId skin) const;
  void ClaimCar(schema::CarBaseId skin, ClaimCallbacks callbacks);

 private:
  static void MarkClaimed(SkinsCollectionItem& item);

  std::vector<ItemPtr> _collection;
};

}  // namespace zr
