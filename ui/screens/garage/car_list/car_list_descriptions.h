#pragma once

#include <string>
#include <vector>

#include "foundation/saves/local_saves.h"
#include "foundation/settings/race_settings.h"
#include "schema/enumerations/achievements.h"
#include "schema/enumerations/common.h"

// The plain records that CarListService takes and gives.

namespace zr {

using CarListFilter = LocalSavesData::CarListFilter;

struct CarListFilterData {
  CarListFilter carLockFilter = CarListFilter::All;
  schema::CarClass carClassFilter = schema::CarClass::None;  // None: every class

  bool operator==(const CarListFilterData&) const = default;
};

// What the cards are described for. The defaults are those of a list that is opened for no race.
struct CarListConditionDesc {
  schema::TRaceMode raceMode = schema::TRaceMode::None;
  bool forConvertation = false;  // a car is chosen to get parts that fit every car
  schema::CarClass recommendedCarClass = schema::CarClass::None;
  int recommendedCarRank = -1;
  RankDeltaSettings::RaceType recommendedCarRankRaceType = RankDeltaSettings::RaceType::None;
  schema::CarBaseId focusCar = schema::CarBaseId::None;   // may be a skin
  schema::CarClass classFilter = schema::CarClass::None;  // takes the place of the player's
  std::vector<schema::CarTier> tierFilter = {};           // empty: all, as for the models
  std::vector<schema::CarModel> modelsFilter = {};
  bool instantScroll = false;
};

// Both are -1 for a car that is owned, or that no milestone awards.
struct CarListCardTrophyRoadDesc {
  int trophyToUnlockCount = -1;  // still missing
  int milestoneTrophyCount = -1;
};

struct CarListCardUniqueEventDesc {
  schema::UniqueEvent uniqueEvent = schema::UniqueEvent::None;
  std::string name, labelIconId;
  int startsAtTimestamp = -1;  // Unix seconds; -1: it runs
};

// Everything that a car's card shows.
struct CarListCardDesc {
  std::string name;
  schema::CarModel carModel = schema::CarModel::None;
  schema::CarBaseId baseId = schema::CarBaseId::None;
  schema::CarBaseId skinBaseId = schema::CarBaseId::None;  // that the model wears
  schema::CarClass carClass = schema::CarClass::None;
  schema::CarTier tier = schema::CarTier::None;
  int level = 0;
  bool canUpgradeLevel = false;
  int stars = 0;
  int partsHave = 0, partsStarTarget = 0;  // -1 without a next star
  bool canUpgradeStar = false;
  int rank = 0;  // with both bonuses
  int recommendedRank = -1;
  RankDeltaSettings::RaceType recommendedRankRaceType = RankDeltaSettings::RaceType::None;
  int rankDelta = 0;  // how well its class fits, -2 to 2
  int rankClassBonus = 0, rankCollectorBonus = 0;
  int maxRank = 0;
  bool isRare = false, isSelected = false, haveCar = false, isNewCar = false;
  bool isAvailable = false;  // for the race of the condition
  std::string canBuyInOfferId;
  bool isForConvertation = false;
  CarListCardTrophyRoadDesc trophyRoadDesc;
  CarListCardUniqueEventDesc uniqueEventDesc;

  bool CanUpgrade() const { return canUpgradeLevel || canUpgradeStar; }
  bool CanBuyInOffer() const { return !canBuyInOfferId.empty(); }
};

struct CarListGroupDesc {
  schema::CarTier tier = schema::CarTier::None;
  std::vector<CarListCardDesc> cars;
};

// A skin as the shop sells it.
struct CarSkinDesc {
  schema::CarBaseId carBaseId = {};
  std::string shopItemId;  // empty: it is not for sale
  int price = 0;           // in Coin
  schema::UniqueEvent uniqueEvent = schema::UniqueEvent::None;
  int upgradeParts = 0;  // that come with it
};

}  // namespace zr
