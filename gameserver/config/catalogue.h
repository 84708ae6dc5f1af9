#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "schema/types/game_server.h"
#include "schema/types/prefabs.h"

namespace zr {

using Items = std::vector<std::string>;  // reward item strings, such as "Gear#250"

enum class ItemKind {
  Cash,
  EventCash,
  SeasonalCash,
  ModelParts,
  ClassParts,
  Material,
  Blueprint,
  Tool,
  Card,
  UniversalParts,
  Car,
  CashPack,
  CarPack,
  Box,
  Booster,
  GameEvent,
  SeasonLevel,
};

// A reward item string with its id looked up.
struct Item {
  ItemKind kind;
  std::string id;     // spelled as the configuration or the enumeration has it
  int32_t value = 0;  // the enumeration's member; for universal parts their CarTier, None for any
  int64_t count = 1;

  template <class Enumeration>
  Enumeration As() const {
    return static_cast<Enumeration>(value);
  }
  std::string Text() const { return id + "#" + std::to_string(count); }
};

// The configuration that holds on one day: what clients get, the server's own rules, and the meaning of every item
// id. Prices, rewards and limits come from here and never from a request.
class Catalogue {
 public:
  // Throws std::runtime_error, naming file and entry, when the text is damaged or refers to something unknown.
  Catalogue(const std::string& contentFolder, DateTime now, bool hasLimitedTimeEvents = true);

  std::optional<Item> FindItem(std::string_view text) const;  // whatever the id's letter case
  Item ItemOf(std::string_view text) const;                   // throws for an unknown one

  const schema::TCarInfo* FindCar(schema::CarBaseId id) const;
  const schema::TCarInfo* FindBaseCar(schema::CarModel model) const;
  std::vector<schema::CarModel> ModelsOf(schema::CarTier tier) const;  // of every tier for None

  schema::Prefabs prefabs;
  schema::ServerRules rules;
  int64_t fingerprint = 0;  // of `prefabs`; clients only compare it with that of their copy

 private:
  void IndexItems();
  void AddItem(ItemKind kind, std::string_view id, int32_t value = 0);
  template <class Enumeration>
  void AddMembers(ItemKind kind);

  std::unordered_map<std::string, Item> _items;  // by id in lower case
};

}  // namespace zr
