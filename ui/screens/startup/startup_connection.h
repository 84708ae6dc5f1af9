/*
 * Declares a singleton that stands behind two interfaces: StartupServer for the connection and the
 * account, PlayerConsent for the player's age. Its answers come from the running services at the
 * time of the call. It keeps no copy of them, so callers ask again when something may have
 * changed.
 */
#pragma once

#include "foundation/startup/singletons.h"
#include "foundation/upward/player_consent.h"
#include "ui/screens/startup/startup_server.h"

namespace zr {

// Answers the start-up scenes with the game's real connection and profile, unless the network is switched off.
class StartupConnection : public SingletonDontdestroy<StartupConnection>,
                          public StartupServer,
                          public PlayerConsent {
 public:
  bool HasProfile() const override;
  bool IsSavingToServerAllowed() const override;
  bool IsSyncInProgress() const override;
  void Connect() override;
  void Disconnect() override;
  bool IsAuth() const override;
  bool IsAuthInProgress() const override;
  bool IsWaitingForConnection() const override;
  bool IsFirstConnection() const override;
  bool IsReconnectDisabled() const override;
  // onResult carries no result: ask IsUnderMaintenance once it has been called.
  void CheckMaintenance(std::function<void()> onResult) override;
  bool IsUnderMaintenance() const override;
  bool WasEraseRequested() const override;
  void ResetAccount() override;
  void SignInToShopNetwork(std::function<void(SocialIdentity)> onSuccess, OnFail onFail) override;
  void BindSocialNetwork(const SocialIdentity& identity, std::function<void(bool otherAccount)> onReply,
                         OnFail onFail) override;

  bool IsAgeChecked() const override;
  bool IsChild() const override;

  // Offers the object to the start-up scenes and begins to relay login results, both only with the
  // network on.
  void LateInit() override;

 private:
  Routine AskForMaintenance(std::function<void()> onResult);
};

}  // namespace zr
