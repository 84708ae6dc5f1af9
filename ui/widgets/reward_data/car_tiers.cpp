/*
 * Looks up a tier's color in the settings, with the enum value as index; as size_t, a negative
 * value would fail the bounds check too.
 */
#include "ui/widgets/reward_data/car_tiers.h"

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"

namespace zr {

std::optional<Color> TierColor(schema::CarTier tier) {
  const std::vector<Color>& colors = GameplaySettings::ColorSettings().tierColors;
  return size_t(tier) < colors.size() ? std::optional(colors[size_t(tier)]) : std::nullopt;
}

}  // namespace zr
