/*
 * Passes the questions and commands of the start-up scenes on to NetworkServiceManager, Profile
 * and the social login. LateInit offers the object under both interfaces and relays the login's
 * outcome to the static notifications of StartupServer, turning a refusal into an AuthFailure.
 * Replies that take time come back through callbacks, with exceptions reduced to their text.
 */
#include "ui/screens/startup/startup_connection.h"

#include "foundation/settings/network_settings.h"
#include "schema/types/account.h"
#include "server/calls/account_calls.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "server/upward/social_login.h"

namespace zr {

template struct Registered<StartupConnection>;

namespace {

NetworkServiceManager& Network() { return *NetworkServiceManager::Instance(); }

}  // namespace

void StartupConnection::LateInit() {
  SingletonDontdestroy::LateInit();
  // Nothing is offered without a network, so the defaults of StartupServer go on answering, and
  // neither notification is relayed.
  if (!NetworkSettings::Instance().network) return;
  Upward<StartupServer>::Offer(this);
  Upward<PlayerConsent>::Offer(this);
  Network().onAuthenticatedSuccess.Add(this, [] { onAuthenticatedSuccess.SafetyInvoke(); });
  Network().onAuthenticatedFail.Add(this, [](const schema::TRpcException* refusal) {
    AuthFailure failure;
    // A null refusal leaves the code empty; one with TECHNICAL_ERROR gives that code and the
    // server's text.
    if (refusal) failure = {*refusal->errorCode, *refusal->errorMessage};
    onAuthenticatedFail.SafetyInvoke(failure);
  });
}

bool StartupConnection::HasProfile() const { return bool(Profile::Instance()); }
bool StartupConnection::IsSavingToServerAllowed() const { return ProfileSaveLoad::savingToServerAllowed; }
bool StartupConnection::IsSyncInProgress() const { return Network().SyncInProgress(); }
void StartupConnection::Connect() { Network().Connect(); }
void StartupConnection::Disconnect() { Network().Disconnect(false); }
bool StartupConnection::IsAuth() const { return Network().IsAuth(); }
bool StartupConnection::IsAuthInProgress() const { return Network().AuthInProgress(); }
bool StartupConnection::IsWaitingForConnection() const { return Network().IsWaitingForConnection(); }
bool StartupConnection::IsFirstConnection() const { return Network().IsFirstConnection(); }
bool StartupConnection::IsReconnectDisabled() const { return Network().DisableReconnect(); }
bool StartupConnection::IsUnderMaintenance() const { return Network().ServerIsUnderMaintenance(); }
bool StartupConnection::WasEraseRequested() const { return Profile::Client().eraseWasRequested; }

// Both questions about age need the server's part of the profile. Before it exists both answer
// false, so false from IsChild does not mean that the player is an adult.
bool StartupConnection::IsAgeChecked() const {
  return Profile::IsServerProfileExists() && Profile::IsAgeChecked();
}
bool StartupConnection::IsChild() const { return Profile::IsServerProfileExists() && Profile::IsChild(); }

void StartupConnection::CheckMaintenance(std::function<void()> onResult) {
  StartRoutine(AskForMaintenance(std::move(onResult)));
}

// The callback is taken by value so that it lives in the routine while the check is awaited; a
// reference could dangle by the time it is called.
Routine StartupConnection::AskForMaintenance(std::function<void()> onResult) {
  co_await Network().CheckMaintenance();
  onResult();
}

void StartupConnection::ResetAccount() {
  NetworkServiceManager::ResetConnectionStatus();
  // The connection status is reset even when there is no profile yet.
  if (Ref<Profile> profile = Profile::Instance()) profile->Reset();
}

void StartupConnection::SignInToShopNetwork(std::function<void(SocialIdentity)> onSuccess, OnFail onFail) {
  Upward<SocialLogin>::Get()
      .Login(schema::TSocialNetworkType::GooglePlay)
      .Then([onSuccess](const schema::TSocialNetwork& account) {
        onSuccess({account.type, account.id});
      })
      .Catch([onFail](const std::exception& error) { onFail(error.what()); });
}

void StartupConnection::BindSocialNetwork(const SocialIdentity& identity, std::function<void(bool)> onReply,
                                          OnFail onFail) {
  // onReply gets true when the reply names another account, false when otherAccount is empty.
  server::BindSocialNetwork(identity.type, identity.id)
      .OnResult([onReply](const schema::TSocNetBindResponse& reply) { onReply(bool(reply.otherAccount)); })
      .OnError([onFail](const std::exception& error) { onFail(error.what()); });
}

}  // namespace zr
