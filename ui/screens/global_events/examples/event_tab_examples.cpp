/*
 * Registers examples of the hub's other tabs, and of popups over them, for both event screens. The
 * templates stack: OpenTabWithFunds fills the account and opens a tab, OpenLargestBazaar puts a
 * grown account before that, and OpenOverTab puts a popup after it. Each step is awaited before
 * the next, so a popup or tab opens on an account that the server has already changed.
 */
#include "server/calls/developer_calls.h"
#include "server/calls/shop_calls.h"
#include "server/facade/network_service_manager.h"
#include "testing/event_calendar.h"
#include "ui/examples/screen_examples.h"
#include "ui/examples/veteran.h"
#include "ui/screens/global_events/hub/global_event_screen.h"
#include "ui/screens/global_events/investment/global_event_invest_view.h"
#include "ui/screens/global_events/roulette/roulette_fill_popup.h"
#include "ui/screens/global_events/roulette/roulette_info_popups.h"
#include "ui/screens/global_events/seasonal/halloween_screen.h"

namespace zr {
namespace {

// For a player who can afford some of what the event offers, and has reached today's small investment target.
template <class Hub, EventTab tab>
Routine OpenTabWithFunds() {
  // The same four items are given whichever hub is opened, so one template serves both screens.
  for (const char* item :
       {"christmax2019_utokens#12", "christmax2019_cdecos#130", "pumpkinticket#12", "candy#130"})
    server::CheatAdd(item);
  server::BuyFunds("coin_pack_1", schema::TCashType::Gear);
  // One wait covers the four additions and the purchase above.
  co_await While(NetworkServiceManager::IsAwaitingServer);
  Hub::ShowTab(tab);
  // Showing a tab may send calls of its own. They are waited for too, before OpenOverTab lays a
  // popup on top.
  co_await While(NetworkServiceManager::IsAwaitingServer);
}

// With parts of every tier.
template <class Hub>
Routine OpenLargestBazaar() {
  // Comes before the tab is opened. In the other order the bazaar would open for the account as it
  // was.
  co_await BecomeVeteran();
  co_await OpenTabWithFunds<Hub, EventTab::Bazaar>();
}

// The function to call and its arguments are template arguments, so each instantiation is a
// routine without parameters that fits the list below. With InvestPopup::Show the pack is empty
// and the call is Show(); with GlobalEventRouletteFillPopup::Open and 0 it is Open(0).
template <class Hub, EventTab tab, auto open, auto... arguments>
Routine OpenOverTab() {
  co_await OpenTabWithFunds<Hub, tab>();
  open(arguments...);
}

// One day after the start, whereas the hub examples use the starting day itself.
constexpr int tabsWinterDay = EventCalendar::winterStarts + 1,
              tabsSeasonalDay = EventCalendar::seasonalStarts + 1;

// The entries largestBazaar and lastDays of HalloweenScreen run the same routine; the day alone
// makes them show different phases.
const bool eventTabExamplesAdded = AddScreenExamples({
    {"GlobalEventScreen", "roulette", OpenTabWithFunds<GlobalEventScreen, EventTab::Roulette>, false,
     tabsWinterDay},
    {"GlobalEventScreen", "bazaar", OpenTabWithFunds<GlobalEventScreen, EventTab::Bazaar>, false,
     tabsWinterDay},
    {"GlobalEventScreen", "largestBazaar", OpenLargestBazaar<GlobalEventScreen>, false, tabsWinterDay},
    {"GlobalEventScreen", "investment", OpenTabWithFunds<GlobalEventScreen, EventTab::Bonuses>, false,
     tabsWinterDay},
    {"GlobalEventScreen", "shop", OpenTabWithFunds<GlobalEventScreen, EventTab::Shop>, false, tabsWinterDay},
    {"HalloweenScreen", "roulette", OpenTabWithFunds<HalloweenScreen, EventTab::Roulette>, false,
     tabsSeasonalDay},
    {"HalloweenScreen", "bazaar", OpenTabWithFunds<HalloweenScreen, EventTab::Bazaar>, false,
     tabsSeasonalDay},
    {"HalloweenScreen", "largestBazaar", OpenLargestBazaar<HalloweenScreen>, false, tabsSeasonalDay},
    {"HalloweenScreen", "lastDays", OpenLargestBazaar<HalloweenScreen>, false,
     EventCalendar::seasonalShopOnly},
    {"HalloweenScreen", "investment", OpenTabWithFunds<HalloweenScreen, EventTab::Bonuses>, false,
     tabsSeasonalDay},
    {"HalloweenScreen", "shop", OpenTabWithFunds<HalloweenScreen, EventTab::Shop>, false, tabsSeasonalDay},
    {"Invest_PopUp", "", OpenOverTab<GlobalEventScreen, EventTab::Bonuses, InvestPopup::Show>, false,
     tabsWinterDay},
    {"RouletteFill_PopUp", "",
     OpenOverTab<GlobalEventScreen, EventTab::Roulette, GlobalEventRouletteFillPopup::Open, 0>, false,
     tabsWinterDay},
    {"RouletteInfo_PopUp", "",
     OpenOverTab<GlobalEventScreen, EventTab::Roulette, GlobalEventRouletteInfoPopup::Open, 0>, false,
     tabsWinterDay},
    {"HalloweenRouletteInfo_PopUp", "",
     OpenOverTab<HalloweenScreen, EventTab::Roulette, HalloweenRouletteInfoPopup::Open,
                 schema::TRouletteType::ghost>,
     false, tabsSeasonalDay},
});

}  // namespace
}  // namespace zr
