#pragma once

#include <string_view>
#include <vector>

#include "foundation/text/text.h"
#include "platform/content/storage.h"
#include "platform/core/json.h"
#include "services/analytics/analytics_journal.h"

namespace zr {

// The analytics events of that name which the game has sent in this world, the oldest first.
inline std::vector<Json> SentEvents(std::string_view name) {
  std::vector<Json> events;
  const std::string journal = DataFiles::Read(AnalyticsJournal::previousFile).value_or("") +
                              DataFiles::Read(AnalyticsJournal::file).value_or("");
  for (const std::string_view line : Split(journal, "\n")) {
    if (line.empty()) continue;
    const Json entry = Json::Parse(line);
    if (entry["event"]["event_name"].AsText() == name) events.push_back(entry["event"]);
  }
  return events;
}

// The values of some keys as one JSON text, for a comparison that shows every difference. A missing key reads as null.
inline std::string Pick(const Json& event, std::initializer_list<std::string_view> keys) {
  Json::Array values;
  for (const std::string_view key : keys) values.push_back(event[key]);
  return Json(std::move(values)).Write();
}

}  // namespace zr
