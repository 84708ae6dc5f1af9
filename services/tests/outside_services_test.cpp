/*
 * Checks what the outside services get to know, and when, with fakes that record calls in place of
 * the real SDKs. The fixture installs three of them, and PassAgeGate brings the game past the age
 * question for an adult or a child. The tests then compare the records, or play the SDK's part
 * themselves by raising its notifications. The sharing and push message tests look at written
 * files and labels instead.
 */
#include <algorithm>

#include "foundation/upward/player_consent.h"
#include "platform/canvas/text/label.h"
#include "platform/core/application.h"
#include "services/analytics/analytics_service.h"
#include "services/attribution/attribution_service.h"
#include "services/backend/messaging_overlay.h"
#include "services/offer_wall/offer_wall_sdk.h"
#include "services/offer_wall/offer_wall_service.h"
#include "services/social/native_share_service.h"
#include "services/social/social_sdk.h"
#include "services/support/support_manager.h"
#include "services/support/support_sdk.h"
#include "services/upward/age_gate.h"
#include "testing/analytics_test.h"

namespace zr {
namespace {

// These write down what would leave the machine.
struct HeardAttribution : AttributionSdk::Local {
  void SetCustomerUserId(const std::string& id) override { userId = id; }
  // A kept receiver shows that the SDK was started, and lets a test call back as the SDK would.
  void Start(const std::string&, std::string_view, Ref<Receiver> given) override { receiver = given; }
  // Names are joined without a separator, so comparing with a single name also proves that no
  // second event was sent.
  void SendEvent(std::string_view name, const Values&) override { events += name; }
  std::string userId, events;
  Ref<Receiver> receiver;
};

struct HeardSocial : SocialSdk::Local {
  // Local answers false here; with true the game sees a running SDK and has a reason to use it.
  bool IsInitialized() const override { return true; }
  void SetUserId(const std::string& id) override { userId = id; }
  void SetAdvertiserIdCollection(bool enabled) override { collectsId = enabled; }
  void ActivateApp() override { activations++; }
  std::string userId;
  bool collectsId = false;
  int activations = 0;
};

struct HeardSupport : SupportSdk::Local {
  // Without this, SupportManager::Init would return before installing anything.
  bool SupportsPlatform() const override { return true; }
  void Login(const std::string& id, const std::string&) override { logins.push_back(id); }
  void Logout() override { logouts++; }
  std::vector<std::string> logins;
  int logouts = 0;
};

struct HeardOfferWall : OfferWallSdk::Local {
  void Connect() override {
    // The first attempt fails and later ones succeed. Either result is raised before Connect
    // returns.
    connects++ == 0 ? onConnectFailure.SafetyInvoke() : onConnectSuccess.SafetyInvoke();
  }
  void SetPrivacyPolicy(const PrivacyPolicy& policy) override { consent = policy.userConsent; }
  void RequestContent(const std::string& placement) override { requests.push_back(placement); }
  void ShowContent(const std::string&) override { onContentShown.SafetyInvoke(); }
  int connects = 0;
  std::string consent;
  std::vector<std::string> requests;
};

class OutsideServicesTest : public AnalyticsTest {
 protected:
  void PassAgeGate(schema::TAccountType account) {
    StartGame();
    // Nothing may have started while the age is still unknown.
    EXPECT_FALSE(attribution.receiver);
    EXPECT_EQ(social.activations, 0);
    // Raised twice on purpose: the adult test still expects one AgeGateCompleted.
    AgeGate::onSetAge.SafetyInvoke();
    AgeGate::onSetAge.SafetyInvoke();
    SetAge(account);
  }
  // These initialisers run before the test body, so the fakes are in place before StartGame.
  HeardAttribution& attribution = Outside<AttributionSdk>::Install<HeardAttribution>();
  HeardSocial& social = Outside<SocialSdk>::Install<HeardSocial>();
  HeardSupport& support = Outside<SupportSdk>::Install<HeardSupport>();
};

TEST_F(OutsideServicesTest, LearnOfAnAdultAfterTheAgeGate) {
  PassAgeGate(schema::TAccountType::Adult);
  EXPECT_EQ(attribution.userId.size(), 36u);
  EXPECT_EQ(social.userId, attribution.userId);
  EXPECT_EQ(attribution.events, "AgeGateCompleted");
  Application::onFocusChanged.SafetyInvoke(false);
  Application::onFocusChanged.SafetyInvoke(true);
  // Two in total, over a doubled onSetAge and a loss and return of focus.
  EXPECT_EQ(social.activations, 2);

  // A link with another scheme than https must be refused, which shows as one line in the log.
  attribution.receiver->OnOpenStoreLinkGenerated("file:///etc/passwd");
  EXPECT_EQ(log.Take("only https links are opened"), 1);
}

TEST_F(OutsideServicesTest, LearnNoIdOfAChild) {
  PassAgeGate(schema::TAccountType::Child);
  // The call arrives through SupportSession, but with nothing installed it must not reach the SDK,
  // so logouts stays 0.
  Upward<SupportSession>::Get().Logout();
  // Attribution does start for a child; it just gets no user id and no event.
  EXPECT_TRUE(attribution.receiver);
  // Joined, so that one comparison proves all three texts empty.
  EXPECT_EQ(attribution.userId + attribution.events + social.userId, "");
  EXPECT_FALSE(social.collectsId || SupportManager::IsAvailable());
  EXPECT_EQ(support.logouts, 0);
}

TEST_F(OutsideServicesTest, SupportFollowsThePlayerTagAndTheUnreadCount) {
  StartAsAdult();
  // The tag hasn't changed, so this adds no login; the two counted below belong to the first tag
  // and to "other".
  SupportManager::ReloginIfNeeded();
  Profile::Instance()->profile.playerTag = "other";
  SupportManager::ReloginIfNeeded();
  // An assertion that ends the test, because the next line reads the second element.
  ASSERT_EQ(support.logins.size(), 2u);
  EXPECT_EQ(support.logins[1], "other");
  // The order matters: "many" is no number and must keep the true that "3" left behind.
  for (const auto& [count, unread] : {std::pair{"3", true}, {"many", true}, {"0", false}}) {
    support.onUnreadCount.SafetyInvoke(count);
    EXPECT_EQ(SupportManager::HasUnreadMessages(), unread) << count;
  }
}

TEST_F(OutsideServicesTest, TheOfferWallConnectsAgainAfterAFailureAndSharesARequest) {
  HeardOfferWall& wall = Outside<OfferWallSdk>::Install<HeardOfferWall>();
  StartAsAdult();
  OfferWallService& service = *OfferWallService::Instance();
  // Meets the failing first connection, so the promise is rejected; the next call has to connect
  // anew.
  EXPECT_TRUE(service.OpenOfferWall().IsRejected());

  // Both calls come before any answer. They share one request, and its single success resolves
  // both promises.
  const Promise<bool> first = service.OpenOfferWall(), second = service.OpenOfferWall();
  EXPECT_EQ(wall.requests, std::vector<std::string>{"OfferWall_Test"});
  wall.onRequestSuccess.SafetyInvoke("OfferWall_Test");
  EXPECT_TRUE(first.IsResolved() && second.IsResolved());
  EXPECT_EQ(std::tuple(wall.connects, wall.consent), std::tuple(2, "1"));
}

TEST_F(OutsideServicesTest, SharingSavesTheTextAndEveryPicture) {
  NativeShareService::ShareText("#TAG");
  EXPECT_EQ(DataFiles::Read("shared.txt"), "#TAG");
  // The same file name twice: the second picture gets the prefix "2_" instead of replacing the
  // first.
  for (const char* picture : {"first", "second"}) NativeShareService::ShareFile("image.jpg", picture);
  EXPECT_EQ(DataFiles::Read("pictures/image.jpg"), "first");
  EXPECT_EQ(DataFiles::Read("pictures/2_image.jpg"), "second");
}

TEST_F(WorldTest, DevelopersSeeAPushMessageWithItsFields) {
  StartGame();
  SceneObject::Create("messages").Add<MessagingOverlay>();
  // Gives the overlay a frame before the message arrives; two more follow before its labels are
  // searched.
  Frames(1);
  PushMessage message;
  message.messageId = "42";
  Outside<BackendSuite>::Get().onMessageReceived.SafetyInvoke(message);
  Frames(2);
  EXPECT_TRUE(std::ranges::any_of(world.FindAll<Label>(),
                                  [](const Ref<Label>& label) { return label->text == "MessageId: 42"; }));
}

}  // namespace
}  // namespace zr
