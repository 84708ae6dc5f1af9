#pragma once

#include <memory>

#include "foundation/settings/network_settings.h"
#include "gameserver/tests/device.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/friends_calls.h"
#include "schema/types/groups.h"
#include "schema/types/groups_calls.h"

namespace zr {

// A second player on the same game server, who acts through the game's own client and remembers what was pushed.
struct OtherPlayer : ClientDevice {
  explicit OtherPlayer(uint16_t port) : ClientDevice(port) {
    using schema::TEventType;
    client.RegisterEvent<TEventType::friend_>([this](auto& event) { friendship = event; });
    client.RegisterEvent<TEventType::group_invite>([this](auto& event) { invitation = event; });
    client.RegisterEvent<TEventType::group_changed>([this](auto& event) { group = event; });
    client.RegisterEvent<TEventType::group_kicked>([this](auto&) { wasKicked = true; });
    tag = Call<schema::TRpcMethod::sync>().profile->playerTag;
  }

  // A new account on the game server that the world under test uses.
  static std::unique_ptr<OtherPlayer> Join() {
    const std::string address = NetworkSettings::Instance().ServerUrl();
    return std::make_unique<OtherPlayer>(uint16_t(std::stoi(address.substr(address.rfind(':') + 1))));
  }

  bool Sees(const std::function<bool()>& condition) {
    return Until([this] { client.Update(0.016f); }, condition);
  }

  std::string tag;
  schema::TFriendEvent friendship;
  schema::TInviteEvent invitation;
  schema::TGroupInfo group;
  bool wasKicked = false;
};

}  // namespace zr
