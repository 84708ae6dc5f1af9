/*
 * Registers examples that bring up the daily and weekly challenge screens. Each routine opens its
 * screen, waits until it is on top and then gives the top bar time to settle. The popup examples
 * first go through the weekly screen's score tab.
 */
#include "foundation/objects/object_extensions.h"
#include "ui/examples/screen_examples.h"
#include "ui/features/feature_handlers.h"
#include "ui/framework/lists/toggles.h"
#include "ui/screens/challenges/weekly/rank_rewards_screens.h"
#include "ui/screens/challenges/weekly/weekly_challenge_screen.h"
#include "ui/screens/results/examples/example_races.h"

namespace zr {
namespace {

constexpr float topBarChangeSeconds = 1;  // it slides out and in again with the challenge's balances

Routine ShowDailyChallenge() {
  FeaturesManager::dailyChallenge.OpenActual();
  co_await ExampleRaces::UntilTopScreen("DailyChallengeScreen");
  co_await Seconds(topBarChangeSeconds);
}

// The tab is taken by value so that the coroutine owns it. A reference to the caller's temporary
// string would dangle after the first wait.
Routine ShowWeeklyChallenge(std::string tab) {
  WeeklyChallengeScreen::Open();
  co_await ExampleRaces::UntilTopScreen("WeeklyChallengeScreen");
  GetFirstChildByName(ScreenController::Instance().Top()->Object(), tab)
      ->Get<ToggleBase>()
      ->HandlePointerClick();
  co_await Seconds(topBarChangeSeconds);
}

// Ends right after the call to open, without waiting for what it shows.
Routine OverWeeklyChallenge(void (*open)()) {
  co_await ShowWeeklyChallenge("scoreTab");
  open();
}

// Exists for its initializer, which registers the examples while static objects are set up.
const bool challengeScreenExamplesAdded = AddScreenExamples({
    {"DailyChallenge", "", &ShowDailyChallenge},
    {"WeeklyChallenge", "", [] { return ShowWeeklyChallenge("pointsTab"); }},
    {"WeeklyChallenge", "rewards", [] { return ShowWeeklyChallenge("rewardsTab"); }},
    {"WeeklyChallenge", "score", [] { return ShowWeeklyChallenge("scoreTab"); }},
    {"WeeklyChallenge_RewardInfo_PopUp", "",
     [] { return OverWeeklyChallenge(&RankRewardsInfoScreen::Open); }},
    {"WeeklyChallenge_RankRewards_Popup", "",
     [] { return OverWeeklyChallenge(&WeeklyChallengeRankRewardsPopup::Open); }},
});

}  // namespace
}  // namespace zr
