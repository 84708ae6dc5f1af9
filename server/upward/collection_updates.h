#pragma once

#include <vector>

#include "foundation/upward.h"
#include "schema/enumerations/common.h"

namespace zr {

// Tells the collections about cars that the player has just got.
class CollectionUpdates {
 public:
  class Absent;
  virtual ~CollectionUpdates() = default;

  virtual void OnCarsAdded(const std::vector<schema::CarBaseId>& cars) = 0;
};

class CollectionUpdates::Absent : public CollectionUpdates {
  void OnCarsAdded(const std::vector<schema::CarBaseId>&) override {}
};

}  // namespace zr
