/*
 * Holds the tab logic that both event screens share. A tab changes in two ways: GoToTab records it
 * and then selects its control, while a tap changes the control first and CheckSelectedTab records
 * it on a later frame. Both end in SetCurrentTab, which tells the listeners. BeginPhase fits the
 * frame to the event's phase and arms the routine that closes the screen.
 */
#include "ui/screens/global_events/hub/event_tabs_screen.h"

#include "foundation/time/coroutine_starter.h"
#include "meta/global_events/engine/server_clock_wait.h"
#include "platform/input/input.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/screens/input_blocking.h"
#include "ui/screens/global_events/hub/global_event_screen.h"
#include "ui/screens/global_events/seasonal/halloween_screen.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template <class T>
Ref<UIBlockInput> EventTabsScreen<T>::InputBlocker() {
  const Ref<EventTabsScreen> screen = ScreenController::Instance().GetScreen<T>(false);
  return screen ? screen->_inputBlocker : nullptr;
}

template <class T>
EventTab EventTabsScreen<T>::CurrentTab() {
  // OnHide clears the tab, so a screen that is loaded but hidden also gives None.
  const Ref<EventTabsScreen> screen = ScreenController::Instance().GetScreen<T>(false);
  return screen ? screen->_currentTab : Tabs::None;
}

template <class T>
std::string EventTabsScreen<T>::CurrentTabName() const {
  return ToText(_currentTab);
}

template <class T>
Ref<UITab> EventTabsScreen<T>::ControlOf(Tabs tab) const {
  switch (tab) {
    case Tabs::Bingo: return _bingoTab;
    case Tabs::Shop: return _shopTab;
    case Tabs::Roulette: return _rouletteTab;
    case Tabs::Bazaar: return _bazaarTab;
    case Tabs::Home: return _homeTab;
    case Tabs::Bonuses: return _bonusesTab;
    default: return {};
  }
}

// Notifies even when the tab is the same as before; CheckSelectedTab therefore compares first.
template <class T>
void EventTabsScreen<T>::SetCurrentTab(Tabs tab) {
  _currentTab = tab;
  OnSelectTab.SafetyInvoke();
}

template <class T>
void EventTabsScreen<T>::GoToTab(Tabs tab, bool isEventActive) {
  const bool needsEvent = tab == Tabs::Bingo || tab == Tabs::Shop || tab == Tabs::Roulette;
  // Without a running event, Bingo is still recorded as the tab but no control is selected for it.
  const Ref<UITab> control = needsEvent && !isEventActive ? nullptr : ControlOf(tab);
  // Recorded before the screen opens, so that code run by the opening can already read CurrentTab.
  SetCurrentTab(tab);
  if (!ScreenController::Instance().IsTop<T>()) this->Show();
  _tabs->SelectTab(control);
  Input::DropEarlyPresses();  // The second click of a double click must not buy what the new tab has there.
}

template <class T>
void EventTabsScreen<T>::BeginPhase(float secondsLeft, bool isShopOnly) {
  // Stopped before anything else, or the timer of the former phase would close the screen in the
  // middle of the new one.
  _closing.Stop();
  if (secondsLeft <= 0) {
    // Closes a frame later, so that a caller still busy opening the screen can finish first.
    CoroutineStarter::InvokeAfterFrames(this, 1, [] { T::Close(); });
    return;
  }
  _tabs->SetActive(!isShopOnly);
  SetActiveSafe(_pluses, !isShopOnly);
  // Selects the control alone. CheckSelectedTab then records the tab and notifies the listeners.
  if (isShopOnly) _tabs->SelectTab(_bazaarTab);
  _closing = this->StartRoutine(CloseAfter(secondsLeft));
}

template <class T>
Routine EventTabsScreen<T>::CloseAfter(float seconds) {
  co_await WaitOnServerClock(seconds);
  T::Close();
}

// With Home recorded and the shop's control selected, the loop stops at Shop and records it. On
// the next frame the two agree and nothing is sent.
template <class T>
void EventTabsScreen<T>::CheckSelectedTab() {
  for (const Tabs tab : {Tabs::Home, Tabs::Bingo, Tabs::Roulette, Tabs::Bonuses, Tabs::Bazaar, Tabs::Shop})
    if (ControlOf(tab) == _tabs->Current() && tab != _currentTab) return SetCurrentTab(tab);
}

template <class T>
void EventTabsScreen<T>::OnFrame() {
  if (_nextUpdate < Time::Now()) {
    _nextUpdate = Time::Now() + DelayForUpdate;
    UpdateNotifications();
  }
  // Outside the timed part, so a tap is noticed within a frame although the dots wait a second.
  CheckSelectedTab();
}

template <class T>
void EventTabsScreen<T>::OnHide() {
  // A screen that is merely covered keeps its tab and pages for the return. Once it has left the
  // stack, it starts afresh.
  if (!this->InStack()) {
    _tabs->Reset();
    ResetPages();
  }
  // Cleared in both cases. After a return, CheckSelectedTab finds the control still selected,
  // records its tab again and notifies.
  _currentTab = Tabs::None;
}

// Leaving in the middle of a spin would take its prizes from the player's sight.
template <class T>
void EventTabsScreen<T>::HandleBackPressed(std::function<void()> onComplete) {
  if (!_inputBlocker->IsBlocked()) return SimpleScreen<T>::HandleBackPressed(std::move(onComplete));
  // Copied before the call, since the handler may replace or clear the blocker's own while it
  // runs.
  if (const auto skip = _inputBlocker->onTouch) skip();
  // Called although the screen stays, so that whoever waits for the back press isn't left waiting.
  if (onComplete) onComplete();
}

template <class T>
void EventTabsScreen<T>::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("notificationBingo", &EventTabsScreen::_notificationBingo);
  table.Field("notificationRoulette", &EventTabsScreen::_notificationRoulette);
  table.Field("notificationBazaar", &EventTabsScreen::_notificationBazaar);
  table.Field("notificationInvest", &EventTabsScreen::_notificationInvest);
  table.Field("notificationTokenShop", &EventTabsScreen::_notificationTokenShop);
  table.Field("homeTab", &EventTabsScreen::_homeTab);
  table.Field("bingoTab", &EventTabsScreen::_bingoTab);
  table.Field("rouletteTab", &EventTabsScreen::_rouletteTab);
  table.Field("bonusesTab", &EventTabsScreen::_bonusesTab);
  table.Field("bazaarTab", &EventTabsScreen::_bazaarTab);
  table.Field("shopTab", &EventTabsScreen::_shopTab);
  table.Field("tabs", &EventTabsScreen::_tabs);
  table.Field("pluses", &EventTabsScreen::_pluses);
  table.Field("inputBlocker", &EventTabsScreen::_inputBlocker);
}

// The member bodies are in this source file, so each screen type needs its line here. A further
// screen built on this frame would fail to link without one.
template class EventTabsScreen<GlobalEventScreen>;
template class EventTabsScreen<HalloweenScreen>;

}  // namespace zr
