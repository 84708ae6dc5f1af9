/*
 * Chooses from a screen's settings which of two button bars it gets, switches the shop button on
 * when the screen set up is the shop, and offers a jump to the clans screen.
 */
#include "ui/widgets/shared/widget_navigation.h"

#include "ui/framework/screens/screens_by_name.h"
#include "ui/widgets/buttons/screen_buttons.h"

namespace zr {

template struct Registered<WidgetNavigation>;

std::vector<SharedWidget::Part> WidgetNavigation::Parts(const BaseScreen& screen) const {
  const NavigationWidgetSetting& wants = screen.GetWidgetsSetting().navigationWidgetSetting;
  return {{wants.bottomNavigation, _bottomNavigation}, {wants.resultRaceNavigation, _resultRaceNavigation}};
}

void WidgetNavigation::Setup(Ref<BaseScreen> screen) {
  // The first widget set up stays the shared instance; later ones leave it alone.
  if (!_instance) _instance = this;
  SharedWidget::Setup(screen);
  if (Object().IsActive() && screen == ScreensByName::Find("ShopScreen")) _shopButton->SetIsOn(true);
}

// The target's name comes from the button itself, so it is configured in one place. A button
// without a ShowScreenButton makes this do nothing.
void WidgetNavigation::SwitchToClans() {
  if (const auto button = _clansButton->Get<ShowScreenButton>())
    ScreenController::Instance().SelectScreen(button->screenName);
}

void WidgetNavigation::Describe(FieldTable& table) {
  table.Field("bottomNavigation", &WidgetNavigation::_bottomNavigation);
  table.Field("resultRaceNavigation", &WidgetNavigation::_resultRaceNavigation);
  table.Field("shopButton", &WidgetNavigation::_shopButton);
  table.Field("clansButton", &WidgetNavigation::_clansButton);
}

}  // namespace zr
