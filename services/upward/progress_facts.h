#pragma once

#include <optional>
#include <string>

#include "foundation/upward.h"
#include "schema/containers.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/offers.h"

namespace zr {

using NamedCounts = schema::Map<std::string, int>;

// What the services read of the player's progress that the profile alone doesn't tell.
class ProgressFacts {
 public:
  class Absent;
  virtual ~ProgressFacts() = default;
  virtual NamedCounts Materials() const = 0;            // the inventory's upgrade parts, by item id
  virtual NamedCounts BonusCategoryLevels() const = 0;  // of the collections, by category id
  // The upgrade parts in the price of a car level.
  virtual NamedCounts LevelUpMaterials(schema::CarModel model, int level) const = 0;
  virtual std::string CurrentLeagueId() const = 0;
  virtual int LeagueRaceStartTrophies() const = 0;
  // The product id of the offer of that type; none unless the player has bought one.
  virtual std::optional<std::string> PurchasedOfferProduct(schema::TOfferType type) const = 0;
  virtual std::string PlayerNameForUI() const = 0;
};

class ProgressFacts::Absent : public ProgressFacts {
  NamedCounts Materials() const override { return {}; }
  NamedCounts BonusCategoryLevels() const override { return {}; }
  NamedCounts LevelUpMaterials(schema::CarModel, int) const override { return {}; }
  std::string CurrentLeagueId() const override { return {}; }
  int LeagueRaceStartTrophies() const override { return 0; }
  std::optional<std::string> PurchasedOfferProduct(schema::TOfferType) const override { return {}; }
  std::string PlayerNameForUI() const override { return {}; }
};

}  // namespace zr
