/*
 * Plays a social network without any connection: Install registers a new provider and returns a
 * reference, through which a test sets the answer and reads the recorded requests. Each promise is
 * already resolved when it is returned, so nothing here waits.
 */
#pragma once

#include "services/social/social_network_manager.h"

namespace zr {

// A social network with one user, who agrees to every sign-in.
struct FakeSocialProvider : SocialProvider {
  static FakeSocialProvider& Install(schema::TSocialNetworkType type) {
    const auto provider = std::make_shared<FakeSocialProvider>();
    SocialNetworkManager::SetProvider(type, provider);
    return *provider;
  }

  Promise<> Init() override { return Promise<>::Resolved(); }
  bool IsSignedIn() const override { return isSignedIn; }
  std::string UserId() const override { return userId; }
  std::string UserName() const override { return "Sam"; }
  void SignOut() override { isSignedIn = false; }

  Promise<Result> SignIn(const std::vector<std::string>&) override {
    // An answer with an error or a cancellation leaves the user signed out, even one who was
    // signed in before.
    isSignedIn = answer.error.empty() && !answer.cancelled;
    return Promise<Result>::Resolved(answer);
  }
  Promise<Result> Get(const std::string& request) override {
    requests.push_back(request);
    return Promise<Result>::Resolved(answer);
  }

  bool isSignedIn = false;
  std::string userId = "me";
  Result answer;  // to everything
  std::vector<std::string> requests;
};

}  // namespace zr
