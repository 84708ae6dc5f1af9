#pragma once

#include "foundation/upward.h"

namespace zr {

enum class ResultScreenKind {
  Reward,
  LeagueTeam,
  LeagueSolo,
  WeeklyChallenge,
  EventsRaceReward,
  Event,
  Campaign,
  DailyChallenge
};

// The screens that show how a race ended.
class ResultScreens {
 public:
  class Absent;
  virtual ~ResultScreens() = default;

  virtual void Show(ResultScreenKind screen) = 0;  // a league screen that is open already stays as it is
};

class ResultScreens::Absent : public ResultScreens {
  void Show(ResultScreenKind) override {}
};

}  // namespace zr
