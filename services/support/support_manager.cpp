/*
 * Init installs the SDK and sets _isInstalled, the flag that every other call to the SDK depends
 * on. ReloginIfNeeded then compares the profile's tag with the one last logged in and replaces the
 * session when they differ. In the other direction, the SDK's notifications keep the unread flag
 * that HasUnreadMessages reports.
 */
#include "services/support/support_manager.h"

#include "foundation/text/text.h"
#include "platform/core/log.h"
#include "server/profile/profile.h"
#include "services/support/support_sdk.h"
#include "services/upward/progress_facts.h"

namespace zr {

void SupportManager::Init() {
  SingletonDontdestroy::Init();
  // Offered before the early return, so others can call Logout through SupportSession even when
  // nothing gets installed; it then does nothing.
  Upward<SupportSession>::Offer(this);
  SupportSdk& sdk = Outside<SupportSdk>::Get();
  if (!sdk.SupportsPlatform() || Profile::IsChild()) return;
  sdk.Install(Trim(apiKey), Trim(domainName), Trim(appId),
              Json::Object{{"enableInAppNotification", "yes"},
                           {"enableDefaultFallbackLanguage", "yes"},
                           {"disableEntryExitAnimations", "no"},
                           {"enableInboxPolling", "no"},
                           {"enableLogging", "yes"},
                           {"enableAutomaticThemeSwitching", "yes"},
                           {"disableErrorReporting", "no"},
                           {"screenOrientation", -1}});
  sdk.onSessionEnded.Add(this, [this] { _hasUnreadMessages = false; });
  sdk.onUnreadCount.Add(this, &SupportManager::OnUnreadCount);
  _isInstalled = true;
}

void SupportManager::ShowFAQs() {
  if (!IsAvailable()) return;
  Outside<SupportSdk>::Get().ShowFAQs();
  // Opening the FAQs counts as having seen the answers, until the SDK reports a new count.
  Instance()->_hasUnreadMessages = false;
}

void SupportManager::ReloginIfNeeded() {
  if (!IsAvailable() || Profile::IsChild()) return;
  if (!Profile::Instance()) return LogInfo("SupportManager: there is no profile to log in with");
  SupportManager& self = *Instance();
  const std::string& tag = Profile::Instance()->profile.playerTag;
  // With tag "A" logged in, a second call for "A" ends here, while a change to "B" goes on to log
  // out and in again.
  if (!self._loggedInUserId.empty() && self._loggedInUserId == tag) return;
  self.Logout();
  self._loggedInUserId = tag;
  Outside<SupportSdk>::Get().Login(tag, Upward<ProgressFacts>::Get().PlayerNameForUI());
}

void SupportManager::Logout() {
  if (_isInstalled) Outside<SupportSdk>::Get().Logout();
}

void SupportManager::OnUnreadCount(const std::string& count) {
  // Text that is no number leaves the flag as it was: after "3" it stays true through "many" and
  // falls only with "0".
  if (const std::optional<int32_t> number = ParseInt(count))
    _hasUnreadMessages = *number > 0;
  else
    LogInfo("SupportManager: '{0}' is no count of messages", count);
}

void SupportManager::OnDestroyed() {
  // The session ends before the SDK hears of the quit, and the base class is torn down last.
  Logout();
  if (_isInstalled) Outside<SupportSdk>::Get().OnApplicationQuit();
  SingletonDontdestroy::OnDestroyed();
}

void SupportManager::Describe(FieldTable& table) {
  table.Field("apiKey", &SupportManager::apiKey)
      .Field("domainName", &SupportManager::domainName)
      .Field("appId", &SupportManager::appId);
}
template struct Registered<SupportManager>;

}  // namespace zr
