/*
 * Prices the skipping of a box's wait. GetLootboxTimer finds the opening time, which the caller
 * hands to one of the two price functions. Both charge by the minute, with a lowest price from the
 * settings, and return 0 for a tutorial timer.
 */
#include "server/rules/lootbox_prices.h"

#include <algorithm>
#include <cmath>

#include "platform/maths/maths.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"

namespace zr {

LootboxOpeningTime GetLootboxTimer(const schema::Prefabs& prefabs, std::string_view boxId) {
  for (const auto& box : prefabs.lootboxTemplates)
    if (box->boxId == boxId) return {box->openingTimeSeconds, box->tutorial};
  // Templates are searched first and win if an id is in both lists. A box found here always counts
  // as tutorial, so it's free.
  for (const auto& box : prefabs.lootboxProfiles)
    if (box->id == boxId) return {box->openingTimeSeconds, true};
  return {};
}

int GetLootboxSpeedUpPrice(const schema::Prefabs& prefabs, LootboxOpeningTime timer, double secondsLeft,
                           schema::TCashType payWith) {
  if (timer.isTutorial) return 0;
  const schema::SettingsGameplay& settings = *prefabs.settingsGameplay;
  bool points = payWith == schema::TCashType::ZODPoint;
  float perMinute =
      float(points ? *settings.lootbox_speedUpPriceCoefZOD : *settings.lootbox_speedUpPriceCoef);
  int lowest = points ? *settings.lootbox_speedUpMinPriceZOD : *settings.lootbox_speedUpMinPrice;
  // Rounds up: 100 seconds left at 3 a minute cost 5. Time beyond the full opening time isn't
  // charged.
  return std::max(ToInt(std::ceil(float(std::min(secondsLeft, timer.seconds)) / 60 * perMinute)), lowest);
}

int GetAuxiliaryLootboxPrice(const schema::Prefabs& prefabs, LootboxOpeningTime timer) {
  if (timer.isTutorial) return 0;
  const schema::SettingsGameplay& settings = *prefabs.settingsGameplay;
  // Charges the full opening time and rounds down, unlike the speed-up price.
  return std::max(ToInt(std::floor(float(timer.seconds) / 60 * float(settings.lootbox_speedUpPriceCoef))),
                  *settings.lootbox_speedUpMinPrice);
}

}  // namespace zr
