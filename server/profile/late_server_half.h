#pragma once

#include <functional>
#include <memory>

#include "server/profile/profile.h"

namespace zr {

// For a reply whose profile is applied only after its rewards were shown. Call this when the reply arrives, and its
// result later. If another profile has come meanwhile, which is newer and holds the rewards as well, that one stays, and its
// listeners hear of it again: while rewards are being drawn, the balances on the screen take no notice.
inline std::function<void()> SetServerHalfLater(std::shared_ptr<schema::ServerProfile> serverProfile) {
  using ServerHalf = std::shared_ptr<schema::ServerProfile>;
  return [serverProfile, before = ServerHalf(Profile::Instance()->profile.serverPart)] {
    if (ServerHalf(Profile::Instance()->profile.serverPart) == before)
      Profile::Instance()->SetServerProfileFromServer(serverProfile);
    else
      Profile::onProfileUpdate.SafetyInvoke();
  };
}

}  // namespace zr
