/*
 * Registers examples of the event hub's home and bingo tabs, the bingo popup, related event
 * screens and the garage. An entry pairs a screen and a variant name with a routine that leads
 * there and a day from EventCalendar. The routines build on one another: EarnInEvent is awaited by
 * OpenEventTab, which the popup examples await in turn before they open the popup. Their outcome
 * depends on the day as much as on the routine, since several entries share one routine.
 */
#include "foundation/time/coroutine_starter.h"
#include "meta/achievements/achievement_mechanic.h"
#include "meta/events/game_events_manager.h"
#include "meta/global_events/bingo/global_event_bingo.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "schema/rows.h"
#include "schema/types/account.h"
#include "schema/types/achievements.h"
#include "schema/types/prefabs.h"
#include "server/calls/developer_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "testing/event_calendar.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/events/details/event_details_screen.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/global_events/bingo/global_event_bingo_popup.h"
#include "ui/screens/global_events/hub/global_event_screen.h"
#include "ui/screens/global_events/seasonal/halloween_reward_sequence_screen.h"
#include "ui/screens/global_events/seasonal/halloween_screen.h"

namespace zr {
namespace {

// The item is taken by value because a coroutine keeps its parameters in its own frame. A
// reference to the caller's string could dangle after the first wait.
Routine EarnInEvent(std::string item) {
  server::CheatAdd(item);
  while (NetworkServiceManager::IsAwaitingServer()) co_await NextFrame();
}

// The money finishes one of the bingo tasks.
template <class Hub, EventTab tab>
Routine OpenEventTab() {
  // Awaited before the tab is opened, so that the hub doesn't appear while the call is still under
  // way.
  co_await EarnInEvent("Gear#500");
  Hub::ShowTab(tab);
}

Routine OpenEventRaces() {
  GlobalEventManager::GlobalEvents().OpenActiveEventHUB();
  // Nothing here reports when the hub is ready, so a fixed second is given to it.
  co_await Seconds(1);
}

Routine OpenEventRace() {
  // Takes the front of the list, so an example that uses this needs a day with at least one unique
  // event.
  EventDetailsScreen::Open(GameEventsManager::Instance()->GetUniqueEvents().front());
  // Nothing is awaited here. This statement is what makes the function a coroutine and lets it
  // yield a Routine.
  co_return;
}

// Serves all three garage entries, which differ in their day.
Routine LeaveEventHub() {
  ScreenController::Instance().PopScreenTo<GarageScreen>();
  co_await Seconds(1);
}

constexpr int hubWinterDay = EventCalendar::winterStarts, hubSeasonalDay = EventCalendar::seasonalStarts;

// The value isn't read here. The constant exists so that its initialiser adds the list.
const bool globalEventHubExamplesAdded = AddScreenExamples({
    {"GlobalEventScreen", "home", OpenEventTab<GlobalEventScreen, EventTab::Home>, false, hubWinterDay},
    {"GlobalEventScreen", "bingo", OpenEventTab<GlobalEventScreen, EventTab::Bingo>, false, hubWinterDay},
    {"GlobalEventBingoPopup", "",
     []() -> Routine {
       // Counted from zero, so this is the sixth task.
       constexpr int boxCell = 5;
       // The popup is opened last, so it lies over the bingo tab.
       co_await OpenEventTab<GlobalEventScreen, EventTab::Bingo>();
       GlobalEventBingoPopup::Open(
           GlobalEventManager::GlobalEvents().FirstActiveEvent()->Bingo().Tasks().at(boxCell));
     },
     false, hubWinterDay},
    {"GlobalEventBingoPopup", "coins",
     []() -> Routine {
       co_await OpenEventTab<GlobalEventScreen, EventTab::Bingo>();
       // Pairs a row, looked up by its id, with a fresh state, so this task can be shown whether
       // or not it is among the event's own.
       GlobalEventBingoPopup::Open(std::make_shared<AchievementMechanic>(
           FindRow(RemotePrefabsManager::Prefabs().globalEventsBingoTasks, &schema::AchievementPrefab::id,
                   std::string("winter_coins_10")),
           std::make_shared<schema::AchievementState>()));
     },
     false, hubWinterDay},
    {"EventsScreen", "winterEvent", OpenEventRaces, false, hubWinterDay},
    {"EventDetailsScreen", "winterEvent", OpenEventRace, false, hubWinterDay},
    {"EventDetailsScreen", "seasonalEvent", OpenEventRace, false, hubSeasonalDay},
    {"HalloweenScreen", "home", OpenEventTab<HalloweenScreen, EventTab::Home>, false, hubSeasonalDay},
    {"HalloweenScreen", "bingo", OpenEventTab<HalloweenScreen, EventTab::Bingo>, false, hubSeasonalDay},
    {"HalloweenRewardSequenceScreen", "",
     []() -> Routine {
       // Mixes rewards with a count, such as Gear#150, and one without, supply_box. One id comes
       // three times, with 10, 60 and 250.
       HalloweenRewardSequenceScreen::Open({"pumpkincandy#10", "Gear#150", "supply_box", "Boxbolter#5",
                                            "Coin#10", "pumpkincandy#60", "ghostcandy#20", "Gear#300",
                                            "christmax2019_cdecos#20", "pumpkincandy#250"});
       co_return;
     },
     false, hubSeasonalDay},
    {"GarageScreen_V3", "eventAnnounced", LeaveEventHub, false, EventCalendar::winterAnnounced},
    {"GarageScreen_V3", "winterEvent", LeaveEventHub, false, hubWinterDay},
    {"GarageScreen_V3", "seasonalEvent", LeaveEventHub, false, hubSeasonalDay},
});

}  // namespace
}  // namespace zr
