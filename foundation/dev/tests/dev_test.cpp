/*
 * These tests run the development tools in small worlds, advance them frame by frame and check
 * what they leave behind: label texts, the time scale, log entries, pixels and files. Where a
 * result depends on a socket or an upload, the test alternates short sleeps with frames and gives
 * up after a fixed number of rounds. Several tests change static state such as the time scale, the
 * upload address or the open device, so the order of steps within a test matters.
 */
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <map>
#include <thread>

#include "foundation/dev/cheat_menu.h"
#include "foundation/dev/dev_tools.h"
#include "foundation/dev/game_profiler.h"
#include "foundation/dev/monitors.h"
#include "foundation/dev/particles_profiler.h"
#include "foundation/dev/performance_report.h"
#include "foundation/dev/performance_reporter.h"
#include "foundation/dev/recorder_view_composer.h"
#include "foundation/settings/car_settings.h"
#include "foundation/upward/performance_report_facts.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/drawing/device.h"
#include "platform/drawing/overlay.h"
#include "platform/drawing/textures/texture.h"
#include "platform/input/input.h"
#include "platform/particles/particle_system.h"
#include "platform/physics/physics.h"
#include "testing/world_test.h"

namespace zr {
namespace {

// Spends at least 4 ms of each physics step in a group of its own, nested in the profiler's
// FixedStep group.
struct BusyCar : Component {
  void OnStep() override {
    GameProfiler::BeginGroup("CarPhysics", GameProfiler::GroupType::FixedStep);
    std::this_thread::sleep_for(std::chrono::milliseconds(4));
    GameProfiler::EndGroup();
  }
};

struct ProfilerTest : OwnContentTest {
  GameProfiler& profiler = SceneObject::Create("profiler").Add<GameProfiler>();
};

// The time of a nested group must not count for the group around it: CarPhysics gets its 4 ms, and
// FixedStep stays below 3 ms although it contains them. The map keeps the last sample of each
// name.
TEST_F(ProfilerTest, GivesEachGroupItsOwnTime) {
  SceneObject::Create("car").Add<BusyCar>();
  std::map<std::string, float> times;
  profiler.onSampleReceived.Add(&profiler, [&](const std::string& name, GameProfiler::GroupType,
                                               float seconds) { times[name] = seconds; });
  Frames(3);
  EXPECT_GE(times["CarPhysics"], 0.004f);
  EXPECT_LT(times["FixedStep"], 0.003f);
  for (const char* name : {"Frame", "LateFrame", "Physics", "Other"})
    EXPECT_TRUE(times.contains(name)) << name;
}

TEST_F(ProfilerTest, ShowsBarsAndFreezes) {
  const auto texts = [this] {
    std::string all;
    for (const Ref<Label>& label : world.FindAll<Label>()) all += label->text + "|";
    return all;
  };
  Frames(3);
  EXPECT_NE(texts().find("LateFrame: "), std::string::npos) << texts();
  // While someone listens to the samples the profiler shows no labels. They return in the frame
  // after the listener is removed.
  const auto listener =
      profiler.onSampleReceived.Add(&profiler, [](const std::string&, GameProfiler::GroupType, float) {});
  Frames(3);
  EXPECT_EQ(texts(), "");
  profiler.onSampleReceived.Remove(listener);
  Frames(1);
  EXPECT_NE(texts(), "");
  // A scale other than 1 shows that UnFreeze restores the earlier value rather than a fixed one.
  Time::SetScale(0.5f);
  profiler.Freeze();
  Frames(1);
  EXPECT_EQ(Time::Scale(), 0.001f);
  profiler.UnFreeze();
  EXPECT_EQ(Time::Scale(), 0.5f);

  // A second profiler removes itself, which empties the reference, and leaves a single log entry.
  Ref<Component> second = SceneObject::Create("second").Add<GameProfiler>();
  Frames(1);
  EXPECT_FALSE(second);
  EXPECT_EQ(log.TakeAll().size(), 1);
}

using MonitorsTest = OwnContentTest;

TEST_F(MonitorsTest, TellWhatOutlivesItsScene) {
  Living kept, other;
  {
    // Ends its life before the scenes are unloaded, so of three watched objects two remain. They
    // share a name and are reported as one line with 2X.
    Living gone;
    LeakDetector::Watch(gone, "Car");
    LeakDetector::Watch(kept, "Car");
    LeakDetector::Watch(other, "Car");
  }
  LeakDetector::AfterUnloaded("Garage_new");
  LeakDetector::AfterUnloaded("Start");
  EXPECT_EQ(LeakDetector::Reports(), std::vector<std::string>{"Init\n\tCar 2X"});
  EXPECT_EQ(log.Take("outlived their scene"), 1);
}

using OverlayTest = WorldTest;

TEST_F(OverlayTest, ShowsTheTimesAndHoldsTheGameBack) {
  Screen::Set(1280, 720);
  SceneObject::Create("scene time").Add<SceneTimer>();
  SceneObject::Create("device time").Add<DeviceTime>();
  SceneObject::Create("debugger").Add<PhysicsDebugger>();
  SceneObject& car = SceneObject::Create("car");
  car.Add<Body>();
  Frames(5);
  std::string texts;
  for (const Ref<Label>& label : world.FindAll<Label>()) texts += label->text + "|";
  EXPECT_NE(texts.find("0.1|"), std::string::npos) << texts;
  EXPECT_EQ(std::ranges::count(texts, ':'), 2) << texts;

  // Touches are measured from the bottom of the screen, so 75 from the top becomes 720 - 75 = 645.
  // Each phase gets two frames to take effect.
  const auto tap = [this](float fromTop) {
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) {
      Input::PushTouch(0, phase, {90, 720 - fromTop});
      Frames(2);
    }
  };
  tap(75);  // "SHOW"
  EXPECT_EQ(Time::Scale(), 0.01f);
  tap(140);  // "Disable: car"
  EXPECT_FALSE(car.IsActive());
  // The same button closes the list again and gives the time its scale back.
  tap(75);
  EXPECT_EQ(Time::Scale(), 1);

  SceneObject::Create("load").Add<CpuBoundEmulator>().millisecondsToWait = 20;
  const auto before = std::chrono::steady_clock::now();
  Frames(1);
  // Only the lower bound is checked, since a busy computer may take longer.
  EXPECT_GE(std::chrono::steady_clock::now() - before, std::chrono::milliseconds(20));
}

// Its bar comes and goes from frame to frame.
struct FitfulWork : Component {
  // Sleeps 4 ms in odd frames and not at all in even ones.
  void OnFrame() override { std::this_thread::sleep_for(std::chrono::milliseconds(Time::Frame() % 2 * 4)); }
};

TEST_F(OverlayTest, TheProfilerSwitchesOffOnlyWhatIsOnAndBringsItBack) {
  Screen::Set(1280, 720);
  SceneObject::Create("work").Add<FitfulWork>();
  ParticleSystem &smoke = SceneObject::Create("smoke").Add<ParticleSystem>(),
                 &unused = SceneObject::Create("unused").Add<ParticleSystem>();
  // Is off before the button is used, so it must still be off after "particles on": the profiler
  // may bring back only what it switched off itself.
  unused.SetEnabled(false);
  SceneObject::Create("profiler").Add<GameProfiler>().Freeze();
  // The button's text names what the next tap does, so the second round finds it under its new
  // text.
  for (const std::string button : {"particles off", "particles on"}) {
    Frames(5);  // by then no new row moves it
    const auto labels = world.FindAll<Label>();
    const auto label = std::ranges::find(labels, button, [](const Ref<Label>& each) { return each->text; });
    ASSERT_NE(label, labels.end()) << button;
    // The place is read from the layout in each round, because rows above may have moved the
    // button.
    const Vec2 place = (*label)->Get<AnchoredRect>()->ScreenRect().Center();
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) {
      Input::PushTouch(0, phase, place);
      Frames(1);
    }
    EXPECT_EQ(smoke.IsEnabled(), button == "particles on");
    EXPECT_FALSE(unused.IsEnabled());
  }
}

// Public, unlike those that it overrides.
struct RunningRace : PerformanceReportFacts::Absent, Living {
  bool IsBeingDriven() const override { return true; }
};

// The first round has no address: the reporter removes itself and Send shows nothing. The second
// points at port 1 of this computer, where no server is expected, so the logged failure proves
// that an upload was tried.
TEST_F(OverlayTest, ReportsARaceOnlyToAnAddress) {
  SceneObject& camera = SceneObject::Create("camera");
  camera.tag = "MainCamera";
  camera.Add<Camera>();
  RunningRace race;
  Upward<PerformanceReportFacts>::Offer(&race);
  const auto isNoteShown = [&] {
    return std::ranges::any_of(world.FindAll<Label>(), [](const Ref<Label>& label) {
      return label->text == "Performance report sent to https://127.0.0.1:1";
    });
  };
  for (const char* address : {"", "https://127.0.0.1:1"}) {
    // Must be set before the component is added, because OnCreated decides by it whether to stay.
    PerformanceReporter::uploadAddress = address;
    const Ref<Component> reporter = SceneObject::Create("reporter").Add<PerformanceReporter>();
    Frames(100);
    EXPECT_EQ(bool(reporter), *address != 0);
    PerformanceReporter::Send();
    EXPECT_EQ(isNoteShown(), *address != 0);
  }
  PerformanceReporter::StopShowingNotification();
  EXPECT_FALSE(isNoteShown());
  // Waits up to about a second, 200 rounds of 5 ms, and runs frames meanwhile so that the upload's
  // coroutine can go on. The last round reports the failure.
  for (int i = 0; i < 200 && !log.Take("PerformanceReporter: upload failed"); i++) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    Frames(1);
    if (i == 199) ADD_FAILURE() << "nothing was sent";
  }
  // The address is static and would otherwise switch the reporter on in later tests.
  PerformanceReporter::uploadAddress.clear();
}

TEST(PerformanceReport, ReadsBackWhatItWrote) {
  PerformanceReport report;
  report.sceneName = "TOKYO";
  report.deviceModel = "My phone";
  report.positions.list = {{1, 2, 3}, {4, 5, 6}};
  // Two frame times of 0.02 s average to 1 / 0.02 = 50 frames a second, the 50FPS in the file
  // name.
  report.msDatas[PerformanceReport::WholeFrame].average.list = {0.02f, 0.02f};
  report.memDatasV2[4].list = {7};
  report.Finish();
  // Compares only the start, as Finish also dates the report. The space in the device's model has
  // become an underscore.
  EXPECT_TRUE(report.fileName.starts_with("My_phone TOKYO 50FPS  ")) << report.fileName;
  std::string file = report.Serialize();
  PerformanceReport read = PerformanceReport::Deserialize(file);
  EXPECT_EQ(read.sceneName, "TOKYO");
  EXPECT_EQ(read.positions.list, report.positions.list);
  EXPECT_EQ(read.memDatasV2[4].list, report.memDatasV2[4].list);
  // A file that lacks its last byte must be refused rather than read past its end, and so must an
  // empty one, which has not even the header's length.
  EXPECT_THROW(PerformanceReport::Deserialize(file.substr(0, file.size() - 1)), std::exception);
  EXPECT_THROW(PerformanceReport::Deserialize(""), std::exception);
}

using DevToolsTest = OwnContentTest;

TEST_F(DevToolsTest, ReceiveSettingsFromThisComputer) {
  SceneObject& object = SceneObject::Create("receiver");
  // Stays inactive until listen and port are set, so that the receiver starts with both in place.
  object.SetActive(false);
  AssetReceiver& receiver = object.Add<AssetReceiver>();
  receiver.listen = true;
  // Gives a port from 20000 to 29999 that depends on the process, so that test runs side by side
  // seldom meet: process 43210 uses 23210.
  receiver.port = 20000 + getpid() % 10000;
  object.SetActive(true);
  float duration = 0;
  AssetReceiver::onAssetReceived.Add(&receiver, [&](Asset& asset) {
    if (auto* drift = dynamic_cast<CarDriftSettings*>(&asset)) duration = drift->duration;
  });
  // The receiver may not be listening yet, so this tries up to 100 times, 10 ms apart. Each try
  // opens a new socket, because one whose connect has failed can't be relied on for another.
  // Giving up is silent; the expectations after it then fail.
  auto send = [&](std::string_view text) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(receiver.port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    for (int tries = 0; tries < 100; tries++) {
      int client = socket(AF_INET, SOCK_STREAM, 0);
      bool sent = connect(client, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0 &&
                  write(client, text.data(), text.size()) == static_cast<ssize_t>(text.size());
      close(client);
      if (sent) return;
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
  };
  // Sleeps to give the connection real time and runs frames so that the receiver can deliver what
  // came. It returns after 200 rounds even if the condition never held, so an expectation has to
  // follow.
  auto waitFor = [&](auto condition) {
    for (int i = 0; i < 200 && !condition(); i++) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      Frames(1);
    }
  };
  send(R"({ "CarDriftSettings": { "duration": 9 } })");
  waitFor([&] { return duration == 9; });
  EXPECT_EQ(duration, 9);
  send("{ broken");
  std::vector<std::string> errors;
  // TakeAll empties the log, so the condition itself must keep what it took for the check below.
  waitFor([&] { return !(errors = log.TakeAll()).empty(); });
  EXPECT_EQ(errors.size(), 1);
}

// Pixels hold alpha in the highest byte, then blue, green and red: 0xFFFF0000 is the camera's blue
// background and 0xFFFFFFFF the white interface. Point (5, 5) lies within the interface's square
// of 10 by 10, and (5, 40) below it.
TEST(RecorderViewComposer, ShowsSceneAndInterfaceThatItKeepsApart) {
  Device::Open({.width = 64, .height = 48, .window = false, .title = ""});
  {
    World world;
    SceneObject& object = SceneObject::Create("camera");
    object.tag = "MainCamera";
    Camera& camera = object.Add<Camera>();
    camera.clear = Camera::Clear::Color;
    camera.background = {0, 0, 1, 1};
    Overlay::Submit(0, {{{0, 0}}, {{0, 10}}, {{10, 10}}, {{10, 0}}}, {0, 1, 2, 0, 2, 3}, {{0, 6}});
    RecorderViewComposer& composer = SceneObject::Create("recorder").Add<RecorderViewComposer>();
    auto pixel = [](const std::shared_ptr<Texture>& picture, int x, int y) {
      return picture->pixels[static_cast<size_t>(y * picture->Width() + x)];
    };
    // The composer is disabled at the end of the first round, so the second shows that the screen
    // looks the same without it.
    for (bool composed : {true, false}) {
      world.Frame();
      EXPECT_EQ(pixel(Device::ReadScreen(), 5, 5), 0xFFFFFFFF) << composed;
      EXPECT_EQ(pixel(Device::ReadScreen(), 5, 40), 0xFFFF0000) << composed;
      if (composed) {
        EXPECT_EQ(pixel(composer.gameView->ReadBack(), 5, 5), 0xFFFF0000);
        EXPECT_EQ(pixel(composer.uiView->ReadBack(), 5, 5), 0xFFFFFFFF);
        // Zero is fully transparent: the background of the scene must not get into the interface's
        // picture.
        EXPECT_EQ(pixel(composer.uiView->ReadBack(), 5, 40), 0);
      }
      composer.SetEnabled(false);
    }
    EXPECT_EQ(camera.target, nullptr);
  }
  Device::Close();
}

// The callback must come even when there is nothing to capture, and then with a null picture; a
// real picture would leave called false.
TEST_F(DevToolsTest, ScreenshotCallsBackWithoutADisplay) {
  Living owner;
  bool called = false;
  Screenshot::TakeScreenshot({0, 0, 8, 8}, &owner,
                             [&](std::shared_ptr<Texture> picture) { called = !picture; });
  Frames(2);
  EXPECT_TRUE(called);
}

// Systems that don't pause when invisible are marked "!" and come before the others, whatever
// their counts. So fire with 9 and smoke with 2 + 3 = 5 stand above dust with 50.
TEST_F(DevToolsTest, ParticlesProfilerSumsSystemsOfOneNameAndPutsTheCostliestFirst) {
  for (const auto& [name, count, culled] :
       {std::tuple("dust", 50, true), {"smoke", 2, false}, {"smoke", 3, false}, {"fire", 9, false}}) {
    ParticleSystem& system = SceneObject::Create(name).Add<ParticleSystem>();
    system.pauseWhenInvisible = culled;
    system.Emit(count);
  }
  ParticlesProfiler& profiler = SceneObject::Create("profiler").Add<ParticlesProfiler>();
  profiler.Collect();
  std::string rows;
  for (const auto& entry : profiler.Entries())
    rows += Format("{0} {1} [{2}] ", entry.name, entry.particlesCount, entry.activeSystemsCount);
  EXPECT_EQ(rows, "*fire! 9 [1] *smoke! 5 [2] *dust 50 [1] ");
}

TEST_F(DevToolsTest, CheatMenuHoldsTime) {
  // Starting from 0.5 shows that closing the menu restores the earlier scale and doesn't just set
  // 1.
  Time::SetScale(0.5f);
  CheatMenu::SetVisible(true);
  EXPECT_EQ(Time::Scale(), 0);
  CheatMenu::SetVisible(false);
  EXPECT_EQ(Time::Scale(), 0.5f);
}

}  // namespace
}  // namespace zr
