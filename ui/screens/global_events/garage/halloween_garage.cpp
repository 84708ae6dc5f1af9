/*
 * Runs two independent parts of the seasonal garage: the button that opens the event, and a spider
 * that appears at random. The button's Init shows, hides or destroys it by the event's times and
 * then schedules its own next run, while OnFrame refreshes the dot. The spider needs no outside
 * call, as its OnFrame counts down, picks a pose, plays the clip and starts over.
 */
#include "ui/screens/global_events/garage/halloween_garage.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/global_events/bazaar/halloween_bazaar.h"
#include "meta/global_events/bingo/seasonal_bingo.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/server_clock_wait.h"
#include "meta/global_events/investment/halloween_invest_controller.h"
#include "meta/global_events/roulette/halloween_roulette_controller.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "platform/controls/button.h"
#include "ui/screens/global_events/seasonal/halloween_screen.h"

namespace zr {

template struct Registered<HalloweenIconButton>;
template struct Registered<HaloweenSpiderController>;

void HalloweenIconButton::Init() {
  const float secondsLeft = HalloweenEvent::GetTimeToLeft();
  const bool isOpen = secondsLeft > 0;
  StopStartEvent();
  Object().SetActive(isOpen);
  // With no time left and 3600 seconds to the start, the button is hidden but lives on. With
  // neither left, the event is over and the button goes.
  if (!isOpen && HalloweenEvent::GetTimeToStart() <= 0) return Destroy(Object());
  // Init repeats, so the former handler is removed lest one click open the screen several times.
  _button->onClick.RemoveAll();
  _button->onClick.Add(this, &HalloweenIconButton::OnOpenHalloween);
  // An open event is looked at again when its time runs out; before the start the check is
  // repeated every second.
  _startEvent = CoroutineStarter::StartCoroutine(InitAfter(this, isOpen ? secondsLeft : DelayForUpdate));
}

Routine HalloweenIconButton::InitAfter(Ref<HalloweenIconButton> self, float seconds) {
  co_await WaitOnServerClock(seconds);
  // Without time left the engine isn't updated, so the checks before the start stay cheap.
  if (HalloweenEvent::GetTimeToLeft() > 0) GlobalEventManager::Update();  // a phase has begun
  self->Init();
}

void HalloweenIconButton::OnOpenHalloween() { HalloweenScreen::Show(); }

void HalloweenIconButton::OnFrame() {
  if (_nextUpdate >= Time::Now()) return;
  _nextUpdate = Time::Now() + DelayForUpdate;
  const HalloweenEvent& event = GlobalEventManager::Halloween();
  // The first four sources count only while the event is active. The bazaar is asked separately,
  // so its dot can outlast them.
  const bool hasPrize =
      event.IsActive() && (event.Bingo().CanCollectAnyReward() || event.Roulette().HasFreeAttempt() ||
                           event.HasFreeToken() || event.Invest().HasNotification());
  SetActiveSafe(_notification, hasPrize || event.Bazaar().HasNotification());
}

void HalloweenIconButton::Describe(FieldTable& table) {
  table.Field("notification", &HalloweenIconButton::_notification);
  table.Field("button", &HalloweenIconButton::_button);
}

void HaloweenSpiderController::OnFrame() {
  // The timer starts at zero, so the spider shows on its first frame.
  if (_timer > 0) {
    _timer -= Time::Step();
    return;
  }
  // Whole seconds: the defaults 8 and 16 give 8 to 15.
  _timer = float(Random::Shared().Range(_showPeriodMin, _showPeriodMax));
  // One share serves both position and rotation, so the pose lies on a single path: 0.5 gives the
  // middle of each. Two draws would mix unrelated ones.
  const float share = Random::Shared().Value();
  Object().SetLocalPose(Lerp(_positionMin, _positionMax, share),
                        Quat::Euler(Lerp(_rotationMin, _rotationMax, share)));
  _anim->Play(AnimName);
}

void HaloweenSpiderController::Describe(FieldTable& table) {
  table.Field("animName", &HaloweenSpiderController::AnimName);
  table.Field("anim", &HaloweenSpiderController::_anim);
  table.Field("showPeriodMin", &HaloweenSpiderController::_showPeriodMin);
  table.Field("showPeriodMax", &HaloweenSpiderController::_showPeriodMax);
  table.Field("positionMin", &HaloweenSpiderController::_positionMin);
  table.Field("positionMax", &HaloweenSpiderController::_positionMax);
  table.Field("rotationMin", &HaloweenSpiderController::_rotationMin);
  table.Field("rotationMax", &HaloweenSpiderController::_rotationMax);
}

}  // namespace zr
