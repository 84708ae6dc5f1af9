/*
 * Registers example states of the garage screens, each under a screen name and a variant, with a
 * routine that brings the screen into that state. A routine opens its screen, often through a
 * helper above the table, and where the picture needs time to settle it waits before it ends. Many
 * of them work on the profile's current car, so a profile with a current fleet and car has to be
 * there when they run. Some change the profile first, by adding cards through a developer call,
 * and await the answer before the screen opens.
 */
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "server/calls/developer_calls.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "testing/event_calendar.h"
#include "ui/examples/screen_examples.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/screens/garage/car_list/car_list_screen.h"
#include "ui/screens/garage/car_views/car_select_screen.h"
#include "ui/screens/garage/car_views/car_stage_screens.h"
#include "ui/screens/garage/car_views/car_view_3d_screen.h"
#include "ui/screens/garage/cards/card_viewer.h"
#include "ui/screens/garage/cards/collections_hub.h"
#include "ui/screens/garage/enhancement/enhancement_info_popup.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/garage/menu/garage_screen_controller.h"
#include "ui/screens/garage/scene/race_garage_manager.h"
#include "ui/screens/garage/skins/skin_select_screen.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/garage/ways_to_earn/ways_to_earn_popup.h"

namespace zr {
namespace {

constexpr float cameraSeconds = 1.2f;  // until the camera has reached a screen's pose

// Looked up anew at each call, so the table below can be built before there is a profile.
Profile::CarPtr CurrentCar() { return Profile::Instance()->Fleets().CurrentFleet().CurrentCar(); }

// Takes a base id and not an owned car, which lets the not_owned example use it too.
Routine OpenUpgrade(schema::CarBaseId car) {
  UpgradeScreen::Open(car);
  co_await Seconds(cameraSeconds);
}

Routine OpenSeasonalGarage(SceneName scene) {
  // Loading starts first, then the loop waits until both hold: the loading is over and the garage
  // is shown and stable. The wait for the camera starts only after that.
  LoadingSceneManager::StartLoading(scene);
  while (LoadingSceneManager::IsLoading() || !GarageScreen::IsShownAndStable()) co_await NextFrame();
  co_await Seconds(cameraSeconds);
}

// Turns the call's result callback into something a routine can await. The lambda refers to card
// without copying it, so await the result in the expression that makes the string: a temporary
// made from a literal lives until that expression ends.
Wait GiveCard(const std::string& card) {
  return WaitForCallback([&](std::function<void()> done) { server::CheatAdd(card).OnResult(done); });
}

Routine OpenCardHub(int tab) {
  // The cards are given one at a time, each awaited before the next, so all three answers are in
  // when the hub opens. One card comes twice, to make a duplicate.
  for (const char* card : {"card_slugward", "card_slugward", "card_swiftena"}) co_await GiveCard(card);
  CollectionsHub::Open();
  // Lets a frame pass between opening the hub and looking up its selector by name.
  co_await NextFrame();
  // Tab 1 gives "CollectionsHub.collectionSelector[1]". The toggle gets a click as from a pointer,
  // so the hub switches tabs in its usual way.
  NamedControls::Find(Format("CollectionsHub.collectionSelector[{0}]", tab))
      ->Get<ToggleBase>()
      ->HandlePointerClick();
}

// Filled during static initialization. The calls that need a profile or a screen sit inside the
// lambdas and run only with the example. The lambda coroutines capture nothing, and should stay
// so: captures live in the closure object, which a suspended coroutine doesn't keep alive.
const bool garageExamplesAdded = AddScreenExamples({
    {"GarageScreen_V3", "",
     []() -> Routine {
       // Repaints the garage in place and opens nothing, so the garage screen has to exist
       // already.
       ScreenController::Instance().GetScreen<GarageScreen>()->StartRepaintAsync();
       co_await Seconds(cameraSeconds);
     }},
    {"GarageScreen_V3", "china", [] { return OpenSeasonalGarage(SceneName::Garage_new_china); }},
    {"GarageScreen_V3", "christmass", [] { return OpenSeasonalGarage(SceneName::Garage_new_christmass); }},
    {"GarageScreen_V3", "halloween", [] { return OpenSeasonalGarage(SceneName::Garage_new_halloween); }},
    {"CarListScreen_V4", "",
     []() -> Routine {
       CarListScreen::OpenCommon();
       co_await Seconds(1);
     }},
    {"CarListScreen_V4", "event",
     []() -> Routine {
       CarListScreen::OpenCommon(CarInfo::GetCarBaseId(schema::CarModel::Paceblade));
       co_await Seconds(1);
     },
     false, EventCalendar::winterStarts},
    {"UpgradeScreen_V5", "", [] { return OpenUpgrade(CurrentCar()->BaseId()); }},
    {"UpgradeScreen_V5", "not_owned",
     [] { return OpenUpgrade(CarInfo::GetCarBaseId(schema::CarModel::Thrustling)); }},
    {"SkinSelect", "",
     []() -> Routine {
       SkinSelectScreen::Open(CurrentCar());
       co_await Seconds(cameraSeconds);
     }},
    {"SkinSelect", "event",
     []() -> Routine {
       // Shows a car built from the server profile for this example, in place of the current one.
       SkinSelectScreen::Open(
           OwnedCar::CreateServerCar(Profile::Server(), schema::CarBaseId::Brawnstreak_V02));
       co_await Seconds(cameraSeconds);
     }},
    {"CarSelectScreen", "",
     []() -> Routine {
       // Evaluates the call and ends the routine without a wait.
       co_return CarSelectScreen::Open(schema::CarTier::Tier1, 10, UvpConversionTypes::Leagues);
     }},
    {"CarView3DScreen", "",
     []() -> Routine {
       CarView3DScreen::Open(CurrentCar());
       co_await Seconds(3);
     }},
    {"CarView3DScreen", "offer",
     []() -> Routine {
       CarView3DScreen::OpenForCustomCost(
           CurrentCar(), [] {}, "450");
       RaceGarageManager::Instance()->SetState(GarageState::OfferScene);
       co_await Seconds(3);
     }},
    {"CarViewScreen", "", []() -> Routine { co_return CarViewScreen::Show(CurrentCar()->id); }},
    {"CarGiftScreen", "",
     []() -> Routine {
       CarGiftScreen::Open();
       // The co_return makes this lambda a coroutine; without it the body would be a plain
       // function that returns no Routine.
       co_return;
     }},
    {"CarHistoryScreen", "",
     []() -> Routine {
       CarHistoryScreen::Open()->Repaint(CurrentCar());
       co_await Seconds(cameraSeconds);
     }},
    {"GarageScreenController", "",
     []() -> Routine {
       GarageScreenController::Open();
       co_return;
     }},
    {"CollectionsHub", "", [] { return OpenCardHub(0); }},
    {"CollectionsHub", "grand", [] { return OpenCardHub(1); }},
    {"ViewNewCardsScreen", "",
     []() -> Routine {
       CardCollectionManager& manager = *CardCollectionManager::Instance();
       // The manager is set up before the card is given, and its list is read only after the
       // answer, when the new card can be looked up by id.
       manager.InitIfNeeded();
       co_await GiveCard("card_whiskdash");
       ViewNewCardsScreen::Open()->ViewManager()->Init(AllCollectionCardsScroll::Filters::Tier,
                                                       manager.CardsList(),
                                                       manager.GetCardById("card_whiskdash"));
     }},
    {"WaysToEarnPopUp", "",
     []() -> Routine {
       WaysToEarnResourcePopup::Open(WaysToEarnResourcePurpose::LevelUp, {"Gear#500"});
       co_return;
     }},
    {"WaysToEarnPopUp", "parts",
     []() -> Routine {
       const Ref<UpgradeScreen> screen = UpgradeScreen::Open(CurrentCar());
       // The popup opens only after the camera's wait, and the ways to earn are asked for on top
       // of it, so the order of these steps matters.
       co_await Seconds(cameraSeconds);
       screen->OpenStarUpPopup();
       screen->WayToEarnStarResource(ToText(CurrentCar()->ModelId()));
     }},
    {"EnhancementlInfo_PopUp", "",
     []() -> Routine { co_return EnhancementInfoPopUp::ShowCarInfo(*CurrentCar()); }},
    {"EnhancementlInfo_PopUp", "economy",
     []() -> Routine { co_return EnhancementInfoPopUp::ShowEconomyInfo(); }},
});

}  // namespace
}  // namespace zr
