#pragma once

#include <functional>

#include "foundation/upward.h"

namespace zr {

// UnlockContentManager, which announces newly unlocked features. It starts anew after the account was erased.
class UnlockContent {
 public:
  class Absent;
  virtual ~UnlockContent() = default;

  virtual void LateInit() = 0;
  virtual void TryUnlockContent(std::function<void()> onComplete) = 0;  // the callback may be empty
};

class UnlockContent::Absent : public UnlockContent {
  void LateInit() override {}
  void TryUnlockContent(std::function<void()> onComplete) override {
    if (onComplete) onComplete();
  }
};

}  // namespace zr
