#pragma once

#include "schema/types/rpc.h"

// For a game server that doesn't know this device's account, because it has lost it or is another one.
namespace zr {

bool IsAboutUnknownAccount(const schema::TRpcException& refusal);
// Keeps the account's id and secret in the secret store, under a name of their own, for the day on which it is found again.
void SetAccountAside();
// Sets the unknown account aside, and logs in with one that was set aside earlier, whose server may be back. False once the
// server has refused each of them; the next call begins with the first again.
bool TakeUpEarlierAccount();
// The one that plays, or one that was set aside.
bool IsAccountOfDevice(const schema::Bytes& id);

}  // namespace zr
