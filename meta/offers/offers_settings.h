#pragma once

#include <vector>

#include "schema/types/offers.h"

namespace zr {

// The groups of offer types that have rules of their own, and the order in which offers are shown.
struct OffersSettings {
  using Types = std::vector<schema::TOfferType>;
  using enum schema::TOfferType;

  static inline const Types starterOfferTypes = {beginner_pack1, beginner_pack2, beginner_pack3};
  static inline const Types dailyOfferTypes = {daily_progression_pack, daily_vehicle_pack,
                                               daily_resource_pack, weekly_resource_pack};
  static inline const Types weeklyOfferTypes = {weekly_pack};
  // These are hidden for the rest of the day once they have opened by themselves.
  static inline const Types showOncePerRepeatPeriodTypes = {glint_gold};
  // These stay among the current offers after they are bought.
  static inline const Types filterPurchasedPassOfferTypes = {daily_resource_pack, fixed_date, super_offer};

  // The configuration's order, or a built-in one when it has none. A type that it lacks comes before all others.
  static Types PrioritiesList();
};

}  // namespace zr
