/*
 * Paints the shield of one bonus category in one of two looks, chosen by the sign of the value.
 * Colors and title come from lists in the settings, looked up by category, with fallbacks where an
 * entry is missing. Each call sets both looks' parts again, so one shield can change between
 * locked and unlocked.
 */
#include "ui/screens/collections/profile/profile_shield_view.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/maths/math_utils.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<CollectionsProfileShieldView>;

void CollectionsProfileShieldView::Repaint(BonusCategoryType category, int value, int maximum) {
  const bool isLocked = value < 0;
  // Both numbers go to either text. With the default texts, 3 of 10 reads "You have 3 of the 10
  // bonuses of this kind."; the locked text uses only {1}, so the negative value stays out of
  // sight.
  SetTextSafe(_tooltipDescription,
              Format(Localize(isLocked ? _tooltipDisabledText : _tooltipEnabledText), value, maximum));

  // Without an entry, or with an empty key in it, the name of the category is localized instead.
  const auto* title = FindEntry(_shieldLocalization, &ShieldLocalizationItem::bonusCategory, category);
  _titleLabel->text =
      Localize(title && !title->localizationKey.empty() ? title->localizationKey : ToText(category));

  // Without an entry the palette is all zeros, which leaves the backs and the title transparent.
  const auto* look = FindEntry(_shieldPalettes, &ShieldBonusPalette::bonusCategory, category);
  const ShieldPalette palette = look ? look->palette : ShieldPalette();
  const auto shown = [isLocked](const Color& color) { return isLocked ? ToGrayscale(color) : color; };
  _topBack->color = shown(palette.topBackColor);
  _downBack->color = shown(palette.downBackColor);
  _titleLabel->color = shown(palette.titleTextColor);

  IconManager::GetBonusCategoryIconAsync(ToText(isLocked ? BonusCategoryType::None : category), _icon);
  // White leaves the icon's own colors as they are.
  _icon->color = isLocked ? _iconLockedColor : Color{1, 1, 1, 1};
  // Only a negative value hides the count; 0 is unlocked and shows as 0.
  SetActiveSafe(_countLabel, !isLocked);
  _countLabel->text = std::to_string(value);
}

void CollectionsProfileShieldView::ShieldPalette::Describe(FieldTable& table) {
  using T = ShieldPalette;
  table.Field("topBackColor", &T::topBackColor).Field("downBackColor", &T::downBackColor);
  table.Field("titleTextColor", &T::titleTextColor);
}

void CollectionsProfileShieldView::ShieldBonusPalette::Describe(FieldTable& table) {
  using T = ShieldBonusPalette;
  table.Field("bonusCategory", &T::bonusCategory).Field("palette", &T::palette);
}

void CollectionsProfileShieldView::ShieldLocalizationItem::Describe(FieldTable& table) {
  using T = ShieldLocalizationItem;
  table.Field("bonusCategory", &T::bonusCategory).Field("localizationKey", &T::localizationKey);
}

void CollectionsProfileShieldView::Describe(FieldTable& table) {
  using T = CollectionsProfileShieldView;
  table.Field("titleLabel", &T::_titleLabel).Field("countLabel", &T::_countLabel).Field("icon", &T::_icon);
  table.Field("topBack", &T::_topBack).Field("downBack", &T::_downBack);
  table.Field("iconLockedColor", &T::_iconLockedColor);
  table.Field("tooltipDescription", &T::_tooltipDescription, "none");
  table.Field("shieldPalettes", &T::_shieldPalettes).Field("shieldLocalization", &T::_shieldLocalization);
  table.Field("tooltipEnabledText", &T::_tooltipEnabledText);
  table.Field("tooltipDisabledText", &T::_tooltipDisabledText);
}

}  // namespace zr
