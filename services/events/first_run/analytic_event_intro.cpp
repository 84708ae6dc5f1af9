/*
 * Builds one "video" event for either end of the intro and sends it at once, with no pending state
 * in between; a choice of None leaves "end_type" empty.
 */
#include "services/events/first_run/analytic_event_intro.h"

#include "foundation/text/text.h"
#include "services/upward/screen_facts.h"

namespace zr {

void AnalyticEventIntro::LogEvent(Type type, PlayerChoice choice) {
  if (!Instance()) return;
  LogAtOnce("video", {{"event_type", type == Type::Start ? "video_start" : "video_end"},
                      {"end_type", choice == PlayerChoice::None ? "" : ToLower(ToText(choice))},
                      {"video_id", "GameINTRO"},
                      {"location_from", Upward<ScreenFacts>::Get().PreviousName()}});
}

template struct Registered<AnalyticEventIntro>;

}  // namespace zr
