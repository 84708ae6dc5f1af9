/*
 * Brings the seasonal tabs in line with the event whenever the screen is shown. OnShow lifts a
 * leftover input block, begins the phase, asks the token shop for its items and then checks the
 * selected tab. The notification marks are read afresh from the event's own controllers and kept
 * nowhere here.
 */
#include "ui/screens/global_events/seasonal/halloween_screen.h"

#include "foundation/objects/object_extensions.h"
#include "meta/global_events/bazaar/halloween_bazaar.h"
#include "meta/global_events/bingo/seasonal_bingo.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/investment/halloween_invest_controller.h"
#include "meta/global_events/roulette/halloween_roulette_controller.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "ui/framework/screens/input_blocking.h"
#include "ui/screens/global_events/seasonal/halloween_home.h"
#include "ui/screens/global_events/shop/halloween_token_shop_controller.h"

namespace zr {

template struct Registered<HalloweenScreen>;

void HalloweenScreen::ShowTab(Tabs tab) {
  if (const auto screen = ScreenController::Instance().GetScreen<HalloweenScreen>())
    screen->GoToTab(tab, HalloweenEvent::IsActive());
}

void HalloweenScreen::OnShow() {
  _inputBlocker->SetIsBlocked(false);
  const float secondsLeft = HalloweenEvent::GetTimeToLeft();
  // The second argument is true when the event is not active. The time left is read once, so that
  // the phase and the shop go by the same value.
  BeginPhase(secondsLeft, !HalloweenEvent::IsActive());
  // With no time left the server is not asked for items.
  if (secondsLeft > 0) _tokenShop->Refresh();
  CheckSelectedTab();
}

void HalloweenScreen::UpdateNotifications() {
  const HalloweenEvent& event = GlobalEventManager::Halloween();
  // Each mark is switched both ways, so one whose reason has gone disappears at the next call.
  SetActiveSafe(_notificationBingo, event.Bingo().CanCollectAnyReward());
  SetActiveSafe(_notificationRoulette, event.Roulette().HasFreeAttempt());
  SetActiveSafe(_notificationBazaar, event.Bazaar().HasNotification());
  SetActiveSafe(_notificationInvest, event.Invest().HasNotification());
  SetActiveSafe(_notificationTokenShop, event.HasFreeToken());
}

void HalloweenScreen::ResetPages() { HalloweenHome::Reset(); }

void HalloweenScreen::Describe(FieldTable& table) {
  EventTabsScreen::Describe(table);
  table.Field("tokenShop", &HalloweenScreen::_tokenShop);
}

}  // namespace zr
