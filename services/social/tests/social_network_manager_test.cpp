/*
 * Tries the social logins against a fake provider and a scripted Apple vendor. Each test sets what
 * the outside service will answer, calls the manager, and reads the value or error text straight
 * from the promise. No frame runs in between, so the tests count on promises that settle during
 * the call.
 */
#include "foundation/saves/local_saves.h"
#include "testing/fake_social_provider.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using Networks = SocialNetworkManager;
using SocialNetworksTest = WorldTest;

template <class T>
std::string ErrorOf(const Promise<T>& promise) {
  // Stays empty unless the promise has been rejected by now, so an expected text proves both the
  // failure and its cause.
  std::string message;
  promise.Catch([&](const std::exception& error) { message = error.what(); });
  return message;
}

TEST_F(SocialNetworksTest, AnnouncesOnlyASignInThatGaveAUser) {
  FakeSocialProvider& provider = FakeSocialProvider::Install(Networks::Type::Facebook);
  const Living listener;
  std::vector<std::string> logins;
  Networks::onLogin.Add(&listener, [&](const Networks::Identity& user) { logins.push_back(user.id); });

  provider.answer.cancelled = true;
  EXPECT_EQ(ErrorOf(Networks::Login(Networks::Type::Facebook)), "User cancel facebook login");
  provider.answer = {};
  // The sign-in itself now succeeds, but without a user id it still counts as a failed login.
  provider.userId = "";
  EXPECT_EQ(ErrorOf(Networks::Login(Networks::Type::Facebook)), "Cannot get user id info from facenook");
  provider.userId = "7";
  EXPECT_TRUE(Networks::Login(Networks::Type::Facebook).IsResolved());
  EXPECT_EQ(ErrorOf(Networks::Login(Networks::Type::None)), "Unknown social network");
  // Of the four attempts only the one with an id reached the listener; the cancelled, the
  // anonymous and the unknown one raised nothing.
  EXPECT_EQ(logins, std::vector<std::string>{"7"});
}

TEST_F(SocialNetworksTest, RemembersANameUntilAskedAnew) {
  FakeSocialProvider& provider = FakeSocialProvider::Install(Networks::Type::Facebook);
  EXPECT_EQ(ErrorOf(Networks::Facebook::GetUserName("7")), "Facebook not logged in");
  provider.isSignedIn = true;
  // Signed in, but the answer holds no name yet. This failure is the result that gets remembered
  // for user 7.
  EXPECT_EQ(ErrorOf(Networks::Facebook::GetUserName("7")), "Cannot get user name");

  provider.answer.data.Set("name", "Kim");
  // The provider could give the name now, yet the remembered failure is returned. Only the call
  // with true asks again and gets it.
  EXPECT_TRUE(Networks::Facebook::GetUserName("7").IsRejected());
  EXPECT_TRUE(Networks::Facebook::GetUserName("7", true).IsResolved());
  // Four calls, two requests: the call while signed out and the one answered from memory sent
  // nothing.
  EXPECT_EQ(provider.requests, std::vector<std::string>(2, "7?fields=name"));
}

// The two vendor logins give different user ids, "quick" and "first", so the id that comes out
// shows which of them was used.
TEST_F(SocialNetworksTest, TakesTheVendorStepThatTheStoredUserNeeds) {
  struct Vendor : AppleAuthManager {
    void Update() override {}
    void SetCredentialsRevokedCallback(std::function<void()>) override {}
    Promise<CredentialState> GetCredentialState(const std::string&) override {
      return Promise<CredentialState>::Resolved(state);
    }
    Promise<Credential> QuickLogin() override {
      return Promise<Credential>::Resolved(Credential{"quick", "mail"});
    }
    Promise<Credential> LoginWithAppleId(int) override {
      return Promise<Credential>::Resolved(Credential{"first", "mail"});
    }
    CredentialState state = {};
  };
  const auto vendor = std::make_shared<Vendor>();
  Networks::AppleSignIn::SetManager(vendor);

  using enum AppleAuthManager::CredentialState;
  // The rows run in order on the same saves. NotFound leads to the full login, which stores
  // "first" and its mail; Authorized then still yields "first"; Revoked goes through the quick
  // login and leaves the stored email empty, although that credential carries one.
  for (const auto& [state, user, email] :
       {std::tuple{NotFound, "first", "mail"}, {Authorized, "first", "mail"}, {Revoked, "quick", ""}}) {
    vendor->state = state;
    // CheckStatus settles the promise it is handed, and the handler below reads the result from
    // this same object.
    const Promise<Networks::Identity> login;
    Networks::AppleSignIn::CheckStatus(login);
    std::string signedIn;
    login.Then([&](const Networks::Identity& identity) { signedIn = *identity.id; });
    EXPECT_EQ(signedIn, user);
    EXPECT_EQ(LocalSaves::Saves().appleSignInData.email, email);
  }
}

}  // namespace
}  // namespace zr
