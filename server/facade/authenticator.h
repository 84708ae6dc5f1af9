#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/core/notification.h"
#include "schema/types/account.h"
#include "schema/types/common.h"
#include "server/rpc/client.h"

namespace zr {

// Decides how a new connection is authenticated: registration of a new account, login with the id and secret kept on
// this device, or login through a linked social network. Keeps those credentials; the secret never leaves the device's
// secret store but to the server.
class Authenticator : public Living, public IAuthenticator {
 public:
  Promise<> Authenticate(IAuthenticatingClient& client) override;

  Notification<> onAuthenticatedSuccess;
  // None when the failure was not the server's.
  Notification<const schema::TRpcException*> onAuthenticatedFail;

  const schema::Bytes& ProfileId();     // read from the device on first use; empty when there is none
  void SetProfileId(schema::Bytes id);  // also that of the player's profile
  const schema::Bytes& ProfileSecret();
  void SetProfileSecret(schema::Bytes secret);

  using Links = std::vector<schema::TSocialNetwork>;
  const Links& LinkedTo();  // social networks linked to this device's account
  void RememberLink(schema::TSocialNetworkType type, const std::string& id);
  void ForgetLink(schema::TSocialNetworkType type);

  void Reset();                     // everything is read from the device again
  static void ForgetCredentials();  // deletes them there

  // Typed by the player to take another account over; for the next registration.
  std::string authenticationToken;
  bool changeAccount = false;  // the next authentication registers with it

 private:
  Promise<> AuthenticateFirstWorkingMethod(IAuthenticatingClient& client);
  Promise<> LoginWithSocialNetwork(IAuthenticatingClient& client, const schema::TSocialNetwork& account);
  Promise<> LoginOrRegister(IAuthenticatingClient& client);
  Promise<> Register(IAuthenticatingClient& client);
  void OnSocialLoginFailed(schema::TSocialNetworkType type, const std::exception& error);
  void SetLinkedTo(Links links);
  void Succeed(schema::TRpcMethod method);
  void Fail(schema::TRpcMethod method, const std::exception& error);

  std::optional<schema::Bytes> _profileId, _profileSecret;
  std::optional<Links> _linkedTo;
  int _attempt = 0;  // counts authentications: an earlier one that comes back late is over
};

}  // namespace zr
