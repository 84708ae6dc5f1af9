#pragma once

#include "services/analytics/base_analytic_event.h"

namespace zr {

// Sends "video" for the intro video, and tells whether the player skipped it.
class AnalyticEventIntro : public BaseAnalyticEvent<AnalyticEventIntro> {
 public:
  enum class Type { Start, End };
  enum class PlayerChoice { None, Skip, Complete };

  static void LogEvent(Type type, PlayerChoice choice);
};

}  // namespace zr
