#pragma once

#include <functional>

#include "foundation/upward.h"
#include "platform/core/notification.h"

namespace zr {

// The screen that asks a new player's age and shows the legal links.
class AgeGate {
 public:
  class Absent;
  virtual ~AgeGate() = default;

  virtual bool IsAccountAccepted() const = 0;  // then the screen need not be shown
  virtual void Show(std::function<void()> onAnswered) = 0;

  // The screen raises this when the player has set the age. Analytics and attribution listen.
  static inline Notification<> onSetAge;
};

class AgeGate::Absent : public AgeGate {
  bool IsAccountAccepted() const override { return true; }
  void Show(std::function<void()> onAnswered) override { onAnswered(); }
};

}  // namespace zr
