/*
 * Turns the settings of a timed side task into an object that measures one participant's progress.
 * InstantTask::Create picks the subclass from the task type. Each subclass takes its starting
 * point in its constructor, and the base class fixes the end time there too. Process then asks the
 * subclass for the amount reached and compares it with the amount wanted. Some subclasses read a
 * value each frame, while the obstacle task is fed by an event between frames.
 */
#include "race/session/tasks/instant_task.h"

#include <optional>
#include <stdexcept>

#include "foundation/settings/score_settings.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_distance_manager.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/participants/participant.h"
#include "race/session/scoring/race_stats.h"

namespace zr {

namespace {

// Counts by how much the value of a race statistic has grown.
class InstantTaskGrowStat : public InstantTask {
 public:
  // Value() runs while the object is being built. It needs _participant, which the base class has
  // set by then, and _stat, which must therefore stay declared before _startValue.
  InstantTaskGrowStat(const InstantTaskSettings& settings, Participant& participant, RaceStatsType stat)
      : InstantTask(settings, participant), _stat(stat), _startValue(Value()) {}

 private:
  int Value() const { return RaceStats::GetValueByAllCars(_participant->id, _stat); }
  // With 7 coins at the start and 9 now the progress is 2, so what was collected before the task
  // doesn't count.
  float MeasureProgress() override { return static_cast<float>(Value() - _startValue); }

  const RaceStatsType _stat;
  const int _startValue;
};

// Completed by lasting its time without any damage.
class InstantTaskAvoidDamage : public InstantTask {
 public:
  InstantTaskAvoidDamage(const InstantTaskSettings& settings, Participant& participant)
      : InstantTask(settings, participant), _startHP(HitPoints()) {}

  // The base class's flag is of no use here, because the measured progress stays 0. The result is
  // known only when the time is up, so expiry is what completes this task.
  bool IsCompleted() const override { return HasTimeExpired() && !_isFailed; }
  bool IsFailed() const override { return _isFailed; }

 private:
  // A participant without a car has 0 hit points, so losing a car that had some fails the task.
  float HitPoints() const {
    const Ref<CarController> car = _participant->currentCarController;
    return car ? car->Destructible()->Hp() : 0;
  }
  float MeasureProgress() override {
    // Once set, the flag stays, so a later repair doesn't undo the failure.
    _isFailed |= HitPoints() < _startHP;
    return 0;
  }

  const float _startHP;
  bool _isFailed = false;
};

class InstantTaskDriveDistance : public InstantTask {
 public:
  InstantTaskDriveDistance(const InstantTaskSettings& settings, Participant& participant)
      : InstantTask(settings, participant) {
    if (participant.currentCarController) _prevPos = participant.currentCarController->Object().Position();
  }

 private:
  float MeasureProgress() override {
    if (const Ref<CarController> car = _participant->currentCarController) {
      const Vec3 position = car->Object().Position();
      // Adds the straight line between two measurements and moves the starting point along in the
      // same step. Driving backwards adds to the sum as well. While there is no car the sum stays
      // as it is.
      _distance += Distance(position, std::exchange(_prevPos, position));
    }
    // The whole sum is converted each time, so no rounding adds up from frame to frame: 1.9 metres
    // give about 2.08 yards.
    return CarDistanceManager::ConvertDistance(_distance, CarDistanceManager::DistanceUnits::Yards);
  }

  Vec3 _prevPos;
  float _distance = 0;  // metres; players read yards, as they read miles per hour
};

// The task types for one kind of obstacle have the values of their obstacle types.
class InstantTaskBreakObstacle : public InstantTask {
 public:
  InstantTaskBreakObstacle(const InstantTaskSettings& settings, Participant& participant)
      : InstantTask(settings, participant) {
    // Without a mediator the task still runs, but its count stays at 0.
    if (const Ref<RaceEventsMediator> bus = RaceEventsMediator::Instance())
      bus->onObstacleBreakByCar.Add(this, &InstantTaskBreakObstacle::OnObstacleBreak);
  }

 private:
  void OnObstacleBreak(CarController& car, DestructibleObstacleType type) {
    const InstantTaskType wanted = Settings().type;
    // The event comes for the obstacles of other cars too, so only those broken by the
    // participant's present car pass.
    if (!_participant || _participant->currentCarController != Ref(car)) return;
    // Compares the bare numbers of two enums. Renumbering one without the other would make the
    // task count the wrong obstacles, with no error from the compiler.
    if (wanted == InstantTaskType::BreakAnyObstacle || static_cast<int>(wanted) == static_cast<int>(type))
      ++_obstaclesCount;
  }
  float MeasureProgress() override { return static_cast<float>(_obstaclesCount); }

  int _obstaclesCount = 0;
};

// An empty result means that no race statistic measures this type, and Create goes on to the other
// kinds.
std::optional<RaceStatsType> StatOfTask(InstantTaskType type) {
  switch (type) {
    case InstantTaskType::CollectCoins: return RaceStatsType::Coin;
    case InstantTaskType::LoopDrive: return RaceStatsType::LoopRide;
    case InstantTaskType::BigRampJump: return RaceStatsType::BigRampJump;
    case InstantTaskType::SmallRampJump: return RaceStatsType::SmallRampJump;
    case InstantTaskType::TrapActivation: return RaceStatsType::TrapActivation;
    case InstantTaskType::GorvakTrapActivation: return RaceStatsType::GorvakTrapActivation;
    case InstantTaskType::TaxiTrapActivation: return RaceStatsType::TaxiTrapActivation;
    case InstantTaskType::GiantGatorTrapActivation: return RaceStatsType::GiantGatorTrapActivation;
    default: return {};
  }
}

}  // namespace

std::unique_ptr<InstantTask> InstantTask::Create(const InstantTaskSettings& settings,
                                                 Participant& participant) {
  const InstantTaskType type = settings.type;
  if (const std::optional<RaceStatsType> stat = StatOfTask(type))
    return std::make_unique<InstantTaskGrowStat>(settings, participant, *stat);
  if (type == InstantTaskType::AvoidDamage)
    return std::make_unique<InstantTaskAvoidDamage>(settings, participant);
  if (type == InstantTaskType::DriveDistance)
    return std::make_unique<InstantTaskDriveDistance>(settings, participant);
  // Relies on the order of the enum: the types for obstacles must lie together, from BreakColumn
  // to BreakAnyObstacle. A type of another kind put between them would become an obstacle task.
  if (type >= InstantTaskType::BreakColumn && type <= InstantTaskType::BreakAnyObstacle)
    return std::make_unique<InstantTaskBreakObstacle>(settings, participant);
  throw std::logic_error(Format("The instant task {0} is not implemented", type));
}

// The settings are kept by reference and must outlive the task. The end time is worked out once,
// so a later change of the duration doesn't reach a running task.
InstantTask::InstantTask(const InstantTaskSettings& settings, Participant& participant)
    : _participant(participant), _settings(settings), _lifetimeEnd(Time::Now() + settings.durationSec) {}

bool InstantTask::HasTimeExpired() const { return _lifetimeEnd <= Time::Now(); }

void InstantTask::Process() {
  // The comparison uses the unrounded amount, not the integer from ActionsComplete. The flag is
  // set anew by each call, so it tells the state of the last measurement.
  _actionsComplete = MeasureProgress();
  _isCompleted = _settings.actionsCount <= _actionsComplete;
}

}  // namespace zr
