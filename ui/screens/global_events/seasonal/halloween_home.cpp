/*
 * Rewinds the seasonal screen's pages without loading that screen, and switches a panel's listed
 * objects opposite to the panel itself.
 */
#include "ui/screens/global_events/seasonal/halloween_home.h"

#include "foundation/objects/object_extensions.h"
#include "ui/screens/global_events/seasonal/halloween_screen.h"

namespace zr {

template struct Registered<HalloweenHome>;
template struct Registered<HalloweenPanel>;

void HalloweenHome::Reset() {
  if (const auto screen = ScreenController::Instance().GetScreen<HalloweenScreen>(false))
    screen->Object().GetInChildren<HalloweenHome>(true)->UISwipePages::Reset();
}

void HalloweenPanel::OnEnabled() { SetActiveSafe(disableObjects, false); }
// All of them are switched on, even one that was already off when the panel was enabled.
void HalloweenPanel::OnDisabled() { SetActiveSafe(disableObjects, true); }

void HalloweenPanel::Describe(FieldTable& table) {
  table.Field("disableObjects", &HalloweenPanel::disableObjects);
}

}  // namespace zr
