/*
 * Keeps the garage's event button in step with the phase of a global event. Init picks the event,
 * derives three flags from its phase, sets the click and arms a routine that runs Init again at
 * the next change on the server's clock. A profile update, or the spending of the last currency in
 * the shop-only days, brings that forward. OnFrame turns the same flags into the countdown and the
 * dot. Init needs a running engine, so a button created earlier hides and waits for it.
 */
#include "ui/screens/global_events/garage/global_event_button.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/global_events/bazaar/global_event_bazaar.h"
#include "meta/global_events/bingo/global_event_bingo.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/global_events/engine/server_clock_wait.h"
#include "meta/global_events/investment/global_event_invest_controller.h"
#include "meta/global_events/roulette/global_event_roulette_controller.h"
#include "meta/global_events/shop/global_event_shop_controller.h"
#include "platform/controls/button.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/screens/global_events/hub/global_event_screen.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<UIGlobalEventButton>;

void UIGlobalEventButton::OnCreated() {
  GlobalEventManager::GlobalEvents().IsInit() ? Init() : DelayInit();
  Profile::onProfileUpdate.Add(this, &UIGlobalEventButton::OnProfileUpdate);
}

// In the last days, a letter may bring something to spend after all.
void UIGlobalEventButton::OnProfileUpdate() {
  // Passes in one case: the button isn't in its shop-only state, though the event is in its last
  // days and the player has currency. The opposite change, when the currency runs out, is noticed
  // in OnFrame.
  if (_isShopOnly || !GlobalEventManager::EventIsShopOnly(_event) ||
      !GlobalEventManager::HaveCurrency(_event))
    return;
  // Init replaces the old timer only when it arms a new one, so the old one is stopped here first.
  StopReInit();
  Init();
}

void UIGlobalEventButton::DelayInit() {
  // Hidden until Init has chosen an event, so that no unfilled countdown is seen.
  Object().SetActive(false);
  _delayInitCoroutine = CoroutineStarter::StartCoroutine(InitWhenEngineRuns(this));
}

Routine UIGlobalEventButton::InitWhenEngineRuns(Ref<UIGlobalEventButton> self) {
  while (!GlobalEventManager::GlobalEvents().IsInit()) co_await NextFrame();
  self->StopReInit();
  self->Init();
}

void UIGlobalEventButton::Init() {
  // Init runs many times in the button's life. Without this, one click would call OnOpen once for
  // each earlier run.
  _button->onClick.RemoveAll();
  _event = GetEvent();
  if (!_event) {
    Object().SetActive(false);
    return Destroy(Object());
  }
  // Must come before the lines below, because the click, the visibility and the choice of
  // countdown all read these flags.
  UpdateStates();
  if (_isActive || _isShopOnly) _button->onClick.Add(this, &UIGlobalEventButton::OnOpen);
  // Worked out before GetTime, which may write _isVisible again. In the shop-only days without
  // currency all three flags are false here, and the button has to stay hidden whatever GetTime
  // finds.
  const bool isShown = _isVisible || _isShopOnly || _isActive;
  // With no time left no timer is armed, which keeps Init from being rerun in a tight loop.
  if (const float seconds = GetTime(); seconds > 0) ReInit(seconds);
  Object().SetActive(isShown);
  // Grey means announced but not begun. An active event has both flags set, and so has the
  // shop-only state, so neither is grey.
  _gray->SetGrayscale(_isVisible && !_isActive);
}

// The seasonal event has a button of its own.
GlobalEventRow UIGlobalEventButton::GetEvent() {
  // A running event wins over a visible one, and that over one that is yet to be announced. The
  // last is returned too, so that the hidden button can time its own appearance.
  if (const auto running = GlobalEventManager::GlobalEvents().FirstActiveAndCurrentEvent())
    return running->Data();
  for (GlobalEventRow row :
       {GlobalEventManager::FirstVisibleEventsData(), GlobalEventManager::FirstWillStartEventsData()})
    if (row && !GlobalEventManager::IsSeasonal(row)) return row;
  return nullptr;
}

void UIGlobalEventButton::UpdateStates() {
  if (GlobalEventManager::EventIsShopOnly(_event)) {
    // The three flags follow the currency together: with some, the button is shown and can be
    // clicked; with none, it is hidden.
    _isShopOnly = _isActive = _isVisible = GlobalEventManager::HaveCurrency(_event);
  } else {
    _isShopOnly = false;
    _isActive = GlobalEventManager::EventIsActive(_event);
    _isVisible = _isActive || GlobalEventManager::EventIsVisible(_event);
  }
}

// Picks the end of the present phase: the close of the shop, the start of the shop-only days, the
// start of the event or, for a hidden event, its announcement. It isn't a mere getter, since the
// last two cases refresh _isVisible.
float UIGlobalEventButton::GetTime() {
  if (_isShopOnly) return float(TotalSeconds(GlobalEventManager::TimeUntilEventEnds(_event)));
  if (_isActive) return float(TotalSeconds(GlobalEventManager::TimeShopOnlyEventStart(_event)));
  _isVisible = GlobalEventManager::EventIsVisible(_event);
  return float(TotalSeconds(_isVisible ? GlobalEventManager::TimeBeforeUpcomingEventStart(_event)
                                       : GlobalEventManager::TimeBeforeVisibleEventStart(_event)));
}

void UIGlobalEventButton::ReInit(float seconds) {
  StopReInit();
  _reInitCoroutine = CoroutineStarter::StartCoroutine(InitAfter(this, seconds));
}

Routine UIGlobalEventButton::InitAfter(Ref<UIGlobalEventButton> self, float seconds) {
  co_await WaitOnServerClock(seconds);
  // Without this the button would open the hub of an event that the engine hasn't started.
  GlobalEventManager::Update();
  self->Init();
}

// Also called on destruction, so that no routine on the shared host calls Init on a button that is
// gone.
void UIGlobalEventButton::StopReInit() {
  _delayInitCoroutine.Stop();
  _reInitCoroutine.Stop();
}

void UIGlobalEventButton::OnOpen() { GlobalEventScreen::Show(); }

void UIGlobalEventButton::OnFrame() {
  // Refreshes at most twice a second: after a refresh at 10.0, frames up to 10.5 return here.
  if (_nextUpdate >= Time::Now()) return;
  // The currency was spent while the button was shown. Init clears the flags and hides it without
  // waiting for the timer.
  if (_isShopOnly && !GlobalEventManager::HaveCurrency(_event)) {
    StopReInit();
    return Init();
  }
  // The shop-only state is tested first because _isActive is set in it as well.
  const std::string& phase = _isShopOnly ? _shopText : _isActive ? _endsInText : _startInText;
  // With the default settings an active event reads "Ends:", then the timer's sprite and the time
  // left. The pattern is itself a text key, so a language can change the order.
  _timeLeft->text = Format(Localize(_formatTimerText), Localize(phase),
                           UIFontSprite::GetSpriteTag(UIFontSprite::Timer) + " " +
                               UITimer::GetFormatForTimer(FromSeconds(GetTime()), true));
  SetActiveSafe(_notification, HasNotification());
  _nextUpdate = Time::Now() + DelayForUpdate;
}

// Asks the running event rather than _event, so an event that is only announced has no dot. The
// bazaar counts in the last days too; the other sources are ignored then.
bool UIGlobalEventButton::HasNotification() const {
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveAndCurrentEvent();
  if (!event) return false;
  if (event->Bazaar().HasNotification()) return true;
  return !_isShopOnly && (event->CanCollectDailyReward() || event->Bingo().HasNotification() ||
                          event->Roulette().HasNotification() || event->Invest().HasNotification() ||
                          event->Shop().HasNotification());
}

// Lists the settings alone. The event, the flags and the timers are left out, as they are worked
// out while the button runs.
void UIGlobalEventButton::Describe(FieldTable& table) {
  table.Field("gray", &UIGlobalEventButton::_gray);
  table.Field("notification", &UIGlobalEventButton::_notification);
  table.Field("button", &UIGlobalEventButton::_button);
  table.Field("timeLeft", &UIGlobalEventButton::_timeLeft);
  table.Field("startInText", &UIGlobalEventButton::_startInText);
  table.Field("endsInText", &UIGlobalEventButton::_endsInText);
  table.Field("shopText", &UIGlobalEventButton::_shopText);
  table.Field("formatTimerText", &UIGlobalEventButton::_formatTimerText);
}

}  // namespace zr
