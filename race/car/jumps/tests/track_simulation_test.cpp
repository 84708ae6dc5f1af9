/*
 * Runs the simulation on a straight stretch with one foreign car standing halfway. It checks the
 * measured time, its spread and the recorded samples, and that the race's own car neither moves
 * nor gets company. A second, shorter simulation then shows what a missed finish and the previous
 * result look like.
 */
#include "race/car/jumps/track_simulation_manager.h"
#include "race/session/flow/race_end_collider.h"
#include "race/tests/car_fixture.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

// 600 metres from the start to the finish, before the race has begun.
class TrackSimulationTest : public CarTest {
 protected:
  TrackSimulationTest() {
    session.SetRaceTime(-100);
    SceneObject::Create("start").Add<CarSpawnPoint>().Object().SetPosition({2, 0.4f, 20});
    SceneObject& finish = SceneObject::Create("finish");
    finish.SetPosition({2, 2, 620});
    BoxCollider& line = finish.Add<BoxCollider>();
    line.SetBox({}, {20, 6, 1});
    line.SetTrigger(true);
    session.race.LeaderBoard()->ReplaceFinishCollider(finish.Add<RaceEndCollider>());
    finish.Add<RaceEndCollidersCollection>();
    simulation.Init();
  }

  // Member initialisers run before the constructor's body, so the component exists by the time
  // Init is called there.
  TrackSimulationManager& simulation = SceneObject::Create("simulation").Add<TrackSimulationManager>();
  std::shared_ptr<OwnedCar> car = OwnedCar::CreateClientCar(Profile::defaultCarBaseId, 1, 1);
};

TEST_F(TrackSimulationTest, MeasuresTheTimeToTheFinishWithoutTouchingTheRace) {
  CarController& waiting = AddCar({2, 0.4f, 300});  // in the way, were it there
  const float time = simulation.SimulateForCar(*car, 3);
  EXPECT_TRUE(simulation.IsSimulationValid());
  EXPECT_GT(time, 8);
  EXPECT_LT(time, 25);
  EXPECT_LT(simulation.SimulationDeviation(), 0.1f);  // nothing is left to chance
  EXPECT_NEAR(simulation.SimulationResult().back().trackCompletition, 100, 1);
  EXPECT_GT(simulation.AccelTime(70), 0);
  // No sample gets to 1000 km/h, which AccelTime reports as -1.
  EXPECT_EQ(simulation.AccelTime(1000), -1);
  EXPECT_EQ(CarController::Instances(), std::vector{&waiting});
  EXPECT_NEAR(waiting.Object().Position().z, 300, 0.01f);
  EXPECT_FALSE(TrackSimulationManager::IsSimulating());

  // The loop stops at the first step that reaches the limit, hence the tolerance for rounding and
  // part of a step.
  EXPECT_NEAR(simulation.SimulateForCar(*car, 1, 5), 5, 0.03f);  // too short
  EXPECT_FALSE(simulation.IsSimulationValid());
  EXPECT_EQ(simulation.SimulationResultPrevious().back().time, time);
}

}  // namespace
}  // namespace zr
