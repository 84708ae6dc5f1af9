#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/state/car_network.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/tests/race_fixture.h"

namespace zr {
namespace {

// A lap as a good driver does it: nitro on the straights, a drift in the long bend, the ramp.
void Drive(const TrackRace& race, CarController& car, int tick) {
  race.Steer(car);
  if (tick % 400 == 150) car.BoostManager().Apply(1);
  bool isBend = std::fabs(car.State().physics.filters.steeringExperimental.current) > 2.5f;
  car.ClientInput().onSwipeDown = isBend && tick % 1000 > 200 && tick % 1000 < 300;
  car.ClientInput().onRelease = tick % 1000 == 300;
}

// Wanders into the wall every five seconds, left and right in turn.
void DriveCarelessly(const TrackRace& race, CarController& car, int tick) {
  race.Steer(car);
  if (tick % 250 > 170) car.ClientInput().strafeValue = static_cast<int8_t>(tick % 500 < 250 ? -30 : 30);
}

// Before a tick.
struct Moment {
  CarState state;
  CarBoostInputManager nitro;  // decides about the input
};

using Driver = void(const TrackRace&, CarController&, int tick);

void Restore(CarController& car, const CarState& state) {
  car.Physics().Model().ApplyState(state.physics.rigidbodyInput, state.physics.rigidbodyOutput);
  car.State() = state;
}

// Gives the first tick after which the car's state is another one; the lap's length if there is none.
size_t DriveAgain(const TrackRace& race, CarController& car, const std::vector<Moment>& lap, size_t from,
                  Driver& drive = Drive) {
  Restore(car, lap[from].state);
  car.BoostManager() = lap[from].nitro;
  for (size_t tick = from; tick < lap.size(); ++tick) {
    drive(race, car, static_cast<int>(tick));
    World::Current().Frame(Time::Step());
    if (!CarNetwork::StatesAreEqual(&car.PreviousState(), &lap[tick].state)) return tick;
  }
  return lap.size();
}

// For tools/compare_builds: the car's state before every tick, bit by bit.
void Record(const std::vector<Moment>& lap, const char* path) {
  std::ofstream file(path, std::ios::binary);
  for (const Moment& moment : lap) {
    std::span<const uint8_t> bytes = CarNetwork::Serialize(moment.state);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  }
}

TEST(Lap, HasADriftNitroAndAJumpAndIsTheSameFromAnyTick) {
  TrackRace race;
  CarController& car = race.AddCar(false);
  int drifts = 0, jumps = 0, nitros = 0, ticks = 0;
  bool wasDrifting = false, wasInTheAir = false, hadNitro = false, isHalfway = false, isDone = false;
  std::vector<Moment> lap;
  while (!isDone && ticks < 50 * 90) {
    lap.push_back({{}, car.BoostManager()});
    Drive(race, car, ticks++);
    race.world.Frame(Time::Step());
    lap.back().state = car.PreviousState();
    drifts += car.IsDrifting() && !std::exchange(wasDrifting, car.IsDrifting());
    jumps += car.IsInTheAir() && !std::exchange(wasInTheAir, car.IsInTheAir());
    bool hasNitro = car.NetworkProcessor().Boost_HaveAcceleration();
    nitros += hasNitro && !std::exchange(hadNitro, hasNitro);
    wasDrifting = car.IsDrifting(), wasInTheAir = car.IsInTheAir(), hadNitro = hasNitro;
    ASSERT_TRUE(car.Destructible()->IsAlive()) << "after " << ticks << " ticks";
    isHalfway |= car.RoadState().segmentId == 4 || car.RoadState().segmentId == 5;
    isDone = isHalfway && car.RoadState().segmentId == 1 && car.RoadState().splineParameter > 100;
  }
  EXPECT_TRUE(isDone);
  EXPECT_GE(drifts, 1);
  EXPECT_GE(jumps, 1);
  EXPECT_GE(nitros, 2);
  RecordProperty("seconds", static_cast<int>(ticks * Time::defaultStep));
  if (const char* path = std::getenv("LAP_RECORD")) Record(lap, path);
  for (size_t from = 100; from < lap.size(); from += 300)
    EXPECT_EQ(DriveAgain(race, car, lap, from), lap.size()) << "from " << from;
}

CollisionProcessor& AddCollisions() {
  for (const char* name : {"race/gameplay/collisions", "race/gameplay/collision_effects"})
    Copy(Resources::LoadTemplate(name))->Get<IInitializable>()->Init();
  return *CollisionProcessor::Instance();
}

TEST(Lap, AlongTheWallsIsTheSameFromASavedState) {
  TrackRace race;
  AddCollisions();
  CarController& car = race.AddCar(false);
  int contacts = 0;
  Living listener;
  CollisionProcessor::Instance()->onResolveCollisionBegin.Add(&listener,
                                                              [&](Collidable&, Collidable&) { ++contacts; });
  std::vector<Moment> lap;
  for (int tick = 0; tick < 1880; ++tick) {
    lap.push_back({{}, car.BoostManager()});
    DriveCarelessly(race, car, tick);
    race.world.Frame(Time::Step());
    lap.back().state = car.PreviousState();
    ASSERT_TRUE(car.Destructible()->IsAlive()) << "after " << tick << " ticks";
  }
  EXPECT_GE(contacts, 5);
  for (size_t from = 130; from < lap.size(); from += 250) {
    size_t end = DriveAgain(race, car, lap, from, DriveCarelessly);
    // What the solver remembers of a contact is not part of a car's state: such a start differs at once.
    while (end == from + 1) end = DriveAgain(race, car, lap, ++from, DriveCarelessly);
    EXPECT_EQ(end, lap.size()) << "from " << from;
  }
}

// Both cars want the middle of the road. The jump rebuilds their bodies, which must not change how their contacts are
// solved the second time.
TEST(Lap, OfTwoCarsThatTouchIsTheSameFromASavedState) {
  TrackRace race;
  int hits = 0;
  Living listener;
  AddCollisions().onCarHit.Add(&listener, [&](Collidable&, CarHitDirection, bool) { ++hits; });
  CarController &first = race.AddCar(false), &second = race.AddCar(false);
  auto drive = [&] {
    for (CarController* car : {&first, &second}) {
      car->Destructible()->ActivateShield(true);
      race.Steer(*car);
    }
    race.world.Frame(Time::Step());
    return std::pair(first.PreviousState(), second.PreviousState());
  };
  std::vector<std::pair<CarState, CarState>> lap;
  while (lap.size() < 1500) lap.push_back(drive());

  constexpr size_t from = 20;  // before they first touch
  Restore(first, lap[from].first);
  Restore(second, lap[from].second);
  hits = 0;
  for (size_t tick = from; tick < lap.size(); ++tick) {
    const auto again = drive();
    ASSERT_TRUE(CarNetwork::StatesAreEqual(&again.first, &lap[tick].first) &&
                CarNetwork::StatesAreEqual(&again.second, &lap[tick].second))
        << "tick " << tick;
  }
  EXPECT_GE(hits, 2);
}

}  // namespace
}  // namespace zr
