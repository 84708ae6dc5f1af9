#pragma once

#include <functional>
#include <string>

#include "platform/core/notification.h"

namespace zr {

// What is being bought, from the tap until the server's answer. It is one purchase at a time: whoever sees nothing happen
// for a while taps again, and would pay twice. Prices show a spinner meanwhile (UICost).
class PendingPurchase {
 public:
  static bool Exists();
  static bool IsOf(const std::string& id);

  // `id` is the shop item's, or any other that only its price has. The answer has to call the result.
  static std::function<void()> Begin(const std::string& id);

  static inline Notification<> onChanged;
};

}  // namespace zr
