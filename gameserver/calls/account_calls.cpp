#include <algorithm>
#include <chrono>

#include "gameserver/accounts.h"
#include "gameserver/handlers.h"
#include "platform/core/format.h"
#include "schema/types/account.h"
#include "schema/types/settings.h"
#include "schema/types/sync.h"

// The player's name and age, moving the account to another device, and its end.

namespace zr {
namespace {

using schema::TRpcMethod;

constexpr int maxNameNumber = 99;  // of generated names; they begin at 1

void SetAccountType(Player& player, const schema::TSetAccountTypeRequest& request,
                    schema::TSetAccountTypeResponse& reply) {
  if (request.accountType != schema::TAccountType::Child &&
      request.accountType != schema::TAccountType::Adult)
    throw Refusal(schema::TRpcErrorCode::INVALID_REQUEST, "Unknown account type");
  player.Server().accountType = request.accountType;
  reply.serverProfile = player.WholeServerProfile();
}

void SetName(Player& player, const schema::TSetPlayerNameRequest& request,
             schema::TSetPlayerNameResponse& reply) {
  const std::string& name = request.name;
  reply.ok = !name.empty() && name.size() <= 64 &&
             std::ranges::none_of(name, [](unsigned char letter) { return letter < ' '; });
  if (reply.ok) player.Server().name = name;
  reply.serverProfile = player.WholeServerProfile();
}

std::string Compose(const schema::TGeneratedNameRequest& name) {
  return Format("{0}{1}{2}", *name.first, *name.second, *name.number);
}

// True when the name is made of the configuration's words and free. Otherwise offers free numbers for the same words.
bool IsGeneratedNameFree(Player& player, const schema::TGeneratedNameRequest& request,
                         schema::TGeneratedNameResponse& reply) {
  for (const std::string& word : {*request.first, *request.second})
    if (std::ranges::none_of(*player.prefabs.namePrefabs, [&](const auto& part) { return part->id == word; }))
      return false;
  if (request.number >= 1 && request.number <= maxNameNumber &&
      !player.accounts.IsNameTaken(Compose(request), player.id))
    return true;
  size_t wanted = size_t(std::clamp<int32_t>(request.alternativeCount, 3, 10));
  schema::TGeneratedNameRequest other = request;
  for (int number = 1; number <= maxNameNumber && reply.availableNumbers.size() < wanted; number++) {
    other.number = number;
    if (!player.accounts.IsNameTaken(Compose(other), player.id))
      reply.availableNumbers.Edit().push_back(number);
  }
  return false;
}

void IsGeneratedNameUnique(Player& player, const schema::TGeneratedNameRequest& request,
                           schema::TGeneratedNameResponse& reply) {
  reply.ok = IsGeneratedNameFree(player, request, reply);
}

void SetGeneratedName(Player& player, const schema::TGeneratedNameRequest& request,
                      schema::TGeneratedNameResponse& reply) {
  reply.ok = IsGeneratedNameFree(player, request, reply);
  if (reply.ok) {
    player.accounts.SetName(player.id, Compose(request));
    player.Server().generatedName =
        schema::GeneratedName{.first = request.first, .second = request.second, .number = request.number};
    player.Server().name = Compose(request);
  }
  reply.serverProfile = player.WholeServerProfile();
}

void GenAuthToken(Player& player, const schema::TGenerateAuthenticationTokenRequest&,
                  schema::TGenerateAuthenticationTokenResponse& reply) {
  int32_t expiresAt = ToUnixTimestamp(player.now + std::chrono::minutes(15));
  reply.token = player.accounts.MakeToken(player.id, expiresAt);
  reply.expiresAt = expiresAt;
}

void ForgetMe(Player& player, const schema::TForgetMeRequest&, schema::TForgetMeResponse&) {
  player.accounts.Erase(player.id);
}

void GetSessionLength(Player& player, const schema::TDummyStruct&, schema::TSessionLengthResponse& reply) {
  reply.playedSeconds = ToUnixTimestamp(player.now) - ToUnixTimestamp(player.loginTime);
  reply.timestamp = ToUnixTimestamp(player.now);
}

[[maybe_unused]] const bool accountCalls[] = {
    Answer<TRpcMethod::set_account_type, SetAccountType>(),
    Answer<TRpcMethod::set_name, SetName>(),
    Answer<TRpcMethod::is_generated_name_unique, IsGeneratedNameUnique>(),
    Answer<TRpcMethod::set_generated_name, SetGeneratedName>(),
    Answer<TRpcMethod::gen_auth_token, GenAuthToken>(),
    Answer<TRpcMethod::forget_me, ForgetMe>(),
    Answer<TRpcMethod::get_session_length, GetSessionLength>(),
};

}  // namespace
}  // namespace zr
