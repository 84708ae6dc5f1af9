#pragma once

#include "foundation/upward.h"
#include "schema/enumerations/common.h"

namespace zr {

// The global event that the selected race belongs to.
class RaceGlobalEvent {
 public:
  class Absent;
  virtual ~RaceGlobalEvent() = default;

  virtual schema::UniqueEvent GetCurrentRaceGlobalEvent() const = 0;
};

class RaceGlobalEvent::Absent : public RaceGlobalEvent {
  schema::UniqueEvent GetCurrentRaceGlobalEvent() const override { return schema::UniqueEvent::None; }
};

}  // namespace zr
