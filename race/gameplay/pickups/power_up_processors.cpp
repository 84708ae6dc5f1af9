#include "race/gameplay/pickups/power_up_processors.h"

#include "foundation/upward/tutorial_state.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/session/modes/competition_manager.h"
#include "race/session/participants/participant.h"
#include "race/session/scoring/race_stats.h"
#include "race/upward/car_emotions.h"

namespace zr {

CarController& PowerUpProcessorAbstract::Car() const { return *_receiver.Get<CarController>(); }
void PowerUpProcessorAbstract::OnActivate() const {
  _receiver.onPowerUpActivation.SafetyInvoke(ProcessorType());
}
void PowerUpProcessorAbstract::OnDeactivate() const {
  _receiver.onPowerUpDeactivation.SafetyInvoke(ProcessorType());
}

// --- coins ---

bool PowerUpProcessorCoin::Activate(float, float) {
  Participant& driver = *Car().Player();
  auto show = [&](CarEmotions::Situation situation) {
    if (driver.isBot) Upward<CarEmotions>::Get().ActivateEmotion(driver, situation);
  };
  show(CarEmotions::Situation::GettingCoin);
  if (CompetitionManager::CurrentCompetitionType() == CompetitionType::CollectCoins) {
    CompetitionManager::Instance()->ChangeScore(driver, 1);
    show(CarEmotions::Situation::GettingCoinInCollectCoinsCompetition);
  }
  return true;
}

// --- the shield ---

// A pooled car must not keep the shield of its last driver.
void PowerUpProcessorShield::Init() {
  _endTime = 0;
  Process();
}

bool PowerUpProcessorShield::Activate(float seconds, float) {
  _endTime = Time::Now() + seconds;
  return true;
}

void PowerUpProcessorShield::Process() {
  const bool wasActive = std::exchange(_isActive, Time::Now() < _endTime);
  if (_isActive == wasActive) return;
  // The tutorial's first races show no shield.
  if (_isActive && Tutorial().IsTutorialEnabledAndStepNotComplete(Tutorial().EndRaceStep())) return;
  Car().Destructible()->ActivateShield(_isActive);
  _isActive ? OnActivate() : OnDeactivate();
}

// --- speed-up zones ---

void PowerUpProcessorSpeedUpZone::Init() {
  _wasActive = false;
  _speedUpTime = -1;
}

bool PowerUpProcessorSpeedUpZone::IsActive() const { return _speedUpTime >= Time::StepNow(); }

bool PowerUpProcessorSpeedUpZone::Activate(float seconds, float value) {
  _speedUpTime = std::fmax(_speedUpTime, Time::StepNow() + seconds);
  _speedUpAccel = value;
  RaceStats::AddStatsForCar(*Car().Player(), RaceStatsType::SpeedBoost);
  return true;
}

void PowerUpProcessorSpeedUpZone::ProcessStep() {
  // A paused car has no tick, in which the request would be used up.
  if (IsActive() && !Car().IsPause()) Car().NetworkProcessor().CarPhysics_AddForwardAccel(_speedUpAccel);
}

// When it ends while nitro burns, the look of speed stays until the nitro ends it.
void PowerUpProcessorSpeedUpZone::Process() {
  const bool wasActive = std::exchange(_wasActive, IsActive());
  if (_wasActive && !wasActive) OnActivate();
  if (!_wasActive && wasActive && !Car().NetworkProcessor().Boost_HaveAcceleration()) OnDeactivate();
}

}  // namespace zr
