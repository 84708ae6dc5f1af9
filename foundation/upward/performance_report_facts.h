#pragma once

#include "foundation/upward.h"

namespace zr {

struct PerformanceReport;

// What a performance report needs to know of the race and the quality profile.
class PerformanceReportFacts {
 public:
  class Absent;
  virtual ~PerformanceReportFacts() = default;

  virtual bool IsBeingDriven() const = 0;  // also while it is paused, but not in its opening and at its end
  virtual void FillIn(PerformanceReport& report) const = 0;
};

class PerformanceReportFacts::Absent : public PerformanceReportFacts {
  bool IsBeingDriven() const override { return false; }
  void FillIn(PerformanceReport&) const override {}
};

}  // namespace zr
