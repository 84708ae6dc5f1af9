#pragma once

#include "schema/enumerations/common.h"
#include "schema/types/account.h"
#include "server/facade/server_call.h"

namespace zr {

// The steps of binding the account to a social network that the settings' controls share.
struct SocialBinding {
  using Type = schema::TSocialNetworkType;

  // Signs in and binds the identity. When it belongs to another account, the game goes on with that one. Tells the
  // player when this build can't sign in there; a sign-in that fails is ignored.
  static void LoginAndBind(Type type, std::function<void(bool ok)> onAnswer = {});

  static bool IsListed(const schema::TGetBindingsResponse& reply, Type type);
  static void FacebookLogout();  // and forgets the link on this device
  static void Reconnect();       // through the start scene, as the account that the stored links now lead to
};

}  // namespace zr
