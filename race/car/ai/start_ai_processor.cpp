/*
 * Plays the launch minigame for a bot by pressing and releasing the accelerator according to the
 * current rev zone. The routine starts once the bot's own car has finished its initialisation and
 * ends when the launch has started or the car is gone.
 */
#include "race/car/ai/start_ai_processor.h"

#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_startup_rpm_manager.h"
#include "race/session/participants/participant.h"

namespace zr {

template struct Registered<StartAIProcessor>;

void StartAIProcessor::Describe(FieldTable& table) {
  table.Field("reactionTime", &StartAIProcessor::reactionTime);
}

void StartAIProcessor::OnEnabled() {
  _car = Object().GetInParents<CarController>();
  CarController::onCompleteInitialization.Add(this, &StartAIProcessor::OnCompleteInitialization);
}

void StartAIProcessor::OnDisabled() {
  CarController::onCompleteInitialization.Remove(this, &StartAIProcessor::OnCompleteInitialization);
}

void StartAIProcessor::OnCompleteInitialization(CarController& car) {
  // The event reports other cars as well, hence the comparison with its own.
  if (_car == &car && car.Player() && car.Player()->isBot) StartRoutine(Launch());
}

Routine StartAIProcessor::Launch() {
  while (_car && !_car->LaunchGameStartupManager().IsStarted()) {
    // Drawn anew each round, so that bots don't react in unison.
    co_await Seconds(Random::Shared().Range(reactionTime.x, reactionTime.y));
    // The car can disappear during the wait, so it is checked again before use.
    if (!_car) co_return;
    CarStartupRpmManager& launch = _car->LaunchGameStartupManager();
    const LaunchZone zone = launch.GetCurrentZone();
    // In any other zone the pedal stays as it was last set.
    if (zone == LaunchZone::Bad) launch.OnAccelerateButton(true);
    if (zone == LaunchZone::Overrev) launch.OnAccelerateButton(false);
  }
}

}  // namespace zr
