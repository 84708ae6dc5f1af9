/*
 * Lets a test use the real client as if its calls were synchronous. Call sends a request and runs
 * the client until a reply or a failure arrives; the client logs in through Authenticate, which
 * registers a new account or uses the stored one. The id and the secret are open to tests, so that
 * a second device can take over the account of a first one.
 */
#pragma once

#include <gtest/gtest.h>

#include "schema/types/account.h"
#include "schema/types/profile.h"
#include "schema/types/sync.h"
#include "server/rpc/client.h"
#include "server/tests/stub_server.h"

namespace zr {

// A device: keeps its account and talks to the server as the game does, which asks for the time after each login.
class ClientDevice : public IAuthenticator {
 public:
  // The token is used for registration alone; once an id is set, it plays no part.
  explicit ClientDevice(uint16_t port, std::string token = {}, const std::string& host = "127.0.0.1")
      : client({.host = Format("ws://{0}:{1}/api", host, port)}, this), _token(std::move(token)) {}

  Promise<> Authenticate(IAuthenticatingClient& connection) override {
    // The login is complete without the reply to this call, as the lambda returns nothing to wait
    // for.
    return LogIn(connection).Then([this] { client.Send<schema::TRpcMethod::get_time>({}); });
  }

  // The reply, or what went wrong as the exception's text.
  template <schema::TRpcMethod method>
  auto Call(typename schema::RecordsOf<method>::Request request = {}) {
    // Stays as constructed when the call fails, so a test that expects a failure looks at the
    // error instead.
    typename schema::RecordsOf<method>::Response reply;
    bool done = false;
    // Cleared for each call, so an empty text afterwards belongs to this call and not to an
    // earlier one.
    error.clear();
    client.Send<method>(std::move(request))
        .Then([&](const auto& received) {
          reply = received;
          done = true;
        })
        .Catch([&](const std::exception& failure) {
          error = failure.what();
          done = true;
        });
    // A failure ends the wait just as a reply does. Each turn gives the client a frame of 16 ms.
    EXPECT_TRUE(Until([&] { client.Update(0.016f); }, [&] { return done; }));
    return reply;
  }

  schema::Bytes id, secret;
  std::string error;
  Client client;

 private:
  Promise<> LogIn(IAuthenticatingClient& connection) {
    // The id alone decides: a test that sets it must set the secret too.
    if (!id.empty())
      return connection.Authenticate<schema::TRpcMethod::auth>({.profileId = id, .profileSecret = secret})
          .Then([](const schema::TAuthResponse&) {});
    schema::TRegistrationRequest request;
    if (!_token.empty()) request.authenticationToken = _token;
    return connection.Authenticate<schema::TRpcMethod::registration>(request).Then(
        [this](const schema::TRegistrationResponse& reply) {
          // Kept for the next login of this object, which then takes the branch above.
          id = reply.profileId;
          secret = reply.profileSecret;
        });
  }

  std::string _token;
};

}  // namespace zr
