#pragma once

#include <vector>

#include "foundation/scenes/scene_name.h"
#include "foundation/upward.h"
#include "schema/enumerations/common.h"

namespace zr {

// What the player's collections add to a car model.
class CollectionBonusSource {
 public:
  class Absent;
  virtual ~CollectionBonusSource() = default;

  // In the order of CollectionBonuses::entries.
  virtual std::vector<float> GetBonusValues(schema::CarModel model, SceneName scene) const = 0;
  virtual int GetOverallBonusCarRankGain(schema::CarModel model) const = 0;
};

class CollectionBonusSource::Absent : public CollectionBonusSource {
  std::vector<float> GetBonusValues(schema::CarModel, SceneName) const override { return {}; }
  int GetOverallBonusCarRankGain(schema::CarModel) const override { return 0; }
};

}  // namespace zr
