#pragma once

#include "foundation/upward/drop_item_facts.h"

namespace zr {

// Tells the settings that describe reward items what the reward registry, the upgrade tables and the car catalogue know.
class ItemFacts : public Living, public DropItemFacts {
 public:
  ExplicitDropType GetExplicitDropType(std::string_view item) const override;
  std::optional<std::string> GetHandlerName(std::string_view id) const override;
  std::string GetName(schema::ClassMaterial material) const override;
  std::string GetName(schema::TierBlueprint blueprint) const override;
  std::string GetName(schema::Tool tool) const override;
  LevelRange FindResourceLevelsRange(std::string_view id) const override;
  std::optional<CarFacts> FindCar(std::string_view baseId) const override;
};

}  // namespace zr
