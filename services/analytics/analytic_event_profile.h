#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "services/analytics/base_analytic_event.h"

namespace zr {

// Counts the analytics sessions in the profile, which releases the events that the service holds back. Once a day it
// sends "profile_information", with the device and its graphics settings.
class AnalyticEventProfile : public BaseAnalyticEvent<AnalyticEventProfile> {
 public:
  static std::string_view GetAgeLabel(int age);

  void OnStarted() override;

 private:
  void CheckSession();
  void TryToSendProfileEvent();
  Routine SendProfileEvent();

  int _sessionNumber = 1;
  std::optional<std::string> _countedSessionId;
  Routine _send;
};

}  // namespace zr
