#include <array>
#include <cctype>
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
  bool TapTwice(const std::string& control, Vec2 pixel) {
    const Ref<BaseScreen> screen = Stack().Top();
    const Looks looksBefore = LooksNow();
    const Calls atFirst = CallsSent();
    SetServerOnHold(true);
    Tap(pixel);
    Pass(0.1f);
    const Calls afterOneTap = CallsSent();
    Tap(pixel);
    Pass(0.2f);
    const bool isAsking = CallsSent() != atFirst;
    if (isAsking) Pass(longestSilence - 0.3f);
    if (!ShowsMore(LooksNow(), looksBefore) && std::ranges::any_of(CallsSent(), [&](const auto& call) {
          return call.second > CountOf(call.first, atFirst) && HasLateWaitPopup(call.first);
        }))
      Pass(1.2f);

    const Looks looks = LooksNow();
    for (const auto& [method, count] : CallsSent()) {
      if (count == CountOf(method, atFirst) || IsQuestion(method)) continue;
      // One tap may have several things to tell.
      EXPECT_TRUE(count == CountOf(method, afterOneTap) || count == CountOf(method, atFirst) + 1)
          << control << " sends " << ToText(method) << " for each tap";
      EXPECT_TRUE(ShowsMore(looks, looksBefore))
          << control << " gives no sign that it waits for " << ToText(method);
    }
    SetServerOnHold(false);
    if (!Settle()) return false;
    EXPECT_TRUE(!isAsking || looks != looksBefore || Stack().Top() == screen)
        << control << " gives no sign until the server has answered";
    return ComeBackTo(screen);
  }

  // The bar above the pages is the same on all of them, and tapped on the first that has it.
  static inline std::set<std::string> tappedOnBar;
  static bool IsOnBar(const std::string& control) {
    return control.starts_with("WidgetTopInfo.") || control.starts_with("WidgetsTopInfoController.") ||
           control.starts_with("TopBarLayoutSwitch.");
  }

  void StartAnew() {
    StopServer();
    std::destroy_at(&world);
    std::construct_at(&world, World::Settings{.contentFolder = "content"});
    Screen::Set(1280, 720);
  }

 private:
  using Calls = std::map<TRpcMethod, int64_t>;
  using Looks = std::map<std::string, std::string>;  // of each screen on the display
  static constexpr float longestSilence = 1;         // seconds

  static Calls CallsSent() {
    // The game sends these by itself.
    static const std::set<TRpcMethod> inBackground{TRpcMethod::save, TRpcMethod::get_time,
                                                   TRpcMethod::analytics_action, TRpcMethod::group_set_ready};
    Calls calls;
    for (const auto& [method, traffic] : NetworkStatistic::Current().outRpcMethods)
      if (!inBackground.contains(method)) calls[method] = traffic.count;
    return calls;
  }
  static int64_t CountOf(TRpcMethod method, const Calls& calls) {
    const auto found = calls.find(method);
    return found == calls.end() ? 0 : found->second;
  }

  // A purchase, whose price shows a spinner meanwhile if it is on the page, and the reward for reading an explanation have
  // a delay of their own, two seconds.
  static bool HasLateWaitPopup(TRpcMethod method) {
    return method == TRpcMethod::add_one_time_reward || ToText(method).starts_with("buy_");
  }

  // One that changes nothing for the player, however often it is asked. The game asks many by itself.
  static bool IsQuestion(TRpcMethod method) {
    const std::string name = "_" + ToText(method) + "_";
    const auto has = [&](const char* word) { return name.find(word) != name.npos; };
    return !has("_reward_") &&
           std::ranges::any_of(std::array{"_get_", "_check_", "_update_", "_state_", "_status_", "_enabled_",
                                          "_offers_", "_leaderboard_", "_viewed_"},
                               has);
  }

  // Without the numbers, because clocks run by themselves.
  static Looks LooksNow() {
    Looks looks;
    for (const Ref<BaseScreen>& screen : World::Current().FindAll<BaseScreen>()) {
      if (!screen->Object().IsActiveInHierarchy()) continue;
      std::string& look = looks[screen->Name()];
      for (const Ref<Graphic>& graphic : screen->Object().GetAllInChildren<Graphic>())
        look += graphic->Object().name + "\n";
      for (const Ref<Label>& label : screen->Object().GetAllInChildren<Label>()) look += label->text + "\n";
      for (const Ref<Selectable>& control : screen->Object().GetAllInChildren<Selectable>())
        look += control->IsInteractable() ? "+" : "-";
      std::erase_if(look, [](unsigned char letter) { return std::isdigit(letter); });
    }
    return looks;
  }

  // That a popup has closed doesn't tell whether what it was to do is under way.
  static bool ShowsMore(const Looks& now, const Looks& before) {
    return std::ranges::any_of(now, [&](const auto& screen) {
      const auto old = before.find(screen.first);
      return old == before.end() || old->second != screen.second;
    });
  }

  bool Settle() {
    const auto isBusy = [] {
      return LoadingSceneManager::IsLoading() || NetworkServiceManager::IsAwaitingServer();
    };
    if (!FramesUntil([&] { return !isBusy(); })) return false;
    Pass(0.3f);
    return true;
  }

  bool ComeBackTo(Ref<BaseScreen> screen) {
    constexpr int ways = 4;
    for (int way = 0; way < ways && screen; way++) {
      if (Stack().Top() == screen) return true;
      if (!Stack().Top()) return false;
      Stack().Top()->HandleBackPressed({});
      if (!Settle()) return false;
    }
    return screen && Stack().Top() == screen;
  }
};

TEST_P(SlowLine, NoTapIsPaidTwiceOrGoesUnheard) {
  for (const char* error :
       {"participant race not ended!",      // a mode that isn't shipped has its buttons over a race that runs
        "MarkMailAsRead Error!",            // the server knows nothing of the longest letter
        "A line-up needs a selected race",  // the next ones are of screens that no player sees
        "AuthenticationFailed", "Can't find screen with type BankScreen"})
    log.Allow(error);
  std::vector<Vec2> waysOut;  // pixels; a button and its label have two names and one place
  for (std::set<std::string> tapped;; StartAnew()) {
    ASSERT_NO_FATAL_FAILURE(Open(GetParam()));
    for (bool isThere = true; isThere;) {
      std::vector<std::string> left = NamedControls::Tappable();
      std::erase_if(left, [&](const std::string& control) {  // the rows of a list do the same
        return control.ends_with(']') || tapped.contains(control) || tappedOnBar.contains(control);
      });
      if (left.empty()) return;
      (IsOnBar(left[0]) ? tappedOnBar : tapped).insert(left[0]);
      const Vec2 pixel = NamedControls::TapPoint(left[0]);
      if (Contains(waysOut, pixel)) continue;
      isThere = TapTwice(left[0], pixel);
      if (!isThere && left.size() == 1) return;
      if (!isThere) waysOut.push_back(pixel);
    }
  }
}

INSTANTIATE_TEST_SUITE_P(, SlowLine, testing::ValuesIn(ScreenExamples()), testing::PrintToStringParamName());

}  // namespace
}  // namespace zr
