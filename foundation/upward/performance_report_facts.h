#pragma once

#include "foundation/upward.h"

namespace zr {

struct PerformanceReport;

// Fills in what a performance report says about the race and the quality profile, when the race begins.
class PerformanceReportFacts {
 public:
  class Absent;
  virtual ~PerformanceReportFacts() = default;

  virtual void FillIn(PerformanceReport& report) const = 0;
};

class PerformanceReportFacts::Absent : public PerformanceReportFacts {
  void FillIn(PerformanceReport&) const override {}
};

}  // namespace zr
