#pragma once

#include <string>

#include "services/analytics/base_analytic_event.h"

namespace zr {

class BaseScreen;

// Sends "navigation" for every change of the visible screen or tab, with the time spent on the one that was left, and
// reports the new screen to the app analytics.
class AnalyticEventNavigation : public BaseAnalyticEvent<AnalyticEventNavigation> {
 public:
  void OnStarted() override;

 private:
  struct Place {
    std::string screen, tab;
    bool operator==(const Place&) const = default;
  };

  static Place PlaceOf(Ref<BaseScreen> screen);
  void OnScreenChanged();
  // `screen` is the one entered, unless that is a window of the system.
  void Send(const Place& entered, Ref<BaseScreen> screen);

  Place _current;
};

}  // namespace zr
