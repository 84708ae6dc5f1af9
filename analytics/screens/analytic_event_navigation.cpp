/*
 * Turns changes of screen and tab into "navigation" events. The signals lead to OnScreenChanged,
 * which settles the place that was left, and on to Send, which drops repeats, logs the move and
 * restarts the screen timer. `_current` holds the last place entered and is what the next move is
 * compared with. The system's tracking window goes straight to Send, without a look at the screen
 * stack.
 */
#include "analytics/screens/analytic_event_navigation.h"

#include "services/ads/ads_consent_service.h"
#include "services/backend/app_analytics.h"
#include "services/events/menus/menu_events.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/framework/screens/reported_screens.h"
#include "ui/screens/garage/ways_to_earn/ways_to_earn_popup.h"
#include "ui/screens/global_events/hub/global_event_screen.h"
#include "ui/screens/global_events/seasonal/halloween_screen.h"

namespace zr {

void AnalyticEventNavigation::OnStarted() {
  static constexpr const char* trackingWindow = "SystemAdTrackWindow";
  ScreenController::Instance().onScreenStackChanged.Add(this, &AnalyticEventNavigation::OnScreenChanged);
  // The two event screens announce their tabs themselves, and the same handler then reports a move
  // within one screen.
  GlobalEventScreen::OnSelectTab.Add(this, &AnalyticEventNavigation::OnScreenChanged);
  HalloweenScreen::OnSelectTab.Add(this, &AnalyticEventNavigation::OnScreenChanged);
  AdsConsentService::onOpenSystemAdTrackConsentWindow.Add(this, [this] { Send({trackingWindow}, {}); });
  AdsConsentService::onCloseSystemAdTrackConsentWindow.Add(
      this, [] { AnalyticEventElementInteraction::Log(trackingWindow, AdsConsentService::AdTrackStatus()); });
}

AnalyticEventNavigation::Place AnalyticEventNavigation::PlaceOf(Ref<BaseScreen> screen) {
  return {ScreenExtentions::GetName(screen), ScreenExtentions::GetTabName(screen)};
}

void AnalyticEventNavigation::OnScreenChanged() {
  const Ref<BaseScreen> top = ScreenController::Instance().Top();
  // Within one screen only the remembered tab tells what was left; the screen itself shows the new one already.
  const Ref<BaseScreen> previous = ScreenController::Instance().TransitionData().previous;
  // A new screen takes the place left from the stack's transition. If the screen is the same and
  // only its tab went from A to B, `_current` still holds A, and Send reports the step from A.
  if (PlaceOf(top).screen != _current.screen) _current = PlaceOf(previous);
  Send(PlaceOf(top), top);
}

void AnalyticEventNavigation::Send(const Place& entered, Ref<BaseScreen> screen) {
  const Place left = std::exchange(_current, entered);
  // A signal without a real change ends here, before the timer restarts, so the time on the place
  // keeps adding up.
  if (entered == left) return;
  // The time has to be read before RestartScreenTime below. For the first place there is nothing
  // to leave, so it is 0.
  Json::Object fields = {
      {"event_start_screen", left.screen},
      {"event_start_screen_state", left.tab},
      {"event_end_screen", entered.screen},
      {"time_spent", left.screen.empty() ? 0 : AnalyticEventElementInteraction::SecondsOnScreen()}};
  AnalyticEventElementInteraction::RestartScreenTime();

  // The system window comes with an empty `screen`. A dynamic_cast of null gives null, so neither
  // extra field is added.
  const auto* gameEvent = dynamic_cast<IActiveGameEventScreen*>(screen.Get());
  if (gameEvent && !gameEvent->ActiveGameEvent().empty())
    fields.emplace_back("special_event_name", gameEvent->ActiveGameEvent());
  else if (dynamic_cast<const WaysToEarnResourcePopup*>(screen.Get()))
    fields.emplace_back("event_end_screen_state", "resource " + WaysToEarnResourcePopup::ResourceId());
  LogAtOnce("navigation", fields);
  AppAnalytics::TrackScreenView(entered.screen);
}

template struct Registered<AnalyticEventNavigation>;

}  // namespace zr
