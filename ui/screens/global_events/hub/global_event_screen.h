#pragma once

#include "ui/framework/screens/reported_screens.h"
#include "ui/screens/global_events/hub/event_tabs_screen.h"

namespace zr {

class UISwipePages;

// The hub of the running global event: home, bingo, shop, roulette, bazaar and bonuses.
class GlobalEventScreen : public EventTabsScreen<GlobalEventScreen>, public IActiveGameEventScreen {
 public:
  static void ShowTab(Tabs tab);  // opens the screen if need be; does nothing while no event runs

  std::string ActiveGameEvent() const override;
  void OnShow() override;
  static void Describe(FieldTable& table);

 private:
  void UpdateNotifications() override;
  void ResetPages() override;

  Ref<SceneObject> _notificationHome;
  Ref<UISwipePages> _infoPages;
};

}  // namespace zr
