#pragma once

#include "ui/framework/screens/reported_screens.h"
#include "ui/screens/global_events/hub/event_tabs_screen.h"

namespace zr {

class HalloweenTokenShopController;

// The seasonal event's twin of the global event's hub.
class HalloweenScreen : public EventTabsScreen<HalloweenScreen>, public IActiveGameEventScreen {
 public:
  static void ShowTab(Tabs tab);  // opens the screen if need be

  std::string ActiveGameEvent() const override { return "Halloween"; }
  void OnShow() override;
  static void Describe(FieldTable& table);

 private:
  void UpdateNotifications() override;
  void ResetPages() override;

  Ref<HalloweenTokenShopController> _tokenShop;
};

}  // namespace zr
