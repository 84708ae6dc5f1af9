/*
 * Keeps a number of ambient cars on the road near the racers. SetSettings chooses the car and how
 * many are wanted; OnStep then removes cars that nobody is near and, while there are too few,
 * draws a place in the standings, looks for a spawn point for that racer and puts a car there.
 * Offline games and the server do this, whereas a pure client only tidies its list. The spawner
 * and the list of cars live in the world's state, which the static methods share.
 */
#include "race/traffic/ambient/statist_car_spawner.h"

#include <algorithm>
#include <numeric>

#include "foundation/containers/lists.h"
#include "foundation/scenes/scene_name.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/state/car_units.h"
#include "race/gameplay/collidables/collision_param.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/fill_abilities/car_ability_abstract.h"
#include "race/net/u_network.h"
#include "race/session/events/track_events.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "race/traffic/ambient/statist_drive_processor.h"
#include "race/upward/car_plates.h"
#include "race/upward/looks/car_dents.h"
#include "race/upward/looks/car_vfx.h"

namespace zr {

template struct Registered<StatistCarSpawner>;

namespace {

// OnCreated fills this by position, so the order of the fields counts.
struct AmbientTraffic {
  Ref<StatistCarSpawner> spawner;
  std::vector<Ref<CarController>> activeCars;  // in the order in which they were set up
};

std::vector<Ref<CarController>>& TrafficCars() { return WorldState<AmbientTraffic>().activeCars; }

// A car can still exist while its object is switched off or its life is over, so a valid reference
// alone isn't enough.
bool IsOnTheRoad(Ref<CarController> car) {
  return car && car->Destructible() && car->Object().IsActive() && car->Destructible()->IsAlive();
}

}  // namespace

Ref<StatistCarSpawner> StatistCarSpawner::Instance() { return WorldState<AmbientTraffic>().spawner; }
Ref<CarSpawnPoint> StatistCarSpawner::SpawnPoint() {
  return Instance() ? Instance()->Get<CarSpawnPoint>() : nullptr;
}
// This is the live list and not a copy: steps and takedowns remove cars from it.
const std::vector<Ref<CarController>>& StatistCarSpawner::ActiveCars() { return TrafficCars(); }

bool StatistCarSpawner::IsStatist(schema::CarBaseId id) {
  using enum schema::CarBaseId;
  constexpr schema::CarBaseId statists[] = {Statist,        StatistTutorial, Statist_Halloween2019,
                                            XmasYulesled,   StatistTokyo,    Statist_London,
                                            Statist_Beijing};
  return std::ranges::count(statists, id) > 0;
}

bool StatistCarSpawner::IsStatist(Ref<CarController> car) { return car && IsStatist(car->carBaseId); }

bool StatistCarSpawner::IsOnTutorialTrack(const RaceEvent* race) {
  return race && race->trackLocation.sceneName == GetName(SceneName::Track_tutorial);
}

// --- setting up ---

void StatistCarSpawner::OnCreated() {
  // Replaces the list as well, so cars of an earlier scene don't count towards this one's number.
  WorldState<AmbientTraffic>() = {*this, {}};
  // Comes before the spawn point processor is made, which is given the finished settings.
  SetSettings(RaceEndController::TargetRaceEvent().get());
  CollisionProcessor::Instance()->onTakedownByCar.Add(
      this, [](Participant& attacker, Participant& victim) { OnTakedownByCar(attacker, victim); });
  CarAbilityAbstract::onTakedownByAbility.Add(
      this,
      [](Participant& attacker, Participant& victim, CarAbilityType) { OnTakedownByCar(attacker, victim); });
  // Pure clients listen for takedowns too, but they place no cars and so go without a processor.
  if (UNetwork::IsPureClient()) return;
  _spawnPointProcessor.emplace(*Get<CarSpawnPoint>(), _settings, spawnSpaceRequired,
                               spawnSpaceToNearestStatistRequired);
}

// The next scene's spawner may exist already.
void StatistCarSpawner::OnDestroyed() {
  if (!Instance() || Instance().Get() == this) WorldState<AmbientTraffic>() = {};
}

void StatistCarSpawner::SetSettings(const RaceEvent* race) {
  using schema::CarBaseId;
  const Settings before = _settings;
  // The race's settings win if they name a car; otherwise the component's own apply. If those name
  // none either, the default car steps in below.
  _settings.CopyFrom(race && race->statistSpawnSettings.carId != CarBaseId::None ? &race->statistSpawnSettings
                                                                                 : &settings);
  if (_settings.carId == CarBaseId::None) {
    LogError("StatistCarSpawner attempt SetSettings with CarBaseId.None! Set default CarBaseId={0}",
             Settings::defaultCarBaseId);
    _settings.carId = Settings::defaultCarBaseId;
  }
  if (race && race->withoutStatists) _settings.countDesired = 0;
  _isEnabled = _settings.countDesired != 0;
  if (!_isEnabled) return;

  if (_spawnPointProcessor) _spawnPointProcessor->SetSettings(_settings);
  // On the first call `_car` is still empty, so it gets looked up even if the id equals the one
  // before.
  const bool isOtherCar = !_car || _settings.carId != before.carId;
  if (isOtherCar) _car = CarInfo::GetDataById(_settings.carId);
  _isEnabled = _car && !_car->prefab.empty();
  if (!_isEnabled) return;
  // Prewarming is repeated only when the car or the number has changed.
  if (isOtherCar || _settings.countDesired != before.countDesired)
    Race::PrewarmNonPlayable(_settings.carId, _settings.countDesired);
  if (!UNetwork::IsPureClient()) DisableIfTutorialRace(race);
}

void StatistCarSpawner::DisableIfTutorialRace(const RaceEvent* race) {
  if (IsOnTutorialTrack(race) && Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step1Intro))
    Object().SetActive(false);
}

void StatistCarSpawner::OnRaceTurnedOn() {
  if (!_isEnabled) Object().SetActive(false);
}

void StatistCarSpawner::OnOpponentsLimitChanged() {
  if (!_isEnabled || UNetwork::IsPureClient() || !Race::Instance()) return;
  // The larger of the limit and the opponents already there, plus one for the player: a limit of 5
  // with 3 opponents gives 6 places.
  const int racers =
      std::max(Race::Instance()->OpponentsLimit(), int(Race::Instance()->Opponents().size())) + 1;
  // Both tables need the same length, because GetSpawnIndex reads them with one index. The counts
  // start again from zero.
  _spawnCountByCarPosition.assign(racers, 0);
  _spawnRateByCarPosition = CalculateNormalizedRate(racers, _settings.spawnRateLastToFirst);
}

std::vector<float> StatistCarSpawner::CalculateNormalizedRate(int racers, float rateLastToFirst) {
  std::vector<float> rates;
  // Weights climb evenly from 1 for the first place. With 4 racers and a ratio of 3 they are 1,
  // 1.5, 2 and 2.5; divided by their sum of 7 they become about 0.14, 0.21, 0.29 and 0.36. The
  // last place stays one step short of the full ratio.
  for (int i = 0; i < racers; ++i) rates.push_back((rateLastToFirst - 1) / float(racers) * float(i) + 1);
  const float sum = std::reduce(rates.begin(), rates.end());
  for (float& rate : rates) rate /= sum;
  return rates;
}

void StatistCarSpawner::SetupAsStatist(CarController& car) {
  constexpr float mass = 100;  // kilograms
  GameplayDestructible& life = *car.Destructible();
  // Despawn relies on plain damage to remove a car, and here any hit is meant to be enough.
  life.ResetMaxHP(1);
  life.destructionModifier.isOneHitDestruction = true;
  Upward<CarPlates>::Get().ShowHUD(car, false);
  car.Get<CollisionParamCar>()->SetupCarStats(mass, 0, 0, 0);
  // MaxSpeed is in km/h, the input in m/s: 90 becomes 25.
  car.ServerInput().physics.forwardSpeedDesired = car.MaxSpeed() * mpsPerKmh;
  // A car can be set up while no spawner exists; it then keeps its own delay.
  if (Instance()) life.SetDestructionDelay(Instance()->destructionDelay);
  for (const CollidableType target :
       {CollidableType::Car, CollidableType::BounceWall, CollidableType::Obstacle})
    life.destructionModifier.AddInstantRemoveTargets(target);
  RoadPositionStatic::Validate(car.State().physics.roadPosition);
  Upward<CarVfx>::Get().SetDissolveActive(car, true);
  AddOnce(TrafficCars(), Ref(car));  // a pooled car that a wall destroyed is still listed
}

// --- the step ---

void StatistCarSpawner::OnStep() {
  constexpr float spawnPeriod = 0.15f, spawnFailPeriod = 0.1f;  // seconds
  if (!_isEnabled || !Race::Instance()) return;
  const RaceLeaderBoard& standings = *RaceLeaderBoard::Current();
  // Before the start and after the last team's finish no cars are added. Old ones go only once the
  // player's own race has ended.
  if (!RaceEndController::Instance()->IsRaceTimerStarted() || standings.AllTeamsFinished()) {
    if (PlayerContext::Player().isRaceEnded) DespawnIfNeeded();
    return;
  }
  if (UNetwork::IsPureClient()) UpdateClient();
  // A connected client leaves the rest to the server. Elsewhere traffic waits until the start
  // delay is over.
  if ((UNetwork::IsConnected() && !UNetwork::IsServer()) || RaceEndController::RaceTime() <= startDelay)
    return;

  // Runs before the count is checked, so a car removed now can be replaced in this same step;
  // Despawn clears the waiting time for that.
  DespawnIfNeeded();
  if (standings.GetCount() == 0 || Time::StepNow() < _nextSpawnTime ||
      GetActiveCarsCount() >= _settings.countDesired)
    return;
  const bool isPlaced = SetupSpawnPoint();
  if (isPlaced) SpawnCar();
  // A failed search is repeated a little sooner, after 0.1 s instead of 0.15 s.
  _nextSpawnTime = Time::StepNow() + (isPlaced ? spawnPeriod : spawnFailPeriod);
}

void StatistCarSpawner::UpdateClient() {
  // Nothing is destroyed here; the list merely drops cars that are gone, switched off or dead.
  std::erase_if(TrafficCars(), [](const Ref<CarController>& car) {
    if (!car || !car->Destructible()) LogError("Unexpected statist error!");
    return !IsOnTheRoad(car);
  });
}

// One car is examined in a step, and the newest only when it is alone.
void StatistCarSpawner::DespawnIfNeeded() {
  const std::vector<Ref<CarController>>& cars = TrafficCars();
  if (cars.empty()) return;
  // The upper end of Range is excluded: with 4 cars the index is 0, 1 or 2. Two cars give 0, the
  // older one.
  const size_t index = cars.size() == 1 ? 0 : Random::Shared().Range(0, int(cars.size()) - 1);
  // Other traffic doesn't count as near, or cars in a group would keep each other on the road.
  const auto isRacerNear = [&](const CarController* racer) {
    return racer->Player() && !racer->Player()->isNotPlayable &&
           Distance(racer->Object().Position(), cars[index]->Object().Position()) < despawnDistance;
  };
  // The empty reference is tested first because both distance checks read the car's position.
  if (!cars[index] || (std::ranges::none_of(CarController::Instances(), isRacerNear) &&
                       !Race::IsHumanNear(cars[index]->Object().Position(), despawnDistance)))
    Despawn(index);
}

void StatistCarSpawner::Despawn(size_t index) {
  // A copy, since the entry in the list is erased on the next line.
  const Ref<CarController> car = TrafficCars()[index];
  // Leaves the list before the damage is done. Should that damage be reported as a takedown,
  // OnTakedownByCar no longer finds the car and credits nobody.
  std::erase(TrafficCars(), car);
  _nextSpawnTime = 0;
  if (IsOnTheRoad(car)) car->Destructible()->DoDamage(car->Destructible()->Hp(), car->Get<DamageDealer>());
}

bool StatistCarSpawner::SetupSpawnPoint() {
  const Ref<CarController> target = SelectTargetParticipantCar();
  // SelectTargetParticipantCar sets `_spawnIndex`, so it has to run first. A failed search changes
  // neither the counts nor the previous index.
  if (!target || !_spawnPointProcessor->GetSpawnPoint(_spawnIndex, *target)) return false;
  _previousSpawnIndex = _spawnIndex;
  // The shift to the next place can lead past the table when the standings are longer: with 4
  // entries, drawing 3 twice running gives 4.
  if (_spawnIndex < std::ssize(_spawnCountByCarPosition)) ++_spawnCountByCarPosition[_spawnIndex];
  return true;
}

// A weighted draw that favours the places which have had less than their share.
int StatistCarSpawner::GetSpawnIndex() const {
  const int total =
      std::max(std::reduce(_spawnCountByCarPosition.begin(), _spawnCountByCarPosition.end()), 1);
  // A place not served yet weighs twice its rate. Otherwise its due share is compared with what it
  // got: at a rate of 0.25, 1 car of 10 gives a lack of 2.5 and a weight of 1.25, while 5 of 10
  // give 0.5 and only 0.0625.
  const auto weightOf = [&](size_t place) {
    const float rate = _spawnRateByCarPosition[place];
    if (_spawnCountByCarPosition[place] == 0) return 2 * rate;
    const float lack = rate / (float(_spawnCountByCarPosition[place]) / float(total));
    return (lack >= 1 ? lack * 2 : lack / 2) * rate;
  };
  float sum = 0;
  for (size_t place = 0; place < _spawnRateByCarPosition.size(); ++place) sum += weightOf(place);
  // The draw walks along the weights, scaled to a sum of 1, and stops at the place where it is
  // used up.
  float draw = Random::Shared().Value();
  for (size_t place = 0; place < _spawnRateByCarPosition.size(); ++place)
    if ((draw -= weightOf(place) / sum) <= 0) return int(place);
  // Reached when the tables are still empty, or when rounding leaves a tiny rest of the draw. The
  // caller then has no target in this step.
  return -1;
}

Ref<CarController> StatistCarSpawner::SelectTargetParticipantCar() {
  _spawnIndex = GetSpawnIndex();
  if (_spawnIndex < 0) return {};
  const RaceLeaderBoard& standings = *RaceLeaderBoard::Current();
  // The same place twice running is moved one back: 2 after 2 becomes 3. The last place has none
  // behind it and is kept. OnStep has made sure that the standings aren't empty.
  _spawnIndex = std::min(_spawnIndex + (_spawnIndex == _previousSpawnIndex), standings.GetCount() - 1);
  const Ref<Participant> racer = standings.GetParticipant(_spawnIndex);
  return racer ? racer->currentCarController : nullptr;
}

void StatistCarSpawner::SpawnCar() {
  CarSpawnPoint& point = *Get<CarSpawnPoint>();
  if (UNetwork::IsServer()) {
    // The server keeps the drivers it creates here, so those whose car is gone are cleared out
    // before the next one is added.
    std::erase_if(_drivers, [](const ParticipantPtr& driver) { return !driver->currentCarController; });
    _drivers.push_back(
        Race::Instance()->CreateMultiplayerNotPlayableOpponent(_car, point, RaceType::Statist));
  }
  // The driver added just above is the last one, and its car is the new one.
  CarController& car = UNetwork::IsServer()
                           ? *_drivers.back()->currentCarController
                           : CarSpawnManager::SpawnNotPlayabe(_car, point, RaceType::Statist, 1, 0);
  // The server reads the start from the car itself, an offline race from the spawn point. The
  // drive processor goes on from that segment, distance and lane.
  const RoadPosition start = UNetwork::IsServer() ? car.RoadState() : point.StatistRoadPosition();
  car.Physics().SetStatistDriveProcessor(std::make_shared<StatistDriveProcessor>(
      *car.Player(), start.segmentId, start.splineParameter, start.laneInterpolator));
  Upward<CarDents>::Get().ClearDamage(car);
}

void StatistCarSpawner::OnTakedownByCar(Participant& attacker, Participant& victim) {
  // Victims that aren't listed, such as racers, end here. Because the car is erased at once, a
  // second report for it has no effect.
  if (std::erase(TrafficCars(), victim.currentCarController) == 0) return;
  // A takedown by another traffic car frees the place but isn't announced.
  if (!attacker.isNotPlayable) StatistEvents::onStatistTakeDown.SafetyInvoke(attacker);
}

void StatistCarSpawner::Describe(FieldTable& table) {
  using Own = StatistCarSpawner;
  // Only the component's own `settings` are in the table; `_settings` is worked out anew by
  // SetSettings.
  table.Field("settings", &Own::settings).Field("spawnSpaceRequired", &Own::spawnSpaceRequired);
  table.Field("spawnSpaceToNearestStatistRequired", &Own::spawnSpaceToNearestStatistRequired);
  table.Field("despawnDistance", &Own::despawnDistance).Field("startDelay", &Own::startDelay);
  table.Field("destructionDelay", &Own::destructionDelay);
}

}  // namespace zr
