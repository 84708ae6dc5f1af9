/*
 * Gives tests a drivable road with physical ground under it, and cars that are ready to drive. The
 * constructor lays the road and the ground and starts the managers, AddCar places a car with a new
 * driver, and Steps lets time pass.
 */
#pragma once

#include <gtest/gtest.h>

#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_controller_manager.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/session/participants/participant.h"
#include "race/tests/bare_race.h"
#include "race/tests/road_fixture.h"

namespace zr {

// A straight road along z, two lanes at x = 0 and x = 4 from z = 0 to 3000, and cars on it.
class CarTest : public testing::Test {
 protected:
  CarTest() : road(SceneObject::Create("road").Add<Road>()) {
    road.SetNetwork({StraightSegment("straight", {}, {0, 0, 3000})}, {});
    road.Init();
    constexpr float piece = 400;  // On one of a kilometre and more, contacts sometimes point down.
    // The boxes join without gaps: the first reaches from -50 to 350, the next from 350 to 750,
    // and the last ends at 3150, so there is ground beyond both ends of the road. Their tops lie
    // at height 0.
    for (float z = piece / 2; z < 3000 + piece; z += piece) {
      BoxCollider& ground = SceneObject::Create("ground").Add<BoxCollider>();
      ground.Object().layer = Layers::Find("Road");
      ground.SetBox({0, -1, z - 50}, {40, 2, piece});
    }
    drifts.Init();
    SceneObject::Create("cars").Add<CarControllerManager>().Init();
  }

  CarController& AddCar(const Vec3& position = {2, 0, 20}, bool isBot = false,
                        std::string_view model = "cars/car") {
    CarController& car = *Copy(Resources::LoadTemplate<CarController>(model));
    car.Object().SetPosition(position);
    RoadPosition place;
    // The car's place on the road is worked out first, since Init starts from it.
    RoadPositionStatic::AttachToRoad(place, position, Vec3::Forward());
    car.Init(place);
    car.OnSpawn();
    car.CompleteInitialization(session.AddDriver(isBot), {});
    car.OnAttachParticipant(true, false);
    return car;
  }
  void Steps(int count) {
    for (int i = 0; i < count; ++i) world.Frame(Time::Step());
  }

  // The order of these members matters: the world must exist before the session, the road and the
  // drift manager are created in it.
  World world;
  BareRace session;
  Road& road;
  CarDriftManager& drifts = *Copy(Resources::LoadTemplate<CarDriftManager>("race/drifts"));
  std::vector<ParticipantPtr>& drivers = session.drivers;
};

}  // namespace zr
