/*
 * Checks which car each racer is set to hunt, when the trail of quads appears and that released
 * dots are lent out again. The tests line cars up along the player's forward axis, fire race
 * events or let frames pass, and then read the manager or the trail.
 */
#include "race/session/nemesis/nemesis_manager.h"
#include "race/session/nemesis/pathway_to_nemesis.h"
#include "race/tests/race_rules_fixture.h"
#include "race/upward/looks/race_cameras.h"

namespace zr {
namespace {

using NemesisTest = RaceRulesTest;

TEST_F(NemesisTest, HuntsTheClosestCarAheadAndNeverAReleasedOne) {
  StandOnGrid(Goal::ScoreTrial, [](RaceEvent& race) { race.opponentsLimit = 2; });
  const Ref<CarController> rear = PlayerContext::Car(), middle = Bot(0).currentCarController,
                           front = Bot(1).currentCarController;
  // The cars stand at 0, 10 and 30 metres along one line.
  middle->Object().SetPosition(rear->Object().Position() + rear->Object().Forward() * 10);
  front->Object().SetPosition(rear->Object().Position() + rear->Object().Forward() * 30);
  Race::onSwitchStateToOn.SafetyInvoke();
  EXPECT_EQ(NemesisManager::GetNemesisForCar(rear), middle);
  EXPECT_EQ(NemesisManager::GetNemesisForCar(middle), front);  // although the rear one is closer
  // Nobody is ahead of the front car, so it gets the closest one behind, 20 metres back rather
  // than 30.
  EXPECT_EQ(NemesisManager::GetNemesisForCar(front), middle);

  Bot(0).DestroyCar();
  // With the middle car gone, the two that are left have only each other.
  EXPECT_EQ(NemesisManager::GetNemesisForCar(rear), front);
  EXPECT_EQ(NemesisManager::GetNemesisForCar(front), rear);
  EXPECT_FALSE(NemesisManager::GetNemesisForCar(middle));
}

// The cars arrive one by one, the player's first.
TEST_F(NemesisTest, OnAClientEveryCarHasOneFromTheStartAndForWhoeverComesLater) {
  StandOnGrid(Goal::ScoreTrial, [](RaceEvent& race) { race.opponentsLimit = 2; });
  const Ref<CarController> rear = PlayerContext::Car(), middle = Bot(0).currentCarController,
                           front = Bot(1).currentCarController;
  middle->Object().SetPosition(rear->Object().Position() + rear->Object().Forward() * 10);
  front->Object().SetPosition(rear->Object().Position() + rear->Object().Forward() * 30);
  const AsClient client;
  for (const bool isRunning : {false, true}) {
    // At tick 100 a start at 50 has passed, and one at 150 is still to come.
    UNetwork::Ticks() = {.fixedTicks = 100, .startGameTick = isRunning ? 50 : 150};
    // The list is empty while the race turns on, so no car is found then; each is announced on its
    // own afterwards.
    const std::vector<CarController*> cars = std::exchange(CarController::Instances(), {});
    Race::onSwitchStateToOn.SafetyInvoke();
    CarController::Instances() = cars;
    for (const Ref<CarController>& car : {rear, front, middle})
      CarController::onAttachParticipant.SafetyInvoke(*car, false);
    // The front car is announced before the middle one. In a running race the rear car keeps that
    // first nemesis, while before the start the closer latecomer replaces it.
    EXPECT_EQ(NemesisManager::GetNemesisForCar(rear), isRunning ? front : middle);
    EXPECT_TRUE(NemesisManager::GetNemesisForCar(middle));
    EXPECT_TRUE(NemesisManager::GetNemesisForCar(front));
  }
}

TEST_F(NemesisTest, DrawsATrailUpToTheNemesisWhileThatIsOutOfSight) {
  StandOnGrid(Goal::ScoreTrial, [](RaceEvent& race) { race.opponentsLimit = 1; });
  PathwayToNemesis& trail = *PathwayToNemesis::Instance();
  const CarController& player = *PlayerContext::Car();
  Race::Instance()->SelectCamera(TypeCarCamera::Race, false);
  Race::ResetClientCar(Bot(0), player.Object().Position() + player.Object().Forward() * 50,
                       player.Object().Rotation());
  Pass(1);
  // At 50 metres the nemesis is within the default 100 metres of view, so no trail is needed.
  EXPECT_EQ(trail.ElementCount(), 0);
  trail.view.cullingDistance = 20;
  for (int frame = 0; frame < 2; ++frame) {
    Frames(1);
    // From 10 to 50 metres there is room for 40 / 4 = 10 quads. The second frame shows that the
    // count is built anew and doesn't add up.
    EXPECT_NEAR(trail.ElementCount(), 10, 1);  // one every four metres, from 10 metres ahead of the player
  }
  Race::ResetClientCar(Bot(0), player.Object().Position() - player.Object().Forward() * 15,
                       player.Object().Rotation());
  Pass(1);
  // The view is still cut at 20 metres, but a nemesis behind the player gets no trail.
  EXPECT_EQ(trail.ElementCount(), 0);
}

TEST_F(NemesisTest, DotsForATrailAreUsedAgain) {
  StandOnGrid(Goal::ScoreTrial, [](RaceEvent& race) { race.opponentsLimit = 1; });
  PathwayToNemesisController& trail = SceneObject::Create("trail").Add<PathwayToNemesisController>();
  trail.dotPrototype = SceneObject::Create("dot");
  trail.poolCardinality = 1;
  trail.Init();
  trail.LateInit();
  SceneObject& dot = trail.GetDot({0, 0, 5}, {});
  EXPECT_GT(dot.Position().y, 0);
  trail.ReleaseAllDots();
  EXPECT_FALSE(dot.IsActive());
  // With a pool of one, getting the same address shows that no second dot was made.
  EXPECT_EQ(&trail.GetDot({}, {}), &dot);
}

}  // namespace
}  // namespace zr
