/*
 * Registers example states of the collections screens, each as a routine under a screen's name and
 * a variant's name. A routine first brings the profile or the achievements into the state it
 * needs, then opens the screen and, where more is to be seen, waits for the server and presses
 * buttons. Preparation comes before opening so that the screen is built from the changed data.
 * PressInCollections builds on OpenCollections, and so also starts with its two claimed cars.
 */
#include "foundation/saves/local_saves.h"
#include "meta/achievements/achievement_controller.h"
#include "meta/collections/collections_manager.h"
#include "platform/controls/button.h"
#include "schema/types/achievements.h"
#include "schema/types/collections.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "ui/examples/screen_examples.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/screens/collections/achievement_lists/achievements_screens.h"
#include "ui/screens/collections/achievement_lists/collections_screen.h"
#include "ui/screens/collections/examples/example_chains.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/collections/synergy/bonus_collections_screen.h"
#include "ui/screens/collections/synergy/synergy_panel.h"
#include "ui/screens/garage/cards/card_viewer.h"
#include "ui/screens/results/examples/example_races.h"

namespace zr {

// Gives each achievement the same progress. The states are changed before the restart, so that the
// controller starts again from the new values.
void StartExampleChains(int wins) {
  for (const auto& state : Profile::Client().achievements->achievementStates) state->current = wins;
  AchievementController::Instance()->RestartAchievements();
}

namespace {

// With two cars claimed, which reach the second collector level.
Routine OpenCollections(CollectorScreenTabs tab) {
  for (schema::CarModel model : {schema::CarModel::Slugward, schema::CarModel::Whiskdash}) {
    // The claims go one at a time: the wait lets the server answer the first before the second is
    // sent.
    CollectionsManager::Instance().Cars().ClaimCar(model, {});
    co_await ExampleRaces::UntilServerAnswered();
  }
  CollectionsMainScreen::Open(tab, {});
  // Opening may ask the server too, so its answer is awaited, and then half a second more for the
  // screen to settle.
  co_await ExampleRaces::UntilServerAnswered();
  co_await Seconds(0.5f);
}

// Sets the collector level directly instead of claiming enough cars to reach it.
Routine ShowHighestLevel() {
  // This edits the server's side of the profile, not the client's copy that StartExampleChains
  // changes.
  schema::TCollectorData& data = Profile::Server().collectionProgress.Edit().collectorData.Edit();
  data.level = CollectionsManager::Instance().CollectorLevels().MaxLevel();
  data.points = 100'000;
  // The edit above goes past the usual requests, so the listeners are told by hand, before the
  // screen opens.
  Profile::onProfileUpdate.SafetyInvoke();
  CollectionsMainScreen::Open(CollectorScreenTabs::Profile, {});
  co_await ExampleRaces::UntilServerAnswered();
  co_await Seconds(0.5f);
}

// The parameters are taken by value because the routine goes on after its caller has returned; a
// reference to the caller's list would dangle after the first wait.
Routine PressInCollections(CollectorScreenTabs tab, std::vector<std::string> buttons) {
  co_await OpenCollections(tab);
  for (const std::string& button : buttons) {
    // Each button is looked up only when its turn comes, as it may belong to a view that the press
    // before it has opened. The waits below give that view time to appear.
    NamedControls::Find(button)->Get<Button>()->onClick.SafetyInvoke();
    co_await ExampleRaces::UntilServerAnswered();
    co_await Seconds(0.5f);
  }
}

// Fits any screen with a static Show that needs no arguments. Nothing is awaited, and the
// co_return is what makes the function a Routine.
template <class TScreen>
Routine ShowWithChains() {
  StartExampleChains(1);
  TScreen::Show();
  co_return;
}

// The screen shows its cards only to a player who comes back from one of them.
Routine ReturnFromCard() {
  CardCollectionManager& cards = *CardCollectionManager::Instance();
  // The cards have to be set up before GetCardById is asked for one below.
  cards.InitIfNeeded();
  CollectionsScreen::Show();
  co_await Seconds(0.2f);
  // The screen is fetched only after Show and a short wait, so that it exists by then.
  ScreenController::Instance().GetScreen<CollectionsScreen>()->SelectCard(
      cards.GetCardById("card_whiskdash"));
  co_await Seconds(0.2f);
  // Closing the viewer is what brings the player back to the list, the state this example is
  // after.
  ViewNewCardsScreen::Close();
}

// The constant exists for its initializer, which registers the list as the program starts. The
// routines are only stored then and run later, so none of them touches the profile this early.
const bool collectionsExamplesAdded = AddScreenExamples({
    {"CollectionScreen", "", [] { return OpenCollections(CollectorScreenTabs::Profile); }},
    {"CollectionScreen", "highestLevel", ShowHighestLevel},
    {"CollectionScreen", "cars", [] { return OpenCollections(CollectorScreenTabs::ZR); }},
    {"CollectionScreen", "skins", [] { return OpenCollections(CollectorScreenTabs::Skins); }},
    {"CollectionScreen", "sets", [] { return OpenCollections(CollectorScreenTabs::Upgrade); }},
    {"CollectionScreen", "coiler", [] { return OpenCollections(CollectorScreenTabs::Coiler); }},
    {"CollectionScreen", "explorer", [] { return OpenCollections(CollectorScreenTabs::Explorer); }},
    {"CollectionScreen", "common",
     []() -> Routine {
       // One win for each achievement, set before the tab opens, so that its list starts with some
       // progress.
       StartExampleChains(1);
       CollectionsMainScreen::OpenAchievementTab("cars");
       co_await Seconds(0.5f);
     }},
    {"Coll_Bonus_PopUp", "",
     [] {
       return PressInCollections(CollectorScreenTabs::Upgrade, {"CollectionsUpgradeTopView.buttonInfo"});
     }},
    {"Coll_NextLevelInfo_PopUp", "",
     []() -> Routine {
       CollectionsMainScreen::Open();
       co_await Seconds(0.5f);
       // Calls the tab's handler directly instead of pressing a button, so the screen has to be
       // open first, hence the wait.
       CollectionsProfileTab::OnNextLevel();
     }},
    {"CongSc_LevelUp_PopUp", "",
     [] {
       // The two cars that OpenCollections claims reach the second collector level, which gives
       // this button a level to claim.
       return PressInCollections(CollectorScreenTabs::Profile, {"CollectionsProfileTabView.levelUpButton"});
     },
     true},
    {"CongSc_LevelUp_MarketingPopUp", "",
     [] {
       LocalSaves::Saves().isTarnelTokenInfoPopupShown = true;  // or that popup would cover it
       // The order matters: the second button is on the level-up view, which the first one opens.
       return PressInCollections(CollectorScreenTabs::Profile, {"CollectionsProfileTabView.levelUpButton",
                                                                "CollectionsProfileLevelUpView.button"});
     },
     true},
    {"CollectionsScreen", "", ShowWithChains<CollectionsScreen>},
    {"CollectionsScreen", "cards", ReturnFromCard},
    {"AchievementsScreen", "", ShowWithChains<AchievementsScreen>},
    {"RaceAchievementsScreen", "", ShowWithChains<RaceAchievementsScreen>},
    {"BonusCollectionsScreen", "", []() -> Routine { co_return BonusCollectionsScreen::Show(); }},
    {"BonusDetailsScreen", "", []() -> Routine { co_return BonusDetailsScreen::Show(); }},
});

}  // namespace
}  // namespace zr
