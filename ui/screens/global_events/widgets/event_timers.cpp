/*
 * Writes the countdowns of the limited-time events into their labels. The base's OnFrame decides
 * when to refresh, asks the derived timer for the seconds and then for the format, and has UITimer
 * build the text. The event timers switch to the bazaar's text in the last phase, and the bingo
 * timers switch theirs when no further card will come before the event ends.
 */
#include "ui/screens/global_events/widgets/event_timers.h"

#include "foundation/time/calendar.h"
#include "meta/global_events/bingo/seasonal_bingo.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "platform/canvas/text/label.h"
#include "platform/core/time.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<UIGlobalEventTimer>;
template struct Registered<HalloweenTimer>;
template struct Registered<UIGlobalEventBingoTaskTimer>;
template struct Registered<HalloweenTaskTimer>;

namespace {
constexpr const char* bazaarFormat = "Bazaar closes in {0}";  // a text key, for an event's last phase
}

void EventCountdown::OnFrame() {
  if (_nextUpdate >= Time::Now()) return;
  const std::optional<float> seconds = SecondsLeft();
  // Set before the early return, so that a missing event is looked for again after 5 seconds and
  // not on each frame. A refresh at 10.0 puts the next one just after 10.5, or after 15.0 if there
  // was nothing to count.
  _nextUpdate = Time::Now() + (seconds ? DelayForUpdate : BigDelayForUpdate);
  if (!seconds) return;
  const std::string format = TimeFormat(), text = UITimer::GetText(format, FromSeconds(*seconds), true);
  // Without a format the text is the bare time, so the clock icon goes in front of it.
  _timeLeft->text = format.empty() ? UIFontSprite::GetSpriteTag(UIFontSprite::Timer) + " " + text : text;
}

void EventCountdown::Describe(FieldTable& table) {
  table.Field("timeLeft", &EventCountdown::_timeLeft);
  table.Field("timeFormat", &EventCountdown::_timeFormat);
}

std::optional<float> UIGlobalEventTimer::SecondsLeft() const {
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveEvent();
  if (!event) return std::nullopt;
  // Before the start it counts down to the start, and from then on to the end: with 3600 seconds
  // to the start it shows an hour, whatever is left after that.
  return event->TimeToStart() > 0 ? event->TimeToStart() : event->TimeToLeft();
}

std::string UIGlobalEventTimer::TimeFormat() const {
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveEvent();
  return event && event->IsActiveOnlyShop() ? bazaarFormat : EventCountdown::TimeFormat();
}

std::optional<float> HalloweenTimer::SecondsLeft() const { return HalloweenEvent::GetTimeToLeft(); }

std::string HalloweenTimer::TimeFormat() const {
  // Whenever the event is not active the bazaar's text is used, so the configured format serves
  // the active phase alone.
  return HalloweenEvent::IsActive() ? EventCountdown::TimeFormat() : bazaarFormat;
}

std::optional<float> UIGlobalEventBingoTaskTimer::SecondsLeft() const { return Bingo::GetTimeToUpdate(); }

std::string UIGlobalEventBingoTaskTimer::TimeFormat() const {
  constexpr float tolerance = 1;  // seconds between the two looks at the clock
  // With 100 seconds to the next card and 100.4 to the event's end, 100.4 < 101 means that both
  // fall together and this card is the last. With 86500 seconds left in the event the configured
  // format stays.
  return EventSecondsLeft() < Bingo::GetTimeToUpdate() + tolerance ? "Ends in {0}"
                                                                   : EventCountdown::TimeFormat();
}

float UIGlobalEventBingoTaskTimer::EventSecondsLeft() const {
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveEvent();
  // Zero lies below any coming update plus the tolerance, so without an event TimeFormat picks the
  // ending text.
  return event ? event->TimeToLeft() : 0;
}

float HalloweenTaskTimer::EventSecondsLeft() const { return HalloweenEvent::GetTimeToLeft(); }

}  // namespace zr
