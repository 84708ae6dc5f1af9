/*
 * Puts a road with its scenery and cars into a world of its own, so that cars can drive without
 * the flow of a race. The constructor builds the track and finds its grid and ramps, AddCar then
 * fills the grid slot by slot, and Steer turns a car's current physics state into steering input.
 * Steer sets that input once per call, so it has to be called again as the car moves.
 */
#pragma once

#include <memory>
#include <vector>

#include "platform/content/resources.h"
#include "platform/core/time.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_controller_manager.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/session/participants/participant.h"
#include "race/tests/bare_race.h"
#include "race/track/road.h"
#include "race/track/scenery/track_scenery.h"
#include "race/track/track.h"
#include "race/track/track_places.h"

namespace zr {

// A track with cars on its grid, without a race around them. For tests and benchmarks.
class TrackRace {
 public:
  explicit TrackRace(const char* name = "tracks/first") {
    SceneObject& object = SceneObject::Create("track");
    // Inactive until the road has its track and is initialized, so that the components don't start
    // on a half-built road.
    object.SetActive(false);
    Road& road = object.Add<Road>();
    road.track = Resources::Load<Track>(name);
    object.Add<TrackScenery>();
    road.Init();
    object.SetActive(true);
    Copy(Resources::LoadTemplate<CarDriftManager>("race/drifts"))->Init();
    SceneObject::Create("cars").Add<CarControllerManager>().Init();
    places = TrackPlaces::Find(*road.track);
  }

  CarController& AddCar(bool isBot) {
    // The number of drivers so far is the next free slot: the first car takes slot 0. It has to be
    // read before AddDriver below.
    const TrackPlaces::Place& start = places.grid.at(drivers.size());
    CarController& car = *Copy(Resources::LoadTemplate<CarController>("cars/car"));
    car.Object().SetPose(start.position, start.rotation);
    RoadPosition place;
    RoadPositionStatic::AttachToRoad(place, start.position, start.rotation * Vec3::Forward());
    car.Init(place);
    car.OnSpawn();
    car.CompleteInitialization(session.AddDriver(isBot), {});
    car.OnAttachParticipant(true, false);
    return car;
  }

  // Steers towards the middle of the road a little ahead, or towards a ramp.
  void Steer(CarController& car) const {
    const CarState::Physics& physics = car.State().physics;
    if (!RoadPositionStatic::IsValid(physics.roadPosition)) return;
    RoadPositionStatic::Sample ahead;
    // Looks further ahead at speed: 28 m at 40 m/s, 8 m at a standstill.
    RoadPositionStatic::TraceForward(physics.roadPosition, 8 + physics.forwardSpeed * 0.5f, ahead);
    const RigidbodyState& body = physics.rigidbodyOutput;
    Vec3 forward = body.rotation * Vec3::Forward(), aim = ahead.position - body.position;
    for (const TrackPlaces::Place& ramp : places.ramps) {
      Vec3 way = ramp.position - body.position;
      // A ramp counts within 80 m and more than 8 m ahead. If several do, the last in the list
      // wins, not the nearest.
      if (Length(way) < 80 && Dot(way, forward) > 8) aim = way;
    }
    float angle = SignedAngle(forward, aim, physics.up);
    // The turn rate damps the steering: an angle of 5 gives 40, and a turn rate of 0.5 the same
    // way cancels it. The clamp keeps the value within int8_t.
    car.ClientInput().strafeValue =
        ToInteger<int8_t>(Clamp(angle * 8 - Dot(body.angularVelocity, physics.up) * 80, -100, 100));
  }

  // The order matters: the world exists before the session and outlives it, and drivers can bind
  // only to a session declared above it.
  World world;
  BareRace session;
  TrackPlaces places;
  std::vector<ParticipantPtr>& drivers = session.drivers;
};

}  // namespace zr
