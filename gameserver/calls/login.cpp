/*
 * Opens a session in one of three ways and returns a Login with the account, the hash of the
 * device's secret and the encoded reply. LogIn chooses the handler by method, but DecodeLogin
 * first parses the body and checks the client's version, so an unsupported client is refused
 * before any account is touched. Registration and social login hand out a new secret, while login
 * by secret only verifies the one that the device has. Failures are thrown as a Refusal, except a
 * social identity without an account, which returns a Login whose account is empty.
 */
#include "gameserver/calls/login.h"

#include "gameserver/calls/names.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/tickets.h"
#include "gameserver/goods/wallet.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/account.h"
#include "schema/types/lootboxes.h"
#include "server/rules/game_version.h"

namespace zr {
namespace {

using schema::TRpcErrorCode;
using schema::TRpcMethod;

// Works for any request type with a clientInfo, which all three login requests have.
template <schema::RecordType Request>
Request DecodeLogin(std::string_view body) {
  auto request = DecodeRequest<Request>(body);
  const std::string& version = request.clientInfo->version;
  // A client that names no version is let through as if it were equal. Otherwise a negative result
  // means that the client is older than the server, and a positive one that it is newer; both are
  // refused, with different texts.
  const int difference = version.empty() ? 0 : CompareWithOwnVersion(version);
  if (difference != 0)
    throw Refusal(difference < 0 ? "This version of the game is too old" : serverIsTooOld,
                  TRpcErrorCode::UNSUPPORTED_CLIENT_VERSION);
  return request;
}

// The rest of the server half is set up by the account's first daily roll-over.
std::string CreateAccount(Call& call) {
  // The account must exist first, as its id is what the player is loaded by and what the profile
  // stores.
  Player& player = call.PlayerOf(call.accounts.Create());
  player.profile.version = schema::ProfileVersion{.lastPersisted = ToUnixTimestampMilliseconds(player.now)};
  // Assigns the whole server half at once, so it has to come before the single fields below, which
  // it would otherwise wipe out.
  player.profile.serverPart = schema::ServerProfile{
      .modified = ToUnixTimestampMilliseconds(player.now),
      .accountType = schema::TAccountType::None,
      .level = 1,
      .registered = player.timestamp,
      .profileId = ToBytes(player.id),
  };
  // MaxTicketsOf takes the player, so the half with its level is already in place when a full set
  // of tickets is worked out.
  player.Server().tickets =
      schema::ValueWithTimestamp{.timestamp = player.timestamp, .value = MaxTicketsOf(player)};
  player.Server().goldPackFirstBuyBonusAvailable = true;
  player.Server().materialBoxOpenInfo = schema::LootboxOpenInfo{.newPlayerDropAvailable = true};
  // The car pack goes in before the other starting items, which are then granted to a player who
  // has a car.
  Grant(player, {player.prefabs.initialPrefab->startCarPack});
  Grant(player, player.prefabs.initialPrefab->items);
  GiveRandomName(player);

  // The country is present so that the client half counts as made by the server. "ZZ" is ISO's code for an unknown one.
  schema::ClientProfile client{.profileId = ToBytes(player.id), .country = schema::TCountry{.isoCode = "ZZ"}};
  // The client half is not part of the player edited above; it is stored separately, in encoded
  // form. Register reads the country back from it for its reply.
  call.accounts.SaveClientHalf(player.id, schema::Encode(client));
  return player.id;
}

// With a token from another device, the account moves to this one.
Login Register(Call& call, const schema::TRegistrationRequest& request) {
  // An empty token asks for a new account. Any other is looked up, and only that branch can leave
  // account without a value.
  std::optional<std::string> account =
      request.authenticationToken.empty()
          ? CreateAccount(call)
          : call.accounts.UseToken(request.authenticationToken, ToUnixTimestamp(call.now));
  if (!account)
    throw Refusal("The token is unknown or has expired", TRpcErrorCode::INVALID_AUTHENTICATION_TOKEN);
  // Each registration adds a secret of its own. The secret itself travels only in the reply, and
  // the Login keeps its hash to tell devices apart.
  const std::string secret = call.accounts.AddSecret(*account);
  return {*account, Sha256(secret),
          schema::Encode(schema::TRegistrationResponse{
              .profileId = ToBytes(*account),
              .profileSecret = ToBytes(secret),
              .country = call.accounts.LoadClientHalf(*account).country,
          }),
          request.authenticationToken.empty()};
}

// Creates nothing and adds no secret. An unknown account and a wrong secret end in the same
// refusal, and the reply is empty because the device already holds both values.
Login LogInBySecret(Call& call, const schema::TAuthRequest& request) {
  // Both values were sent out through ToBytes, so both are turned back the same way.
  const std::string account = AccountId(request.profileId), secret = AccountId(request.profileSecret);
  if (!call.accounts.IsSecret(account, secret))
    throw Refusal("Failed to find player", TRpcErrorCode::TECHNICAL_ERROR);
  return {account, Sha256(secret), schema::Encode(schema::TAuthResponse{})};
}

// The identity is all that can be checked, which is why only developers' servers come here. Without an account the
// reply is empty, and the device forgets its link.
Login LogInBySocialNetwork(Call& call, const schema::TAuthBySocialNetworkRequest& request) {
  // The current identity wins; the old one is tried only when the first is not linked to an
  // account.
  std::optional<std::string> account = call.accounts.FindBound(*request.socialNetwork);
  if (!account) account = call.accounts.FindBound(*request.socialNetworkOld);
  if (!account) return {.reply = schema::Encode(schema::TAuthBySocialNetworkResponse{})};
  const std::string secret = call.accounts.AddSecret(*account);
  return {*account, Sha256(secret),
          schema::Encode(schema::TAuthBySocialNetworkResponse{.profileId = ToBytes(*account),
                                                              .profileSecret = ToBytes(secret)})};
}

}  // namespace

// Has to match the branches of LogIn, which is meant to be called only for methods accepted here.
bool IsLoginCall(TRpcMethod method) {
  return method == TRpcMethod::registration || method == TRpcMethod::auth ||
         method == TRpcMethod::auth_by_social_network;
}

// Any method other than the first two is decoded as a social login, so a new kind of login needs a
// branch here as well as an entry in IsLoginCall.
Login LogIn(Call& call, TRpcMethod method, std::string_view request) {
  if (method == TRpcMethod::registration)
    return Register(call, DecodeLogin<schema::TRegistrationRequest>(request));
  if (method == TRpcMethod::auth) return LogInBySecret(call, DecodeLogin<schema::TAuthRequest>(request));
  return LogInBySocialNetwork(call, DecodeLogin<schema::TAuthBySocialNetworkRequest>(request));
}

}  // namespace zr
