#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "schema/enumerations/common.h"
#include "schema/types/game_server.h"
#include "schema/types/prefabs.h"
#include "server/items/item.h"

namespace zr {

using Items = std::vector<std::string>;  // reward item strings, such as "Gear#250"

// What only the game server's rules know: a level of the race pass.
inline constexpr std::string_view seasonLevelItem = "SeasonLevel";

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
  void AddItem(DropType type, std::string_view id);
  template <class Enumeration>
  void AddItem(DropType type, std::string_view id, Enumeration member);
  template <class Enumeration>
  void AddMembers(DropType type);

  std::unordered_map<std::string, Item> _items;  // by id in lower case
};

}  // namespace zr
