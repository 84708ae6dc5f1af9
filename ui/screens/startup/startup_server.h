#pragma once

#include <functional>
#include <optional>
#include <string>

#include "foundation/upward.h"
#include "platform/core/notification.h"
#include "schema/types/enumerations.h"

namespace zr {

// What the start-up scenes ask of the connection to the game server. Until the connection answers, the game runs by
// itself: signed in, synchronised and never in maintenance.
class StartupServer {
 public:
  // A failure without a code came from the connection or the sign-in, not from the server.
  struct AuthFailure {
    std::optional<schema::TRpcErrorCode> code;
    std::string message;
  };
  struct SocialIdentity {
    schema::TSocialNetworkType type{};
    std::string id;
  };
  using OnFail = std::function<void(const std::string& error)>;

  virtual ~StartupServer() = default;

  virtual bool HasProfile() const { return true; }
  virtual bool IsSavingToServerAllowed() const { return true; }  // after the first synchronisation
  virtual bool IsSyncInProgress() const { return false; }
  virtual void Connect() {}
  virtual void Disconnect() {}

  virtual bool IsAuth() const { return true; }
  virtual bool IsAuthInProgress() const { return false; }
  virtual bool IsWaitingForConnection() const { return false; }
  virtual bool IsFirstConnection() const { return true; }
  virtual bool IsReconnectDisabled() const { return false; }
  virtual void CheckMaintenance(std::function<void()> /*onResult*/) {}
  virtual bool IsUnderMaintenance() const { return false; }

  virtual bool WasEraseRequested() const { return false; }
  virtual void ResetAccount() {}  // forgets the local account and connects as a new one

  // The social network of the platform's shop.
  virtual void SignInToShopNetwork(std::function<void(SocialIdentity)> /*onSuccess*/, OnFail onFail) {
    onFail("There is no social network on this device");
  }
  virtual void BindSocialNetwork(const SocialIdentity&, std::function<void(bool otherAccount)> /*onReply*/,
                                 OnFail onFail) {
    onFail("There is no game server");
  }

  static inline Notification<> onAuthenticatedSuccess;
  static inline Notification<const AuthFailure&> onAuthenticatedFail;
};

}  // namespace zr
