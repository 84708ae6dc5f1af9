#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "meta/timers/timer_abstract.h"
#include "platform/scene/object.h"
#include "server/upward/shop_timers.h"

namespace zr {

// Advances every registered timer once a frame and drops those that have finished. There is one for the process, made
// on first use. It also writes durations as the shop and the race display show them.
class TimerManager : public Component, public ShopTimers {
 public:
  using TimerPtr = std::shared_ptr<TimerAbstract>;
  enum class RoundType { Floor, Round, Ceil };
  enum class ViewType { Hour, Min, Sec };  // the largest unit that is shown

  static TimerManager& Instance();

  static TimerPtr CreateTimer(schema::TimerType type);
  TimerPtr AddTimer(TimerPtr timer);  // unless it is registered already
  TimerPtr AddTimer(schema::TimerType type, float stepSeconds, float durationSeconds);
  TimerPtr AddTimer(const schema::TimerData& stored);
  template <class Kind>
  std::shared_ptr<Kind> AddTimer(float stepSeconds, float durationSeconds) {
    auto timer = std::make_shared<Kind>();
    timer->Init(stepSeconds, durationSeconds);
    AddTimer(timer);
    return timer;
  }
  const std::vector<TimerPtr>& GetTimers() const { return _timers; }
  void Clear() { _timers.clear(); }
  void LoadTimers() override;  // makes sure that the shop's daily and monthly timers run

  // "01:02:05", or "2d" from a whole day on. Rounding may give 60 seconds.
  static std::string GetTimeString(float seconds, ViewType view, RoundType rounding = RoundType::Floor,
                                   std::string_view delimiter = ":");
  static std::string GetRaceTimeString(float seconds);  // "01:23:45", with hundredths

  void OnFrame() override;

 private:
  static inline Ref<TimerManager> _instance;
  std::vector<TimerPtr> _timers;  // in the order of registration
};

}  // namespace zr
