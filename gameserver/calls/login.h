#pragma once

#include <string>
#include <string_view>

#include "gameserver/core/call.h"
#include "schema/enumerations/rpc.h"

// The calls that open a session: registration, and login by secret or by a linked social account.

namespace zr {

bool IsLoginCall(schema::TRpcMethod method);

struct Login {
  std::string account;  // empty when nobody was logged in
  std::string device;   // the hash of the secret that it has
  std::string reply;    // its body
  bool isNew = false;   // the account was created
};
Login LogIn(Call& call, schema::TRpcMethod method, std::string_view request);  // throws a Refusal

}  // namespace zr
