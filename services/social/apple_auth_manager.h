#pragma once

#include <functional>
#include <string>

#include "platform/core/promise.h"

namespace zr {

// The platform vendor's sign-in, as far as the game uses it. The game ships without one; a port to a platform that has
// it hands it to SocialNetworkManager::AppleSignIn::SetManager. Its promises are settled inside Update.
class AppleAuthManager {
 public:
  enum class CredentialState { Revoked, Authorized, NotFound, Transferred };
  enum LoginOptions { FullName = 1, Email = 2 };

  struct Credential {
    std::string user;
    std::string email, localizedName;  // only at the first login, and only if the player shares them
  };

  virtual ~AppleAuthManager() = default;

  virtual void Update() = 0;
  virtual void SetCredentialsRevokedCallback(std::function<void()> onRevoked) = 0;
  virtual Promise<CredentialState> GetCredentialState(const std::string& userId) = 0;
  virtual Promise<Credential> QuickLogin() = 0;
  virtual Promise<Credential> LoginWithAppleId(int options) = 0;
};

}  // namespace zr
