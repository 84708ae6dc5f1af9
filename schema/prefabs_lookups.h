#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "schema/record.h"

namespace zr::schema {

struct CollectorLevel;
struct ShopItem;
struct TDefaultCar;

// The keyed lookups of Prefabs, which derives from this. Each builds its table at its first use and again when its
// list was replaced. None for an unknown key; throws while the list is absent, or when ids are missing or repeated.
// Main thread only.
class PrefabsLookups : public Record {
 public:
  std::shared_ptr<ShopItem> GetShopItemById(std::string_view id) const;              // by exact letter case
  std::shared_ptr<TDefaultCar> GetDefaultCarById(std::string_view carBaseId) const;  // whatever the case
  // The later one of a repeated level.
  std::shared_ptr<CollectorLevel> GetCollectorLevelByLevel(int32_t level) const;

 private:
  template <class Key, class R>
  struct Table {
    std::unordered_map<Key, std::shared_ptr<R>> entries;
    // The list that the table was made of. The table keeps its elements, so no other list can have the same ends.
    size_t count = 0;
    std::shared_ptr<R> first, last;

    template <class KeyOf>
    std::shared_ptr<R> Find(const Field<std::vector<std::shared_ptr<R>>>& list, const Key& key,
                            const KeyOf& keyOf, bool repeats = false);
  };

  mutable Table<std::string, ShopItem> _shopItems;
  mutable Table<std::string, TDefaultCar> _defaultCars;
  mutable Table<int32_t, CollectorLevel> _collectorLevels;
};

}  // namespace zr::schema
