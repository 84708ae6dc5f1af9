#pragma once

#include <vector>

#include "platform/content/resources.h"
#include "schema/enumerations/common.h"

namespace zr {

class OwnedCar;

// What a car is worth in races, shown as its rank: by its model, stars and level, from the server's configuration. A
// race that asks for a class adds a bonus.
class RatingManager {
 public:
  using Class = schema::CarClass;
  struct Range {
    int min = 0, max = 0;
  };

  static int GetRating(const OwnedCar& car);
  // -1 unknown.
  static int GetRating(schema::CarModel model, int level, int stars, Class needed = Class::None);
  static std::vector<double> GetRanksForLevels(schema::CarModel model, int stars);  // 0: its base stars
  static Range GetRankMinMax(schema::CarModel model, schema::CarTier tier);

  // What a class counts where another one is needed.
  static int GetBonusRating(Class carClass, Class needed);
  static int GetBonusRating(schema::CarModel model, Class needed);
  // The same in steps for the screen, -2..2: 2 is the greatest bonus that there is.
  static int GetNormilizeBonusRating(Class carClass, Class needed);
  static int GetNormilizeBonusRating(schema::CarModel model, Class needed);
};

// Measured ratings, for whoever balances the cars.
struct RatingManagerData : Asset {
  struct UpgradeRatingData {
    schema::CarModel model = schema::CarModel::None;
    std::vector<int> rating;              // by level, from 1
    std::vector<float> time;              // of a lap, seconds
    std::vector<float> accelerationTime;  // seconds
    static void Describe(FieldTable& table);
  };
  std::vector<UpgradeRatingData> upgradeDataList;  // a model once

  // -1 for what the list lacks.
  int GetRatingByLevel(schema::CarModel model, int level) const;
  // Counted from 0: the first that reaches it.
  int GetLevelByRating(schema::CarModel model, int rating) const;
  static void Describe(FieldTable& table);

 private:
  const UpgradeRatingData* Find(schema::CarModel model) const;
};

}  // namespace zr
