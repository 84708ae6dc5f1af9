/*
 * Builds the app-open event in memory and, on UploadEvents, moves what is buffered into the
 * journal table that Configure has set.
 */
#include "services/analytics/event_upload_sdk.h"

#include <random>

#include "foundation/text/text.h"
#include "platform/content/storage.h"
#include "services/analytics/analytics_journal.h"

namespace zr {

std::string EventUploadSdk::Local::DeviceId() {
  constexpr std::string_view key = "Analytics_DeviceId";
  // The id is made on the first call and kept in the preferences, so later runs get the same one.
  if (!Preferences::Has(key)) Preferences::Set(key, NewGuid());
  return Preferences::GetText(key);
}

void EventUploadSdk::Local::SendAppStartEvent() {
  Json event = Json::Object{{"event_name", "app_open"}, {"session_id", _sessionId.value_or("")}};
  if (_appendDeviceId) event.Set("device_id", DeviceId());
  _buffer.push_back(std::move(event));
}

void EventUploadSdk::Local::UploadEvents(OnError) {
  for (const Json& event : std::exchange(_buffer, {})) AnalyticsJournal::Append(_table, event);
}

}  // namespace zr
