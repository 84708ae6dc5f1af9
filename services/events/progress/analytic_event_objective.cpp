/*
 * Keeps one pending event for a type of objective, from the claim's start to its success.
 * CompleteBefore opens the event and saves the profile's holdings in a cache; Complete takes the
 * event back, adds what was obtained since then and sends it. The type's text is the key of both
 * the event and the cache, so the two calls must name the same type. Fields can be added in
 * between.
 */
#include "services/events/progress/analytic_event_objective.h"

#include "platform/core/log.h"

namespace zr {

void AnalyticEventObjective::CompleteBefore(ObjectiveType type, const std::string& id, int parameter) {
  if (!Instance()) return;
  const std::string key = ToText(type);
  Json& event = Instance()->FillBeforeAndGetEventParams(key);
  event.Set("objective_type", key);
  event.Set("objective_id", id.empty() ? Json() : Json(id));
  event.Set("objective_parameter", parameter);
  FillBelongings(event);
  // Reset to null here, so a feature that knows one of these must set it after this call.
  for (const char* extra : {"tier", "class", "car_id", "stage", "world_name"}) event.Set(extra, nullptr);

  EventCache& cache = Instance()->Cache(key);
  cache.SaveCarModels();
  cache.SaveCarElements();
  cache.SaveLootboxs();
  cache.SaveTickets();
  cache.SaveCoilerBonusCategories();
  cache.SaveLootboxSlots();
  cache.SaveMaterials();
}

void AnalyticEventObjective::Complete(ObjectiveType type) {
  if (!Instance()) return;
  const std::string key = ToText(type);
  // Empty when no CompleteBefore is pending, as on a second Complete for the same claim.
  const std::optional<Json> pending = Instance()->TryFillCompleteAndGetEventParams(key);
  if (!pending) return;

  Json event = *pending;
  Analytics::FillCurrencyObtainedData(event);
  Analytics::FillPlayerCollectionProgressObtainedData(event);
  EventCache& cache = Instance()->Cache(key);
  cache.FillLootboxSlotObtained(event);
  cache.FillCarElementObtained(event);
  cache.FillCarsObtained(event);
  cache.FillLootboxsObtained(event);
  cache.FillTicketsObtained(event);
  cache.FillCoilerBonusCategoriesObtained(event);
  cache.FillMaterialsObtained(event);
  // With "Coin#7" told and no change of coins in the profile, 7 is sent.
  UpdateFrom(event, pending->Members());  // what the feature has told wins over what the profile shows
  Instance()->LogEvent("objective_completed", event, key);
}

void AnalyticEventObjective::UpdateEventParamsFrom(ObjectiveType type, const Json::Object& fields) {
  if (!Instance()) return;
  if (Json* event = Instance()->GetEventParams(ToText(type)))
    UpdateFrom(*event, fields);
  else
    LogError("Didn't call CompleteBefore()!");
}

void AnalyticEventObjective::FillParamsBasedOnRewardId(ObjectiveType type, const std::string& rewardId) {
  if (!Instance()) return;
  Json fields;
  Analytics::FillCurrencyFromRewardId(fields, rewardId);
  Analytics::FillCarElementsFromRewardId(fields, rewardId);
  UpdateEventParamsFrom(type, fields.Members());
}

template struct Registered<AnalyticEventObjective>;

}  // namespace zr
