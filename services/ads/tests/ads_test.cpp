/*
 * Tests the path of a rewarded video from consent to reward, with an SDK that shows nothing by
 * itself. The tests raise the SDK's callbacks by hand and let time pass, then compare the results
 * given to the caller with the log and the analytics events sent.
 */
#include "foundation/containers/lists.h"
#include "platform/sound/audio_engine.h"
#include "platform/sound/sound_bank.h"
#include "schema/types/common.h"
#include "server/facade/network_service_manager.h"
#include "services/ads/ad_mediation_sdk.h"
#include "services/ads/ads_consent_service.h"
#include "services/ads/ads_manager.h"
#include "services/upward/ads_consent_popup.h"
#include "sound/sound_manager.h"
#include "testing/analytics_test.h"

namespace zr {
namespace {

// An ad network whose videos do what the test says.
struct ScriptedAdSdk : AdMediationSdk::Local {
  // With this an adult outside the US has a question to answer too.
  bool UsesPlayerData() const override { return true; }
  void LoadRewardedAd(const std::string& adUnit) override {
    if (!failsToLoad) return Local::LoadRewardedAd(adUnit);
    // Fails inside the call, which also covers an answer that comes before LoadRewardedAd returns.
    onLoadFailed.SafetyInvoke(204);
  }
  // Only records the placement. The video stays open until the test raises a callback.
  void ShowRewardedAd(const std::string&, const std::string& placement) override {
    shown.push_back(placement);
  }
  void SetIsAgeRestrictedUser(bool value) override { flags += Format("restricted={0} ", value); }
  void SetHasUserConsent(bool value) override { flags += Format("consent={0} ", value); }
  void SetDoNotSell(bool value) override { flags += Format("doNotSell={0} ", value); }
  bool failsToLoad = false;
  std::vector<std::string> shown;
  // The privacy calls in the order they came, as text.
  std::string flags;
};

class AdsTest : public AnalyticsTest {
 protected:
  void StartAsAdult() {
    AnalyticsTest::StartAsAdult();
    // With the consent given, Play reaches the SDK without a popup.
    Profile::Client().gdprConsent = schema::TBoolWithNone::True;
  }
  void Play(AdsManager::OnAdSuccessShown fetchReward = {}) {
    AdsManager::PlayAd(
        AdsManager::Placement::DailyDeals,
        [this](const AdVideoResult& result) {
          // Keeps one entry for each result, so a video that ended twice would show up as an extra
          // one.
          results.push_back(result.isOk ? "ok" : result.isCanceled ? "cancelled" : result.errorMessage);
        },
        std::move(fetchReward));
  }
  ScriptedAdSdk& sdk = Outside<AdMediationSdk>::Install<ScriptedAdSdk>();
  std::vector<std::string> results;
};

TEST_F(AdsTest, EndsEachVideoOnceAndMutesTheGameUntilItIsHidden) {
  AudioEngine::Initialize(std::make_shared<SoundProject>(), {});
  // A child needs no consent answer, and its placements get the "_child" suffix.
  StartAs(schema::TAccountType::Child);
  Play();
  sdk.onReceivedReward.SafetyInvoke();
  // The reward has ended the request, but the video still covers the game.
  EXPECT_TRUE(SoundManager::IsMute());
  sdk.onHidden.SafetyInvoke();
  EXPECT_FALSE(SoundManager::IsMute());
  Play();
  // Hidden without a reward, which makes it a cancelled video.
  sdk.onHidden.SafetyInvoke();
  Play();
  sdk.onFailedToDisplay.SafetyInvoke(7);

  EXPECT_EQ(Join(results, "|"), "ok|cancelled|Failed to display with error code: 7");
  EXPECT_EQ(log.Take("Failed to display"), 1);
  EXPECT_EQ(sdk.shown.at(0), "DailyDeals_child");
  EXPECT_EQ(All("ad_end", "status"), R"(["Completed","Canceled","Failed"])");
  EXPECT_EQ(SentEvents("ad_start").size(), 3u);
}

TEST_F(AdsTest, RefusesASecondVideoAndStillReportsTheFirst) {
  StartAsAdult();
  Play();
  Play();
  sdk.onReceivedReward.SafetyInvoke();
  // The refusal comes first, because the second request fails while the first video is still
  // running.
  EXPECT_EQ(Join(results, "|"), "Can`t play, already playing!|ok");
  EXPECT_EQ(log.Take("already playing"), 1);
  // The refused request takes its own pending event, not the one of the running video.
  EXPECT_EQ(All("ad_end", "status"), R"(["Failed","Completed"])");
}

TEST_F(AdsTest, LoadsAgainAfterGrowingDelaysAndGivesUpOnAVideoThatDoesNotCome) {
  sdk.failsToLoad = true;
  log.Allow("Rewarded load failed with error code: 204");
  StartAsAdult();
  Play();
  // Just under the 20 seconds that a request waits for a video.
  PassSeconds(19.5);
  EXPECT_TRUE(results.empty());
  // The loads fail at about 0, 2, 6, 14, 30 and 62 seconds, so the sixth failure falls within
  // these 69.5 seconds and the seventh doesn't.
  PassSeconds(50);
  EXPECT_EQ(results.size(), 1u);
  EXPECT_EQ(log.Take("Rewarded ad not ready by timeout!"), 1);
  for (const auto& [attempt, delay] : {std::pair{1, 2}, {2, 4}, {3, 8}, {5, 32}, {6, 32}})
    EXPECT_EQ(log.Count(Format("Retrying attempt {0} in {1} s...", attempt, delay)), 1) << attempt;

  Play();
  // The lost connection ends the waiting request as cancelled, long before its time-out.
  NetworkServiceManager::Instance()->DisconnectAndShowReconnectWindow();
  EXPECT_TRUE(FramesUntil([&] { return results.size() == 2; }, 1));
  EXPECT_EQ(results.back(), "cancelled");
}

TEST_F(AdsTest, RetriesAFailingRewardStepOnADelayUntilTheTimeIsUp) {
  StartAsAdult();
  int tries = 0;
  Play([&](AdsManager::Done done) {
    tries++;
    const std::runtime_error error("no connection");
    // Reports the error inside the call, where a retry without a delay would recurse without end.
    done(&error);
  });
  sdk.onReceivedReward.SafetyInvoke();
  EXPECT_EQ(tries, 1);
  PassSeconds(20);
  // One try at once and then about one a second for 15 seconds make 16 at most. The lower bound
  // leaves room for frame times.
  EXPECT_TRUE(tries > 5 && tries <= 16) << tries;
  EXPECT_EQ(log.Take("failed by exception. Retry..."), tries);
  EXPECT_EQ(log.Take("timeout HandlePlayAdSuccessResult"), 1);
}

TEST_F(AdsTest, AsksAnAdultForConsentOnceAndAChildNever) {
  // Stores a refusal but reports that a choice was made, as closing without a choice would be a
  // different case.
  struct Refusing : Living, AdsConsentPopup {
    void Open(std::function<void(bool)> onComplete) override {
      opened++;
      Profile::Client().gdprConsent = schema::TBoolWithNone::False;
      onComplete(true);
    }
    int opened = 0;
  } popup;
  // The base's version, because the fixture's own would already give the consent.
  AnalyticsTest::StartAsAdult();
  // The real popup's opener.
  Destroy(Ref<Component>(dynamic_cast<Component*>(&Upward<AdsConsentPopup>::Get())));
  Frames(1);
  Upward<AdsConsentPopup>::Offer(&popup);
  auto start = [] { AdsManager::TryRequestAllConsentOnAppStart([] {}); };
  Profile::Client().country = schema::TCountry{.isoCode = "DE"};
  // Outside the US the start doesn't ask, even though the ads use the player's data.
  start();
  EXPECT_EQ(AdsConsentService::USPrivacyString(), "1---");
  Profile::Client().country = schema::TCountry{.isoCode = "US"};
  Profile::Server().accountType = schema::TAccountType::Child;
  start();
  EXPECT_EQ(popup.opened, 0);

  Profile::Server().accountType = schema::TAccountType::Adult;
  // Drops the flags sent so far, so that only those after the answer are compared.
  sdk.flags.clear();
  start();
  Play();
  // The video finds the answer in the profile and doesn't ask again.
  EXPECT_EQ(popup.opened, 1);
  EXPECT_EQ(sdk.flags, "consent=False doNotSell=True ");
  EXPECT_EQ(AdsConsentService::USPrivacyString(), "1YYN");
  // A refusal doesn't keep the video from being shown.
  EXPECT_EQ(sdk.shown.size(), 1u);
}

TEST_F(AdsTest, CountsCooldownsClaimsAndAttempts) {
  StartAsAdult();
  constexpr schema::AdsType garage = schema::AdsType::Garage;
  // A fixed hour makes the seconds of the day predictable and keeps the claims below within today.
  UnbiasedTime::SetServerTime(StartOfDay(UnbiasedTime::Now()) + std::chrono::hours(18));
  const int now = UnbiasedTime::ToUnixSeconds();
  Configuration().adsSettings =
      Records<schema::TAdsSettings>({{.type = garage, .cooldownMinutes = 30, .count = 2, .active = true}});
  // Sets the status as a server answer would, then tells whether a reward can be had now.
  auto claimed = [&](int claims, int secondsAgo) {
    AdsManager::Instance()->SetAdsStatus(Records<schema::TAdsInfo>(
        {{.type = garage, .lastClaimAt = now - secondsAgo, .claimsCount = claims}}));
    return AdsManager::CanGetAdReward(garage, true);
  };
  // The cooldown of 30 minutes is 1800 seconds: 1801 are enough, while 1799 leave one second to
  // wait.
  EXPECT_TRUE(claimed(1, 1801));
  EXPECT_FALSE(claimed(1, 1799));
  EXPECT_EQ(AdsManager::GetWatchAdTimerText(garage), "Next in 00:00:01");
  // Both claims of the day are used, so the long-past cooldown doesn't help.
  EXPECT_FALSE(claimed(2, 9999));
  // With no claims left the progress runs towards the next day, out of 86400 seconds.
  EXPECT_EQ(AdsManager::GetProgressForNextTimeAdRewards(garage), (AdsManager::Progress{64801, 86400, 2, 2}));
  // A type without settings gets the default progress.
  EXPECT_EQ(AdsManager::GetProgressForNextTimeAdRewards(schema::AdsType::ShopSkins), AdsManager::Progress());

  Configuration().adsRewardsSettings = schema::TAdsRewardsSettings{
      .commonTicketsRestoreAttempts = 3, .ticketsRestoreIntervalRefreshSeconds = 100};
  struct Case {
    int used, secondsAgo, attempts, remaining, refresh;
  };
  // At 40 of 100 seconds, 2 of 3 attempts are used and 60 seconds remain. After 200 seconds the
  // interval is over and all 3 are available again. The used count then reads 0 if the limit had
  // been reached, but stays 2 if it hadn't.
  for (const Case& c : {Case{2, 40, 2, 1, 60}, Case{3, 200, 0, 3, 0}, Case{2, 200, 2, 3, 0}}) {
    Profile::Server().adsRewards = schema::TAdsRewards{.ticketsRestoreAttempts = c.used,
                                                       .ticketsRestoreIntervalStart = now - c.secondsAgo};
    constexpr auto use = AdsManager::ShowFor::Tickets;
    EXPECT_EQ(std::tuple(AdsManager::GetAttempts(use), AdsManager::GetRemainingAttempts(use),
                         AdsManager::TimeToAdsRefresh(use)),
              std::tuple(c.attempts, c.remaining, c.refresh));
  }
}

}  // namespace
}  // namespace zr
