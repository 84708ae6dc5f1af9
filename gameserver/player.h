#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>

#include "foundation/time/unbiased_time.h"
#include "schema/types/common.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"

namespace zr {

class Accounts;

// Thrown by handlers: the call is refused and nothing of it stays.
class Refusal : public std::runtime_error {
 public:
  Refusal(schema::TRpcErrorCode code, const std::string& message) : std::runtime_error(message), code(code) {}
  schema::TRpcErrorCode code;
};

// What a handler works with: the player who calls and the server's rules. Changes to the profile are stored when the
// handler returns, in one transaction with everything else that it did.
struct Player {
  const std::string& id;
  schema::Profile& profile;
  Accounts& accounts;
  const schema::Prefabs& prefabs;  // prices, rewards and limits come from here, never from the request
  int64_t configLastPersisted;
  DateTime now;
  DateTime loginTime;

  schema::ServerProfile& Server() { return profile.serverPart.Edit(); }
  const std::shared_ptr<schema::ServerProfile>&
  WholeServerProfile();  // for replies: with the values of this moment
};

// A new account as the configuration wants it.
schema::Profile NewProfile(const schema::Prefabs& prefabs, DateTime now);

}  // namespace zr
