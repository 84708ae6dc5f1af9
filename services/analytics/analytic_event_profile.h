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
  struct Codes {
    std::string language;  // of the device; empty when it tells none
    std::string country;   // of the player's profile
  };

  static std::string_view GetAgeLabel(int age);
  static std::string GetScreenSizeString();   // as "1920x1080"
  static Codes GetLanguageAndCountryCodes();  // in capitals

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
