/*
 * Turns a price into icons, one for each resource, showing the amounts held and needed in a colour
 * that tells whether the player has enough. The icon prefab is asked for as many icons as there
 * are entries.
 */
#include "ui/widgets/car_upgrade/complex_price_view.h"

#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<UIComplexPriceView>;

void UIComplexPriceView::Repaint(const UpgradePrice& prices,
                                 const std::function<void(const std::string&)>& wayToEarnResource) {
  const auto icons = _iconPrefab->GetIcons(static_cast<int>(prices.size()));
  for (size_t i = 0; i < prices.size(); ++i) {
    const ResourceWithRatio& price = prices[i];
    // Holding exactly the target is enough: 50 of 50 gets the upgrade colour, 3 of 4 the other.
    const Color& color = price.currentValue < price.targetValue ? _canNotUpgradeColor : _canUpgradeColor;
    // The click handler owns copies of the callback and the item, as taps come after Repaint has
    // returned.
    const auto onClick = [wayToEarnResource, item = price.resourceIdCount] {
      if (wayToEarnResource) wayToEarnResource(item);
    };
    icons[i]->SetIcon(
        price.id, price.targetValue, onClick,
        {ToHexRGB(color), std::to_string(price.currentValue), std::to_string(price.targetValue)});
  }
}

void UIComplexPriceView::Describe(FieldTable& table) {
  table.Field("canUpgradeColor", &UIComplexPriceView::_canUpgradeColor);
  table.Field("canNotUpgradeColor", &UIComplexPriceView::_canNotUpgradeColor);
  table.Field("iconPrefab", &UIComplexPriceView::_iconPrefab);
}

}  // namespace zr
