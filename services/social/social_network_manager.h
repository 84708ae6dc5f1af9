#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/notification.h"
#include "schema/types/common.h"
#include "services/social/apple_auth_manager.h"
#include "services/social/social_provider.h"

namespace zr {

// Signs the player in to other companies' accounts and reads names and friends there. It keeps no identity itself: each
// provider knows who is signed in, and the game server knows to which profile an identity is bound. Every failure is a
// rejected promise, and nothing is tried again.
class SocialNetworkManager {
 public:
  using Type = schema::TSocialNetworkType;
  using Identity = schema::TSocialNetwork;

  static constexpr Type shopSocialNetwork = Type::GooglePlay;  // of the platform's store account
  static inline Notification<const Identity&> onLogin, onLogout;

  static void SetProvider(Type type, std::shared_ptr<SocialProvider> provider);
  static bool HasProvider(Type type);
  static std::vector<Type> AvailableNetworks() { return {Type::Facebook, Type::GooglePlay}; }  // for binding

  static Promise<Identity> Login(Type type);  // raises onLogin before the caller's handlers run
  static bool IsLoggedIn(Type type);
  static std::optional<Identity> CurrentUser(Type type);
  static Promise<std::string> GetName(Type type);

  struct Facebook {
    static Promise<> Init();  // once; without a provider it never ends
    static Promise<Identity> Login();
    static void Logout();  // the game server's binding stays
    static Promise<std::vector<std::string>> GetFriendsIds();
    // Both remember their answers, failures included, unless `noCache` is set.
    static Promise<std::string> GetUserName(const std::string& facebookId, bool noCache = false);
    static Promise<std::shared_ptr<Texture>> GetAvatar(const std::string& facebookId, bool noCache = false);
  };

  struct GooglePlay {
    static Promise<Identity> Login();
    static Promise<std::string> GetUserName();
  };

  // This platform can't sign in there: both are refused.
  struct GameCenter {
    static Promise<Identity> Login();
    static Promise<std::string> GetUserName();
  };

  // This platform can't sign in there. An identity that is stored on the device is still passed on to the profile.
  struct AppleSignIn {
    static bool IsSupported() { return false; }
    static void Init();
    static Promise<Identity> Login();
    static bool HasLocalUserId();
    static std::optional<Identity> CurrentUser();
    static Promise<std::string> GetUserName();
    static void Logout();
    static void UpdateStoredAppleIdInfo();

    // --- the vendor's steps, for a platform that has them; each settles the promise ---
    static void SetManager(std::shared_ptr<AppleAuthManager> manager);  // before Init
    static void UpdateScheduler();
    static void CheckStatus(Promise<Identity> login);  // goes on with the step that the stored user needs
    static void QuickLogin(Promise<Identity> login);
    static void FirstLogin(Promise<Identity> login);
  };
};

}  // namespace zr
