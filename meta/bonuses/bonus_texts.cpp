/*
 * Turns the raw numbers of collection bonuses into the texts that the player reads. A raw value is
 * first converted to the player's unit, chosen by the bonus type that its id names, then gets its
 * sign, decimals and percent mark, and is localized last. The overloads that take a record, an id
 * or a view differ in where they find the flags, and end in the same formatter. The improve label
 * joins two such texts, and achievement descriptions share the speed conversion.
 */
#include "meta/bonuses/bonus_texts.h"

#include <cmath>

#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "meta/achievements/collection_achievement.h"
#include "meta/bonuses/bonus_lists.h"
#include "meta/upgrades/upgrade_display.h"
#include "meta/upward/text_tags.h"
#include "schema/types/achievements.h"
#include "schema/types/collections.h"

namespace zr {
namespace {

// An id that names no type becomes None, whose values are shown unconverted.
schema::TCollectionBonusType BonusTypeOf(std::string_view id) {
  return ParseEnum<schema::TCollectionBonusType>(id).value_or(schema::TCollectionBonusType::None);
}

}  // namespace

double BonusTexts::GetUpgradeViewValue(double value, schema::TCollectionBonusType type) {
  constexpr float milesPerKilometre = 0.621371f;
  switch (type) {
    case schema::TCollectionBonusType::TopSpeed: return value * milesPerKilometre;
    // Subtracting from 0 keeps a zero positive; a plain minus would give -0.0, which could be
    // printed as "-0".
    case schema::TCollectionBonusType::RespawnTime: return 0 - value;
    case schema::TCollectionBonusType::Acceleration:
      return UpgradeDisplay::GetAccelerationViewDeltaValue(float(value));
    default: return value;
  }
}

// Expects a value already in the player's unit. A negative number brings its own minus, so only
// the plus is added by hand; zero and percentages get none.
std::string BonusTexts::GetUIStringForBonus(double shownValue, bool isPercent, bool isUiFloatValue) {
  return LocalizeNumber(Format(isUiFloatValue ? "{0}{1:F2}{2}" : "{0}{1:F0}{2}",
                               shownValue > 0 && !isPercent ? "+" : "", shownValue, isPercent ? "%" : ""));
}

std::string BonusTexts::GetUIStringForBonus(const schema::CollectionBonus& bonus, double value) {
  return GetUIStringForBonus(GetUpgradeViewValue(value, BonusTypeOf(bonus.id)), bonus.isPercent,
                             bonus.isUiFloatValue);
}

std::string BonusTexts::GetUIStringForBonus(std::string_view bonusId, double value) {
  return GetUIStringForBonus(BonusManager::Instance().GetBonusData(bonusId), value);
}

// The override replaces the view's value before the conversion, so it must be in the raw unit too.
std::string BonusTexts::GetUIStringForBonus(const BonusViewData& view, std::optional<float> overrideValue) {
  const float shown = float(GetUpgradeViewValue(overrideValue.value_or(view.value), BonusTypeOf(view.id)));
  return GetUIStringForBonus(shown, view.isPercent, view.isUiFloatValue);
}

std::string BonusTexts::GetUIStringForBonusImproveLabel(std::string_view current, std::string_view next,
                                                        bool useOswaldBold) {
  const TextTags& tags = Upward<TextTags>::Get();
  auto white = [&](std::string_view text) {
    return text.empty() ? std::string() : tags.GetWhiteString(text, useOswaldBold);
  };
  const std::string arrow = current.empty() || next.empty() ? "" : " " + tags.GetSpriteTag("icn_arrow") + " ";
  return white(current) + arrow + white(next);
}

// Both ends are converted and rounded separately: TopSpeed 10 with an increment of 5 reads "+6"
// and "+9", from 6.21 and 9.32.
std::string BonusTexts::GetUIStringForBonusImproveLabel(std::string_view bonusId, float current,
                                                        float increment, bool useOswaldBold) {
  return GetUIStringForBonusImproveLabel(GetUIStringForBonus(bonusId, current),
                                         GetUIStringForBonus(bonusId, current + increment), useOswaldBold);
}

std::string BonusTexts::GetUIStringForAchievementDescription(const CollectionAchievement* achievement) {
  if (!achievement) return {};
  const std::string text = Localize(achievement->Prefab().description);
  double threshold = achievement->Stage().mechanicValue;
  // Rounded here because "{0}" sets no number of decimals: 300 becomes 186.41 miles per hour, then
  // 186.
  if (achievement->Prefab().mechanicType == schema::AchievementMechanicType::UPGRADE_SPEED)
    threshold = std::round(GetUpgradeViewValue(threshold, schema::TCollectionBonusType::TopSpeed));
  // Without a positive threshold the text is returned as it stands, with no number put in.
  return threshold > 0 ? Format(text, LocalizeNumber(Format("{0}", threshold))) : text;
}

}  // namespace zr
