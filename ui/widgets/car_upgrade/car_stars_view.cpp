/*
 * Fills the heading of a car screen from plain values, so the caller looks up the car and this
 * code spreads the results over the label, the class icon, the stars and the tooltip. The class is
 * used three ways: its text picks the icon, the same text localized titles the tooltip, and the
 * asset's list gives the key of the tooltip's body.
 */
#include "ui/widgets/car_upgrade/car_stars_view.h"

#include <algorithm>

#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/popups/tooltips.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<CarClassTooltipData>;
template struct Registered<UICarStarsView>;

std::string CarClassTooltipData::GetClassDescription(schema::CarClass carClass) const {
  // A linear search in which the first entry of a class wins. A class without an entry gives an
  // empty key, which Repaint still passes to Localize.
  const auto found = std::ranges::find(_classInfo, carClass, &ClassInfo::carClass);
  return found == _classInfo.end() ? std::string() : found->description;
}

void CarClassTooltipData::ClassInfo::Describe(FieldTable& table) {
  table.Field("carClass", &ClassInfo::carClass).Field("description", &ClassInfo::description);
}

void UICarStarsView::Repaint(const std::string& carName, schema::CarClass carClass, int starsCount, bool glow,
                             bool blinkFX, bool getFX) {
  _carNameLabel->text = carName;
  IconManager::GetCarClassIconAsync(ToText(carClass), IconInto(_carClass));
  _starsView->Repaint(starsCount, glow, blinkFX, getFX);
  _tooltipView->Set(Localize(ToText(carClass)),
                    Localize(_tooltipLocalization->GetClassDescription(carClass)));
}

void UICarStarsView::Describe(FieldTable& table) {
  table.Field("starsView", &UICarStarsView::_starsView).Field("carClass", &UICarStarsView::_carClass);
  table.Field("carNameLabel", &UICarStarsView::_carNameLabel)
      .Field("tooltipView", &UICarStarsView::_tooltipView);
  table.Field("tooltipLocalization", &UICarStarsView::_tooltipLocalization);
}

}  // namespace zr
