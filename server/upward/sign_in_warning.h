#pragma once

#include <functional>

#include "foundation/upward.h"

namespace zr {

// The popup that tells of a lost social login.
class SignInWarning {
 public:
  class Absent;
  virtual ~SignInWarning() = default;

  virtual void Show(std::function<void()> onClosed) = 0;  // runs whichever way the player closes it
};

class SignInWarning::Absent : public SignInWarning {
  void Show(std::function<void()> onClosed) override { onClosed(); }
};

}  // namespace zr
