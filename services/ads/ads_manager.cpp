/*
 * Plays rewarded videos, sees their rewards through and keeps the ad status up to date. A play
 * passes the consent request, the ad network and the result handler in turn. A video watched up to
 * its reward then opens a wait, which ends when the reward step reports success or when the time
 * runs out. Claiming from the game server is one such reward step and reports through the same
 * Done callback.
 */
#include "services/ads/ads_manager.h"

#include "foundation/upward/game_server_link.h"
#include "platform/core/log.h"
#include "schema/types/ads_calls.h"
#include "server/calls/account_calls.h"
#include "server/profile/profile.h"
#include "services/ads/ads_consent_service.h"
#include "services/events/economy/analytic_event_income.h"
#include "services/upward/ad_screens.h"

namespace zr {

// The time between a watched video and its reward. Each video has its own, so that a late answer can't end the next one.
struct AdsManager::RewardWait {
  std::string placement;
  // Runs again after each error, so it must bear being called several times for one video.
  OnAdSuccessShown fetchReward;
  bool isOver = false;

  // Callers check isOver first, because a second End could hide the wait popup of a later video.
  void End() {
    isOver = true;
    Upward<AdScreens>::Get().HideWaitPopup();
  }
};

void AdsManager::Init() {
  SingletonDontdestroy::Init();
  // Another device may have claimed rewards of the account, and another account has its own.
  GameServerLink::onSyncSuccess.Add(this, &AdsManager::UpdateAdsStatus);
}

// --- start-up and consent ---

Ref<IAdNetwork> AdsManager::AdNetwork() { return Instance() ? Instance()->Get<IAdNetwork>() : nullptr; }

void AdsManager::TryRequestAllConsentOnAppStart(std::function<void()> onComplete) {
  // Without an ad network onComplete is called unchecked, so it must not be empty.
  if (!AdNetwork()) return onComplete();
  AdsConsentService::TryRequestAllConsentOnAppStart(AdNetwork(), onComplete);
}

// The network may be null here. The consent service then still asks, but passes no flags on.
void AdsManager::TryRequestGdprRelatedConsent(std::function<void()> onSuccess, std::function<void()> onFail) {
  AdsConsentService::TryRequestGdprRelatedConsent(AdNetwork(), onSuccess, onFail);
}

void AdsManager::OpenGdprRelatedConsentPopup(std::function<void()> onSuccess, std::function<void()> onFail) {
  AdsConsentService::OpenGdprRelatedConsentPopup(AdNetwork(), onSuccess, onFail);
}

void AdsManager::InitializeAdNetwork() {
  if (!AdNetwork()) return;
  LogInfo("AdsManager: Init Ad Network");
  // The privacy flags go first, so that the network has them when it starts.
  AdsConsentService::TrySetPrivacy(*AdNetwork());
  AdNetwork()->Initialize();
}

void AdsManager::UpdateAdsStatus() {
  server::GetAdsInfo({}).OnResult(
      this, [this](const schema::TGetAdsInfoResponse& reply) { SetAdsStatus(reply.adsInfoList); });
  // Set without waiting for the answer, otherwise OnStep would send a new request at every step
  // until it came.
  _nextUpdateAdsStatus = ToUnixTimestamp(EndOfDay(UnbiasedTime::Now()));
}

void AdsManager::OnStep() {
  // Zero means that no status was requested yet, so the first request is left to the sync with the
  // game server.
  if (_nextUpdateAdsStatus >= 1 && _nextUpdateAdsStatus < UnbiasedTime::ToUnixSeconds()) UpdateAdsStatus();
}

// --- playing ---

void AdsManager::PlayAd(Placement placement, OnAdShown onAdShown, OnAdSuccessShown onAdSuccessShown,
                        std::optional<schema::UniqueEvent> uniqueEvent, std::string source) {
  // The empty result tells the caller that no video was attempted. No start or end is raised for
  // it.
  if (!AdNetwork()) return onAdShown ? onAdShown({}) : void();
  const std::string name = ToText(placement) + (Profile::IsChild() ? "_child" : "");
  LogInfo("AdsManager: Try PlayAd for placement = {0}", name);

  // The manager is looked up again when the result comes, as it may be gone by then.
  auto handleResult = [=](const AdVideoResult& result) {
    if (Instance()) Instance()->HandlePlayAdResult(name, result, onAdShown, onAdSuccessShown);
  };
  auto hideWaitPopup = [] { Upward<AdScreens>::Get().HideWaitPopup(); };
  // The start is raised before the network is asked, so a request that is refused at once still
  // has both a start and an end for analytics.
  auto play = [=] {
    onVideoAdStart.SafetyInvoke(name, uniqueEvent, source);
    Upward<AdScreens>::Get().OpenWaitPopup(false);
    AdNetwork()->TryShowRewardedAd(name, hideWaitPopup, [=](const AdVideoResult& result) {
      // Must come before handleResult, which may open the wait popup again for the reward. In the
      // other order that second popup would be closed at once.
      hideWaitPopup();
      handleResult(result);
      onVideoAdEnd.SafetyInvoke(result);
    });
  };
  // Without consent the result has no flag set: onAdShown is told, but there is no reward, no
  // error message and no start or end event.
  TryRequestGdprRelatedConsent(play, [=] { handleResult({}); });
}

void AdsManager::HandlePlayAdResult(const std::string& placement, const AdVideoResult& result,
                                    const OnAdShown& onAdShown, const OnAdSuccessShown& onAdSuccessShown) {
  LogInfo("AdsManager: HandlePlayAdResult for placementId = {0}", placement);
  if (onAdShown) onAdShown(result);
  if (result.isOk) {
    LogInfo("AdsManager: HandlePlayAdSuccessResult for placement = {0}", placement);
    if (!onAdSuccessShown) return;
    const auto wait = std::make_shared<RewardWait>(placement, onAdSuccessShown);
    Upward<AdScreens>::Get().OpenWaitPopup(false);
    // The clock starts before the reward step, so the wait also ends if that step never calls
    // back.
    StartRoutine(TimeOut(wait));
    InvokeOnAdSuccessShown(wait);
  } else if (result.isFailed) {
    LogWarning("AdsManager: HandlePlayAdResult for placementId = {0} failed -> {1}", placement,
               result.errorMessage);
    ShowErrorPopup();
  }
}

void AdsManager::InvokeOnAdSuccessShown(const std::shared_ptr<RewardWait>& wait) {
  // The callback shares the wait, not the manager, so an answer after the time-out or after the
  // manager's end is only logged.
  wait->fetchReward([wait](const std::exception* error) {
    if (wait->isOver || !Instance())
      return LogWarning(
          "AdsManager: InvokeOnAdSuccessShown for placement = {0} can`t process -> unexpectable",
          wait->placement);
    if (error) {
      LogError("AdsManager: InvokeOnAdSuccessShown for placementId = {0} failed by exception. Retry...",
               wait->placement);
      Instance()->StartRoutine(Instance()->RetryLater(wait));
    } else {
      LogInfo("AdsManager: InvokeOnAdSuccessShown for placementId = {0} processed", wait->placement);
      wait->End();
    }
  });
}

// A step that fails inside the call would otherwise be repeated without end.
Routine AdsManager::RetryLater(std::shared_ptr<RewardWait> wait) {
  co_await RealSeconds(retryDelaySeconds);
  // The time may have run out during the delay, and a fetch after that would bring a reward nobody
  // waits for.
  if (!wait->isOver) InvokeOnAdSuccessShown(wait);
}

// In real time, because the wait popup blocks the player also while the game's time stands still.
Routine AdsManager::TimeOut(std::shared_ptr<RewardWait> wait) {
  co_await RealSeconds(maxHandleAdSuccessShownTimeoutSec);
  if (wait->isOver) co_return;
  LogError("AdsManager: PlayAd for placement = {0} failed -> timeout HandlePlayAdSuccessResult",
           wait->placement);
  wait->End();
  ShowErrorPopup();
}

void AdsManager::ShowErrorPopup() {
  if (Instance()) Upward<AdScreens>::Get().OpenMessageBox(Instance()->_adErrorMsg);
}

// --- claiming ---

void AdsManager::PlayAdAndClaimRewards(schema::AdsType type, OnAdShown onAdShown,
                                       OnAdSuccessClaimed onAdSuccessClaimed) {
  // Checked before the video, so that nobody watches one for a reward that is used up or still
  // cooling down.
  if (!CanGetAdReward(type, true)) return;
  if (type != schema::AdsType::Garage && type != schema::AdsType::ShopSkins)
    return LogError("AdsManager: ClaimAdRewards: Can't claim ad '{0}' reward!", type);
  PlayAd(type == schema::AdsType::Garage ? Placement::MainScreen : Placement::ShopSkinsRefresh, onAdShown,
         [=](Done done) { Instance()->ClaimAdRewards(type, onAdSuccessClaimed, done); });
}

void AdsManager::ClaimAdRewards(schema::AdsType type, const OnAdSuccessClaimed& onClaimed, const Done& done) {
  AnalyticEventIncome::BeforeIncome();
  server::ClaimAdsRewards({.type = type})
      .OnResult(this,
                [=, this](const schema::TClaimAdsRewardsResponse& reply) {
                  // Taken over before the code is checked, so a refused claim also brings the
                  // counts up to date.
                  SetAdsStatus(reply.adsInfoList);
                  // A refusal by the game server is final. Reporting it without an error closes
                  // the wait popup and prevents a retry, and onClaimed isn't called.
                  if (reply.code != schema::TClaimAdsRewardsResponseCode::ok) return done(nullptr);
                  if (type == schema::AdsType::Garage) {
                    Items gained = reply.rewards;
                    gained.insert(gained.end(), reply.bonusRewards.begin(), reply.bonusRewards.end());
                    AnalyticEventIncome::LogOnReward(AnalyticEventIncome::SourceType::Ad_Reward,
                                                     ToText(Placement::MainScreen), gained);
                  }
                  // onClaimed takes over done and has to call it, or the player waits until the
                  // time-out and sees the error message.
                  onClaimed(reply.rewards, reply.bonusRewards, done);
                })
      .OnError(this, [done](const std::exception& error) { done(&error); });
}

void AdsManager::Describe(FieldTable& table) {
  table.Field("adErrorMsg", &AdsManager::_adErrorMsg)
      .Field("watchAdBtnTimerText", &AdsManager::_watchAdBtnTimerText);
}
template struct Registered<AdsManager>;

}  // namespace zr
