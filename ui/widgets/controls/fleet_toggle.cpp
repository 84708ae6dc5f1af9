/*
 * Redraws the whole toggle from IsOn and the stored notification flag whenever either changes
 * through here, skipping parts that the template lacks.
 */
#include "ui/widgets/controls/fleet_toggle.h"

#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<FleetToggle>;

void FleetToggle::ShowNotification(bool show) {
  // Stored before the redraw, because UpdateView reads the flag, also when it runs later for
  // another reason.
  _showNotification = show;
  UpdateView();
}

void FleetToggle::UpdateView() {
  SetColorSafe(_label, IsOn() ? _toggleColor : _normalColor);
  SetActiveSafe(_image, IsOn());
  SetActiveSafe(_hideImage, !IsOn());
  SetActiveSafe(_notification, _showNotification);
}

void FleetToggle::Describe(FieldTable& table) {
  using T = FleetToggle;
  ToggleBase::Describe(table);
  table.Field("image", &T::_image, "none").Field("hideImage", &T::_hideImage, "none");
  table.Field("label", &T::_label, "none").Field("notification", &T::_notification, "none");
  table.Field("normalColor", &T::_normalColor).Field("toggleColor", &T::_toggleColor);
}

}  // namespace zr
