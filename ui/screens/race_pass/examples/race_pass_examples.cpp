/*
 * Registers example states of the race pass screens under a screen name and a variant, each with a
 * routine that brings the game there. Most go through ShowSeason, which opens a tab of the seasons
 * screen and waits until it is on top, and OverSeason then puts a popup above it. Some first pay
 * for the pass or add experience through the server, and wait for the outcome before the next
 * step.
 */
#include "meta/seasons/seasons_manager.h"
#include "meta/shop/shop_item_cost.h"
#include "server/calls/developer_calls.h"
#include "ui/examples/screen_examples.h"
#include "ui/examples/veteran.h"
#include "ui/screens/race_pass/popups/buy_level_popup.h"
#include "ui/screens/race_pass/popups/improve_race_pass_popup.h"
#include "ui/screens/race_pass/popups/level_up_popup.h"
#include "ui/screens/race_pass/popups/new_season_popup.h"
#include "ui/screens/race_pass/popups/pass_info_popup.h"
#include "ui/screens/race_pass/popups/pass_offer_popup.h"
#include "ui/screens/race_pass/popups/reward_popup.h"
#include "ui/screens/race_pass/seasons_screen.h"
#include "ui/screens/results/examples/example_races.h"

namespace zr {
namespace {

using SeasonTab = SeasonsScreen::Tab;

// The selection is written before the screen opens, and on every call, so the default {-1, -1}
// also replaces a place that an earlier example chose.
Routine ShowSeason(SeasonTab tab, SeasonsScreenModel::RewardPlace selected = {-1, -1}) {
  SeasonsScreen::SelectedReward() = selected;
  SeasonsScreen::Open(tab);
  co_await ExampleRaces::UntilTopScreen("SeasonsScreen");
}

// The popup waits until the seasons screen is on top, so that it opens above that screen. As open
// is a plain function pointer, a lambda passed here can't capture anything.
Routine OverSeason(SeasonTab tab, void (*open)()) {
  co_await ShowSeason(tab);
  open();
}

// Pay gets no callbacks, so waiting for the server is what keeps the next step from running before
// the purchase is answered.
Routine BuyPass() {
  ShopItemCost(SeasonsManager::Instance()->GetStandardPassShopItem(), ShopSection::SeasonPass).Pay({});
  co_await ExampleRaces::UntilServerAnswered();
}

Routine ShowEveryRewardToClaim() {
  co_await BecomeVeteran();
  co_await BuyPass();
  co_await ShowSeason(SeasonTab::BattlePass);
}

// The purchase has to come first: with a premium pass in the progress, the offer shows its upgrade
// part instead of the default one.
Routine OfferUpgrade() {
  co_await BuyPass();
  co_await OverSeason(SeasonTab::BattlePass, &SeasonsPopupScreen::Open);
}

Routine ClaimFreeReward() {
  co_await ShowSeason(SeasonTab::BattlePass);
  SeasonsManager::ClaimSeasonPassLevelRewards(3, 0, {});  // a box
  co_await ExampleRaces::UntilTopScreen("SeasonsRewardPopup");
}

// Nothing here opens the popup. The routine adds the experience and waits until the popup comes to
// the top by itself.
Routine LevelUp() {
  server::CheatAdd("SeasonExp", SeasonsManager::Instance()->LevelsInfo().GetExpToNextLevel());
  co_await ExampleRaces::UntilTopScreen("SeasonsLevelUpPopup");
}

// The constant exists for its initializer, which adds the examples during static initialization.
// Rows with the same screen name are told apart by the second text.
const bool racePassExamplesAdded = AddScreenExamples({
    {"Seasons_RacePass_Common", "", [] { return ShowSeason(SeasonTab::BattlePass); }},
    {"Seasons_RacePass_Common", "complete", &ShowEveryRewardToClaim},
    {"Seasons_RacePass_Common", "car",
     [] {
       return ShowSeason(SeasonTab::BattlePass, {1, 1});
     }},
    {"Seasons_RacePass_Common", "daily", [] { return ShowSeason(SeasonTab::DailyTasks); }},
    {"Seasons_RacePass_Common", "trials", [] { return ShowSeason(SeasonTab::TrialTasks); }},
    {"Seasons_BuyLevel_PopUp_Common", "",
     [] { return OverSeason(SeasonTab::BattlePass, [] { SeasonsBuyLevelPopup::Open({}); }); }},
    {"Seasons_RacePass_BuyPopUp_Common", "",
     [] { return OverSeason(SeasonTab::BattlePass, &SeasonsPopupScreen::Open); }},
    {"Seasons_RacePass_BuyPopUp_Common", "upgrade", &OfferUpgrade},
    {"Seasons_Info_PopUp_Common", "",
     [] { return OverSeason(SeasonTab::BattlePass, &SeasonsInfoPopUp::Open); }},
    {"Seasons_Improve_RacePass_PopUp", "",
     [] { return OverSeason(SeasonTab::TrialTasks, [] { SeasonsTasksImproveRacePassPopup::Open(); }); }},
    {"Seasons_RacePass_RewardSequence", "", &ClaimFreeReward},
    {"Seasons_LevelUp_Common", "", &LevelUp},
    {"Seasons_NewSeason_Common", "", []() -> Routine { co_return SeasonsDescriptionPopupScreen::Open(); }},
});

}  // namespace
}  // namespace zr
