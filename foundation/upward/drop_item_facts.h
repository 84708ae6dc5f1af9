#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/upward.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"

namespace zr {

// clang-format off
// Named reward items with a meaning of their own.
enum class ExplicitDropType {
  Unknown, Glintgold, Vaziruru, Tickets, SteelTokens, TarnelTokens, Booster, Lootbox, CarParts,
  ClassMaterials, Blueprints, Tool, UVP, Tier1Parts, Tier2Parts, Tier3Parts, Tier4Parts, Tier5Parts, Car,
  SeasonExp, AutoraceTicket,
};
// clang-format on

// What the reward registry, the upgrade tables and the car catalogue know about items: nothing until they answer.
class DropItemFacts {
 public:
  struct LevelRange {
    int first = 0, last = 0;
  };
  struct CarFacts {
    std::string title;
    schema::CarTier tier = schema::CarTier::None;
    schema::CarClass carClass = schema::CarClass::None;
  };

  class Absent;
  virtual ~DropItemFacts() = default;

  virtual ExplicitDropType GetExplicitDropType(std::string_view item) const = 0;
  // The name that the item's handler shows; none without a handler.
  virtual std::optional<std::string> GetHandlerName(std::string_view id) const = 0;
  virtual std::string GetName(schema::ClassMaterial) const = 0;
  virtual std::string GetName(schema::TierBlueprint) const = 0;
  virtual std::string GetName(schema::Tool) const = 0;
  // Car levels whose upgrades cost the item.
  virtual LevelRange FindResourceLevelsRange(std::string_view id) const = 0;
  virtual std::optional<CarFacts> FindCar(std::string_view baseId) const = 0;
};

class DropItemFacts::Absent : public DropItemFacts {
 public:
  ExplicitDropType GetExplicitDropType(std::string_view) const override { return ExplicitDropType::Unknown; }
  std::optional<std::string> GetHandlerName(std::string_view) const override { return std::nullopt; }
  std::string GetName(schema::ClassMaterial) const override { return {}; }
  std::string GetName(schema::TierBlueprint) const override { return {}; }
  std::string GetName(schema::Tool) const override { return {}; }
  LevelRange FindResourceLevelsRange(std::string_view) const override { return {}; }
  std::optional<CarFacts> FindCar(std::string_view) const override { return std::nullopt; }
};

}  // namespace zr
