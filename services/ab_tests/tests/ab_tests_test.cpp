/*
 * Tests the choice of the active A/B test, the gating by split group, and how the start-up and the
 * push token depend on the backend suite. The fixture puts a SlowSuite in place, so a fetch ends
 * only when a test resolves it. That makes the state before and after a fetch visible separately.
 */
#include "schema/types/offers.h"
#include "schema/types/settings.h"
#include "services/ab_tests/ab_test_service.h"
#include "services/ab_tests/remote_ab_testing.h"
#include "services/backend/backend_suite.h"
#include "services/backend/messaging_manager.h"
#include "services/backend/remote_config.h"
#include "testing/analytics_test.h"

namespace zr {
namespace {

// A suite whose fetches take until the test answers them.
struct SlowSuite : BackendSuite::Local {
  Promise<DependencyStatus> CheckAndFixDependencies() override {
    return Promise<DependencyStatus>::Resolved(status);
  }
  // Each fetch starts a new promise and keeps it in the member, so that resolving the member
  // answers the latest caller.
  Promise<Fetch> FetchSettings() override { return fetch = {}; }
  TextValues AllSettings() const override { return settings; }
  DependencyStatus status = DependencyStatus::Available;
  Promise<Fetch> fetch;
  TextValues settings;
};

class ABTestsTest : public AnalyticsTest {
 protected:
  static std::vector<std::string> Audiences() {
    std::vector<std::string> audiences;
    // The list is returned right after this call, which works only because the callback runs
    // before the call ends. Each use also asks for a new fetch.
    RemoteABTesting::UpdateAndGetAudiences([&](const auto& known) { audiences = known; });
    return audiences;
  }
  // Installed with the fixture, thus before StartGame, so that a test can still change the status
  // that the start-up will meet.
  SlowSuite& suite = Outside<BackendSuite>::Install<SlowSuite>();
};

TEST_F(ABTestsTest, TakesTheFirstEnabledTestAndShowsOffersByGroup) {
  StartGame();
  Profile::Instance()->profile.id = schema::Bytes(16, 17);  // an odd last byte is group B
  const schema::TOffer forA{.testGroup = "A"}, forB{.testGroup = "B"};
  // Foo is enabled but unknown, so it is logged and passed over. The first Offers is disabled, so
  // Intro wins, although an enabled Offers follows.
  Configuration().aBTests = Records<schema::TABTest>({{.id = "Foo", .isEnabled = true},
                                                      {.id = "Offers", .isEnabled = false},
                                                      {.id = "Intro", .isEnabled = true},
                                                      {.id = "Offers", .isEnabled = true}});
  ABTestService::Init();
  EXPECT_EQ(log.Take("Undefined AB Test data index=0 id='Foo' !"), 1);
  EXPECT_EQ(ABTestService::GetActiveTest().GetGroupName(), "SkipIntro");
  // The player is in group B, but Intro is active, so offers are judged as for group A.
  EXPECT_TRUE(ABTestOffers::IsActiveOffer(forA) && !ABTestOffers::IsActiveOffer(forB));

  Configuration().aBTests = Records<schema::TABTest>({{.id = "Offers", .isEnabled = true}});
  ABTestService::Init();
  EXPECT_TRUE(!ABTestOffers::IsActiveOffer(forA) && ABTestOffers::IsActiveOffer(forB) &&
              ABTestOffers::IsActiveOffer({}));
}

TEST_F(ABTestsTest, HandsOutWhatEarlierFetchesBroughtAndGatesFeaturesByTheSplitGroup) {
  StartGame();
  using enum schema::FeatureTest;
  Configuration().splitTests =
      Records<schema::TSplitTest>({{.id = "base", .group = "Default", .features = {DailyVaziruru}},
                                   {.id = "all", .group = "Vip", .features = {All}}});
  const schema::TOfferStatus available{.state = schema::TOfferState::available};
  const schema::TOffer invest{.type = schema::TOfferType::grow_invest_pack};
  // Only group_vip is to become an audience: the prefix is matched without regard to case, GROUPX
  // has an empty value, and vip lacks the prefix.
  suite.settings = {{"group_vip", "1"}, {"GROUPX", ""}, {"vip", "1"}, {"SplitTestGroup", "Vip"}};

  EXPECT_TRUE(Audiences().empty());
  // The fetch is still open, so the group is Default, whose record has DailyVaziruru but not
  // GrowInvestPack.
  EXPECT_TRUE(RemoteABTesting::IsSplitFeatureActive(DailyVaziruru));
  EXPECT_TRUE(ABTestOffers::IsSkipBySplitTest(available, invest));
  EXPECT_FALSE(ABTestOffers::IsSkipBySplitTest({.state = schema::TOfferState::expired}, invest));

  suite.fetch.Resolve(BackendSuite::Fetch());
  EXPECT_EQ(Audiences(), std::vector<std::string>{"group_vip"});
  // The group is now Vip, and its All covers GrowInvestPack.
  EXPECT_FALSE(ABTestOffers::IsSkipBySplitTest(available, invest));

  // A failed fetch must not wipe what an earlier one brought, even though the suite's settings are
  // empty by now.
  suite.settings.clear();
  suite.fetch.Resolve(BackendSuite::Fetch{.status = BackendSuite::Fetch::Status::Failed});
  EXPECT_EQ(log.Take("Fetch failed for unknown reason"), 1);
  EXPECT_EQ(Audiences().size(), 1u);
}

TEST_F(WorldTest, ARequestNeverHandsOutTheSettingsThatItFetches) {
  RemoteConfig& config = SceneObject::Create("settings").Add<RemoteConfig>();
  // The first request sees nothing; what it fetches shows up in the request after the next frame.
  config.UpdateRemoteConfig([](const RemoteConfig::Config& known) { EXPECT_TRUE(known.parameters.empty()); });
  Frames(1);
  config.UpdateRemoteConfig(
      [](const RemoteConfig::Config& known) { EXPECT_EQ(known.Get("SplitTestGroup"), "Default"); });
}

TEST_F(OwnContentTest, ATypingErrorInTheRemoteSettingsIsToldWithItsPlace) {
  // The comma after the first value is missing. The parser notices it where the next key begins,
  // after two spaces on the third line.
  Write("settings/remote_settings.json", "{\n  \"NewsVersion\": \"1\"\n  \"SplitTestGroup\": \"Vip\"\n}");
  BackendSuite::Local().FetchSettings();
  EXPECT_EQ(log.Take("content/settings/remote_settings.json: line 3, column 3: "), 1);
}

TEST_F(ABTestsTest, TheGameStartsWithoutTheSuite) {
  suite.status = BackendSuite::DependencyStatus::UnavailableDisabled;
  StartGame();
  EXPECT_EQ(log.Take("UnavailableDisabled"), 1);
  EXPECT_EQ(log.Count("Fetch"), 0);
}

TEST_F(ABTestsTest, KeepsThePushTokenOfAnEarlierRunUntilANewOneComes) {
  StartGame();
  Profile::Client().firebaseToken = "old";
  MessagingManager::RequestPermission();
  // A synchronisation before any token has come must record the permission and leave the old token
  // alone.
  NetworkServiceManager::Instance()->onSyncSuccess.SafetyInvoke();
  EXPECT_TRUE(Profile::Client().askFBMessagePermission);
  EXPECT_EQ(*Profile::Client().firebaseToken, "old");
  suite.onTokenReceived.SafetyInvoke("fresh-token");
  EXPECT_EQ(*Profile::Client().firebaseToken, "fresh-token");
  // The token is a secret and must not appear in the log.
  EXPECT_EQ(log.Count("fresh-token"), 0);
}

}  // namespace
}  // namespace zr
