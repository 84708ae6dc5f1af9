#pragma once

#include "foundation/upward.h"

namespace zr {

// The player's age, as the profile has it. Without a game server the player counts as an adult.
class PlayerConsent {
 public:
  class Absent;
  virtual ~PlayerConsent() = default;

  virtual bool IsAgeChecked() const = 0;
  virtual bool IsChild() const = 0;
};

class PlayerConsent::Absent : public PlayerConsent {
  bool IsAgeChecked() const override { return true; }
  bool IsChild() const override { return false; }
};

inline PlayerConsent& Consent() { return Upward<PlayerConsent>::Get(); }

}  // namespace zr
