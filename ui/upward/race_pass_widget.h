#pragma once

#include "foundation/upward.h"

namespace zr {

// The main menu's widget of the race pass.
class RacePassWidget {
 public:
  class Absent;

  virtual ~RacePassWidget() = default;

  virtual void RepaintActivity() = 0;  // shows or hides itself
};

class RacePassWidget::Absent : public RacePassWidget {
  void RepaintActivity() override {}
};

}  // namespace zr
