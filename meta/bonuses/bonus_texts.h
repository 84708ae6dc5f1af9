#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "schema/enumerations/collections.h"

namespace zr::schema {
struct CollectionBonus;
}

namespace zr {

class CollectionAchievement;
struct BonusViewData;

// How the collections' bonuses read on the screens.
struct BonusTexts {
  // In the unit that the player sees: miles per hour, seconds saved, points of the acceleration bar.
  static double GetUpgradeViewValue(double value, schema::TCollectionBonusType type);

  // "+5", "2.50%"
  static std::string GetUIStringForBonus(double shownValue, bool isPercent, bool isUiFloatValue);
  static std::string GetUIStringForBonus(const schema::CollectionBonus& bonus, double value);
  static std::string GetUIStringForBonus(std::string_view bonusId, double value);
  static std::string GetUIStringForBonus(const BonusViewData& view, std::optional<float> overrideValue = {});

  // Rich text: the value now, an arrow, the next value. An empty text is left out, and the arrow with it.
  static std::string GetUIStringForBonusImproveLabel(std::string_view current, std::string_view next,
                                                     bool useOswaldBold);
  static std::string GetUIStringForBonusImproveLabel(std::string_view bonusId, float current, float increment,
                                                     bool useOswaldBold);

  static std::string GetUIStringForAchievementDescription(const CollectionAchievement* achievement);
};

}  // namespace zr
