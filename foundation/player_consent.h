#pragma once

#include <functional>

#include "foundation/upward.h"

namespace zr {

// What the rest of the game asks about the player's age and consents. An adult who was asked everything, with nothing
// stored about it, until the profile and the age gate answer.
class PlayerConsent {
 public:
  virtual ~PlayerConsent() = default;

  virtual bool IsAgeChecked() const { return true; }
  virtual bool IsChild() const { return false; }
  virtual bool IsAccountAccepted() const { return true; }  // the age gate need not be shown

  // Both call back once, at once when there is nothing to ask the player. The second also starts the ad network.
  virtual void ShowAgeGate(std::function<void()> onAnswered) { onAnswered(); }
  virtual void RequestAdConsents(std::function<void()> onComplete) { onComplete(); }
};

inline PlayerConsent& Consent() { return Upward<PlayerConsent>::Get(); }

}  // namespace zr
