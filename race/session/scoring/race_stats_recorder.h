#pragma once

#include "platform/core/life.h"

namespace zr {

class RaceEventsMediator;

// Books what the event bus and the statistic triggers report into RaceStats, for as long as it lives. Hits and takedowns
// are worth their multiplier plus a share of the victim's score, so that attacking a good racer pays more.
class RaceStatsRecorder : public Living {
 public:
  RaceStatsRecorder();

 private:
  void RecordDriving(RaceEventsMediator& bus);
  void RecordFights(RaceEventsMediator& bus);
  void RecordTraps(RaceEventsMediator& bus);
  void RecordTrackObjects(RaceEventsMediator& bus);
};

}  // namespace zr
