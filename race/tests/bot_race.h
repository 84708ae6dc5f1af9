/*
 * Runs a race of computer drivers and gathers figures on how each one drives. The constructor
 * builds the contest, the track, the managers and the cars, in that order. After that each Step
 * runs one frame and then looks at every bot, comparing its state with the one remembered from
 * earlier steps to count laps, jumps, drifts and resets. Time is counted in steps, so the results
 * don't depend on the speed of the machine.
 */
#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <memory>
#include <vector>

#include "platform/core/time.h"
#include "platform/scene/world.h"
#include "race/car/ai/car_ai.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_controller_manager.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/car/state/car_state.h"
#include "race/session/participants/participant.h"
#include "race/tests/bare_race.h"
#include "race/track/road.h"
#include "race/track/scenery/track_scenery.h"
#include "race/track/track.h"
#include "race/track/track_places.h"

namespace zr {

// Bots on the first track, without a screen. Those of team 1 drive as well as they can, the others as badly.
class BotRace {
 public:
  struct Bot {
    Participant driver;
    Ref<CarController> car;
    std::vector<float> lapTimes;  // seconds
    std::vector<int> places;      // at the end of each lap, 1 leads
    int jumps = 0, drifts = 0, dirtLaps = 0;
    int stepsOffRoad = 0;
    int stepsBlocked = 0, resets = 0;  // against a wall
    float lastLapAt = 0;
    int lastSegment = -1;
    bool wasInTheAir = false, wasDrifting = false;

    // The lap times add up to lastLapAt, so laps of 40 and 44 seconds give 84 / 2 = 42. Needs at
    // least one finished lap.
    float LapTime() const { return lastLapAt / static_cast<float>(lapTimes.size()); }
  };

  // The track's grid must have a place for each car, as the index isn't checked.
  explicit BotRace(int cars) {
    session.SetGoal(schema::TRaceGoalType::RaceCup_MP);
    session.definition->aiDifficulty = {0, 0};
    session.SetRaceTime(0);
    session.StartContests();
    SceneObject& track = SceneObject::Create("track");
    // The object stays inactive until the road has its track and both components are there.
    track.SetActive(false);
    track.Add<Road>().track = Resources::Load<Track>("tracks/first");
    track.Add<TrackScenery>();
    track.SetActive(true);
    track.Get<Road>()->Init();
    SceneObject::Create("drifts").Add<CarDriftManager>().Init();
    SceneObject::Create("cars").Add<CarControllerManager>().Init();
    SceneObject::Create("ai").Add<CarAIManager>().Init();
    PlayerContext::Player().team = 1;
    _places = TrackPlaces::Find(*track.Get<Road>()->track);
    // Teams alternate along the grid: 1, 2, 1, 2.
    for (int i = 0; i < cars; ++i) AddBot(_places.grid[static_cast<size_t>(i)], i % 2 + 1);
  }

  void Step() {
    world.Frame(Time::Step());
    ++_steps;
    for (const auto& bot : bots) Watch(*bot);
  }

  void Print() const {
    // Running the tests with gtest's brief flag silences the report.
    if (testing::GTEST_FLAG(brief)) return;
    for (const auto& bot : bots) {
      std::printf("team %d, %d jumps, %d drifts, %d resets, dirt branch in %d laps:", bot->driver.team,
                  bot->jumps, bot->drifts, bot->resets, bot->dirtLaps);
      for (size_t lap = 0; lap < bot->lapTimes.size(); ++lap)
        std::printf("  %.1f s (%d.)", bot->lapTimes[lap], bot->places[lap]);
      std::printf("\n");
    }
  }

  float RaceTime() const { return static_cast<float>(_steps) * Time::Step(); }
  void PutBackOnRoad(CarController& car) {
    // Takes the nearest respawn place, so there must be at least one. The car is set down slightly
    // above it.
    const auto nearest = std::ranges::min_element(_places.respawns, {}, [&](const TrackPlaces::Place& place) {
      return Distance(place.position, car.Object().Position());
    });
    car.Object().SetPose(nearest->position + Vec3::Up() * 0.4f, nearest->rotation);
    car.ResetState(true);
  }

  // Must stay the first member: the session creates scene objects while it is built, and the world
  // has to outlive it.
  World world;
  BareRace session;
  // Each bot has its own allocation, so the driver that its car was given doesn't move when the
  // vector grows.
  std::vector<std::unique_ptr<Bot>> bots;

 private:
  void AddBot(const TrackPlaces::Place& place, int team) {
    Bot& bot = *bots.emplace_back(std::make_unique<Bot>());
    bot.driver.isBot = true;
    bot.driver.team = team;
    CarController& car = *Copy(Resources::LoadTemplate<CarController>("cars/car"));
    car.Object().SetPose(place.position + Vec3::Up() * 0.4f, place.rotation);
    RoadPosition position;
    RoadPositionStatic::AttachToRoad(position, place.position, place.rotation * Vec3::Forward());
    car.Init(position);
    car.OnSpawn();
    car.CompleteInitialization(bot.driver, {});
    car.OnAttachParticipant(true, false);
    bot.car = car;
    const auto settings = Resources::Load<CarAIAsset>("settings/ai/opponents");
    CarAIManager::TryAddAI(car)->Init(settings->CurrentAISettings(0), RaceType::Vantor);
  }

  void Watch(Bot& bot) {
    if (!bot.car) return;
    // Nothing destroys cars at walls here, as a race does: put them back on the road.
    const bool isBlocked = RaceTime() > 4 && Length(bot.car->State().physics.rigidbodyInput.velocity) < 3;
    // The first 4 seconds don't count, because the cars are still getting away from the grid. A
    // single step at 3 or more starts the count again.
    bot.stepsBlocked = isBlocked ? bot.stepsBlocked + 1 : 0;
    // Tests for exactly 50, so one long standstill causes one reset. The next needs the car to
    // have moved in between.
    if (bot.stepsBlocked == 50) {
      ++bot.resets;
      PutBackOnRoad(*bot.car);
    }
    const int segment = bot.car->RoadState().segmentId;
    const bool isInTheAir = bot.car->IsInTheAir(), isDrifting = bot.car->IsDrifting();
    // Counts the step in which a jump begins. The exchange runs only while the car is in the air,
    // so the line below is needed to clear the flag on landing.
    bot.jumps += isInTheAir && !std::exchange(bot.wasInTheAir, isInTheAir);
    bot.wasInTheAir = isInTheAir;
    bot.drifts += isDrifting && !std::exchange(bot.wasDrifting, isDrifting);
    bot.wasDrifting = isDrifting;
    // Off the road lastSegment is kept, so leaving segment 1 and coming back to it doesn't pass
    // for a new lap.
    if (segment < 1) {
      ++bot.stepsOffRoad;
      return;
    }
    const int last = std::exchange(bot.lastSegment, segment);
    if (segment == Road::FindSegment("5 gap")->Id() && last != segment) ++bot.dirtLaps;
    // A lap ends on entering segment 1 from another one. The first segment ever seen has no
    // predecessor and ends nothing.
    if (segment != 1 || last == 1 || last < 0) return;
    bot.lapTimes.push_back(RaceTime() - std::exchange(bot.lastLapAt, RaceTime()));
    // Those who have finished at least as many laps are ahead: if two others have 3 when this one
    // completes its third, it is 3rd. When two cross in the same step, the one earlier in the list
    // gets the better place.
    int place = 1;
    for (const auto& other : bots)
      place += other->lapTimes.size() >= bot.lapTimes.size() && other.get() != &bot;
    bot.places.push_back(place);
  }

  TrackPlaces _places;
  int _steps = 0;
};

}  // namespace zr
