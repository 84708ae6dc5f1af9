#pragma once

#include <string_view>

#include "platform/core/json.h"

namespace zr {

// The local record of everything that analytics report: one JSON object a line, {"table": ..., "event": {...}}, in the
// data folder. A full file replaces the previous one, so the two never take more than twice the size in the settings.
class AnalyticsJournal {
 public:
  static constexpr std::string_view file = "analytics.jsonl", previousFile = "analytics.previous.jsonl";

  static void Append(std::string_view table, const Json& event);
};

}  // namespace zr
