/*
 * Registers three sample openings of the rewards screen while the program's globals are
 * initialised: a full page, an offer with an ad, and rewards shown one at a time. Each entry pairs
 * a screen name and a variant with a coroutine that opens it.
 */
#include "ui/examples/screen_examples.h"
#include "ui/screens/rewards/rewards_screen.h"

namespace zr {

namespace {

const bool rewardsExamplesAdded = AddScreenExamples({
    {"RewardsScreen", "",
     []() -> Routine {
       // Without the car filter the list is shown just as it stands here.
       RewardsScreen::Open({.rewards = {"Paceblade_V01", "Slugward_V03", "Whiskdash#12", "SportSpecial#4",
                                        "small_box_1", "Gear#12500", "Coin#40", "Ticket#3"},
                            .filterCars = false});
       co_return;
     },
     ignoresBackKey},
    {"RewardsScreen", "ad",
     []() -> Routine {
       // Two small rewards alone could end as a toast. The extra text on a type other than
       // Congrats makes sure of the page.
       RewardsScreen::Open(
           {.rewards = {"Gear#350", "MuscleBasic#6"},
            .rewardType = RewardsScreen::RewardType::AdsX3,
            .desc = {.additionalText = "Auto race for", .additionalCurrencyReward = "AutoraceTicket#1"}});
       co_await Seconds(3);  // until the way to decline has faded in
     },
     ignoresBackKey},
    {"RewardsScreen", "one_by_one",
     []() -> Routine {
       // Showing them one by one also rules out the toast, which these two would otherwise be
       // small enough for.
       RewardsScreen::Open({.rewards = {"Coin#40", "Gear#500"},
                            .rewardType = RewardsScreen::RewardType::Events,
                            .desc = {.onlyFirstStep = true}});
       co_return;
     },
     ignoresBackKey},
});

}  // namespace

}  // namespace zr
