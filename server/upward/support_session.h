#pragma once

#include "foundation/upward.h"

namespace zr {

// The player's session with the customer support service.
class SupportSession {
 public:
  class Absent;
  virtual ~SupportSession() = default;

  virtual void Logout() = 0;
};

class SupportSession::Absent : public SupportSession {
  void Logout() override {}
};

}  // namespace zr
