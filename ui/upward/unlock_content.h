#pragma once

#include "foundation/upward.h"

namespace zr {

// UnlockContentManager, which announces newly unlocked features. It starts anew after the account was erased.
class UnlockContent {
 public:
  class Absent;
  virtual ~UnlockContent() = default;

  virtual void LateInit() = 0;
};

class UnlockContent::Absent : public UnlockContent {
  void LateInit() override {}
};

}  // namespace zr
