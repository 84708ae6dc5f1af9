#include <chrono>

#include "gameserver/calls/social/parties.h"
#include "gameserver/core/handlers.h"
#include "gameserver/online/matchmaking.h"
#include "schema/enumerations/common.h"
#include "schema/types/account.h"
#include "schema/types/sync.h"

// The player's age, linked social accounts, moving the account to another device, and its end.

namespace zr {
namespace {

using schema::TRpcMethod;

constexpr std::chrono::minutes tokenLifetime(15);
constexpr size_t longestSocialId = 256;  // bytes

void SetAccountType(Player& player, const schema::TSetAccountTypeRequest& request) {
  if (request.accountType != schema::TAccountType::Child &&
      request.accountType != schema::TAccountType::Adult)
    throw Refusal("Unknown account type");
  player.Server().accountType = request.accountType;
}

// An identity that belongs to another account stays there; the reply describes that account, so that the player can
// choose to switch to it.
bool BindSocialNetwork(Player& player, const schema::TSocialNetwork& identity,
                       schema::TSocNetBindResponse& reply) {
  bool isKnown = identity.type != schema::TSocialNetworkType::None &&
                 EnumOf<schema::TSocialNetworkType>().Find(int32_t(*identity.type));
  if (!isKnown || identity.id.empty() || identity.id.size() > longestSocialId)
    throw Refusal("No such identity");
  Accounts& accounts = player.call.accounts;
  std::optional<std::string> owner = accounts.FindBound(identity);
  if (owner && owner != player.id) {
    reply.otherAccount = schema::TSocNetAccountInfo{
        .generatedName = player.call.PlayerOf(*owner).Server().generatedName,
        .tutorialComplete = *accounts.LoadClientHalf(*owner).tutorialComplete,
    };
    return false;
  }
  accounts.Bind(player.id, identity);
  return true;
}

bool UnbindSocialNetwork(Player& player, const schema::TSocialNetwork& identity) {
  if (player.call.accounts.FindBound(identity) != player.id) return false;
  player.call.accounts.Unbind(identity);
  return true;
}

void GetBindings(Player& player, schema::TGetBindingsResponse& reply) {
  reply.bindings = player.call.accounts.BindingsOf(player.id);
}

void GenAuthToken(Player& player, schema::TGenerateAuthenticationTokenResponse& reply) {
  reply.expiresAt = ToUnixTimestamp(player.now + tokenLifetime);
  reply.token = player.call.accounts.MakeToken(player.id, reply.expiresAt);
}

// The game may stay connected for as long as it likes, but no other player meets it any more.
void ForgetMe(Player& player) {
  GiveUpRace(player.call, player.id);
  LeaveParty(player.call, player.id);
  player.call.SetOnline(player.id, false);
  player.call.accounts.Erase(player.id);
}

void GetSessionLength(Player& player, schema::TSessionLengthResponse& reply) {
  reply.playedSeconds = player.SessionSeconds();
  reply.timestamp = player.timestamp;
}

[[maybe_unused]] const bool accountCalls[] = {
    Answer<TRpcMethod::set_account_type, SetAccountType>(),
    Answer<TRpcMethod::bind_socnet, BindSocialNetwork>(),
    Answer<TRpcMethod::unbind_socnet, UnbindSocialNetwork>(),
    Answer<TRpcMethod::get_bindings, GetBindings>(),
    Answer<TRpcMethod::gen_auth_token, GenAuthToken>(),
    Answer<TRpcMethod::forget_me, ForgetMe>(),
    Answer<TRpcMethod::get_session_length, GetSessionLength>(),
};

}  // namespace
}  // namespace zr
