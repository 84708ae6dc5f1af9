#pragma once

#include <string>
#include <string_view>

#include "platform/core/json.h"
#include "platform/scene/routine.h"

namespace zr {

// Posts each event on its own to the analytics REST endpoint of the settings, if there is one. No frame waits for the
// answer. An event whose request fails is logged and lost.
class QBAnalytics {
 public:
  static void AddEvent(std::string_view table, const Json& event);

 private:
  static constexpr std::string_view topic = "zoomrails", version = "_0_1";
  static constexpr bool isEnableLogs = false;  // of successful requests

  static Json MakeSendingData(const Json& event);
  static Routine SendAsync(std::string json, std::string table, bool logSuccess);
};

}  // namespace zr
