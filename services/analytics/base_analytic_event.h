#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/startup/singletons.h"
#include "platform/core/json.h"
#include "services/analytics/analytics.h"
#include "services/analytics/event_cache.h"

namespace zr {

// The events of one component that have begun and are not sent yet. Most events have a before and an after:
//
// 1. FillBeforeAndGetEventParams starts the event with the common fields, and Cache takes snapshots.
// 2. TryFillCompleteAndGetEventParams takes the event back, Cache adds what was obtained, and LogEvent sends it.
//
// Events that run side by side have different keys; the default key is the empty text.
class PendingEvents {
 public:
  // Replaces an event and the snapshots that are pending under the key.
  Json& FillBeforeAndGetEventParams(const std::string& key = {});
  // Without a pending event these two log an error. The second one leaves the event pending.
  std::optional<Json> TryFillCompleteAndGetEventParams(const std::string& key = {});
  Json* TryGetStartedEventParams(const std::string& key = {});
  Json* GetEventParams(const std::string& key = {});  // null without a pending event
  void ClearEventParams(const std::string& key = {}) { _typeToEventParams.erase(key); }

  EventCache& Cache(const std::string& key = {}) { return _typeToCacheParams[key]; }
  void ClearCache(const std::string& key = {}) { _typeToCacheParams.erase(key); }

  void LogEvent(std::string_view name, const Json& event, const std::string& key = {}, bool isDebug = false);
  // For an event without a before: sends the common fields and then its own.
  static void LogAtOnce(std::string_view name, const Json::Object& fields, bool isDebug = false);

 private:
  std::map<std::string, Json> _typeToEventParams;
  std::map<std::string, EventCache> _typeToCacheParams;
};

// The base of the event components. Their static entries do nothing while the component doesn't exist, as on the race
// server and in most tests.
template <class T>
class BaseAnalyticEvent : public SingletonWhileEnabled<T>, protected PendingEvents {};

// Copies the fields into the event, in place of values that are there.
void UpdateFrom(Json& event, const Json::Object& fields);
// What the player has, as events around a reward report it: progress, currencies, lootbox slots, parts and materials.
void FillBelongings(Json& event);

}  // namespace zr
