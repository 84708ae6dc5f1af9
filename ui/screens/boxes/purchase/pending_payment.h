#pragma once

#include <memory>

#include "platform/core/world_state.h"

namespace zr {

// Makes a double tap pay once. A payment that fails calls nobody back, so its success callback holds this token: the
// payment is pending until the call ends and drops its callbacks.
class PendingPayment {
 public:
  static bool Exists() { return !WorldState<PendingPayment>()._token.expired(); }

  static std::shared_ptr<void> Begin() {
    const auto token = std::make_shared<bool>();
    WorldState<PendingPayment>()._token = token;
    return token;
  }

 private:
  std::weak_ptr<void> _token;
};

}  // namespace zr
