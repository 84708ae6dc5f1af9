#pragma once

#include <string>

#include "foundation/time/calendar.h"
#include "platform/maths/maths.h"

namespace zr {

// When a season runs, for the reminders. The seconds are negative once the moment has passed.
struct SeasonInfo {
  std::string name;                          // localised
  int startTimestamp = 0, endTimestamp = 0;  // Unix seconds

  int GetSecondsTillSeasonStart() const { return SecondsTill(startTimestamp); }
  // In single precision, so the middle is off by up to a minute.
  int GetSecondsTillSeasonMid() const {
    return SecondsTill(ToInt(float(endTimestamp - startTimestamp) * 0.5f + float(startTimestamp)));
  }
  int GetSecondsTillOneDayToSeasonEnd() const { return SecondsTill(endTimestamp - secondsPerDay); }
  int GetSecondsTillSeasonFinish() const { return SecondsTill(endTimestamp); }

 private:
  static int SecondsTill(int timestamp) { return timestamp - UnbiasedTime::ToUnixSeconds(); }
};

}  // namespace zr
