#include "ui/screens/garage/buttons/menu_button.h"

#include "ui/framework/screens/screens_by_name.h"

namespace zr {

template struct Registered<RequiresScreen>;

void RequiresScreen::OnEnabled() {
  if (!ScreensByName::Exists(screen)) Object().SetActive(false);
}

// It runs before the widgets on and below its object, which then never wake up.
void RequiresScreen::Describe(FieldTable& table) {
  table.Field("screen", &RequiresScreen::screen).Priority(-1);
}

}  // namespace zr
