/*
 * Drives the shipped cars in simulation and compares how far and how briskly they go. The fixture
 * fills the catalogue from the prefabs file, and Spawn keeps a single car on the road, so a
 * reference from an earlier Spawn is dead after the next. One test ranks the tiers by distance,
 * the other measures a car of each class against the muscle car.
 */
#include <map>

#include "race/tests/car_fixture.h"
#include "schema/records.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

using schema::CarClass;

// The shipped cars, each alone on a straight road.
class ShippedCars : public CarTest {
 protected:
  ShippedCars() {
    auto prefabs = std::make_shared<schema::Prefabs>();
    schema::Decode(*Resources::ReadFile("prefabs/prefabs.bin"), *prefabs);
    RemotePrefabsManager& config = SceneObject::Create("config").Add<RemotePrefabsManager>();
    config.Init();
    SceneObject::Create("profile").Add<Profile>().Init();
    // The manager gets the decoded prefabs before CarInfo loads, so the catalogue comes last.
    config.SetClientConfig({.prefabs = prefabs, .lastPersisted = 1});
    CarInfo::Instance().Load();
  }

  // Takes the last car off the road. The new one has the same figures whatever its model.
  CarController& Spawn(const CarInfo::Data& entry) {
    // Destroyed at once, so that the old car is not in the way where the new one starts.
    if (_car) DestroyNow(Ref(_car->Object()));
    return *(_car = Ref(AddCar({2, 0, 20}, false, entry.prefab)));
  }

 private:
  Ref<CarController> _car;
};

// Each car starts at the same z and has 1500 steps, so its final z ranks it.
TEST_F(ShippedCars, EveryCarIsFasterThanAllOfALowerTier) {
  std::map<schema::CarTier, std::vector<float>> metresByTier;
  for (const CarInfo::CarPtr& model : CarInfo::CarAllList()) {
    CarController& car = Spawn(*model->data);
    // Gives the car the figures of its model, without which all would drive alike.
    car.CompleteInitialization(*car.Player(), model);
    Steps(1500);
    metresByTier[model->data->tier].push_back(car.Object().Position().z);
  }
  // A tier without cars has no entry in the map and would otherwise go unnoticed.
  ASSERT_EQ(metresByTier.size(), 5u);
  float bestBelow = 0;
  // The map runs from the lowest tier up. As the slowest car of a tier has to beat the best of the
  // one before, comparing neighbours covers all lower tiers.
  for (const auto& [tier, metres] : metresByTier) {
    EXPECT_GT(std::ranges::min(metres), bestBelow) << ToText(tier);
    bestBelow = std::ranges::max(metres);
  }
}

// The cars keep the common figures from Spawn, as CompleteInitialization is not called here.
TEST_F(ShippedCars, EachClassDrivesInItsOwnWay) {
  struct Manners {
    float launch, sprint;      // seconds to 100 km/h, and from there to 170
    float slowTurn, fastTurn;  // degrees that a short swerve turns it, at the start and at 170 km/h
  };
  std::map<CarClass, Manners> manners;
  for (const CarClass carClass :
       {CarClass::Muscle, CarClass::Sport, CarClass::Racing, CarClass::Truck, CarClass::Experimental}) {
    const CarInfo::DataPtr entry = CarInfo::GetDataById(CarInfo::GetFirstCarBaseId(carClass));
    const auto secondsTo = [this](const CarController& car, float kmh) {
      int steps = 0;
      // Gives up after 2000 steps, so a car that never gets there yields a long time instead of a
      // hang.
      for (; car.CurrentSpeedKmh() < kmh && steps < 2000; ++steps) Steps(1);
      return static_cast<float>(steps * Time::Step());
    };
    const auto swerve = [this](CarController& car) {
      for (int step = 0; step < 12; ++step) {
        car.ClientInput().strafeValue = 100;
        Steps(1);
      }
      return SignedAngle(Vec3::Forward(), car.State().physics.forward, Vec3::Up());
    };
    Manners& own = manners[carClass];
    CarController& fast = Spawn(*entry);
    own.launch = secondsTo(fast, 100);
    // The car is already at 100 km/h, so this counts only the rest of the way.
    own.sprint = secondsTo(fast, 170);
    own.fastTurn = swerve(fast);
    // `fast` is destroyed here. A fresh car is needed for the slow swerve, which begins at 60
    // km/h.
    CarController& slow = Spawn(*entry);
    secondsTo(slow, 60);
    own.slowTurn = swerve(slow);
  }

  // A difference has to exceed a tenth. If the muscle car launches in 4.4 seconds, a truck needs
  // less than 4, as 4.1 * 1.1 is already 4.51.
  constexpr float noticeable = 1.1f;
  const Manners& muscle = manners[CarClass::Muscle];
  EXPECT_LT(manners[CarClass::Truck].launch * noticeable, muscle.launch);
  EXPECT_GT(manners[CarClass::Truck].sprint, muscle.sprint * noticeable);
  EXPECT_LT(manners[CarClass::Truck].fastTurn * noticeable, muscle.fastTurn);
  EXPECT_GT(manners[CarClass::Sport].slowTurn, muscle.slowTurn * noticeable);
  EXPECT_GT(manners[CarClass::Racing].fastTurn, muscle.fastTurn * noticeable);
  EXPECT_LT(manners[CarClass::Racing].sprint * noticeable, muscle.sprint);
  EXPECT_GT(manners[CarClass::Experimental].launch, muscle.launch * noticeable);
  EXPECT_GT(manners[CarClass::Experimental].slowTurn, muscle.slowTurn * noticeable);
}

}  // namespace
}  // namespace zr
