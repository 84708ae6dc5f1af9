#pragma once

#include <string>
#include <string_view>

#include "foundation/startup/singletons.h"
#include "platform/core/json.h"
#include "schema/enumerations/common.h"
#include "services/upward/progress_facts.h"

namespace zr {

// Reports the currencies of limited-time global events: what the player had at the last FillOwnedData, and what was
// spent or earned since. Nothing is written without the component, and no amounts while no global event is visible.
class AnalyticSupportSpecialCurrency : public SingletonWhileEnabled<AnalyticSupportSpecialCurrency> {
 public:
  static std::string GetCorrectSpecialCurrency(std::string_view name);
  static bool IsGlobalEventActive();

  static void FillOwnedData();  // takes the snapshot
  static void FillOwnedDict(Json& event);
  static void FillSpentDict(Json& event);
  static void FillObtainedDict(Json& event);
  static void FillSpecialEventNameDict(Json& event);
  // `raceEvent` is the global event that the current game event belongs to.
  static void FillRaceEventNameDict(Json& event, schema::UniqueEvent raceEvent);

 private:
  // Writes the balances that have risen (`direction` 1) or fallen (-1) since the snapshot.
  static void FillChanges(Json& event, const std::string& key, int direction);

  NamedCounts _owned;
};

}  // namespace zr
