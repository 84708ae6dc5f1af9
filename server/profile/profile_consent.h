#pragma once

#include "foundation/upward/player_consent.h"
#include "server/profile/profile.h"

namespace zr {

// Tells the layers below what the profile knows of the player's age. Nothing is known before the server's half is there.
class ProfileConsent : public Living, public PlayerConsent {
 public:
  bool IsAgeChecked() const override { return Profile::IsServerProfileExists() && Profile::IsAgeChecked(); }
  bool IsChild() const override { return Profile::IsServerProfileExists() && Profile::IsChild(); }
};

}  // namespace zr
