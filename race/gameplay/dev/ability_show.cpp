/*
 * Plays a list of acts in an endless loop, each as one routine that sets up cars and a prop,
 * waits, starts the stunts, ends them and lets the act run out. NextAct is the only way from one
 * act to the next: it stops the routine, removes what the act had put on the road and starts the
 * following one. Cars get their drivers, position and speed in AddCar, and _drivers keeps the
 * order of the act's cars, which is how each car finds its stunt. Meanwhile OnStep processes the
 * cars' fill-and-activate abilities.
 */
#include "race/gameplay/dev/ability_show.h"

#include "foundation/maths/random_points.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "race/car/controller/car_collision_handler.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/state/car_units.h"
#include "race/gameplay/attack_abilities/car_ability_drone_emitter.h"
#include "race/gameplay/damage/crash_controller.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/fill_abilities/car_ability_abstract.h"
#include "race/gameplay/pickups/on_crash_coin.h"
#include "race/gameplay/pickups/on_crash_coins_pool.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/track/track_places.h"

namespace zr {

namespace {

// Only writes the request into the car's state; nothing is fired inside this call.
void FirePickUpAbility(CarController& car, CarAbilityType type) {
  CarState::Ability& block = car.State().ability;
  block.type = type;
  block.isAvailable = block.applyInput = true;
}

void ApplyOwnAbility(CarController& car) {
  if (const Ref<CarAbilityDroneEmitter> drones = car.Get<CarAbilityDroneEmitter>()) {
    drones->StartRoutine(drones->EmitDrones());
  } else if (const Ref<ComponentAbility> ability = car.Get<ComponentAbility>()) {
    ability->Apply();
  } else {
    // A whole fill time fills it from any level, since 8 of 8 seconds adds 1; Activate refuses
    // anything less than full.
    car.Ability().Fill(car.Ability().FillTime());
    car.Ability().Activate();
  }
}

void CrashToPieces(CarController& car) {
  Contact crash;
  // As if the car had run into something that stands still: the contact has the car's speed
  // reversed, a point one metre above its position and a normal that faces backwards. The pieces
  // are spawned before the car is destroyed, because they are made from its data.
  crash.relativeVelocity = -car.NetworkProcessor().CarPhysics_Velocity();
  crash.count = 1;
  crash.points[0] = {car.Object().Position() + car.Object().Up(), -car.Object().Forward()};
  CrashController::ResetFragments();
  CrashController::SpawnFragments(crash, car);
  car.DestroyCar();
}

void SpillCoins(const CarController& car) {
  constexpr int count = 12;
  constexpr float upwards = 4, scatter = 3;  // m/s
  for (int i = 0; i < count; ++i) {
    SceneObject& coin = OnCrashCoinsPool::Instance()->GetCoin();
    coin.SetPosition(car.Object().Position() + Vec3::Up() * 2 + InsideUnitSphere());
    // Half the car's velocity, so the coins fall behind it: at 25 m/s a coin flies on at 12.5,
    // rises at 4 and strays by up to 3.
    coin.Get<OnCrashCoin>()->Rigidbody().SetVelocity(car.NetworkProcessor().CarPhysics_Velocity() / 2 +
                                                     Vec3::Up() * upwards + InsideUnitSphere() * scatter);
  }
}

}  // namespace

// The race's clock stands still just after the start, so that cars drive and no race ends.
void AbilityShow::OnStarted() {
  RaceEndController& flow = *RaceEndController::Instance();
  flow.SetEnabled(false);
  flow.RaceTimeMutator().SetTimeLeft(1);
  // The family is off by default and would read as empty, so Activate would fail.
  CarAbilityAbstract::SetDisabled(false);
  CrashController::Create();
  CrashController::Warmup();
  NextAct();
}

// The switch belongs to the world's state and not to this component, so it would otherwise stay on
// after the show.
void AbilityShow::OnDestroyed() { CarAbilityAbstract::SetDisabled(true); }

void AbilityShow::OnFrame() {
  if (Input::WentDown(Key::Tab) || !_performance.IsRunning()) NextAct();
}

void AbilityShow::OnStep() {
  for (const ParticipantPtr& driver : _drivers)
    driver->currentCarController->Ability().ProcessInternal(Time::Step());
}

void AbilityShow::NextAct() {
  // The routine goes first, because it uses _drivers and the cars after its waits. The exchange
  // then empties _drivers before the first car is destroyed, so nobody finds a driver whose car is
  // gone.
  _performance.Stop();
  for (const ParticipantPtr& driver : std::exchange(_drivers, {}))
    DestroyNow(Ref(driver->currentCarController->Object()));
  DestroyNow(_prop);
  // Needs at least one act. With three acts the fourth call gives 3 % 3 = 0, and the title says
  // 1/3 again.
  const size_t index = static_cast<size_t>(_actsShown++) % acts.size();
  title->text = Format("{0}/{1}  {2}", index + 1, acts.size(), acts[index].title);
  _performance = StartRoutine(Perform(acts[index]));
}

// The act is held by reference across the waits, so acts must not be changed while a performance
// runs. With the default times the stunt starts at 0.7 s, ends at 4 s, and the act is over at 5 s
// plus its extra time.
Routine AbilityShow::Perform(const Act& act) {
  for (const Car& role : act.cars) AddCar(act, role);
  if (act.prop) {
    SceneObject& holder = SceneObject::Create(act.title);
    const TrackPlaces::Place place = TrackPlaces::On(act.title, segment, act.distance + act.propAhead, 0);
    holder.SetPose(place.position, place.rotation);
    // Remembers the holder rather than the copy, so that NextAct removes both. By default it
    // stands 40 + 45 = 85 metres into the segment.
    _prop = holder;
    Copy(act.prop, holder);
  }
  // Has to follow AddCar, which makes the first driver the player.
  PlayerContext::Car()->SetupInput();
  Race::Instance()->SelectCamera(act.camera, false);
  Race::Instance()->SetupCamera();
  co_await Seconds(stuntStart);
  for (size_t i = 0; i < _drivers.size(); ++i)
    StartStunt(*_drivers[i]->currentCarController, act.cars[i].stunt);
  co_await Seconds(stuntEnd - stuntStart);
  for (const ParticipantPtr& driver : _drivers) EndStunt(*driver->currentCarController);
  co_await Seconds(actLength + act.extraTime - stuntEnd);
}

// Nobody steers the others, no shield protects them, and a wreck stays one.
void AbilityShow::AddCar(const Act& act, const Car& role) {
  const ParticipantPtr& driver = _drivers.emplace_back(std::make_shared<Participant>());
  driver->id = Format("driver {0}", _drivers.size());
  // A number of its own for each driver, so no car takes another for a team mate.
  driver->team = static_cast<int>(_drivers.size());
  if (_drivers.size() == 1) PlayerContext::SetPlayer(driver);

  const TrackPlaces::Place place = TrackPlaces::On(act.title, segment, act.distance + role.ahead, role.side);
  CarController& car = *Copy(role.prefab);
  DestroyNow(Ref<Component>(car.Get<CarCollisionHandler>()));
  // The copy's own position serves as an offset from the place on the road, and is read before the
  // pose replaces it.
  car.Object().SetPose(place.position + car.Object().Position(), place.rotation);
  RoadPosition onRoad;
  RoadPositionStatic::AttachToRoad(onRoad, place.position, car.Object().Forward());
  car.Init(onRoad);
  car.OnSpawn();
  car.CompleteInitialization(*driver, {});
  car.Destructible()->ActivateShield(false);
  car.Ability().SetupInternal();
  // Written before the velocity is read back for the rigid body, so that both start with the same
  // speed; 90 km/h is 25 m/s.
  car.State().physics.forwardSpeed = role.speedKmh * mpsPerKmh;
  car.Physics().Rigidbody()->SetVelocity(car.NetworkProcessor().CarPhysics_Velocity());
}

void AbilityShow::StartStunt(CarController& car, Stunt stunt) {
  switch (stunt) {
    case Stunt::None: return;
    case Stunt::OwnAbility: return ApplyOwnAbility(car);
    case Stunt::Lightning: return FirePickUpAbility(car, CarAbilityType::Lighting);
    case Stunt::Mines: return FirePickUpAbility(car, CarAbilityType::Mines);
    case Stunt::Ghost: return FirePickUpAbility(car, CarAbilityType::Ghost);
    case Stunt::CrashPieces: return CrashToPieces(car);
    case Stunt::CrashCoins: return SpillCoins(car);
  }
}

void AbilityShow::EndStunt(CarController& car) {
  if (const Ref<ComponentAbility> ability = car.Get<ComponentAbility>()) ability->Stop();
  // Runs for each car whatever its stunt was. Terminate empties the ability but leaves it active,
  // hence the second call.
  car.Ability().Terminate();
  car.Ability().EndActiveState();
}

void AbilityShow::Car::Describe(FieldTable& table) {
  // The template is listed as "car", unlike the member's name.
  table.Field("car", &Car::prefab).Field("side", &Car::side).Field("ahead", &Car::ahead);
  table.Field("speedKmh", &Car::speedKmh).Field("stunt", &Car::stunt);
}

void AbilityShow::Act::Describe(FieldTable& table) {
  table.Field("title", &Act::title).Field("distance", &Act::distance).Field("cars", &Act::cars);
  table.Field("prop", &Act::prop).Field("propAhead", &Act::propAhead).Field("extraTime", &Act::extraTime);
  table.Field("camera", &Act::camera);
}

void AbilityShow::Describe(FieldTable& table) {
  using T = AbilityShow;
  table.Field("segment", &T::segment).Field("acts", &T::acts).Field("title", &T::title);
  table.Field("stuntStart", &T::stuntStart).Field("stuntEnd", &T::stuntEnd).Field("actLength", &T::actLength);
}
template struct Registered<AbilityShow>;

}  // namespace zr
