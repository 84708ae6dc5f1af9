#pragma once

#include "foundation/upward.h"

namespace zr {

// The recorder of the "race_end" event, which reads the race and so lies above it.
class RaceEndReport {
 public:
  class Absent;
  virtual ~RaceEndReport() = default;
  virtual void Complete() = 0;
};

class RaceEndReport::Absent : public RaceEndReport {
  void Complete() override {}
};

}  // namespace zr
