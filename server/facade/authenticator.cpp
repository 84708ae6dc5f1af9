/*
 * Logs a connection in by the first way that fits and keeps on the device what the next login
 * needs. Authenticate chooses: registration when the account is to change, a linked social
 * network, the kept id and secret, or registration when these are missing. The getters read from
 * the device once and cache what they find; the setters write to the device and the cache.
 * Successful replies store their credentials first and then notify the listeners. Social logins
 * can take long, so _attempt tells whether their result still matters.
 */
#include "server/facade/authenticator.h"

#include <algorithm>

#include <openssl/evp.h>

#include "platform/content/field_io.h"
#include "platform/content/storage.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "server/upward/sign_in_warning.h"
#include "server/upward/social_login.h"

namespace zr {
namespace {

using schema::TRpcMethod;
using schema::TSocialNetworkType;

// Keys on the device. Those ending in 2 belong to a second installation of the game and are only read.
constexpr std::string_view idKey = "ProfileIdv2", secretKey = "ProfileSecretv2";
constexpr std::string_view secondIdKey = "ProfileId2v2", secondSecretKey = "ProfileSecret2v2";
constexpr std::string_view linksKey = "ProfileLinkedToSocialNetworkv2";

// Four characters stand for every three bytes begun: 16 bytes give (16 + 2) / 3 * 4 = 24
// characters.
std::string ToBase64(const schema::Bytes& bytes) {
  std::string text((bytes.size() + 2) / 3 * 4, '\0');
  // EVP_EncodeBlock also writes a closing zero, which falls on the string's own terminator.
  EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), bytes.data(), int(bytes.size()));
  return text;
}

schema::Bytes FromBase64(const std::string& text) {
  schema::Bytes bytes(text.size() / 4 * 3);
  int length =
      EVP_DecodeBlock(bytes.data(), reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
  // Text that isn't Base64 counts as no value, so a damaged credential looks like a missing one.
  if (length < 0) return {};
  // EVP_DecodeBlock counts the padding as zero bytes: 24 characters ending in "==" give 18, of
  // which 16 are real.
  for (size_t i = text.size(); i > 0 && text[i - 1] == '='; i--) length--;
  bytes.resize(size_t(length));
  return bytes;
}

// Earlier versions kept secrets among the plain preferences.
std::string ReadSecret(std::string_view key) {
  if (std::string plain = Preferences::GetText(key); !plain.empty()) {
    // Written to the secret store before it is removed from the preferences, so that a stop in
    // between leaves two copies and not none.
    SecretStore::Write(key, plain);
    Preferences::Remove(key);
    return plain;
  }
  return SecretStore::Read(key).value_or("");
}

// The secret is worth nothing without the id, so both stand in the secret store too.
std::string ReadId() {
  const std::string id = Preferences::GetText(idKey);
  const std::string kept = SecretStore::Read(idKey).value_or("");
  if (!id.empty() && kept.empty()) SecretStore::Write(idKey, id);
  // The preferences win when both places hold an id; the secret store steps in when they have lost
  // theirs.
  return id.empty() ? kept : id;
}

// For the log: the bytes FF and 01 become "FF-01", and no bytes become "null".
std::string ToHex(const schema::Bytes& bytes) {
  std::string text;
  for (uint8_t byte : bytes) text += Format(text.empty() ? "{0:X2}" : "-{0:X2}", byte);
  return text.empty() ? "null" : text;
}

}  // namespace

const schema::Bytes& Authenticator::ProfileId() {
  // An empty value doesn't count as cached, so the device is asked again until it has an id. The
  // reference returned is to the cache, which SetProfileId overwrites and Reset drops.
  if (!_profileId || _profileId->empty()) _profileId = FromBase64(ReadId());
  return *_profileId;
}

void Authenticator::SetProfileId(schema::Bytes id) {
  if (Ref<Profile> profile = Profile::Instance()) profile->profile.id = id;
  Preferences::Set(idKey, ToBase64(id));
  Preferences::Save();
  SecretStore::Write(idKey, ToBase64(id));
  // Moved last, as the lines above still read it.
  _profileId = std::move(id);
}

const schema::Bytes& Authenticator::ProfileSecret() {
  if (!_profileSecret || _profileSecret->empty()) _profileSecret = FromBase64(ReadSecret(secretKey));
  return *_profileSecret;
}

// Unlike the id, the secret is written to the secret store alone.
void Authenticator::SetProfileSecret(schema::Bytes secret) {
  SecretStore::Write(secretKey, ToBase64(secret));
  _profileSecret = std::move(secret);
}

const Authenticator::Links& Authenticator::LinkedTo() {
  if (_linkedTo) return *_linkedTo;
  // Filled before the parsing, so a text that can't be parsed leaves an empty list and isn't
  // parsed again until Reset.
  _linkedTo.emplace();
  if (std::string text = Preferences::GetText(linksKey); !text.empty()) {
    try {
      Json links = Json::Parse(text);
      for (const Json& link : links.Items())
        FieldReader(std::string(linksKey)).Read(link, _linkedTo->emplace_back());
    } catch (const JsonError& error) {
      LogError("The linked accounts can't be read: {0}", error.what());
    }
  }
  return *_linkedTo;
}

void Authenticator::SetLinkedTo(Links links) {
  Json list = Json::Array();
  for (const schema::TSocialNetwork& link : links) list.Append(WriteFields(link));
  Preferences::Set(linksKey, list.Write());
  Preferences::Save();
  _linkedTo = std::move(links);
}

void Authenticator::RememberLink(TSocialNetworkType type, const std::string& id) {
  // A copy, because LinkedTo returns the cached list that SetLinkedTo replaces.
  Links links = LinkedTo();
  // Removing the old link first keeps one link per network.
  std::erase_if(links, [&](const auto& link) { return link.type == type; });
  links.push_back({.type = type, .id = id});
  SetLinkedTo(std::move(links));
}

void Authenticator::ForgetLink(TSocialNetworkType type) {
  Links links = LinkedTo();
  std::erase_if(links, [&](const auto& link) { return link.type == type; });
  SetLinkedTo(std::move(links));
}

void Authenticator::Reset() {
  changeAccount = false;
  authenticationToken.clear();
  _profileId.reset();
  _profileSecret.reset();
  _linkedTo.reset();
  LogInfo("Reset authenticator");
  // Asking for the id here already reads it from the device again, so the log shows what the next
  // login will use.
  LogInfo("ProfileId after reset: {0}", ToHex(ProfileId()));
}

// Clears the device but not the values an Authenticator has cached; those last until Reset. The
// keys of the second installation stay.
void Authenticator::ForgetCredentials() {
  // Each key is removed from both places, since the id is kept in both and an old secret may still
  // be among the preferences.
  for (std::string_view key : {idKey, secretKey, linksKey}) {
    Preferences::Remove(key);
    SecretStore::Remove(key);
  }
  Preferences::Save();
}

Promise<> Authenticator::Authenticate(IAuthenticatingClient& client) {
  _attempt++;
  // Comes before the links and the kept id, which would otherwise log the old account in again.
  // The flag stays set here; Reset clears it.
  if (changeAccount) return Register(client);
  if (!LinkedTo().empty()) return AuthenticateFirstWorkingMethod(client);
  // Id and secret count as a pair: if one is missing here, both are taken from the second
  // installation, and that only if it has both.
  if (ProfileId().empty() || ProfileSecret().empty()) {
    schema::Bytes id = FromBase64(Preferences::GetText(secondIdKey)),
                  secret = FromBase64(ReadSecret(secondSecretKey));
    if (!id.empty() && !secret.empty()) {
      SetProfileId(id);
      SetProfileSecret(secret);
      LogInfo("Auth: Profile id & secret copied from client2");
    }
  }
  return LoginOrRegister(client);
}

// Facebook goes before GooglePlay when both are linked. With links to other networks alone, the id
// and secret are used.
Promise<> Authenticator::AuthenticateFirstWorkingMethod(IAuthenticatingClient& client) {
  auto isLinked = [&](TSocialNetworkType type) {
    return std::ranges::any_of(LinkedTo(), [&](const auto& link) { return link.type == type; });
  };
  TSocialNetworkType type = isLinked(TSocialNetworkType::Facebook)     ? TSocialNetworkType::Facebook
                            : isLinked(TSocialNetworkType::GooglePlay) ? TSocialNetworkType::GooglePlay
                                                                       : TSocialNetworkType::None;
  if (type == TSocialNetworkType::None) return LoginOrRegister(client);
  // A promise of its own, so that an outdated attempt can leave it unsettled.
  Promise<> result;
  Upward<SocialLogin>::Get()
      .Login(type)
      .Then(this,
            [this, &client, attempt = _attempt](const schema::TSocialNetwork& account) {
              // A player who was slow: another connection has asked by now, and this one's result is never settled.
              return attempt == _attempt ? LoginWithSocialNetwork(client, account) : Promise<>();
            })
      .Then([result] { result.Resolve(); })
      .Catch(this, [this, result, type, attempt = _attempt](const std::exception& error) {
        // A late failure must not remove a link or bother the player while a newer attempt is
        // under way.
        if (attempt != _attempt) return;
        // Handles a failed network login and a failed server login alike. Listeners hear of it
        // before the promise is rejected, and with the server's refusal, as the rejection carries
        // just the text.
        OnSocialLoginFailed(type, error);
        result.Reject(std::runtime_error(error.what()));
      });
  return result;
}

namespace {
// Lies in the world's state, so the warning's single showing holds for the world and not for one
// Authenticator.
struct SignInWarningState {
  bool wasShown = false;
};
}  // namespace

void Authenticator::OnSocialLoginFailed(TSocialNetworkType type, const std::exception& error) {
  auto refusal = dynamic_cast<const ServerRefusal*>(&error);
  // The flag is touched by Facebook failures alone, as the exchange runs only when the type
  // matches.
  if (type == TSocialNetworkType::Facebook &&
      !std::exchange(WorldState<SignInWarningState>().wasShown, true)) {
    // A copy, because the window's callback may run when the exception is long gone. For the same
    // reason the callback holds a Ref and checks it.
    std::optional<schema::TRpcException> reason;
    if (refusal) reason = refusal->refusal;
    Upward<SignInWarning>::Get().Show([self = Ref<Authenticator>(this), reason] {
      if (self) self->onAuthenticatedFail.SafetyInvoke(reason ? &*reason : nullptr);
    });
    // After the warning the link stays, so the next attempt tries Facebook once more. If that
    // fails too, the link is forgotten and later attempts take another way.
    return;
  }
  ForgetLink(type);
  onAuthenticatedFail.SafetyInvoke(refusal ? &refusal->refusal : nullptr);
}

Promise<> Authenticator::LoginWithSocialNetwork(IAuthenticatingClient& client,
                                                const schema::TSocialNetwork& account) {
  auto login = client.Authenticate<TRpcMethod::auth_by_social_network>(
      {.clientInfo = NetworkServiceManager::GetClientInfo(), .socialNetwork = account});
  // Reports without notifying, unlike Fail: OnSocialLoginFailed does that further up, and the
  // listeners would hear it twice.
  login.Catch([](const std::exception& error) {
    NetworkServiceManager::ReportFailure(TRpcMethod::auth_by_social_network, error);
  });
  return login.Then(this, [this, account](const schema::TAuthBySocialNetworkResponse& reply) {
    // An answer without id or secret means that no account belongs to this link. It is forgotten
    // right here, because the handler of the exception keeps it when it shows the warning.
    if (reply.profileId.empty() || reply.profileSecret.empty()) {
      ForgetLink(account.type);
      throw std::runtime_error(
          Format("Account for social network `{0}` with id `{1}` not exist", *account.type, *account.id));
    }
    LogInfo("Auth completed with social network: {0} id: {1}", *account.type, *account.id);
    // Credentials already on the device are not replaced by those of the reply.
    if (ProfileId().empty() && ProfileSecret().empty()) {
      SetProfileId(reply.profileId);
      SetProfileSecret(reply.profileSecret);
    }
    RememberLink(account.type, account.id);
    Succeed(TRpcMethod::auth_by_social_network);
  });
}

// A failed login leaves the id and secret in place and doesn't turn into a registration, which
// would overwrite them.
Promise<> Authenticator::LoginOrRegister(IAuthenticatingClient& client) {
  if (ProfileId().empty() || ProfileSecret().empty()) return Register(client);
  auto login = client.Authenticate<TRpcMethod::auth>({.clientInfo = NetworkServiceManager::GetClientInfo(),
                                                      .profileId = ProfileId(),
                                                      .profileSecret = ProfileSecret()});
  login.Catch(this, [this](const std::exception& error) { Fail(TRpcMethod::auth, error); });
  return login.Then(this, [this](const schema::TAuthResponse&) { Succeed(TRpcMethod::auth); });
}

Promise<> Authenticator::Register(IAuthenticatingClient& client) {
  schema::TRegistrationRequest request{.clientInfo = NetworkServiceManager::GetClientInfo()};
  if (!authenticationToken.empty()) request.authenticationToken = authenticationToken;
  auto registration = client.Authenticate<TRpcMethod::registration>(request);
  registration.Catch(this, [this](const std::exception& error) { Fail(TRpcMethod::registration, error); });
  return registration.Then(this, [this](const schema::TRegistrationResponse& reply) {
    // Stored before Succeed, so that the listeners already find the new account's credentials.
    SetProfileId(reply.profileId);
    SetProfileSecret(reply.profileSecret);
    Succeed(TRpcMethod::registration);
  });
}

void Authenticator::Succeed(TRpcMethod method) {
  NetworkServiceManager::ReportSuccess(method, -1);
  onAuthenticatedSuccess.SafetyInvoke();
}

void Authenticator::Fail(TRpcMethod method, const std::exception& error) {
  NetworkServiceManager::ReportFailure(method, error);
  auto refusal = dynamic_cast<const ServerRefusal*>(&error);
  // The pointer leads into the exception, so a listener that needs the refusal later has to copy
  // it.
  onAuthenticatedFail.SafetyInvoke(refusal ? &refusal->refusal : nullptr);
}

}  // namespace zr
