#include <utf8/core.h>

#include "gameserver/calls/names.h"
#include "gameserver/core/handlers.h"
#include "platform/core/format.h"
#include "schema/types/account.h"

// The player's two names: the generated one, which is unique, and the one taken from a social network.

namespace zr {
namespace {

using schema::TRpcMethod;

constexpr int maxNameNumber = 99;   // of generated names; they begin at 1
constexpr size_t longestName = 64;  // bytes

bool IsPrintableUtf8(const std::string& text) {
  return utf8::is_valid(text.begin(), text.end()) &&
         std::ranges::none_of(text, [](unsigned char byte) { return byte < ' '; });
}

// Without a name the player goes by the generated one again, in races and on the screens of others too.
bool SetName(Player& player, const schema::TSetPlayerNameRequest& request) {
  schema::ServerProfile& half = player.Server();
  half.name = request.name.empty() ? NameText(half.generatedName) : *request.name;
  return request.name.size() <= longestName && IsPrintableUtf8(request.name);
}

void TakeName(Player& player, const schema::GeneratedName& name) {
  player.call.accounts.SetName(player.id, NameText(name));
  player.Server().generatedName = name;
  player.Server().name = NameText(name);
}

schema::GeneratedName NameOf(const schema::TGeneratedNameRequest& request) {
  return {.first = request.first, .second = request.second, .number = request.number};
}

// True when the name is made of the configuration's words and free. Otherwise offers free numbers for the same words.
bool IsGeneratedNameUnique(Player& player, const schema::TGeneratedNameRequest& request,
                           schema::TGeneratedNameResponse& reply) {
  for (const std::string& word : {*request.first, *request.second})
    if (!FindRecord(player.prefabs.namePrefabs, &schema::NamePart::id, word)) return false;
  schema::GeneratedName name = NameOf(request);
  auto isFree = [&] { return !player.call.accounts.IsNameTaken(NameText(name), player.id); };
  if (name.number >= 1 && name.number <= maxNameNumber && isFree()) return true;

  size_t wanted = size_t(std::clamp<int32_t>(request.alternativeCount, 3, 10));
  for (int number = 1; number <= maxNameNumber && reply.availableNumbers.size() < wanted; number++) {
    name.number = number;
    if (isFree()) reply.availableNumbers.Edit().push_back(number);
  }
  return false;
}

bool SetGeneratedName(Player& player, const schema::TGeneratedNameRequest& request,
                      schema::TGeneratedNameResponse& reply) {
  if (!IsGeneratedNameUnique(player, request, reply)) return false;
  TakeName(player, NameOf(request));
  return true;
}

[[maybe_unused]] const bool nameCalls[] = {
    Answer<TRpcMethod::set_name, SetName>(),
    Answer<TRpcMethod::is_generated_name_unique, IsGeneratedNameUnique>(),
    Answer<TRpcMethod::set_generated_name, SetGeneratedName>(),
};

}  // namespace

void GiveRandomName(Player& player) {
  constexpr int attempts = 100;
  const auto& words = *player.prefabs.namePrefabs;
  for (int attempt = 0; attempt < attempts && !words.empty(); attempt++) {
    schema::GeneratedName name{.first = DrawOne(words, player.random)->id,
                               .second = DrawOne(words, player.random)->id,
                               .number = player.random.Range(1, maxNameNumber + 1)};
    if (!player.call.accounts.IsNameTaken(NameText(name), player.id)) return TakeName(player, name);
  }
}

}  // namespace zr
