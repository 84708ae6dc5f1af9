#include "testing/world_test.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <thread>

#include "foundation/saves/local_saves.h"
#include "foundation/settings/network_settings.h"
#include "foundation/time/unbiased_time.h"
#include "platform/core/format.h"
#include "platform/core/world_state.h"
#include "platform/drawing/device.h"
#include "platform/maths/random.h"
#include "schema/enumerations/common.h"
#include "schema/types/account.h"
#include "server/calls/account_calls.h"
#include "server/calls/developer_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "server/upward/car_unpacking.h"
#include "testing/event_calendar.h"

namespace zr {

namespace {

// On a slow machine the frames fall behind the server's clock, and what it starts would lie in the game's future.
// Otherwise they run ahead, which does no harm before midnight: there the game waits for the server's new day, unless
// the test has put its clock forward.
void KeepClockNearServer(bool mayReachNextDay) {
  constexpr std::chrono::minutes longestLag(1), longestLead(60);  // if it is more, the test has set the time
  const auto serverTime = std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now());
  const TimeSpan lag = serverTime - UnbiasedTime::Now();
  const bool isNextDay = !mayReachNextDay && StartOfDay(UnbiasedTime::Now()) > serverTime;
  if ((lag > TimeSpan(0) && lag < longestLag) || (isNextDay && -lag < longestLead))
    UnbiasedTime::SetServerTime(serverTime);
}

// A new day has other races and prices, which would come between what a test reads and what it does.
void WaitOutMidnight() {
  using namespace std::chrono;
  constexpr minutes longTest(1);
  const auto midnight = ceil<days>(system_clock::now());
  if (midnight - system_clock::now() < longTest) std::this_thread::sleep_until(midnight);
}

struct TestClock {
  std::optional<DateTime> afterFrames;  // the game's time when the test had its turn
  bool isPutForward = false;
  bool isServersToo = false;  // the test also sets its server's clock, which then differs from the real time
};

}  // namespace

WorldTest::WorldTest(Content content)
    : world({.contentFolder = content == Content::Own ? ownContent.Path().string() : "content",
             .drawing = Device::IsOpen()}) {
  Random::Shared() = Random(1);
  setenv("LC_ALL", "C", 1);  // the machine's language and country would change what the game shows
  WaitOutMidnight();
}

void WorldTest::Frames(int count, double seconds) {
  constexpr std::chrono::seconds leastStep(2);  // more than rounding
  TestClock& clock = WorldState<TestClock>();
  if (clock.afterFrames) clock.isPutForward |= UnbiasedTime::Now() - *clock.afterFrames > leastStep;
  for (int i = 0; i < count; i++) {
    if (NetworkServiceManager::IsAwaitingServer())
      std::this_thread::sleep_for(std::chrono::duration<double>(seconds / 4));
    Frame(seconds);
  }
  if (!_server || !UnbiasedTime::IsInitialized()) return;
  if (!clock.isServersToo) KeepClockNearServer(clock.isPutForward);
  clock.afterFrames = UnbiasedTime::Now();
}

bool WorldTest::FramesUntil(const std::function<bool()>& condition, double seconds) {
  for (double passed = 0; passed < seconds && !condition(); passed += frameSeconds) Frames(1);
  return condition();
}

void WorldTest::StartServer(std::vector<std::string> options) {
  StopServer();
  log.Allow(
      "current time is ahead end of");  // the game's minutes pass faster than the server's, also at midnight
  if (const EventCalendar* calendar = EventCalendar::Current())
    options.insert(options.end(), {"--clock", calendar->ClockFile()});
  else
    options.push_back("--without-events");
  WorldState<TestClock>().isServersToo = std::ranges::count(options, "--clock") > 0;
  options.push_back("--developer");  // others don't believe in races that are over in no time
  _server = std::make_unique<ServerProcess>(_accounts.Path(), _port, std::move(options));
  _port = _server->port;
  NetworkSettings::Instance().UseServer(Format("ws://127.0.0.1:{0}/api", _port));
}

void WorldTest::StartGame(std::vector<std::string> serverOptions) {
  StartServer(std::move(serverOptions));
  const Living ageGateSkipper;
  GameServerLink::onSyncSuccess.Add(&ageGateSkipper, [] {
    Profile::Client().acceptedAccount = true;
    LocalSaves::Saves().lootboxPopupLoginCounter = 2;  // past the sessions that begin with the box reminder
  });
  world.LoadScene("Init");
  // Some seasons have a garage of their own.
  ASSERT_TRUE(FramesUntil([this] { return world.ActiveScene().Name().starts_with("Garage_new"); }));
  constexpr int settleFrames = 50;  // the loading screen goes, and the first calls are answered
  Frames(settleFrames);
  ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
}

void WorldTest::StartMidGame() {
  ASSERT_NO_FATAL_FAILURE(StartGame());
  bool isApplied = false;
  Profile::Client().gdprConsent = schema::TBoolWithNone::True;              // or the first ad would ask
  server::SetAccountAgeType({.accountType = schema::TAccountType::Adult});  // many services wait for the age
  server::CheatAdd("mid_game").OnResult([&] { isApplied = true; });
  ASSERT_TRUE(FramesUntil([&] { return isApplied; }));
  // This player unboxed those cars long ago, so no plea for a rating follows either.
  Profile::Client().wasRated = true;
  Upward<CarUnpacking>::Get().ClearQueueCars();
  Frames(1);
  Profile::Client().wasRated = false;
  NetworkServiceManager::Instance()->Sync();  // the features then fetch their states, as after a login
  ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
}

}  // namespace zr
