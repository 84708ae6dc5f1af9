/*
 * Builds one event in two halves, around the request to the game server. BeforeUpgrade writes the
 * old level, the rank and the cost into parameters that the base class keeps; Upgrade takes them
 * back, adds the new values and sends the event. Both halves have to be about the same car.
 */
#include "services/events/economy/analytic_event_car_upgrade.h"

#include "platform/core/log.h"
#include "schema/types/cars.h"
#include "server/cars/rating_manager.h"
#include "server/profile/owned_car.h"
#include "services/analytics/special_currency.h"

namespace zr {

void AnalyticEventCarUpgrade::BeforeUpgrade(const OwnedCar& car, const schema::CarUpgradeLevels& cost,
                                            bool isStarUp) {
  if (!Instance()) return;
  // Must stay a reference: Upgrade later reads what is written through it.
  Json& event = Instance()->FillBeforeAndGetEventParams();
  FillBelongings(event);
  AnalyticSupportSpecialCurrency::FillOwnedData();
  // A star-up is paid in parts, a level-up in soft currency. levelUpCarParts has to be set for
  // both, as car_element_cost reads it too: a level-up for 500 with 20 parts sends "500" and "20".
  UpdateFrom(event, {{"car_id", ToText(car.ModelId())},
                     {"car_type", ToText(car.data->carClass)},
                     {"car_tier", ToText(car.data->tier)},
                     {"car_level", car.Level()},
                     {"cost", std::to_string(isStarUp ? *cost.levelUpCarParts : *cost.levelUpSoftCurrency)},
                     {"currency_type", Analytics::GetCorrectCurrency(isStarUp ? "UpgradePart" : "Gear")},
                     {"car_element_cost", std::to_string(*cost.levelUpCarParts)},
                     {"car_rank", RatingManager::GetRating(car)}});
}

void AnalyticEventCarUpgrade::Upgrade(const OwnedCar& car, bool isStarUp) {
  if (!Instance()) return;
  std::optional<Json> event = Instance()->TryFillCompleteAndGetEventParams();
  if (!event) return;
  // Keeps the old values of one car from being joined with the new ones of another.
  if ((*event)["car_id"].AsText() != ToText(car.ModelId())) return LogError("car_id != car.modelId!");
  const ProgressFacts& progress = Upward<ProgressFacts>::Get();
  UpdateFrom(*event,
             {{"new_level", car.Level()},
              {"type", isStarUp ? "star_up" : "level_up"},
              {"new_rank", RatingManager::GetRating(car)},
              {"materials_cost", MaterialsToJson(progress.LevelUpMaterials(car.ModelId(), car.Level()))}});
  Instance()->LogEvent("car_upgrade", *event);
}

template struct Registered<AnalyticEventCarUpgrade>;

}  // namespace zr
