#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "meta/bonuses/bonus_manager.h"
#include "meta/collections/claimable.h"

namespace zr {

// A set of car models whose summed levels reach the entries of `levels` one after the other. An entry's bonus holds for
// all models of the set.
//
// The set's own level is 0 while the player owns none of its cars, 1 from then on, and one more for every entry: at
// level n the first n - 1 entries are claimed, or reached.
struct CarsSet : IClaimable {
  struct CarFromSet {
    schema::CarModel carModel = schema::CarModel::None;
    bool isOwned = false;
  };
  struct CarSetLevel {
    int level = 0;  // its position in the configuration's list, from 1
    int pointsToGain = 0;
    int collectorPoints = 0;
    BonusReward bonus;
  };

  std::string id, name, iconId;
  std::vector<CarFromSet> cars;
  std::vector<CarSetLevel> levels;
  int currentPoints = 0;
  int claimedLevel = 0, maxUnlockedLevel = 0;

  bool CanBeClaimed() const override { return claimedLevel < maxUnlockedLevel; }
  bool IsActive() const;  // the player owns one of its cars
  std::vector<schema::CarModel> Models() const;
  int GetIndexLevel(int level) const;  // of the entry that leads to the level, held within the list
  int ClaimedIndexLevel() const { return GetIndexLevel(claimedLevel); }
  int NextIndexLevel() const { return GetIndexLevel(claimedLevel + 1); }
};

// The collection of car sets.
class UpgradesCollection : public Living {
 public:
  static constexpr int maxNumberOfCarsInSet = 8;

  void Init();  // from the configuration and the profile; enrols the bonuses of what is claimed
  void Reset() { _sets.clear(); }
  const std::vector<std::shared_ptr<CarsSet>>& Sets() const { return _sets; }
  std::shared_ptr<CarsSet> Find(std::string_view id) const;  // may be none
  static int CountUpgradePoints(const std::vector<CarsSet::CarFromSet>& cars);

  void OnCarAddedOrLevelIncreased(schema::CarModel model);
  void ClaimLevel(int setIndex, ClaimCallbacks callbacks);  // its next one

 private:
  std::vector<std::shared_ptr<CarsSet>> _sets;
};

}  // namespace zr
