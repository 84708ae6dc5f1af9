#pragma once

#include "schema/types/rpc.h"

// For a game server that doesn't know this device's account, because it has lost it or is another one.
namespace zr {

bool IsAboutUnknownAccount(const schema::TRpcException& refusal);
// Keeps the account's id and secret in the secret store, under a name of their own, for the day on which it is found again.
void SetAccountAside();

}  // namespace zr
