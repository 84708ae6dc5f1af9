#pragma once

#include "foundation/upward.h"

namespace zr {

// The logo screen, which lies behind the start-up scenes.
class LogoBackdrop {
 public:
  class Absent;
  virtual ~LogoBackdrop() = default;

  virtual void ShowNetworkIssueBackground(bool show) = 0;
};

class LogoBackdrop::Absent : public LogoBackdrop {
  void ShowNetworkIssueBackground(bool) override {}
};

}  // namespace zr
