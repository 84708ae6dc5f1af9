#pragma once

#include <string>

#include "foundation/time/unbiased_time.h"
#include "platform/core/life.h"
#include "testing/temporary_folder.h"

namespace zr {

// The game server of a test runs no limited-time events, so that no test depends on the date. One that is started while
// this object exists has the shipped schedule, and a clock that stands at noon of the given day, counted from the start
// of a winter round.
//
//   EventCalendar calendar{EventCalendar::winterStarts};
//   StartMidGame();
class EventCalendar : public Living {
 public:
  // As in content/prefabs/global_event_schedule_*.json: a winter round in January and a seasonal one in October.
  static constexpr int winterAnnounced = 0, winterStarts = 2, winterShopOnly = 9, winterEnded = 11,
                       nextRound = 14;
  static constexpr int seasonalStarts = 280, seasonalShopOnly = 287, seasonalEnded = 289;

  explicit EventCalendar(int day);

  // Moves the server's clock and the game's. The game notices as it does when time passes.
  void MoveTo(int day, TimeSpan timeOfDay = std::chrono::hours(12));

  static EventCalendar* Current() { return _current.Get(); }
  std::string ClockFile() const { return _folder.Path() / "clock"; }

 private:
  static inline Ref<EventCalendar> _current;
  TemporaryFolder _folder;
};

}  // namespace zr
