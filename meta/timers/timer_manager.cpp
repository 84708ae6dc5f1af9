/*
 * Keeps the list of timers and moves them through their lives: a start in the first frame, then
 * steps, then the finish and removal. AddTimer registers a timer and OnFrame does the rest, while
 * the kinds search the same list for their running timer. The text functions at the end use none
 * of this state.
 */
#include "meta/timers/timer_manager.h"

#include <cmath>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "meta/timers/timer_kinds.h"
#include "platform/core/log.h"

namespace zr {

TimerManager& TimerManager::Instance() {
  if (!_instance) {
    SceneObject& object = SceneObject::Create("TimerManager");
    // The list lives in this object, so it has to outlast the scene in which it was first asked
    // for.
    object.SurviveSceneLoads();
    _instance = object.Add<TimerManager>();
    Upward<ShopTimers>::Offer(_instance.Get());
  }
  return *_instance;
}

TimerManager::TimerPtr TimerManager::CreateTimer(schema::TimerType type) {
  switch (type) {
    case schema::TimerType::Lootbox: return std::make_shared<TimerLootBox>();
    case schema::TimerType::ShopCustomPack: return std::make_shared<TimerShopCustomPack>();
    case schema::TimerType::ShopDailyPack: return std::make_shared<TimerShopDailyPack>();
    case schema::TimerType::ShopMonthlyPack: return std::make_shared<TimerShopMonthlyPack>();
    // A type without a class of its own gets the logging timer instead of null, so callers may use
    // the result unchecked.
    default: return std::make_shared<TimerBase>();
  }
}

TimerManager::TimerPtr TimerManager::AddTimer(TimerPtr timer) {
  if (timer) AddOnce(_timers, timer);
  return timer;
}

TimerManager::TimerPtr TimerManager::AddTimer(schema::TimerType type, float stepSeconds,
                                              float durationSeconds) {
  TimerPtr timer = CreateTimer(type);
  timer->Init(stepSeconds, durationSeconds);
  return AddTimer(timer);
}

TimerManager::TimerPtr TimerManager::AddTimer(const schema::TimerData& stored) {
  TimerPtr timer = CreateTimer(stored.type);
  timer->Load(stored);
  return AddTimer(timer);
}

void TimerManager::LoadTimers() {
  // Both return the running timer if there is one, so a repeated call adds nothing.
  TimerShopDailyPack::CreateTimer();
  TimerShopMonthlyPack::CreateTimer();
  LogInfo("TimerManager, loaded {0} timers.", _timers.size());
}

void TimerManager::OnFrame() {
  const int64_t now = TimerAbstract::NowTicks();
  std::vector<TimerPtr> finished;
  // Listeners may add timers or clear the list during the pass.
  for (size_t i = 0, count = _timers.size(); i < std::min(count, _timers.size()); i++) {
    // A copy, because a listener that clears the list could otherwise destroy the timer during its
    // own call. Timers added in the pass lie beyond count and wait for the next frame.
    const TimerPtr timer = _timers[i];
    if (timer->IsStarting()) {
      timer->Save();
      timer->Start();
      timer->AdvanceTo(now);
    } else if (now >= timer->TimeFinished()) {
      // Stops at the end and not at now, so that listeners don't see more time passed than the
      // timer lasts.
      timer->AdvanceTo(timer->TimeFinished());
      finished.push_back(timer);
      timer->Finish();
    } else {
      timer->AdvanceTo(now);
    }
  }
  // Only after the pass, so that the indexes hold. Matching by pointer spares a successor
  // registered during Finish, such as next month's timer.
  std::erase_if(_timers, [&](const TimerPtr& timer) { return Contains(finished, timer); });
}

std::string TimerManager::GetTimeString(float seconds, ViewType view, RoundType rounding,
                                        std::string_view delimiter) {
  // 3725 s gives 1 hour, 2 minutes and a rest of 5; the view that begins with minutes leaves out
  // the hour and shows 02:05.
  const int whole = ToInt(std::floor(seconds)), hours = whole / 3600, minutes = whole / 60 % 60;
  // Days are rounded up: 24 hours give 47 / 24 = 1, and 25 hours give 48 / 24 = 2.
  if (hours > 23) return Format("{0}{1}", (hours + 23) / 24, Localize("d"));
  const float rest = seconds - float(hours * 3600 + minutes * 60);
  // The fraction is kept until here: 65.4 leaves 5.4, shown as 6 with Ceil and as 5 otherwise.
  const int shown = rounding == RoundType::Round
                        ? RoundToInt(rest)
                        : ToInt(rounding == RoundType::Ceil ? std::ceil(rest) : std::floor(rest));
  if (view == ViewType::Sec) return Format("{0:00}", shown);
  if (view == ViewType::Min) return Format("{0:00}{1}{2:00}", minutes, delimiter, shown);
  return Format("{0:00}{1}{2:00}{1}{3:00}", hours, delimiter, minutes, shown);
}

std::string TimerManager::GetRaceTimeString(float seconds) {
  // Minutes don't turn into hours: 3725.5 s is written 62:05:50.
  const int whole = ToInt(seconds);
  return Format("{0:00}:{1:00}:{2:00}", whole / 60, whole % 60, ToInt((seconds - float(whole)) * 100));
}

}  // namespace zr
