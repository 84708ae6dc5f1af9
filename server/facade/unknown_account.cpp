/*
 * Switches the device to another of its accounts when a game server doesn't know the current one.
 * Accounts set aside lie in the secret store, with the id as part of the key and the secret as the
 * value. A set of refused keys, shared between calls, keeps one round from trying an account
 * twice.
 */
#include "server/facade/unknown_account.h"

#include <set>

#include "foundation/objects/object_extensions.h"
#include "platform/content/storage.h"
#include "platform/core/world_state.h"
#include "schema/enumerations/rpc.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"

namespace zr {

namespace {

constexpr std::string_view earlierAccount = "Earlier account ";  // and its id

// Since the last login.
struct RefusedAccounts : Living {
  // A successful login ends the round, and all accounts may be tried again.
  RefusedAccounts() {
    NetworkServiceManager::Instance()->onAuthenticatedSuccess.Add(this, &RefusedAccounts::Forget);
  }
  void Forget() { keys.clear(); }

  std::set<std::string> keys;
};

std::string ToLetters(const schema::Bytes& bytes) {
  return CodeToHex(std::string(bytes.begin(), bytes.end()));
}

// Reads two letters from 'a' to 'p' per byte, the high half first: "bc" gives 1 * 16 + 2 = 18. A
// single letter left over is ignored.
schema::Bytes FromLetters(std::string_view letters) {
  schema::Bytes bytes;
  for (size_t i = 0; i + 1 < letters.size(); i += 2)
    bytes.push_back(static_cast<uint8_t>((letters[i] - 'a') << 4 | (letters[i + 1] - 'a')));
  return bytes;
}

const schema::Bytes& CurrentAccount() { return NetworkServiceManager::Instance()->Account().ProfileId(); }

std::string KeyOf(const schema::Bytes& account) { return std::string(earlierAccount) + ToLetters(account); }

}  // namespace

bool IsAboutUnknownAccount(const schema::TRpcException& refusal) {
  // The code alone isn't specific enough, so the message has to match too.
  return refusal.errorCode == schema::TRpcErrorCode::TECHNICAL_ERROR &&
         refusal.errorMessage->find("Failed to find player") != std::string::npos;
}

void SetAccountAside() {
  SecretStore::Write(KeyOf(CurrentAccount()),
                     ToLetters(NetworkServiceManager::Instance()->Account().ProfileSecret()));
}

bool TakeUpEarlierAccount() {
  std::set<std::string>& refused = WorldState<RefusedAccounts>().keys;
  // Marked before the search, or the current account could be picked again from the store.
  refused.insert(KeyOf(CurrentAccount()));
  for (const std::string& key : SecretStore::Keys()) {
    if (!key.starts_with(earlierAccount) || refused.contains(key)) continue;
    // Has to come before the new id and secret are set, as it reads the current ones.
    SetAccountAside();
    Profile::Instance()->Reset();
    Authenticator& account = NetworkServiceManager::Instance()->Account();
    account.SetProfileId(FromLetters(std::string_view(key).substr(earlierAccount.size())));
    account.SetProfileSecret(FromLetters(SecretStore::Read(key).value_or("")));
    return true;
  }
  refused.clear();
  NetworkServiceManager::Instance()->onNoAccountKnown.SafetyInvoke();
  return false;
}

bool IsAccountOfDevice(const schema::Bytes& id) {
  return id == CurrentAccount() || SecretStore::Read(KeyOf(id)).has_value();
}

}  // namespace zr
