/*
 * Gives cars their AI drivers and steers them in each step. CarAIManager keeps one CarAI for a car
 * and passes the car's update event on to it; the CarAI asks its processor to steer if the
 * competition and the driver allow it. A new CarAI has no processor until Init chooses one by race
 * type. Racing bots also pick a kind of settings by its share, using counts of living bots that
 * their constructor raises and their destructor lowers.
 */
#include "race/car/ai/car_ai.h"

#include <cmath>
#include <stdexcept>

#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/modes/competition_manager.h"
#include "race/session/participants/participant.h"
#include "race/session/scene/race.h"

namespace zr {
namespace {

// The number of living bots of the kind with this place in the distribution.
int& ActiveAiCount(int index) {
  struct Counts {
    std::unordered_map<int, int> byIndex;
  };
  // A kind that has not been counted yet starts at 0. The key is only the place in the
  // distribution, so bots with different distributions share these counts.
  return WorldState<Counts>().byIndex[index];
}

}  // namespace

template struct Registered<CarAIManager>;

// --- racing bots ---

CarAIUtilityProcessor::CarAIUtilityProcessor(CarController& car, std::span<const CarAIShare> distribution)
    : _stateProcessor(car) {
  // The index stays -1 here, so the destructor gives no place back, and without settings
  // UpdateProcess does nothing.
  if (distribution.empty()) {
    LogError("empty ai settings!");
    return;
  }
  _selectedParametersIndex = ChooseParameters(distribution);
  // Counted only after the choice, so that the bot does not compete with itself, and before the
  // check of the settings, so that the destructor's decrement always has its match.
  ++ActiveAiCount(_selectedParametersIndex);
  _settings = distribution[_selectedParametersIndex].settings;
  if (!_settings) return;

  const CarAISettings::Parameters& parameters = _settings->GetParameters();
  _delayOnStart = parameters.delayOnStart;
  // Of equal weights the later one's counts.
  _stateProcessor.Add(std::make_unique<UtilityAIStateRace>(car, parameters.race));
  _stateProcessor.Add(std::make_unique<UtilityAIStateDrift>(car, parameters.drift));
  _stateProcessor.Add(std::make_unique<UtilityAIStateBranch>(car, parameters.branch));
  _stateProcessor.Add(std::make_unique<UtilityAIStateBlock>(car, parameters.block));
  _stateProcessor.Add(std::make_unique<UtilityAIStateOvertake>(car, parameters.overtake));
  _stateProcessor.Add(std::make_unique<UtilityAIStateAttack>(car, parameters.attack));
  _stateProcessor.Add(std::make_unique<UtilityAIStateRamp>(car, parameters.ramp));
  _stateProcessor.Add(std::make_unique<UtilityAIStateCollect>(car, parameters.collect));
  _stateProcessor.Add(std::make_unique<UtilityAIStateGate>(car, parameters.gate));
  _stateProcessor.Add(std::make_unique<UtilityAIStateObstacle>(car, parameters.obstacle));
}

CarAIUtilityProcessor::~CarAIUtilityProcessor() {
  if (_selectedParametersIndex >= 0) --ActiveAiCount(_selectedParametersIndex);
}

// From a random kind on, the first of which the race has fewer bots than its share.
int CarAIUtilityProcessor::ChooseParameters(std::span<const CarAIShare> distribution) const {
  float sum = 0;
  for (const CarAIShare& share : distribution) sum += share.rate;
  // Rates need not add up to 1. When they add up to nearly 0, every target becomes 0 and the
  // random first kind is taken.
  const float factor = std::fabs(sum) < 1e-6f ? sum : 1 / sum;
  const int count = static_cast<int>(distribution.size()), first = Random::Shared().Range(0, count);
  for (int i = 0; i < count; ++i) {
    const auto index = static_cast<size_t>((first + i) % count);
    // Rates of 1 and 3 with a limit of 7 opponents give 1.75 and 5.25, so targets of 2 and 5.
    // Without a race the targets are 0.
    const int target =
        RoundToInt(factor * distribution[index].rate *
                   static_cast<float>(Race::Instance() ? Race::Instance()->OpponentsLimit() : 0));
    const int active = ActiveAiCount(static_cast<int>(index));
    if (active < target) return static_cast<int>(index);
  }
  // Rounding can leave the targets short of the limit: three equal shares of 4 opponents give 1
  // each, and the fourth bot ends up here.
  return first;
}

void CarAIUtilityProcessor::UpdateProcess() {
  if (_settings && RaceEndController::RaceTime() > _delayOnStart) _stateProcessor.Process();
}

// --- the boss ---

void CarAIBossProcessor::UpdateProcess() {
  const RoadPosition& road = _car.RoadState();
  const float lane = road.LanePosition();
  // A lane position of 0.2 gives 0.5 and one of 0.8 gives -0.5; from 0.3 to 0.7 the car is not
  // pushed.
  const float strafe = lane < 0.3f ? 0.5f : lane > 0.7f ? -0.5f : 0;
  if (strafe != 0) _car.NetworkProcessor().Strafe_SetStrafe(strafe);
  // Inside a crossroad the alignment applies even while the car is being pushed sideways.
  if (strafe == 0 || road.isInsideCrossroad) _car.NetworkProcessor().CarPhysics_ApplyRoadAlignment(1);
}

// --- one driver ---

void CarAI::Init(std::span<const CarAIShare> settings, RaceType raceType) {
  // The assignments below build the new processor before they would destroy the old one, so
  // without this line the old bot would still be counted during the choice.
  _processor = nullptr;  // gives its place in the distribution back first
  switch (raceType) {
    case RaceType::Vantor:
    case RaceType::VantorRuner: _processor = std::make_unique<CarAIUtilityProcessor>(_car, settings); break;
    case RaceType::Boss: _processor = std::make_unique<CarAIBossProcessor>(_car); break;
    case RaceType::Statist:  // follows its route without one
      break;
    default: throw std::logic_error(Format("Haven't implementation for type {0}", raceType));
  }
}

CarAIProcessor* CarAI::FindAIProcessor(CompetitionType type) const {
  return type == CompetitionType::Vantor ? _processor.get() : nullptr;
}

CarAIProcessor* CarAI::GetCurrentProcessor() const {
  return FindAIProcessor(CompetitionManager::CurrentCompetitionType());
}

void CarAI::UpdateTick() {
  const Ref<Participant> driver = _car.Player();
  // Asked anew in each step, so a car whose driver changes between human and AI keeps its
  // processor and only pauses it.
  const bool mayDrive = driver && driver->IsDrivenByAI() && !UNetwork::IsPureClient();
  if (CarAIProcessor* processor = GetCurrentProcessor(); processor && mayDrive) processor->UpdateProcess();
}

// --- all drivers ---

void CarAIManager::Init() {
  SingletonDestructible::Init();
  CarController::onUpdateAI.Add(this, &CarAIManager::UpdateCar);
  // A CarAI holds a plain reference to its car, so it is dropped as soon as the car is disabled.
  CarController::onCarDisabled.Add(this, &CarAIManager::ForgetCar);
}

void CarAIManager::UpdateCar(CarController& car, float) {
  if (const Ref<CarAI> ai = GetAI(car)) ai->UpdateTick();
}

Ref<CarAI> CarAIManager::TryAddAI(CarController& car) {
  const Ref<CarAIManager> manager = Instance();
  if (!manager) return {};
  // The lookup makes an empty entry for a new car, which the next line must fill because GetAI
  // dereferences whatever it finds.
  std::unique_ptr<CarAI>& ai = manager->_aiActive[&car];
  if (!ai) ai = std::make_unique<CarAI>(car);
  return *ai;
}

Ref<CarAI> CarAIManager::GetAI(const CarController& car) {
  const Ref<CarAIManager> manager = Instance();
  if (!manager) return {};
  // Searches without inserting, so asking about a car that has no driver leaves no empty entry
  // behind.
  const auto found = manager->_aiActive.find(&car);
  return found == manager->_aiActive.end() ? Ref<CarAI>() : Ref<CarAI>(*found->second);
}

void CarAIManager::ReleaseAI(const CarController& car) {
  // Destroys the driver with its processor, which also gives a racing bot's place in the
  // distribution back.
  if (const Ref<CarAIManager> manager = Instance()) manager->_aiActive.erase(&car);
}

}  // namespace zr
