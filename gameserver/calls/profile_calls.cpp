#include "gameserver/handlers.h"
#include "schema/types/sync.h"

// Time, the profile's halves and the configuration.

namespace zr {
namespace {

using schema::TRpcMethod;

void GetTime(Player& player, const schema::TTimeRequest&, schema::TTimeResponse& reply) {
  reply.epochMilli = ToUnixTimestampMilliseconds(player.now);
}

// Clients compare the moment at which a configuration was stored only with the server's; another one means another text.
void GetConfig(Player& player, const schema::TGetConfigRequest&, schema::TGetConfigResponse& reply) {
  reply.clientConfig = schema::TClientConfig{
      .id = schema::Bytes{'l', 'o', 'c', 'a', 'l'},
      .prefabs = player.prefabs,
      .lastPersisted = player.configLastPersisted,
      .version = "1",
  };
}

void Sync(Player& player, const schema::TSyncRequest& request, schema::TSyncResponse& reply) {
  player.WholeServerProfile();
  reply.profile = player.profile;
  if (request.configLastPersisted == player.configLastPersisted) return;
  schema::TGetConfigResponse config;
  GetConfig(player, {}, config);
  reply.clientConfig = config.clientConfig;
}

// The client half is the game's: the newest upload stands.
void Save(Player& player, const schema::TSaveRequest& request, schema::TSaveResponse& reply) {
  if (!request.clientProfile) throw Refusal(schema::TRpcErrorCode::INVALID_REQUEST, "No profile");
  schema::ClientProfile& client = player.profile.clientPart.Edit();
  std::shared_ptr<schema::TCountry> country = client.country;
  client = *request.clientProfile;
  if (client.country->isoCode.empty()) client.country = country;
  client.profileId = player.profile.id;
  schema::ProfileVersion& version = player.profile.version.Edit();
  version.lastPersisted = std::max(ToUnixTimestampMilliseconds(player.now), version.lastPersisted + 1);
  reply.profileLastPersisted = version.lastPersisted;
}

[[maybe_unused]] const bool profileCalls[] = {
    Answer<TRpcMethod::get_time, GetTime>(),
    Answer<TRpcMethod::get_config, GetConfig>(),
    Answer<TRpcMethod::sync, Sync>(),
    Answer<TRpcMethod::save, Save>(),
};

}  // namespace
}  // namespace zr
