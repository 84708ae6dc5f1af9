/*
 * Drives the hub screen of the running global event, and ends early where its lookup finds no
 * event. Showing the screen first unblocks input, then starts the phase from the event's remaining
 * time and picks a tab. The notification marks are read afresh from the event's parts whenever the
 * base asks for them. The tab logic itself is inherited, and this class supplies the hooks and two
 * fields of its own.
 */
#include "ui/screens/global_events/hub/global_event_screen.h"

#include "foundation/objects/object_extensions.h"
#include "meta/global_events/bazaar/global_event_bazaar.h"
#include "meta/global_events/bingo/global_event_bingo.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/global_events/investment/global_event_invest_controller.h"
#include "meta/global_events/roulette/global_event_roulette_controller.h"
#include "meta/global_events/shop/global_event_shop_controller.h"
#include "schema/types/global_events.h"
#include "ui/framework/lists/paged_views.h"
#include "ui/framework/screens/input_blocking.h"

namespace zr {

template struct Registered<GlobalEventScreen>;

void GlobalEventScreen::ShowTab(Tabs tab) {
  // The event is looked up first, so without one the screen is not even fetched.
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveEvent();
  if (!event) return;
  if (const auto screen = ScreenController::Instance().GetScreen<GlobalEventScreen>())
    screen->GoToTab(tab, event->IsActive());
}

std::string GlobalEventScreen::ActiveGameEvent() const {
  // This reads the visible event's row, not the running event that the other methods look up, and
  // gives an empty string if there is no row.
  const GlobalEventRow row = GlobalEventManager::FirstVisibleEventsData();
  return row ? ToText(row->uniqueEvent) : std::string();
}

void GlobalEventScreen::OnShow() {
  // Unblocking comes before the early return, so the screen takes input even when no event is
  // found.
  _inputBlocker->SetIsBlocked(false);
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveEvent();
  if (!event) return;
  BeginPhase(event->TimeToLeft(), event->IsActiveOnlyShop());
  CheckSelectedTab();
}

void GlobalEventScreen::UpdateNotifications() {
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveAndCurrentEvent();
  if (!event) return;
  SetActiveSafe(_notificationBazaar, event->Bazaar().HasNotification());
  // In the shop-only phase just the bazaar mark is refreshed, and the marks below are left as they
  // were.
  if (event->IsActiveOnlyShop()) return;
  SetActiveSafe(_notificationHome, event->CanCollectDailyReward());
  SetActiveSafe(_notificationBingo, event->Bingo().HasNotification());
  SetActiveSafe(_notificationRoulette, event->Roulette().HasNotification());
  SetActiveSafe(_notificationInvest, event->Invest().HasNotification());
  SetActiveSafe(_notificationTokenShop, event->Shop().HasNotification());
}

void GlobalEventScreen::ResetPages() { _infoPages->Reset(); }

void GlobalEventScreen::Describe(FieldTable& table) {
  // The bazaar, bingo and other marks are inherited, so the base has to describe its own fields.
  EventTabsScreen::Describe(table);
  table.Field("notificationHome", &GlobalEventScreen::_notificationHome);
  table.Field("infoPages", &GlobalEventScreen::_infoPages);
}

}  // namespace zr
