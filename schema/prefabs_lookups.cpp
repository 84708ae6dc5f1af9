/*
 * Finds records of the configuration by key through hash tables made on demand. Each getter hands
 * its list, the wanted key and a function that reads a record's key to Table::Find, which first
 * rebuilds the table if the list is no longer the one it was made from. The getters are const, and
 * the tables they change are mutable.
 */
#include "schema/prefabs_lookups.h"

#include <algorithm>
#include <stdexcept>

#include "schema/records.h"
#include "schema/types/cars.h"
#include "schema/types/collections.h"
#include "schema/types/economy.h"
#include "schema/types/prefabs.h"

namespace zr::schema {
namespace {

// Changes ASCII letters only, whatever the locale; other bytes stay as they are.
std::string LowerCase(std::string_view text) {
  std::string lower(text);
  std::transform(lower.begin(), lower.end(), lower.begin(),
                 [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c; });
  return lower;
}

}  // namespace

template <class Key, class R>
template <class KeyOf>
std::shared_ptr<R> PrefabsLookups::Table<Key, R>::Find(const Field<std::vector<std::shared_ptr<R>>>& list,
                                                       const Key& key, const KeyOf& keyOf, bool repeats) {
  if (!list.IsSet()) throw std::runtime_error("The configuration has no such list yet");
  // Compares the size and the addresses of both end records, which costs the same for any length.
  // It relies on lists being replaced as a whole, with new records.
  bool current = count == list.size() && (list.empty() || (first == list->front() && last == list->back()));
  if (!current) {
    // Filled apart from the members, so a throw leaves the old table and its marks intact and the
    // next call tries again.
    std::unordered_map<Key, std::shared_ptr<R>> built;
    for (const auto& record : list)
      if (!built.insert_or_assign(keyOf(*record), record).second && !repeats)
        throw std::runtime_error("The configuration repeats an id in " + ToText(*record));
    entries = std::move(built);
    count = list.size();
    first = list.empty() ? nullptr : list->front();
    last = list.empty() ? nullptr : list->back();
  }
  auto found = entries.find(key);
  return found == entries.end() ? nullptr : found->second;
}

std::shared_ptr<ShopItem> PrefabsLookups::GetShopItemById(std::string_view id) const {
  // The cast holds only because this object is the base part of a Prefabs.
  return _shopItems.Find(static_cast<const Prefabs&>(*this).shopItems, std::string(id),
                         [](const ShopItem& item) {
                           if (!item.id.IsSet())
                             throw std::runtime_error("The configuration has a shop item without an id");
                           return *item.id;
                         });
}

std::shared_ptr<TDefaultCar> PrefabsLookups::GetDefaultCarById(std::string_view carBaseId) const {
  // Both sides are lowered, so ids that differ only in case count as repeated and throw.
  return _defaultCars.Find(static_cast<const Prefabs&>(*this).carsDefault, LowerCase(carBaseId),
                           [](const TDefaultCar& car) { return LowerCase(ToText(car.carBaseId)); });
}

std::shared_ptr<CollectorLevel> PrefabsLookups::GetCollectorLevelByLevel(int32_t level) const {
  return _collectorLevels.Find(
      static_cast<const Prefabs&>(*this).collectorLevels, level,
      [](const CollectorLevel& record) { return *record.level; }, true);
}

}  // namespace zr::schema
