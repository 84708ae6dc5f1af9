/*
 * Declares the call that opens the trophy road at a tracker, with an Absent variant that only
 * calls back.
 */
#pragma once

#include <functional>

#include "foundation/upward.h"

namespace zr {

// The screen of the trophy road.
class TrophyRoadScreens {
 public:
  class Absent;
  static constexpr int playersTracker = -1;

  virtual ~TrophyRoadScreens() = default;

  virtual void OpenAndCenterOnTracker(int tracker, std::function<void()> onOpened) = 0;
};

class TrophyRoadScreens::Absent : public TrophyRoadScreens {
  // Calls back immediately though no screen opens, so onOpened must hold a function.
  void OpenAndCenterOnTracker(int, std::function<void()> onOpened) override { onOpened(); }
};

}  // namespace zr
