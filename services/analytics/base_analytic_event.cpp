/*
 * Keeps half-finished events and their snapshots in two maps under the same key, and passes
 * finished ones to Analytics::LogEvent. A caller begins an event, takes the snapshots, later takes
 * the event out, fills in the changes and logs it. Beginning clears the snapshots, so they have to
 * be taken after it.
 */
#include "services/analytics/base_analytic_event.h"

#include "platform/core/log.h"
#include "services/analytics/common_fields.h"

namespace zr {

Json& PendingEvents::FillBeforeAndGetEventParams(const std::string& key) {
  ClearCache(key);
  return _typeToEventParams[key] = CommonEventFields();
}

std::optional<Json> PendingEvents::TryFillCompleteAndGetEventParams(const std::string& key) {
  if (!TryGetStartedEventParams(key)) return {};
  // Extracting the node moves the event out and ends its pending state; the snapshots under the
  // key stay until LogEvent clears them.
  return std::move(_typeToEventParams.extract(key).mapped());
}

Json* PendingEvents::TryGetStartedEventParams(const std::string& key) {
  Json* event = GetEventParams(key);
  if (!event) LogError("Didn't call FillBeforeAndGetEventParams({0})!", key);
  return event;
}

Json* PendingEvents::GetEventParams(const std::string& key) {
  const auto found = _typeToEventParams.find(key);
  return found == _typeToEventParams.end() ? nullptr : &found->second;
}

void PendingEvents::LogEvent(std::string_view name, const Json& event, const std::string& key, bool isDebug) {
  Analytics::LogEvent(name, event, isDebug);
  ClearCache(key);
}

void PendingEvents::LogAtOnce(std::string_view name, const Json::Object& fields, bool isDebug) {
  Json event = CommonEventFields();
  // The event's own fields come second, so they win over a common field of the same name.
  UpdateFrom(event, fields);
  Analytics::LogEvent(name, event, isDebug);
}

void UpdateFrom(Json& event, const Json::Object& fields) {
  for (const auto& [key, value] : fields) event.Set(key, value);
}

void FillBelongings(Json& event) {
  Analytics::FillPlayerProgressData(event);
  Analytics::FillCurrencyData(event);
  Analytics::FillLootboxStatusData(event);
  Analytics::FillCarElementsData(event);
  FillMaterialsOwned(event);
}

}  // namespace zr
