/*
 * Drives the box screens into known states from outside, so that an example can show them. The
 * routines grant items through a server cheat, open a screen, press controls by name and poll
 * until the next screen is up. Longer ones start by awaiting shorter ones: RevealAllItems runs
 * RevealFirstItem, which runs StartTimer, which runs ShowSlots, so a change to an early step moves
 * the later ones too. The table at the end is registered during static initialization.
 */
#include "foundation/time/coroutine_starter.h"
#include "meta/collections/collections_manager.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/registry/services_manager.h"
#include "platform/controls/button.h"
#include "schema/types/sync.h"
#include "server/calls/developer_calls.h"
#include "testing/event_calendar.h"
#include "ui/examples/screen_examples.h"
#include "ui/examples/veteran.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/screens/boxes/info/drop_rate_screen.h"
#include "ui/screens/boxes/info/lootbox_preview_popup.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/boxes/opening/lootbox_select_reward_screen.h"
#include "ui/screens/boxes/purchase/box_info_popup.h"
#include "ui/screens/boxes/purchase/lootbox_popup.h"
#include "ui/screens/boxes/slots/lootbox_scene_screen.h"
#include "ui/screens/daily_cards/daily_reward_screen.h"
#include "ui/screens/rewards/receiving_rewards_popup.h"
#include "ui/screens/unpack/gift/gift_cube.h"
#include "ui/screens/unpack/screen/unpack_screen.h"

namespace zr {
namespace {

// Callers await the result in the same expression, so a temporary string passed as `item`, which
// the lambda holds by reference, lives until the server has answered.
Wait Grant(const std::string& item) {
  return WaitForCallback([&](std::function<void()> done) { server::CheatAdd(item).OnResult(done); });
}

// A control that can't be found counts as hidden, so callers can poll for it before its screen
// exists.
bool IsShown(std::string_view control) {
  const Ref<SceneObject> object = NamedControls::Find(control);
  return object && object->IsActiveInHierarchy();
}

// The name is taken by value because the coroutine frame has to own it across the waits. There is
// no time limit: a control that stays hidden keeps the routine waiting.
Routine Press(std::string control) {
  while (!IsShown(control)) co_await NextFrame();
  co_await Seconds(0.3f);
  NamedControls::Find(control)->Get<Button>()->onClick.SafetyInvoke();
}

// Both boxes are picked by their place in the service's list, so reordering that list changes
// which box the examples show.
ShopItemPtr VehicleBox() { return ServicesManager::GetLootboxService()->VehicleBoxes().at(0); }
ShopItemPtr SeasonBox() { return ServicesManager::GetLootboxService()->VehicleBoxes().at(1); }

Routine ShowSlots() {
  LootboxSceneScreen::Open(true);
  co_await Seconds(0.5f);
}

Routine StartTimer() {
  co_await ShowSlots();
  co_await Press("LootboxSceneScreen.button");
  co_await While([] { return !IsShown("LootboxSceneScreen.watchAdButton"); });
}

Routine RevealFirstItem() {
  co_await StartTimer();
  co_await Press("LootboxSceneScreen.button");
  co_await While([] { return !LootboxOpeningScreen::IsActive(); });
}

Routine RevealAllItems() {
  co_await RevealFirstItem();
  // The loop's step is itself a wait, so the stack is checked anew 0.2 seconds after a press and
  // the number of presses needn't be known.
  for (; !LootboxSelectRewardScreen::InStack(); co_await Seconds(0.2f))
    co_await Press("LootboxOpeningScreen.proceedBtn");
}

Routine OpenInstantBox() {
  co_await Grant("big_supply_box");
  LootboxOpeningScreen::OpenIfHaveInstantBox(true);
  co_await While([] { return !LootboxOpeningScreen::IsActive(); });
}

Routine ReceiveCar(std::string car) {
  co_await Grant(car);
  // Nothing here opens UnpackScreen; the routine counts on the grant to bring it up.
  co_await While([] { return !UnpackScreen::IsActive(); });
  co_await Seconds(0.5f);
}

Routine BreakGift(int taps) {
  // The pause comes before the tap, the first one included, so 3 taps take about 3.3 seconds.
  for (int tap = 0; tap < taps; tap++) {
    co_await Seconds(1.1f);  // longer than the box ignores taps after one
    NamedControls::Find("GiftManager.giftCube")->Get<GiftCube>()->OnClick();
  }
}

Routine UnboxCar(float secondsAfterTaps) {
  co_await ReceiveCar("Finsnap_V01");
  co_await BreakGift(GiftCube::clicksToDestroy);
  // Picks the moment to show: the table uses 0.4 seconds for the burst and 5.5 for the car.
  co_await Seconds(secondsAfterTaps);
}

Routine Buy(int count, ShopItemPtr box) {
  // The tokens come first so that PayLootbox can go through; the NotEnough_PopUp example makes the
  // same call without them.
  co_await Grant("SteelToken#100");
  BoxInfoPopup::PayLootbox(count, box);
  co_await While([] { return !UnpackScreen::IsActive(); });
  co_await Seconds(0.5f);
}

Routine OpenTenCars() {
  co_await Buy(10, VehicleBox());
  co_await Press("UnpackScreenStep1View.skipbutton");
  co_await Seconds(2);
}

Routine ShowCityBonus() {
  ReceivingRewardsPopup::Open(*CollectionsManager::Instance().Upgrades().Sets().at(0), {});
  // Lets the popup reach the top of the stack, because the next statement repaints whatever screen
  // is there, and its values must come after the popup's own.
  co_await Seconds(0.5f);
  ScreenController::Instance().Top()->Get<ReceivingRewardsView>()->Repaint(
      {.showProperties = true,
       .propertiesDesc = "Top speed",
       .propetiesValueStr = "+2%",
       .bonusShieldType = BonusCategoryType::Speed,
       .bonusShieldValue = 1,
       .bonusShieldMaxValue = 8,
       .isFirstBonusInCategory = true,
       .showCityItem = true,
       .cityDesc = {"TOKYO", "TOKYO"}});
}

// Boxes are looked up inside the lambdas, so that happens when an example runs and not during
// static initialization. The coroutine lambdas capture nothing: a capture would be read through
// the closure object, which may be gone after a suspension.
const bool boxExamplesAdded = AddScreenExamples({
    {"LootboxSceneScreen", "", ShowSlots},
    {"LootboxSceneScreen", "unlocking", StartTimer},
    {"LootboxSceneScreen", "winterEvent", ShowSlots, false, EventCalendar::winterStarts},
    {"LootboxSceneScreen", "seasonalEvent", ShowSlots, false, EventCalendar::seasonalStarts},
    {"LootboxScreen", "", RevealFirstItem, true},
    {"LootboxScreen", "instant", OpenInstantBox, true},
    {"SelectReward_V2", "", RevealAllItems},
    {"DropRate_PopUp", "", []() -> Routine { co_return DropRateScreen::Open("material_box"); }},
    {"DropRate_PopUp", "league", []() -> Routine { co_return DropRateScreen::Open("large_box_3"); }},
    {"DropRate_PopUp", "cars", []() -> Routine { co_return DropRateScreen::Open("vehicle_box_city"); }},
    {"BoxInfoScreen", "",
     []() -> Routine { co_return LootboxInfoPopup::Open("mvplarge_box_3", false, true); }},
    {"LootboxPreview_PopUp", "",
     []() -> Routine { co_return void(LootboxPreviewPopup::Open("large_box_3", false, false)); }},
    {"BoxInfoPopup", "", []() -> Routine { co_return BoxInfoPopup::Approve(VehicleBox()); }},
    {"BoxInfoPopup", "season", []() -> Routine { co_return BoxInfoPopup::Approve(SeasonBox()); }},
    {"BoxInfoPopup", "material",
     []() -> Routine { co_return BoxInfoPopup::Approve(ShopItems::GetItem(LootboxService::materialBoxId)); }},
    {"NotEnough_PopUp", "", []() -> Routine { co_return BoxInfoPopup::PayLootbox(10, VehicleBox()); }},
    {"Redirecting_PopUp", "",
     []() -> Routine {
       co_return LootboxPopup::Open({VehicleBox()->id, 0});
     }},
    {"Redirecting_PopUp", "season",
     []() -> Routine {
       co_return LootboxPopup::Open(ServicesManager::GetLootboxService()->GetNextLootboxVehicle());
     }},
    {"UnpackScreen_V2", "", [] { return ReceiveCar("Finsnap_V01"); }, true},
    {"UnpackScreen_V2", "burst", [] { return UnboxCar(0.4f); }, true},
    {"UnpackScreen_V2", "car", [] { return UnboxCar(5.5f); }, true},
    {"UnpackScreen_V2", "supplies", [] { return Buy(10, ShopItems::GetItem(LootboxService::materialBoxId)); },
     true},
    {"UnpackScreen_V2", "season",
     []() -> Routine {
       co_await Grant("TarnelToken#10");
       co_await Buy(1, SeasonBox());
     },
     true},
    {"UnpackScreen_V2", "ten", OpenTenCars, true},
    {"UnpackScreen_V2", "tenDuplicates",
     []() -> Routine {
       // This step is the sole difference from the "ten" example, and has to finish before the
       // boxes are bought.
       co_await BecomeVeteran();
       co_await OpenTenCars();
     },
     true},
    {"DailyReward", "",
     []() -> Routine {
       DailyRewardScreen::Open();
       co_await Seconds(1.5f);
     }},
    {"CongSc_ReceivingRewards_PopUp", "",
     []() -> Routine {
       co_return ReceivingRewardsPopup::Open(*CollectionsManager::Instance().Upgrades().Sets().at(0), {});
     }},
    {"CongSc_ReceivingRewards_PopUp", "city", ShowCityBonus},
});

}  // namespace
}  // namespace zr
