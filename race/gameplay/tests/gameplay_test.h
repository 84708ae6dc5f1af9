/*
 * Sets up a small world for gameplay tests and offers helpers that fill it. The constructor seeds
 * the shared random generator, then copies and initialises the gameplay templates, so whatever a
 * test adds later meets them already running. Launch makes a moving car whose state and rigid body
 * agree on direction and speed; LaunchWith and LaunchTraffic go through it with another model or
 * another kind of car. AddWall and Place add scenery, and Role switches the network role for one
 * scope.
 */
#pragma once

#include <string>

#include "foundation/scenes/race_role.h"
#include "platform/content/resources.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_collision_handler.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/tests/car_fixture.h"
#include "schema/enumerations/common.h"
#include "testing/log_watcher.h"

namespace zr {

// Cars on a straight road with every singleton of the gameplay, and nobody at their wheels.
class GameplayTest : public CarTest {
 protected:
  GameplayTest() {
    // The fixed seed gives each test the same random numbers, whatever ran before it.
    Random::Shared() = Random(1);
    for (const char* name : {"collisions", "collision_effects", "object_pool", "obstacles",
                             "pickup_abilities", "mines", "crash_coins"})
      Copy(Resources::LoadTemplate(std::string("race/gameplay/") + name))->Get<IInitializable>()->Init();
  }

  // An unshielded car under way. Heading in degrees from the road, to the right positive.
  CarController& Launch(const Vec3& position, float speed, float heading = 0,
                        const std::string& model = "cars/car") {
    CarController& car = AddCar(position + Vec3::Up() * 0.4f, false, model);
    car.Destructible()->ActivateShield(false);
    DestroyNow(Ref<Component>(car.Get<CarCollisionHandler>()));  // a wreck stays one
    Body& body = *car.Physics().Rigidbody();
    // The pose is set first because the forward direction below is read from the object. The road
    // filter starts at that direction too, so it has no older heading to catch up with. At heading
    // 90 and speed 20 both state and body move to the right at 20 m/s.
    body.SetPose(body.Position(), Quat::Euler(0, heading, 0));
    CarState::Physics& physics = car.State().physics;
    physics.forward = physics.filters.roadForward.current = car.Object().Forward();
    physics.forwardSpeed = speed;
    body.SetVelocity(physics.forward * speed);
    return car;
  }
  CarController& LaunchWith(const std::string& ability, const Vec3& position, float speed = 20) {
    return Launch(position, speed, 0, "race/abilities/cars/" + ability);
  }

  CarController& LaunchTraffic(const Vec3& position, float speed = 20) {
    // This refers to the template's own field, not to a car's. Changing it before the copy makes
    // the car traffic from the start, and it must be put back or later cars from this template
    // would be traffic too.
    auto& id = Resources::LoadTemplate<CarController>("cars/car")->carBaseId;
    const auto usual = std::exchange(id, schema::CarBaseId::Statist);
    CarController& car = Launch(position, speed);
    id = usual;
    EXPECT_TRUE(car.IsStatist());
    return car;
  }

  // Along the road, with its face at `x`, to the right of the cars.
  static Wall& AddWall(float x) {
    SceneObject& object = SceneObject::Create("wall");
    // The object stays inactive until layer, collider, id and side-wall flag are set, so that its
    // components do not go live half configured.
    object.SetActive(false);
    object.layer = Wall::WallLayer();
    // Centre, then size: for x = 5 the centre lies at 6 and the width is 2, so the wall fills 5 to
    // 7 across and 0 to 1000 along the road.
    object.Add<BoxCollider>().SetBox({x + 1, 1, 500}, {2, 6, 1000});
    object.Get<BoxCollider>()->material = Resources::Load<SurfaceMaterial>("surfaces/slippery");
    object.Add<Collidable>().type = CollidableType::BounceWall;
    object.Add<DamageDealer>();
    Wall& wall = object.Add<Wall>();
    wall.id = 1;
    wall.isSideWall = true;
    object.SetActive(true);
    return wall;
  }

  static SceneObject& Place(const std::string& path, const Vec3& position) {
    SceneObject& holder = SceneObject::Create("holder");
    holder.SetPosition(position);
    return *Copy(Resources::LoadTemplate(path), holder);
  }

  static CollisionProcessor& Collisions() { return *CollisionProcessor::Instance(); }
  static bool IsAlive(const CarController& car) { return car.Destructible()->IsAlive(); }

  // Plays this program's part in a race over the network while it lives.
  struct Role {
    Role(bool isServer, bool isClient) { Set(isServer, isClient); }
    // Goes back to no role at all, not to the one before, so two of these must not overlap.
    ~Role() { Set(false, false); }
    static void Set(bool isServer, bool isClient) {
      RaceRole::Current().isServer = isServer;
      RaceRole::Current().isClient = isClient;
      RaceRole::Current().isConnected = isServer || isClient;
    }
  };

  LogWatcher log;
  Living listener;
};

}  // namespace zr
