/*
 * Gives one interface to several sign-in services by choosing the network's own code from the
 * type. Facebook and Google Play work through installed providers, while the Apple steps work
 * through a separate manager and an identity in the local saves. Providers, the manager and cached
 * answers live in one shared state, so these must be installed before the calls that need them.
 * Results of Facebook requests pass through Checked, which turns an error or a cancelled request
 * into a rejection.
 */
#include "services/social/social_network_manager.h"

#include <map>
#include <stdexcept>

#include "foundation/saves/local_saves.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

using Networks = SocialNetworkManager;
using SocialResult = SocialProvider::Result;

// Holds what the static methods share. It also serves as the owner of the update call and the sync
// handler that AppleSignIn::Init adds.
struct SocialState : Living {
  std::map<Networks::Type, std::shared_ptr<SocialProvider>> providers;
  // Empty until the first Facebook::Init with a provider. It then keeps that outcome, so a failed
  // start is handed to later callers too.
  std::optional<Promise<>> initFb;
  // The caches hold promises instead of values, so two callers who ask for the same id share one
  // request even before the answer is there.
  std::map<std::string, Promise<std::string>> namesCache;
  std::map<std::string, Promise<std::shared_ptr<Texture>>> avatarCache;
  std::shared_ptr<AppleAuthManager> appleManager;
  bool isAppleInited = false;
};

SocialState& Social() { return WorldState<SocialState>(); }
// Throws std::out_of_range when the type has no provider, so callers first check HasProvider or
// IsLoggedIn, or go through a login that does.
SocialProvider& ProviderOf(Networks::Type type) { return *Social().providers.at(type); }

template <class T>
Promise<T> Refused(const std::string& reason) {
  return Promise<T>::Rejected(std::runtime_error(reason));
}

// Gives what `read` makes of a result that is neither an error nor cancelled. `read` returns a promise.
template <class Read>
auto Checked(const Promise<SocialResult>& request, const char* whenCancelled, Read read) {
  return request.Then([=](const SocialResult& result) {
    using Next = decltype(read(result));
    if (result.error.empty() && !result.cancelled) return read(result);
    // An error goes before a cancellation: a result with both is rejected with the error's own
    // text.
    return Next::Rejected(std::runtime_error(result.error.empty() ? whenCancelled : result.error));
  });
}

template <class T, class Read>
Promise<T> CachedRequest(std::map<std::string, Promise<T>>& cache, const std::string& id, bool noCache,
                         const char* query, const char* whenCancelled, Read read) {
  // Checked before the cache, so that remembered answers are not given out once the player has
  // signed out.
  if (!Networks::IsLoggedIn(Networks::Type::Facebook)) return Refused<T>("Facebook not logged in");
  // With `noCache` the new promise replaces the old entry, and later callers get the fresh answer.
  // For id "42" and query "?fields=name" the provider is asked for "42?fields=name", while the key
  // is just "42".
  if (noCache || !cache.contains(id))
    cache[id] = Checked(ProviderOf(Networks::Type::Facebook).Get(id + query), whenCancelled, read);
  return cache[id];
}

// Keeps the user whom one of the vendor's logins gives on this device. `step` names it in the log.
void StoreAppleUser(const Promise<AppleAuthManager::Credential>& request, const char* step,
                    Promise<Networks::Identity> login) {
  request
      .Then([=](const AppleAuthManager::Credential& credential) {
        // Must come before the promise is resolved, because CurrentUser reads the identity back
        // from these saves.
        LocalSaves::Saves().appleSignInData = {credential.user, credential.email, credential.localizedName};
        LocalSaves::Save();
        LogInfo("Apple sign-in: {0}: user id = {1}", step, credential.user);
        login.Resolve(*Networks::AppleSignIn::CurrentUser());
      })
      .Catch([=](const std::exception& error) {
        LogError("Apple sign-in: {0}: {1}", step, error.what());
        login.Reject(std::runtime_error(error.what()));
      });
}

constexpr const char* noProviderRefusal = "Signing in there is not available";

}  // namespace

// Replaces an earlier provider of the same type. The stored Facebook start is not reset, so a
// replacement for that type belongs before the first Init.
void Networks::SetProvider(Type type, std::shared_ptr<SocialProvider> provider) {
  Social().providers[type] = std::move(provider);
}

bool Networks::HasProvider(Type type) { return Social().providers.contains(type); }

Promise<Networks::Identity> Networks::Login(Type type) {
  Promise<Identity> login;
  switch (type) {
    case Type::GooglePlay: login = GooglePlay::Login(); break;
    case Type::GameCenter: login = GameCenter::Login(); break;
    case Type::Facebook: login = Facebook::Login(); break;
    case Type::AppleSignIn: login = AppleSignIn::Login(); break;
    default: return Refused<Identity>("Unknown social network");
  }
  // This handler is added before the caller can add one, which puts onLogin first. It is also
  // raised when the player was already signed in, since Login succeeds then too.
  login.Then([](const Identity& identity) { onLogin.SafetyInvoke(identity); });
  return login;
}

bool Networks::IsLoggedIn(Type type) {
  // The other types give false even if they have a provider. For Apple, ask
  // AppleSignIn::CurrentUser, which reads the saved identity.
  return (type == Type::GooglePlay || type == Type::Facebook) && HasProvider(type) &&
         ProviderOf(type).IsSignedIn();
}

std::optional<Networks::Identity> Networks::CurrentUser(Type type) {
  if (!IsLoggedIn(type)) return {};
  return Identity{.type = type, .id = ProviderOf(type).UserId()};
}

Promise<std::string> Networks::GetName(Type type) {
  switch (type) {
    case Type::GooglePlay: return GooglePlay::GetUserName();
    case Type::GameCenter: return GameCenter::GetUserName();
    // "me" stands for the signed-in user in Facebook's Graph API. Unlike the Google Play case,
    // this one doesn't sign the player in but is refused without a session.
    case Type::Facebook: return Facebook::GetUserName("me");
    case Type::AppleSignIn: return AppleSignIn::GetUserName();
    default: return Refused<std::string>("Unknown social network");
  }
}

Promise<> Networks::Facebook::Init() {
  if (!HasProvider(Type::Facebook)) return {};
  if (!Social().initFb) Social().initFb = ProviderOf(Type::Facebook).Init();
  return *Social().initFb;
}

Promise<Networks::Identity> Networks::Facebook::Login() {
  if (!HasProvider(Type::Facebook)) return Refused<Identity>(noProviderRefusal);
  // Ignores its argument and asks the provider who is signed in. The parameter is there so that
  // Checked can call it with a result.
  const auto signedInUser = [](const SocialResult&) {
    const std::optional<Identity> user = CurrentUser(Type::Facebook);
    return user && !user->id->empty() ? Promise<Identity>::Resolved(*user)
                                      : Refused<Identity>("Cannot get user id info from facenook");
  };
  return Init().Then([=] {
    // Asked only after Init, as a session may exist by then; the player is not asked to sign in
    // again.
    if (IsLoggedIn(Type::Facebook)) return signedInUser({});
    return Checked(ProviderOf(Type::Facebook).SignIn({"public_profile", "user_friends"}),
                   "User cancel facebook login", signedInUser);
  });
}

void Networks::Facebook::Logout() {
  // Read before SignOut, because the id can't be had from CurrentUser afterwards. If nobody was
  // signed in, listeners get an identity with only the type.
  const Identity user = CurrentUser(Type::Facebook).value_or(Identity{.type = Type::Facebook});
  if (HasProvider(Type::Facebook)) ProviderOf(Type::Facebook).SignOut();
  onLogout.SafetyInvoke(user);
}

Promise<std::vector<std::string>> Networks::Facebook::GetFriendsIds() {
  using Ids = std::vector<std::string>;
  if (!IsLoggedIn(Type::Facebook)) return Refused<Ids>("Facebook not logged in");
  return Checked(ProviderOf(Type::Facebook).Get("/me/friends?fields=id"), "User canceled",
                 [](const SocialResult& result) {
                   // An answer without the list is a failure, but an empty list is a success with
                   // no friends. Entries without an id are left out, so ids "7", "" and "9" give
                   // two friends.
                   if (!result.data.Has("data")) return Refused<Ids>("Cannot get friends list");
                   Ids ids;
                   for (const Json& entry : result.data["data"].Items())
                     if (!entry["id"].AsText().empty()) ids.emplace_back(entry["id"].AsText());
                   return Promise<Ids>::Resolved(ids);
                 });
}

Promise<std::string> Networks::Facebook::GetUserName(const std::string& facebookId, bool noCache) {
  return CachedRequest(Social().namesCache, facebookId, noCache, "?fields=name", "User canceled",
                       [](const SocialResult& result) {
                         if (!result.data.Has("name")) return Refused<std::string>("Cannot get user name");
                         const std::string name(result.data["name"].AsText());
                         return name.empty() ? Refused<std::string>("Empty name")
                                             : Promise<std::string>::Resolved(name);
                       });
}

Promise<std::shared_ptr<Texture>> Networks::Facebook::GetAvatar(const std::string& facebookId, bool noCache) {
  using Picture = std::shared_ptr<Texture>;
  return CachedRequest(Social().avatarCache, facebookId, noCache, "/picture?type=square",
                       "Request was cancelled", [](const SocialResult& result) {
                         // The image arrives in the result's own field, not in its JSON data.
                         return result.picture ? Promise<Picture>::Resolved(result.picture)
                                               : Refused<Picture>("Cannot load texture");
                       });
}

Promise<Networks::Identity> Networks::GooglePlay::Login() {
  if (!HasProvider(Type::GooglePlay)) return Refused<Identity>(noProviderRefusal);
  // The sign-in's own result is not looked at: whatever it says, the login succeeds only if the
  // provider now reports a signed-in user. An error and a cancellation therefore end in the same
  // message.
  const auto signedInUser = [](const SocialResult&) {
    const std::optional<Identity> user = CurrentUser(Type::GooglePlay);
    return user ? Promise<Identity>::Resolved(*user) : Refused<Identity>("GooglePlay login failed");
  };
  if (IsLoggedIn(Type::GooglePlay)) return signedInUser({});
  SocialProvider& provider = ProviderOf(Type::GooglePlay);
  return provider.Init().Then([&provider] { return provider.SignIn({}); }).Then(signedInUser);
}

Promise<std::string> Networks::GooglePlay::GetUserName() {
  // Login returns at once for a signed-in player; otherwise asking for the name starts a sign-in.
  return Login().Then([](const Identity&) { return ProviderOf(Type::GooglePlay).UserName(); });
}

Promise<Networks::Identity> Networks::GameCenter::Login() {
  return Refused<Identity>("GameCenter login failed. Error: available only on iOS");
}

Promise<std::string> Networks::GameCenter::GetUserName() {
  return Login().Then([](const Identity&) { return ProviderOf(Type::GameCenter).UserName(); });
}

void Networks::AppleSignIn::SetManager(std::shared_ptr<AppleAuthManager> manager) {
  Social().appleManager = std::move(manager);
}

// Needs a manager. Init schedules it only when one is set.
void Networks::AppleSignIn::UpdateScheduler() { Social().appleManager->Update(); }

void Networks::AppleSignIn::CheckStatus(Promise<Identity> login) {
  using State = AppleAuthManager::CredentialState;
  // A copy, so that the answer is tied to the user who was asked about, even if the saves change
  // while the request runs.
  const std::string userId = LocalSaves::Saves().appleSignInData.userId;
  Social()
      .appleManager->GetCredentialState(userId)
      .Then([=](State state) {
        LogInfo("Apple sign-in: CheckStatus: {0}", state);
        // One promise is handed along: only an authorized user settles it at once with the saved
        // id. A revoked user goes through QuickLogin and an unknown one through FirstLogin, and
        // those settle it.
        switch (state) {
          case State::Revoked: return QuickLogin(login);
          case State::Authorized: return login.Resolve(Identity{.type = Type::AppleSignIn, .id = userId});
          case State::NotFound: return FirstLogin(login);
          case State::Transferred:
            return login.Reject(std::runtime_error("The account has been transferred"));
        }
      })
      .Catch([=](const std::exception& error) {
        login.Reject(std::runtime_error(error.what()));
        LogWarning("Error while trying to get credential state {0}", error.what());
      });
}

void Networks::AppleSignIn::QuickLogin(Promise<Identity> login) {
  using Credential = AppleAuthManager::Credential;
  // Keeps only the id, so the saved email and name become empty. UpdateStoredAppleIdInfo skips
  // empty fields, so the profile keeps what it already has.
  const auto onlyUser = [](const Credential& credential) { return Credential{credential.user}; };
  StoreAppleUser(Social().appleManager->QuickLogin().Then(onlyUser), "QuickLogin", login);
}

void Networks::AppleSignIn::FirstLogin(Promise<Identity> login) {
  // The flags are single bits, 1 | 2 = 3, so both are requested.
  constexpr int options = AppleAuthManager::FullName | AppleAuthManager::Email;
  StoreAppleUser(Social().appleManager->LoginWithAppleId(options), "FirstLogin", login);
}

void Networks::AppleSignIn::Init() {
  // The rest runs once. A manager that is set after the first call gets neither the revocation
  // callback nor its updates.
  if (std::exchange(Social().isAppleInited, true)) return;
  if (Social().appleManager) {
    Social().appleManager->SetCredentialsRevokedCallback(&Logout);
    // The manager settles its promises inside Update, so without this call its logins would never
    // end.
    CoroutineStarter::InvokeOnUpdate(&Social(), &UpdateScheduler);
  }
  // Added with or without a manager, so that an identity already saved on the device reaches the
  // profile after a sync.
  NetworkServiceManager::Instance()->onSyncSuccess.Add(&Social(), [] { UpdateStoredAppleIdInfo(); });
}

Promise<Networks::Identity> Networks::AppleSignIn::Login() {
  // Runs although the login is refused, because it adds the sync handler that passes a saved
  // identity on.
  Init();
  LogWarning("Error while trying to login with apple sign-in: not supported on this platform");
  return Refused<Identity>("Platform is not supported. Require iOS 13.0+");
}

bool Networks::AppleSignIn::HasLocalUserId() { return !LocalSaves::Saves().appleSignInData.userId.empty(); }

std::optional<Networks::Identity> Networks::AppleSignIn::CurrentUser() {
  if (!HasLocalUserId()) return {};
  return Identity{.type = Type::AppleSignIn, .id = LocalSaves::Saves().appleSignInData.userId};
}

Promise<std::string> Networks::AppleSignIn::GetUserName() {
  // The name comes from the profile, not from the device's saves, so the client part has to be
  // there.
  if (!Profile::Instance() || !Profile::Instance()->profile.clientPart)
    return Refused<std::string>("Cannot find client profile");
  return Promise<std::string>::Resolved(*Profile::Client().appleIdName);
}

void Networks::AppleSignIn::Logout() {
  // Clears only the device's copy. The name and email in the profile stay, and onLogout is not
  // raised.
  LocalSaves::Saves().appleSignInData = {};
  LocalSaves::Save();
}

// Copies the saved name and email into the profile, which must already exist; Init has it run
// after a successful sync.
void Networks::AppleSignIn::UpdateStoredAppleIdInfo() {
  const LocalSavesData::SignInUser& stored = LocalSaves::Saves().appleSignInData;
  // The vendor gives these details only at the first login, so an empty field means "not told" and
  // must not erase the profile's value.
  if (!stored.localizedName.empty()) Profile::Client().appleIdName = stored.localizedName;
  if (!stored.email.empty()) Profile::Client().appleIdEmail = stored.email;
  Profile::Instance()->SaveProfile();
}

}  // namespace zr
