/*
 * Runs the analytics service through a simulated game and checks what it sends, when, and under
 * which session. Time is passed by the fixture's helpers, so waits of a minute need no real
 * minute; the tests that talk to the loopback endpoint are the exception, because its thread runs
 * in real time. Doubles for the upload SDK and the REST endpoint record what reaches them.
 */
#include "services/analytics/analytics_service.h"

#include <algorithm>
#include <future>
#include <mutex>

#include "platform/core/application.h"
#include "platform/network/web_server.h"
#include "schema/types/analytics.h"
#include "services/analytics/analytic_event_profile.h"
#include "services/analytics/analytic_settings.h"
#include "services/analytics/event_upload_sdk.h"
#include "testing/analytics_test.h"

namespace zr {
namespace {

// Counts uploads in place of writing them to the journal, and answers the request for an
// advertising id at once, which the local SDK leaves unanswered.
struct CountingUploadSdk : EventUploadSdk::Local {
  void UploadEvents(OnError onError) override {
    uploads++;
    // The exchange clears the flag, so one upload fails and its repeat succeeds.
    if (std::exchange(failsOnce, false)) onError("503", "busy");
  }
  void RequestAdvertisingId(std::function<void(const std::string&)> onAnswer) override { onAnswer("ad-id"); }
  int uploads = 0;
  bool failsOnce = false;
};

// An analytics endpoint on loopback. It holds its answers back until `release` is set.
class Endpoint {
 public:
  // The body runs after all members are built, so the server already has its port.
  Endpoint() {
    AnalyticSettings::Instance().restAddress = Format("http://127.0.0.1:{0}", _server.Port());
    AnalyticSettings::Instance().authorizationBasic = "dXNlcjpzZWNyZXQ=";
  }
  // Returns a copy made under the lock, because the server's thread may add requests meanwhile.
  std::vector<HttpRequest> RequestsWith(std::string_view text) {
    const std::lock_guard lock(_mutex);
    std::vector<HttpRequest> found = _requests;
    std::erase_if(found,
                  [&](const HttpRequest& request) { return request.body.find(text) == std::string::npos; });
    return found;
  }
  std::promise<void> release;
  std::atomic<int> status = 200;

 private:
  // A future can be taken from a promise once; the shared one lets each request wait on it, and
  // after the release later requests pass straight through.
  std::shared_future<void> _released = release.get_future();
  std::mutex _mutex;
  std::vector<HttpRequest> _requests;
  // Declared last so that the members its callback uses exist before the first request and outlive
  // the server.
  WebServer _server{{}, {.onRequest = [this](const HttpRequest& request) {
                      // The wait comes before the lock, so RequestsWith isn't blocked while
                      // answers are held back.
                      _released.wait();
                      const std::lock_guard lock(_mutex);
                      _requests.push_back(request);
                      return HttpResponse{.status = status, .body = "answer"};
                    }}};
};

class AnalyticsServiceTest : public AnalyticsTest {
 protected:
  // Loses the focus, lets the time pass and regains it, which is how the service measures an
  // absence.
  void StayAway(double seconds) {
    Application::onFocusChanged.SafetyInvoke(false);
    PassSeconds(seconds);
    Application::onFocusChanged.SafetyInvoke(true);
  }
  // The network's thread needs real time, however fast the frames run.
  bool FramesUntilHeard(const std::function<bool()>& condition) {
    // The comma expression sleeps 10 ms after a failed check and yields false, so the frames go
    // on.
    return FramesUntil(
        [&] { return condition() || (std::this_thread::sleep_for(std::chrono::milliseconds(10)), false); });
  }
};

TEST_F(AnalyticsServiceTest, HoldsEventsBackUntilTheSessionIsCountedAndStampsThemThen) {
  // The null member has to vanish, and the caller's timestamp 1 has to give way to the service's
  // own.
  Analytics::LogEvent("early", Json::Object{{"empty", nullptr}, {"timestamp", 1}, {"own", 5}});
  Analytics::LogEvent("early_debug", {}, true);
  StartGame();
  Analytics::LogEvent("late_debug", Json::Object{{"empty", nullptr}}, true);

  ASSERT_EQ(SentEvents("early").size(), 1u);
  const Json early = SentEvents("early")[0];
  EXPECT_EQ(Pick(early, {"own", "session_index", "app_env", "is_payer", "test_group"}),
            R"([5,1,"Dev",false,"Default"])");
  EXPECT_EQ(early["session_id"].AsText(), AnalyticsService::SessionId());
  EXPECT_GT(early["timestamp"].AsInteger(), 1);
  EXPECT_FALSE(early.Has("empty"));
  EXPECT_TRUE(SentEvents("early_debug").empty());
  EXPECT_TRUE(SentEvents("late_debug").at(0).Has("empty"));
}

TEST_F(AnalyticsServiceTest, IdentifiesOnlyTheDeviceOfAnAdult) {
  Outside<EventUploadSdk>::Install<CountingUploadSdk>();
  StartGame();
  using enum schema::TAccountType;
  for (const schema::TAccountType account : {None, Child, Adult}) {
    Profile::Server().accountType = account;
    // The account changes while the game runs, and one frame lets the service take notice before
    // the probe.
    Frames(1);
    Analytics::LogEvent("probe");
    const Json event = SentEvents("probe").back();
    for (const char* id : {"device_id", "advertising_id", "appsflyer_id"})
      EXPECT_EQ(event.Has(id), account == Adult) << id;
    EXPECT_EQ(AnalyticsService::AdvertisingId(), account == Adult ? "ad-id" : "Unknown");
  }
}

TEST_F(AnalyticsServiceTest, DescribesTheDeviceOnceADayAndAChildWithoutAgeOrCountry) {
  StartAs(schema::TAccountType::Child);
  ASSERT_EQ(SentEvents("profile_information").size(), 1u);
  EXPECT_EQ(Last("profile_information", {"age", "specs_country", "gender"}), R"([null,null,""])");

  // 61 seconds pass the limit of 60 and 12 more pass the restart delay of 11, so a second session
  // begins, which must not describe the device again.
  StayAway(61);
  PassSeconds(12);
  // A run across midnight may rightly send a second description, so the count is checked only
  // within one day.
  const bool isSameDay =
      StartOfDay(UnbiasedTime::Now()) ==
      StartOfDay(FromUnixTimeStampSeconds(SentEvents("profile_information")[0]["timestamp"].AsInteger()));
  if (isSameDay) {
    EXPECT_EQ(SentEvents("profile_information").size(), 1u);
  }
  // The ages lie on the edges of the bands: 4 is the last of the first band and 5 opens the next,
  // 64 closes the last bounded one and 65 opens the endless one. Age 0 falls into the first band.
  for (const auto& [age, label] : {std::pair{0, "1-4"}, {4, "1-4"}, {5, "5-8"}, {64, "60-64"}, {65, "65+"}})
    EXPECT_EQ(AnalyticEventProfile::GetAgeLabel(age), label);
}

TEST_F(AnalyticsServiceTest, StartsANewSessionElevenSecondsAfterALongAbsence) {
  StartAsAdult();
  const auto first = AnalyticsService::SessionId();
  // 59 seconds stay under the limit of 60, so the session survives.
  StayAway(59);
  EXPECT_EQ(AnalyticsService::SessionId(), first);

  StayAway(61);
  // At 10.5 seconds the old session has ended and the new one is still due; one more second passes
  // the delay of 11.
  PassSeconds(10.5);
  EXPECT_FALSE(AnalyticsService::SessionId());
  PassSeconds(1);
  EXPECT_TRUE(AnalyticsService::SessionId() && AnalyticsService::SessionId() != first);
  EXPECT_EQ(Profile::Client().analyticsData->sessionNumber, 2);

  // An update that brings the old number back must not undo the count.
  Profile::Client().analyticsData.Edit().sessionNumber = 1;  // as from a server that lags behind
  Profile::onProfileUpdate.SafetyInvoke();
  EXPECT_EQ(Profile::Client().analyticsData->sessionNumber, 2);
}

TEST_F(AnalyticsServiceTest, ThrottlesUploadsAndRepeatsAFailedOne) {
  CountingUploadSdk& sdk = Outside<EventUploadSdk>::Install<CountingUploadSdk>();
  StartGame();
  // Lets the uploads of the start pass before the counter is reset.
  PassSeconds(11);
  sdk.uploads = 0;
  // Each probe gets a frame of its own, so three frames with new events still lead to a single
  // upload.
  for (int i = 0; i < 3; i++) Analytics::LogEvent("probe"), Frames(1);
  EXPECT_EQ(sdk.uploads, 1);
  sdk.failsOnce = true;
  PassSeconds(20);
  // The three are the throttled one, the one that fails and the one that follows it.
  EXPECT_EQ(sdk.uploads, 3);
  EXPECT_EQ(log.Take("upload failed with the code 503: busy"), 1);
}

TEST_F(AnalyticsServiceTest, PostsEachEventWithoutWaitingForTheEndpoint) {
  StartGame();
  // Created after the start, so the address isn't set while the start-up events are sent.
  Endpoint endpoint;
  Analytics::LogEvent("probe", Json::Object{{"trophies", 12}, {"list", "[]"}});
  Analytics::LogEvent("traced", {}, true);
  Frames(10);  // these would never end if a frame waited for the answer
  endpoint.release.set_value();
  // Each request body contains "records", so this waits for both events. They may arrive in either
  // order, which is why the checks below pick them by name.
  ASSERT_TRUE(FramesUntilHeard([&] { return endpoint.RequestsWith("records").size() >= 2; }));

  const HttpRequest request = endpoint.RequestsWith("probe").at(0);
  EXPECT_EQ(request.method + " " + request.url, "POST /topics/zoomrails_prod_0_1");
  // The event's own fields come first and the envelope follows. Just the beginning is compared,
  // since later values such as the timestamp differ from run to run.
  EXPECT_TRUE(
      request.body.starts_with(R"({"records":[{"value":{"trophies":12,"list":"[]","event_name":"probe",)"));
  for (const auto& header : HttpHeaders{{"Content-Type", "application/vnd.kafka.json.v2+json"},
                                        {"Accept", "application/vnd.kafka.v2+json"},
                                        {"Authorization", "Basic dXNlcjpzZWNyZXQ="}})
    EXPECT_NE(std::ranges::find(request.headers, header), request.headers.end()) << header.first;
  EXPECT_EQ(endpoint.RequestsWith("traced").at(0).url, "/topics/zoomrails_test_0_1");

  // The answers were released above, so this request is answered at once.
  endpoint.status = 500;
  Analytics::LogEvent("refused");
  ASSERT_TRUE(FramesUntilHeard([&] { return log.Count("QB Analytics") == 1; }));
  EXPECT_EQ(log.Take("Error: HTTP 500\nResponse: answer"), 1);
  // The credentials must not appear in the log of the failure.
  EXPECT_EQ(log.Count("dXNlcjpzZWNyZXQ="), 0);
}

TEST_F(AnalyticsServiceTest, KeepsTheJournalWithinItsSize) {
  constexpr size_t limit = 1000;
  AnalyticSettings::Instance().journalBytes = limit;
  // A hundred records of over 30 characters each come to more than 3000, so both files together
  // can't hold them and the oldest are lost, while the newest must still be readable.
  for (int i = 0; i < 100; i++)
    AnalyticsJournal::Append("_prod", Json::Object{{"event_name", "probe"}, {"number", i}});
  EXPECT_LE(DataFiles::Read(AnalyticsJournal::file)->size(), limit);
  EXPECT_LE(DataFiles::Read(AnalyticsJournal::previousFile)->size(), limit);
  EXPECT_EQ(Last("probe", {"number"}), "[99]");
}

}  // namespace
}  // namespace zr
