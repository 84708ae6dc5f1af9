#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "schema/enumerations/common.h"
#include "schema/types/ads.h"
#include "services/ads/ad_network.h"

namespace zr {

// The one way to a rewarded video. It tells how many views are left, asks for the consent, has the ad network show the
// video, and keeps the player waiting while the feature fetches the reward from the game server. Without the component
// no ad reward can be had, and a play ends at once without a video.
class AdsManager : public SingletonDontdestroy<AdsManager> {
 public:
  // clang-format off
  // The members' names are what the ad network and analytics get.
  enum class Placement {
    None, LootboxReward, LootboxUnlock, Tickets, TrophyRestore, SpecialEventCurrency, LevelUp, EventResult,
    CampaignResult, DailyEventResult, WeeklyEventResult, MainScreen, DailyDeals, DailyTaskSeasonAd, DailyTaskNutAd,
    TicketsOnResult, TrialTaskSeasonAd, ShopSkinsRefresh, MaterialBox,
  };
  // The uses whose views the game server counts in intervals.
  enum class ShowFor {
    TrophiesInsurance, Tickets, LootboxSpeedup, DailyTaskSeason, DailyTaskNut, TrialTaskSeason, MaterialBox,
  };
  // clang-format on
  using AdVideoResult = zr::AdVideoResult;
  using OnAdShown = std::function<void(const AdVideoResult&)>;
  // Ends the wait for the reward. With an error, the step that fetches the reward runs again while there is time.
  using Done = std::function<void(const std::exception* error)>;
  using OnAdSuccessShown = std::function<void(Done)>;
  using Items = std::vector<std::string>;
  using OnAdSuccessClaimed = std::function<void(const Items& rewards, const Items& bonusRewards, Done)>;

  static constexpr float maxLoadTimeoutSec = 20;
  static constexpr float maxHandleAdSuccessShownTimeoutSec = 15;

  static inline Notification<const std::string& /*placement*/, std::optional<schema::UniqueEvent>,
                             const std::string& /*source*/>
      onVideoAdStart;
  static inline Notification<const AdVideoResult&> onVideoAdEnd;

  // --- playing ---
  static void PlayAd(Placement placement, OnAdShown onAdShown, OnAdSuccessShown onAdSuccessShown,
                     std::optional<schema::UniqueEvent> uniqueEvent = {}, std::string source = {});
  // Does nothing unless the reward can be had now.
  static void PlayAdAndClaimRewards(schema::AdsType type, OnAdShown onAdShown,
                                    OnAdSuccessClaimed onAdSuccessClaimed);
  static void ShowErrorPopup();

  // --- the rewards that the manager claims itself ---
  struct Progress {
    int elapsed = 0, needed = 1;  // seconds on the way to the next reward
    int claims = 0, allowed = 1;  // today
    bool operator==(const Progress&) const = default;
  };
  static schema::TAdsInfo GetAdInfo(schema::AdsType type);
  static std::shared_ptr<schema::TAdsSettings> GetAdsSettings(schema::AdsType type);  // may be null
  static bool CanGetAdReward(schema::AdsType type, bool checkTime);
  static Progress GetProgressForNextTimeAdRewards(schema::AdsType type);
  static std::pair<std::string, std::string> GetAdReward(schema::AdsType type);  // reward and bonus reward
  static std::string GetWatchAdTimerText(schema::AdsType type);
  void SetAdsStatus(std::vector<std::shared_ptr<schema::TAdsInfo>> status) { _adsStatus = std::move(status); }

  // --- the counted uses ---
  static int GetAttemptsLimit(ShowFor use);
  static int GetAttempts(ShowFor use);
  static int GetRemainingAttempts(ShowFor use);
  static int TimeToAdsRefresh(ShowFor use);  // seconds; 0 when the interval has passed
  static std::string GetWatchAdTimerText(ShowFor use);
  static std::string GetWatchAdTimerText(float seconds);

  // --- start-up and consent ---
  static void TryRequestAllConsentOnAppStart(std::function<void()> onComplete);
  static void TryRequestGdprRelatedConsent(std::function<void()> onSuccess, std::function<void()> onFail);
  static void OpenGdprRelatedConsentPopup(std::function<void()> onSuccess = {},
                                          std::function<void()> onFail = {});
  static void InitializeAdNetwork();
  static bool TestMode() { return !Instance(); }

  void Init() override;
  void OnStep() override;
  static void Describe(FieldTable& table);

 private:
  struct RewardWait;
  static constexpr float retryDelaySeconds = 1;

  static Ref<IAdNetwork> AdNetwork();  // a component beside this one
  void UpdateAdsStatus();
  void HandlePlayAdResult(const std::string& placement, const AdVideoResult& result,
                          const OnAdShown& onAdShown, const OnAdSuccessShown& onAdSuccessShown);
  void InvokeOnAdSuccessShown(const std::shared_ptr<RewardWait>& wait);
  Routine RetryLater(std::shared_ptr<RewardWait> wait);
  Routine TimeOut(std::shared_ptr<RewardWait> wait);
  void ClaimAdRewards(schema::AdsType type, const OnAdSuccessClaimed& onClaimed, const Done& done);

  std::string _adErrorMsg = "Ads aren't available at the moment. Please try later.";
  std::string _watchAdBtnTimerText = "{0}";  // a localisation key; {0} is the time

  std::vector<std::shared_ptr<schema::TAdsInfo>> _adsStatus;
  int _nextUpdateAdsStatus = 0;  // Unix seconds; 0: no refresh is due
};

}  // namespace zr
