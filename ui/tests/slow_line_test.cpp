#include <cctype>
#include <cstdlib>
#include <map>
#include <set>

#include "foundation/containers/lists.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "server/facade/network_service_manager.h"
#include "server/rpc/network_statistic.h"
#include "ui/examples/example_test.h"
#include "ui/framework/popups/notifications.h"

namespace zr {
namespace {

using schema::TRpcMethod;

// The game server holds its answers back, and an impatient player taps every control of a screen twice.
class SlowLine : public ExampleTest, public testing::WithParamInterface<ScreenExample> {
 protected:
  // False when the player can't get back to the screen afterwards.
  bool TapTwice(const std::string& control) {
    const Ref<BaseScreen> screen = Stack().Top();
    const Vec2 pixel = NamedControls::TapPoint(control);
    const std::string look = Look();
    const Calls before = CallsSent();
    SetServerOnHold(true);
    Tap(pixel);
    Pass(0.1f);
    Tap(pixel);
    Pass(0.2f);
    if (CallsSent() != before) Pass(longestSilence - 0.3f);
    for (const auto& [method, count] : CallsSent()) {
      const int64_t sent = count - (before.contains(method) ? before.at(method) : 0);
      EXPECT_TRUE(sent <= 1 || IsQuestion(method))
          << control << " sends " << ToText(method) << " for each tap";
      EXPECT_TRUE(sent == 0 || Look() != look)
          << control << " gives no sign that it waits for " << ToText(method);
    }
    SetServerOnHold(false);
    return ComeBackTo(screen);
  }

  void StartAnew() {
    StopServer();
    std::destroy_at(&world);
    std::construct_at(&world, World::Settings{.contentFolder = "content"});
    Screen::Set(1280, 720);
  }

 private:
  using Calls = std::map<TRpcMethod, int64_t>;
  static constexpr float longestSilence = 1;  // seconds

  static Calls CallsSent() {
    // Nobody waits for these: the game sends them by itself, or goes on without their answers.
    static const std::set<TRpcMethod> inBackground{TRpcMethod::save, TRpcMethod::get_time,
                                                   TRpcMethod::analytics_action};
    Calls calls;
    for (const auto& [method, traffic] : NetworkStatistic::Current().outRpcMethods)
      if (!inBackground.contains(method)) calls[method] = traffic.count;
    return calls;
  }

  // One that changes nothing, however often it is asked.
  static bool IsQuestion(TRpcMethod method) {
    const std::string name = ToText(method);
    return name.starts_with("get_") || name.ends_with("_state") || name.ends_with("_status");
  }

  // What is on the display, but for numbers, because clocks run by themselves.
  static std::string Look() {
    std::string look;
    for (const Ref<BaseScreen>& screen : {Stack().Top(), Stack().UnderTop()}) {
      if (!screen) continue;
      look += screen->Name() + "\n";
      for (const Ref<Graphic>& graphic : screen->Object().GetAllInChildren<Graphic>())
        look += graphic->Object().name + "\n";
      for (const Ref<Label>& label : screen->Object().GetAllInChildren<Label>()) look += label->text + "\n";
      for (const Ref<Selectable>& control : screen->Object().GetAllInChildren<Selectable>())
        look += control->IsInteractable() ? "+" : "-";
    }
    std::erase_if(look, [](unsigned char letter) { return std::isdigit(letter); });
    return look;
  }

  bool ComeBackTo(Ref<BaseScreen> screen) {
    constexpr int ways = 4;
    const auto isBusy = [] {
      return LoadingSceneManager::IsLoading() || NetworkServiceManager::IsAwaitingServer();
    };
    for (int way = 0; way < ways; way++) {
      if (!FramesUntil([&] { return !isBusy(); })) return false;
      Pass(0.3f);
      if (screen && Stack().Top() == screen) return true;
      if (!screen || !Stack().Top()) return false;
      Stack().Top()->HandleBackPressed({});
    }
    return false;
  }
};

TEST_P(SlowLine, NoTapIsPaidTwiceOrGoesUnheard) {
  log.Allow(
      "participant race not ended!");  // by the buttons of a mode that isn't shipped, over a race that runs
  for (std::set<std::string> tapped;; StartAnew()) {
    ASSERT_NO_FATAL_FAILURE(Open(GetParam()));
    for (bool isThere = true; isThere;) {
      const std::vector<std::string> controls = NamedControls::Tappable();
      // The rows of a list do the same.
      const auto next = std::ranges::find_if(controls, [&](const std::string& control) {
        return !control.ends_with(']') && !tapped.contains(control);
      });
      if (next == controls.end()) return;
      tapped.insert(*next);
      isThere = TapTwice(*next);
    }
  }
}

// SLOW_LINE=1 runs it: it takes some twenty minutes.
std::vector<ScreenExample> WantedExamples() {
  return std::getenv("SLOW_LINE") ? ScreenExamples() : std::vector<ScreenExample>();
}

GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(SlowLine);
INSTANTIATE_TEST_SUITE_P(, SlowLine, testing::ValuesIn(WantedExamples()), testing::PrintToStringParamName());

}  // namespace
}  // namespace zr
