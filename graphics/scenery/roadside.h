#pragma once

#include <memory>

#include "platform/scene/object.h"

namespace zr {

class CityPlan;

// Builds a city around the road when a race scene loads: the land and its waters, the track's landmarks, and what the
// plan's styles put along each street. The same track always looks the same. Nothing of it is solid, so where nothing
// is drawn it builds nothing.
class Roadside : public Component {
 public:
  std::shared_ptr<CityPlan> plan;

  static void BuildAlsoUndrawn();  // in this world, for tests of the scenery

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
