#pragma once

#include <functional>

#include "foundation/upward.h"
#include "platform/core/notification.h"

namespace zr {

// The player's age, as the profile has it: an adult's, until it answers.
class PlayerConsent {
 public:
  virtual ~PlayerConsent() = default;
  virtual bool IsAgeChecked() const { return true; }
  virtual bool IsChild() const { return false; }
};

inline PlayerConsent& Consent() { return Upward<PlayerConsent>::Get(); }

// The screen that asks a new player's age and shows the legal links.
class AgeGate {
 public:
  virtual ~AgeGate() = default;
  virtual bool IsAccountAccepted() const { return true; }  // it need not be shown
  virtual void Show(std::function<void()> onAnswered) { onAnswered(); }

  // The screen raises this when the player has set the age. Analytics and attribution listen.
  static inline Notification<> onSetAge;
};

}  // namespace zr
