#include "gameserver/calls/shop/shop.h"
#include "gameserver/core/handlers.h"
#include "schema/types/sync.h"

// Time, the profile's halves and the configuration.

namespace zr {
namespace {

using schema::TRpcMethod;

// Bytes of a client half as stored, where records also hold their defaults. A new player's takes 2 kB.
constexpr size_t longestClientHalf = 512 << 10, longestNewClientHalf = 64 << 10, moreForEachRace = 4 << 10;

// Races take time, so nobody fills the disk with new accounts.
size_t LongestClientHalf(const Player& player) {
  if (player.call.services.isForDevelopers) return longestClientHalf;
  return std::min(longestClientHalf,
                  longestNewClientHalf + moreForEachRace * size_t(player.Server().totalCompletedRaces));
}

void GetTime(Player& player, schema::TTimeResponse& reply) {
  reply.epochMilli = ToUnixTimestampMilliseconds(player.now);
}

schema::TClientConfig ClientConfigOf(const Catalogue& catalogue) {
  return {.id = ToBytes("local"),
          .prefabs = catalogue.prefabs,
          .lastPersisted = catalogue.fingerprint,
          .version =
              std::to_string(catalogue.fingerprint)};  // tells analytics events of two configurations apart
}

void GetConfig(Player& player, schema::TGetConfigResponse& reply) {
  reply.clientConfig = ClientConfigOf(player.catalogue);
}

void Sync(Player& player, const schema::TSyncRequest& request, schema::TSyncResponse& reply) {
  RenewDailyDeals(player);
  player.WholeServerProfile();
  reply.profile = player.profile;
  reply.profile.Edit().clientPart = player.call.accounts.LoadClientHalf(player.id);
  if (request.configLastPersisted != player.catalogue.fingerprint)
    reply.clientConfig = ClientConfigOf(player.catalogue);
}

// The client half is the game's: the newest stands. An upload that got lost with its connection comes again after the next
// login, and another device may have played since.
void Save(Player& player, const schema::TSaveRequest& request, schema::TSaveResponse& reply) {
  if (!request.clientProfile) throw Refusal("No profile");
  schema::ClientProfile client = *request.clientProfile;
  const schema::ClientProfile stored = player.call.accounts.LoadClientHalf(player.id);
  if (client.lastSaveTimestamp < stored.lastSaveTimestamp) {
    reply.profileLastPersisted = player.profile.version->lastPersisted;
    return;
  }
  if (client.country->isoCode.empty()) client.country = stored.country;
  client.profileId = player.profile.id;
  std::string encoded = schema::Encode(client);
  if (encoded.size() > LongestClientHalf(player)) throw Refusal("The profile is too long");
  DecodeRequest<schema::ClientProfile>(encoded);  // what is stored must be readable again
  player.call.accounts.SaveClientHalf(player.id, encoded);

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
