#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class UIBlockInput;
class UITab;
class UITabs;

enum class EventTab { None = -1, Bingo = 0, Shop = 1, Roulette = 2, Bazaar = 3, Home = 4, Bonuses = 5 };
template <>
struct EnumRange<EventTab> {
  static constexpr int first = -1, last = 5;
};

// The frame that the screens of both kinds of event share: six tabs with their dots, a bar that is hidden while only
// the shop is open, and a routine that closes the screen when the present phase ends. A tab's page is an object that is
// active while the tab is selected.
template <class T>
class EventTabsScreen : public SimpleScreen<T>, public IMultiFrameScreen {
 public:
  using Tabs = EventTab;
  static constexpr float DelayForUpdate = 1;  // seconds between two refreshes of the dots

  static inline Notification<> OnSelectTab;  // the selected tab has changed

  static Ref<UIBlockInput> InputBlocker();  // none while the screen isn't loaded
  static Tabs CurrentTab();                 // None while the screen isn't shown
  std::string CurrentTabName() const override;

  void OnFrame() override;
  void OnHide() override;
  // While the input is blocked, this counts as a touch.
  void HandleBackPressed(std::function<void()> onComplete) override;
  static void Describe(FieldTable& table);

 protected:
  virtual void UpdateNotifications() = 0;
  virtual void ResetPages() = 0;

  // Records the tab, opens the screen and selects the tab. Bingo, shop and roulette need `isEventActive`.
  void GoToTab(Tabs tab, bool isEventActive);
  void BeginPhase(float secondsLeft, bool isShopOnly);
  void CheckSelectedTab();

  Ref<SceneObject> _notificationBingo, _notificationRoulette, _notificationBazaar, _notificationInvest,
      _notificationTokenShop;
  Ref<UIBlockInput> _inputBlocker;

 private:
  Ref<UITab> ControlOf(Tabs tab) const;
  void SetCurrentTab(Tabs tab);
  Routine CloseAfter(float seconds);

  Ref<UITab> _homeTab, _bingoTab, _rouletteTab, _bonusesTab, _bazaarTab, _shopTab;
  Ref<UITabs> _tabs;
  // Of the balances. They lead to tabs that are shut in the last days.
  std::vector<Ref<SceneObject>> _pluses;

  Tabs _currentTab = Tabs::None;
  double _nextUpdate = 0;  // game time
  Routine _closing;
};

}  // namespace zr
