/*
 * Turns the static events of races into one start and at most one finish for each, with a listener
 * that lives in between.
 */
#include "meta/achievements/race_watch.h"

#include <utility>

#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"

namespace zr {

RaceWatch::RaceWatch(std::function<void(const Living* listener)> onStart, std::function<void()> onFinish,
                     bool awaitsResult) {
  const auto start = [this, onStart] {
    // Without a bus the flag stays unset, so a later switch to on can still start.
    if (!RaceEventsMediator::Instance() || std::exchange(_hasStarted, true)) return;
    _listener = std::make_unique<Living>();
    onStart(_listener.get());
  };
  Race::onSwitchStateToOn.Add(this, start);
  auto& end = awaitsResult ? RaceEndController::onResultKnown : RaceEndController::onRaceFinish;
  end.Add(this, [this, onFinish] {
    // Taking the listener ends its subscriptions before `onFinish` runs, and makes a second finish
    // do nothing.
    if (std::exchange(_listener, nullptr)) onFinish();
  });
  Race::onDisable.Add(this, [this] {
    _hasStarted = false;
    _listener = nullptr;
  });
  if (Race::IsOn()) start();
}

}  // namespace zr
