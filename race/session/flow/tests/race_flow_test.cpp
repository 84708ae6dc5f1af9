/*
 * Plays whole races, frame by frame, and checks what the race flow leaves in events, places,
 * profile statistics and the next race. A test loads a race by the name of its definition, moves
 * the clock with RunUntil or Frames, and often puts cars over the finish directly instead of
 * waiting for them to drive there. Many tests end by starting another race, which shows whether
 * state shared between races was reset. The network tests reload the race in the role of a server
 * or a client and stand in for the race network, so they can count what the flow reports to it.
 */
#include "foundation/scenes/race_role.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_kinds.h"
#include "graphics/cameras/car_camera.h"
#include "graphics/cameras/car_cameras_asset.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/car/state/car_persistent_state.h"
#include "race/car/state/car_state.h"
#include "race/gameplay/collidables/wall.h"
#include "race/net/session/race_network_link.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_collider.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/flow/race_result.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/tests/session_test.h"
#include "race/upward/network/race_network.h"
#include "schema/enumerations/achievements.h"
#include "schema/types/cars.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/rules/race_goals.h"

namespace zr {
namespace {

class RaceFlow : public SessionTest, public Living {
 protected:
  // Changes the definition before Start looks it up under the same name, so the limit has to be
  // set first. The limit is in seconds of race time, counted from the start and not from the
  // countdown.
  void StartWithin(float timeLimitSeconds) {
    RaceEvent& race = *Definition("finish_top");
    race.timedRace = true;
    race.timeLimitInSeconds = timeLimitSeconds;
    Start("finish_top");
  }

  // A race that is started now finds nothing of the last one.
  void ExpectNextRaceStartsClean() {
    // A failed assertion in a helper leaves only the helper, so this wrapper stops the checks
    // below from running on a race that never loaded.
    ASSERT_NO_FATAL_FAILURE(Start("race_cup"));
    Frames(30);
    EXPECT_TRUE(RaceEndController::IsRaceActive());
    // Race time counts up to zero during the countdown, so after 30 frames it is still negative.
    EXPECT_LT(RaceEndController::RaceTime(), 0);
    // One caller comes here with the time scale at 0, which would freeze the countdown if the
    // start did not restore it.
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(CarController::Instances().size(), 8u);
    EXPECT_TRUE(CarController::DestroyedInstances().empty());
    EXPECT_EQ(TeamCompetitionManager::Instance()->Players().size(), 8u);
    EXPECT_TRUE(PlayerContext::IsPlayer(*TeamCompetitionManager::Instance()->Players().front()->participant));
    EXPECT_EQ(Board().GetCount(), 8);
    EXPECT_EQ(Board().GetPosition(Player()), 5);  // its place on the grid
    EXPECT_EQ(RaceStats::GetSumValuesStatsForCar(Player().id), 0);
    EXPECT_FALSE(Player().isRaceEnded);
    ASSERT_TRUE(CarCamerasAsset::CurrentCamera());
    EXPECT_TRUE(CarCamerasAsset::CurrentCamera()->IsActiveAndEnabled());
    // Three seconds after the start the car must have picked up speed, which shows that control
    // was handed to it and not just that the scene looks right.
    RunUntil(3);
    EXPECT_GT(PlayerContext::Car()->CurrentSpeedKmh(), 30);
  }

  // Finishes the racer wherever its car is, without the physics trigger. The racer must have a car
  // at that moment, since the pointer is dereferenced.
  static void CrossTheLine(Participant& racer) {
    Flow().FinishCollider()->FinishForCar(*racer.currentCarController);
  }
};

// Collects the countdown, start and end events in one string, so that a missing, doubled or
// misplaced event shows up as a different text.
TEST_F(RaceFlow, CountsDownRacesFinishesAndHandsTheResultOverOnce) {
  std::string events;
  RaceEndController::onCountdownChanged.Add(this, [&](int second) { events += Format("{0} ", second); });
  RaceEndController::onRaceStart.Add(this, [&] { events += "start "; });
  RaceEndController::onRaceEnd.Add(this, [&](Participant&, RaceEndType type) { events += ToText(type); });
  Start("race_cup");
  const Vec3 grid = PlayerContext::Car()->Object().Position();
  // A tenth of a second before the start the car may have settled on its wheels but must not have
  // driven off.
  RunUntil(-0.1f);
  EXPECT_LT(Distance(PlayerContext::Car()->Object().Position(), grid), 0.5f);

  float percent = 0;
  ASSERT_TRUE(FramesUntil([&] {
    const float now = Board().GetTotalDistancePercent(Player());
    // The exchange yields the percentage of the frame before and stores the new one, so this
    // limits the leap per frame: from 40 to 41 is 1, from 40 to 55 would fail.
    EXPECT_LE(now - std::exchange(percent, now), 12);  // the last stretch begins at 98, with the only leap
    return Player().isRaceEnded;
  }));
  // The condition stores the percentage before it looks at the end flag, so this is the value of
  // the very frame in which the player finished.
  EXPECT_EQ(percent, 100);
  // The end event has not come yet in the frame of the finish. It must be there 250 frames later,
  // and just once.
  EXPECT_EQ(events, "3 2 1 start ");
  Frames(250);
  EXPECT_EQ(events, "3 2 1 start ReachFinish");
  EXPECT_FALSE(RaceEndController::IsRaceActive());
  EXPECT_LT(PlayerContext::Car()->CurrentSpeedKmh(), 1);
  EXPECT_EQ(*Profile::Client().stats->raceCount, 1);
  // The place depends on how the race went, so the expectation follows it: fourth of eight counts
  // as a win, fifth does not.
  EXPECT_EQ(*Profile::Client().stats->leagueWins, Player().positionOnFinish < 5 ? 1 : 0);
}

TEST_F(RaceFlow, NoWallComesBetweenTheFinishedCarAndItsCamera) {
  // The factor turns the road's right vector to the left wall with -1 and to the right wall with
  // 1.
  for (const float side : {-1.0f, 1.0f}) {
    ASSERT_NO_FATAL_FAILURE(Start("race_cup"));
    RunUntil(3);
    const RoadPositionStatic::Sample road = PlayerContext::Car()->GetRoadSample();
    // Gives the distance to the first wall on the way, or nothing if the way is free. The ray is
    // as long as the two points are apart, so a wall behind the target does not count.
    const auto wallBetween = [](const Vec3& from, const Vec3& to) {
      RayHit hit;
      return PhysicsWorld::Main().RayCast({from, Normalized(to - from)}, Distance(from, to),
                                          Wall::LayerMask(), hit)
                 ? std::optional(hit.distance)
                 : std::nullopt;
    };
    // Lifted off the road by one unit, so that the ray sideways does not start in its surface.
    const Vec3 start = road.position + road.up;
    const std::optional<float> room = wallBetween(start, start + road.right * (side * 50));
    ASSERT_TRUE(room);
    // Two metres are left to the wall: with a wall 9 metres from the start point, the car is put 7
    // metres to that side.
    Race::ResetClientCar(Player(), start + road.right * (side * (*room - 2)), Quat::LookAlong(road.forward));
    // The car is still moving when it finishes, so the camera has to cope with a changing position
    // beside the wall.
    PlayerContext::Car()->State().physics.forwardSpeed = 40;
    CrossTheLine(Player());
    // Looks at every frame of two seconds, because the camera may pass through a wall only briefly
    // on its way to its final place.
    for (const double end = Time::Now() + 2; Time::Now() < end; Frames(1))
      ASSERT_FALSE(wallBetween(PlayerContext::Car()->Object().Position() + Vec3::Up(),
                               CarCamerasAsset::CurrentCamera()->Object().Position()))
          << side;
  }
}

TEST_F(RaceFlow, APauseKeepsOpponentsAndClocks) {
  Start("gate_time_cup_MP");
  RunUntil(2);
  // A copy, so that the comparison after the pause is with the participants from before it and not
  // with the same list.
  const std::vector<ParticipantPtr> opponents = Opponents();
  // No frame runs between this reading and the comparison, so the time must match exactly.
  const float teamTime = RaceScoreManager::Instance()->Team1Time();
  const Ref<SceneObject> camera = &CarCamerasAsset::CurrentCamera()->Object();
  camera->SetActive(false);  // a crash camera shows the car
  // Without spectator cameras the pause has to bring the car's camera back, even if something else
  // had switched it off.
  Race::Instance()->Pause();
  EXPECT_TRUE(camera->IsActive());
  Ref<SceneObject> spectator = SceneObject::Create("spectator");
  // With a spectator camera the second pause must swap the two, and switching the race on again
  // must undo that.
  Race::Instance()->spectatorCameras = {spectator};
  Race::Instance()->Pause();
  EXPECT_FALSE(camera->IsActive());
  EXPECT_TRUE(spectator->IsActive());
  Race::Instance()->On();
  EXPECT_EQ(Opponents(), opponents);
  EXPECT_EQ(RaceScoreManager::Instance()->Team1Time(), teamTime);
  EXPECT_TRUE(CarCamerasAsset::CurrentCamera()->IsActiveAndEnabled());

  // The race is left paused with time standing still, so the next start must put both right by
  // itself.
  Race::Instance()->Pause();
  Time::SetScale(0);
  ExpectNextRaceStartsClean();
}

TEST_F(RaceFlow, RestartingAndLeavingInTheCountdownLeaveNothingBehind) {
  Start("race_cup_MP");
  RunUntil(8);
  // The wreck waits for its new car while the race is replaced. A respawn that outlived its race
  // would show up in the next one as an extra car or a wreck.
  PlayerContext::Car()->DestroyCar();  // its respawn is still to come
  Frames(5);
  Start("race_cup_MP");
  // The type with which the next race begins.
  Race::Instance()->SelectCamera(TypeCarCamera::StartRace, false);
  // Leaves while the second race is still counting down, so a countdown that kept running would
  // make a race active in the garage.
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
  ASSERT_TRUE(ReachesGarage());
  EXPECT_FALSE(RaceEndController::IsRaceActive());
  ExpectNextRaceStartsClean();
}

TEST_F(RaceFlow, APlayerWhoIsDestroyedOnTheLineGetsACarAndOneResult) {
  int results = 0;
  // Counts how often a result is announced. Destroying and respawning the car must not announce it
  // a second time.
  RaceEndController::onRaceFinish.Add(this, [&] { ++results; });
  for (const char* race : {"race_cup", "race_cup_MP"}) {
    Start(race);
    ASSERT_TRUE(FramesUntil([] { return Player().isRaceEnded; }));
    // Comes right after the frame in which the player finished, so the wreck, the respawn and the
    // result overlap.
    PlayerContext::Car()->DestroyCar();
    Frames(400);
    // The exchange also sets the count back to 0 for the second race of the loop.
    EXPECT_EQ(std::exchange(results, 0), 1);
    ASSERT_TRUE(PlayerContext::Car());
    EXPECT_FALSE(PlayerContext::Car()->IsDestroy());
    EXPECT_LT(PlayerContext::Car()->CurrentSpeedKmh(), 1);
  }
  ExpectNextRaceStartsClean();
}

TEST_F(RaceFlow, WhenTimeRunsOutAllEndInTheirRunningOrder) {
  // Eight seconds are too few for anyone to reach the finish, so every place has to come from the
  // running order.
  StartWithin(8);
  RunUntil(7);
  PlayerContext::Car()->DestroyCar();  // still a wreck when the time is over
  // The order is read as close to the limit as possible, so that hardly any time is left for
  // overtaking before the places are given.
  RunUntil(7.97f);
  // Sorts the board anew, so that the expected order does not come from an earlier update.
  Board().UpdateLeaderboard();
  const std::vector<Ref<Participant>> order = Board().SortedParticipants();
  RunToResult();
  EXPECT_TRUE(Flow().IsTimeOver());
  EXPECT_FALSE(Flow().IsCompleted());
  // The first in the list must have place 1, the next place 2 and so on, the wrecked player
  // included.
  for (int place = 1; const Ref<Participant>& racer : order) EXPECT_EQ(racer->positionOnFinish, place++);
  // Ending by time must not credit the player with the rest of the distance, as a real finish
  // does.
  EXPECT_LT(Player().coveredDistancePercent, 50);
  EXPECT_EQ(RaceGoal::LoseText(), GameplaySettings::RaceGoal().loseTextByTime);
  ASSERT_TRUE(ReachesGarage());
  ExpectNextRaceStartsClean();
}

TEST_F(RaceFlow, WithoutTheRaceServerATeamRaceThatThePlayerHasFinishedEndsInItsRunningOrder) {
  Start("race_cup_MP");
  RunUntil(1);  // while nobody overtakes
  // One frame as a client and the next without that role imitates a race that loses its server
  // while it runs.
  RaceRole::Current().isClient = true;
  Frames(1);
  RaceRole::Current().isClient = false;
  Frames(1);
  std::vector<Ref<Participant>> order = Board().SortedParticipants();
  EXPECT_EQ(order.size(), 8u);
  // The player is taken out because finishing gives him place 1. The others keep their order and
  // follow from place 2, though none of them crosses the line.
  std::erase(order, Ref(Player()));
  CrossTheLine(Player());
  Frames(1);
  for (int place = 2; const Ref<Participant>& racer : order) EXPECT_EQ(racer->positionOnFinish, place++);
}

TEST_F(RaceFlow, TimeThatRunsOutBehindTheLineIsNoReasonToLose) {
  // The player finishes at about 1 second and the limit of 1.1 passes just after. The time is then
  // over, but the text must be the ordinary one and not the one for lost time.
  StartWithin(1.1f);
  RunUntil(1);
  CrossTheLine(Player());
  RunUntil(1.2f);
  EXPECT_TRUE(Flow().IsTimeOver());
  EXPECT_EQ(RaceGoal::LoseText(), GameplaySettings::RaceGoal().loseText);
}

TEST_F(RaceFlow, ARaceThatCannotRunReturnsToTheGarage) {
  const RaceEventPtr lost = Definition("finish_first");
  // A track name that the scene does not have makes the race fail while it is being set up.
  lost->trackLocation.trackCodeName = "nowhere";
  Load(lost);
  ASSERT_TRUE(ReachesGarage());
  EXPECT_EQ(log.Take("the scene has no track 'nowhere'"), 1);

  // Takes the spawn points away as soon as a scene is loaded, before the race can place a car on
  // them.
  const auto removal = world.onSceneLoaded.Add(this, [this](Scene&, LoadMode) {
    for (const Ref<CarSpawnPoint>& point : world.FindAll<CarSpawnPoint>()) DestroyNow(point->Object());
  });
  Load(Definition("race_cup"));
  // Only counts the message and leaves it in the log, since the check below still has to find it
  // there exactly once.
  ASSERT_TRUE(FramesUntil([this] { return log.Count("has no base spawn point") > 0; }));
  ASSERT_TRUE(ReachesGarage());
  EXPECT_EQ(log.Take("has no base spawn point"), 1);
  // Has to go before the next race, which would otherwise lose its spawn points too.
  world.onSceneLoaded.Remove(removal);
  ExpectNextRaceStartsClean();
}

TEST_F(RaceFlow, ATeamHasWonAsSoonAsItCannotBeCaught) {
  Start("race_cup_MP");
  RunUntil(1);
  const auto& lineUp = *TeamCompetitionManager::Instance();
  // Puts one racer of a team over the line and lets two frames pass, so that the flow has dealt
  // with this finish before the next one follows.
  const auto finish = [&](int team, size_t index) {
    CrossTheLine(*lineUp.GetTeam(team)[index]->participant), Frames(2);
  };
  EXPECT_FALSE(RaceEndUtils::IsWinningTeamKnown());
  finish(1, 1);  // 30 points and at least 6 more, against at most 35
  ASSERT_TRUE(RaceEndUtils::IsWinningTeamKnown());
  finish(1, 0);  // the player
  // The player comes second behind his team mate, so he wins with the team but is not its best
  // racer.
  const RaceEndUtils::RaceResult result = RaceEndUtils::GetPlayerRaceResult(Player());
  EXPECT_TRUE(result.isWinner);
  EXPECT_FALSE(result.isMvp);
  EXPECT_EQ(result.position, 2);
  EXPECT_EQ(result.score, 14);

  // The last racer needn't be waited for.
  finish(1, 2);
  // Seven of eight are now over the line: three of the first team and all four of the second. Only
  // the racer at index 3 of the first team is still driving.
  for (size_t i = 0; i < 4; ++i) finish(2, i);
  EXPECT_TRUE(RaceEndUtils::CanSpeedUpFinish());
  Frames(150);
  EXPECT_EQ(*Profile::Client().stats->leagueWins, 1);
}

TEST_F(RaceFlow, APartyCanSearchItsNextRaceWhileTheLastCarsFinish) {
  Start("race_cup_MP");
  RunUntil(1);
  TeamCompetitionManager& lineUp = *TeamCompetitionManager::Instance();
  const Participant& last = *lineUp.GetTeam(2)[0]->participant;
  // Goes through the collider's trigger callback, as a car that drives in would, and so starts
  // whatever follows a finish on that path.
  Flow().FinishCollider()->OnTriggerEnter(*last.currentCarController->Get<Collider>());
  Frames(2);
  // Race and teams are taken away while that finish may still have steps to come, and a new
  // line-up of one takes their place.
  DestroyNow(Ref<Component>(Race::Instance()));
  lineUp.ClearTeams();
  lineUp.AddPlayerForMatchingScreen("A friend", Profile::defaultCarBaseId, 0, nullptr, 0, 0);
  // Enough frames for late steps of the old race to run. None of them may add to the new line-up
  // or empty it.
  Frames(60);
  EXPECT_EQ(lineUp.Players().size(), 1u);
}

TEST_F(RaceFlow, AbandoningARaceReachesNoGoal) {
  using enum schema::TRaceGoalType;
  Start("finish_top");
  RunUntil(2);
  RaceEndController::SetMode(schema::TRaceMode::Campaign);  // the only mode whose HUD has an exit button
  // Ends the race for the player after two seconds with a type other than reaching the finish.
  Flow().FinishRace(Player(), RaceEndType::FinishCampaign);
  log.Take("no longer in the campaign");  // the campaign did not start this race
  for (const schema::TRaceGoalType type : {FinishFirst, FinishTopNth, TimeTrial, TakedownAvoid}) {
    // The goal is built from the state of the abandoned race and asks for 30. Its own verdict and
    // the rule of the server, which gets the same need and result, must both be negative.
    const RaceGoal goal = RaceGoal::CreateEventRaceRewardGoal(type, 30, {});
    EXPECT_FALSE(goal.IsReached()) << ToText(type);
    // As the game server judges.
    EXPECT_FALSE(IsRaceGoalReached(type, goal.need, goal.Have())) << ToText(type);
  }
}

TEST_F(RaceFlow, ACarThatIsResetGoesBackAlongItsLaneUntilNobodyIsNear) {
  Start("finish_first");
  Frames(2);
  const Vec3 base = CarSpawnManager::GetBasePoint().Object().Position();
  Participant& bot = *Opponents().front();
  // The base is taken by the player's car, so the reset has to look for another place.
  Race::Debug_ResetPlayerAtBase(bot);  // where the player's car stands
  const CarController& car = *bot.currentCarController;
  EXPECT_GT(Distance(car.Object().Position(), base), 15);
  // A negative product means behind the base as seen from the player's car: 20 metres back along
  // the forward direction gives -20.
  EXPECT_LT(Dot(car.Object().Position() - base, PlayerContext::Car()->Object().Forward()), 0);
  EXPECT_FALSE(Race::IsCarsNear(car, car.Object().Position(), 25));
  // The road state must have moved along with the car, or later distances along the road would
  // start from the old place.
  EXPECT_TRUE(RoadPositionStatic::IsValid(car.RoadState()));
}

TEST_F(RaceFlow, AHumanGoesBeforeABotWithTheSameTime) {
  Start("finish_first");
  RunUntil(1);
  Participant& bot = *Opponents().front();
  CrossTheLine(bot);
  // No frame passes between the two finishes, so both have the same time. The bot crossed first
  // and must still drop to place 2.
  CrossTheLine(Player());
  EXPECT_EQ(Player().positionOnFinish, 1);
  EXPECT_EQ(bot.positionOnFinish, 2);
  EXPECT_TRUE(Flow().IsCompleted());
}

TEST_F(RaceFlow, OnlyAWonRaceCountsAsAnInstantWin) {
  // The lost race comes first, because a count that has reached 1 could not show afterwards that a
  // loss adds nothing.
  for (const bool isWon : {false, true}) {
    Start("takedown_trial");
    RunUntil(1);
    // All opponents finish ahead of the player to make him lose. The loop runs over a copy, so it
    // does not depend on what a finish does to the list.
    if (!isWon)
      for (const ParticipantPtr& opponent : std::vector(Opponents())) CrossTheLine(*opponent);
    Frames(2);
    CrossTheLine(Player());
    ASSERT_TRUE(ReachesGarage());
    EXPECT_EQ(*Profile::Client().stats->raceInstantWins, isWon ? 1 : 0);
  }
}

// Plays the race network for a program that is a race server or its client.
class NetworkRace : public RaceFlow, public RaceNetwork::Absent {
 protected:
  // The role is shared by the whole process, so a test that left it set would make the next one
  // run as a server or client.
  ~NetworkRace() override {
    RaceRole::Current().isServer = RaceRole::Current().isClient = RaceRole::Current().isConnected = false;
  }

  // The argument is one of the role flags itself, so setting it changes the current role. An
  // ordinary race is started and left first, which leaves its definition selected. The role must
  // be set before the race scene is loaded again, and the old link has to go before this object is
  // offered as the network.
  void StartAs(bool& role, std::string_view race = "race_cup_MP") {
    Start(race);
    LoadingSceneManager::StartLoading(SceneName::Garage_new);
    ASSERT_TRUE(ReachesGarage());
    DestroyNow(Ref<Component>(RaceNetworkLink::Instance()));
    Upward<RaceNetwork>::Offer(this);
    role = RaceRole::Current().isConnected = true;
    // Only the server fills the teams here. A client begins with an empty line-up.
    if (RaceRole::Current().isServer) TeamCompetitionManager::Instance()->CreateFakeMultiplayer(true);
    LoadingSceneManager::StartLoading(SceneName::NY_BIG, false, true);
    ASSERT_TRUE(FramesUntil([] { return Race::Instance() && !LoadingSceneManager::IsLoading(); }));
  }

  bool IsClockInited() const override { return true; }
  void Finish(Participant&) override { ++finishes; }
  void Shutdown() override { isShutDown = true; }

  void FinishAll(std::string_view) override {
    // Notes the score at the moment of the call, so a test can tell whether the flow had added the
    // last points before it reported the end.
    ++finishesOfAll;
    finalScore = RaceScoreManager::Instance()->GetScore(Opponents().front()->id);
  }
  void UpdateScore() override { ++scoreUpdates; }
  int finishes = 0, finishesOfAll = 0, scoreUpdates = 0, finalScore = 0;
  bool isShutDown = false;
};

// Follows the server from the long wait for players, through the shortened countdown and the race,
// to its shutdown.
TEST_F(NetworkRace, TheServerWaitsForPlayersRunsTheRaceAndShutsDown) {
  ASSERT_NO_FATAL_FAILURE(StartAs(RaceRole::Current().isServer));
  EXPECT_EQ(Opponents().size(), 8u);
  // A server has eight opponents and no car of its own.
  EXPECT_FALSE(PlayerContext::Car());
  EXPECT_NEAR(RaceEndController::CountdownTime(), 600, 1);
  Flow().ResetStartTimer();
  EXPECT_NEAR(RaceEndController::CountdownTime(), 30, 0.01f);
  Flow().SkipStartTimer();
  // Skipping sets the start 200 ticks ahead, which is 4 seconds at 0.02 seconds a tick.
  EXPECT_NEAR(UNetwork::Ticks().startGameTick - UNetwork::Ticks().fixedTicks, 200, 1);
  Frames(50);
  // Of the 4 seconds, 50 frames of 0.02 seconds have passed, so 3 are left. A second skip must not
  // begin the 4 seconds anew.
  Flow().SkipStartTimer();
  EXPECT_NEAR(RaceEndController::CountdownTime(), 3, 0.01f);

  ASSERT_TRUE(FramesUntil([] { return !Race::IsOn(); }, 180));
  Frames(2);
  EXPECT_EQ(finishes, 8);
  // No shutdown within 59 and then one within 2 more puts it at about 60 after the end of the
  // race.
  EXPECT_FALSE(FramesUntil([this] { return isShutDown; }, 59));
  EXPECT_TRUE(FramesUntil([this] { return isShutDown; }, 2));
}

TEST_F(NetworkRace, TheServerSendsChangedScoresAndOneFinishForAllWhenTimeIsOver) {
  ASSERT_NO_FATAL_FAILURE(StartAs(RaceRole::Current().isServer, "gate_time_cup_MP"));
  Flow().SkipStartTimer();
  RunUntil(0.1f);
  // Nothing is sent while no score has changed. One gate then makes one update, though ten frames
  // pass.
  EXPECT_EQ(scoreUpdates, 0);
  Opponents().front()->AddGateTime(1);
  Frames(10);
  EXPECT_EQ(scoreUpdates, 1);

  // One team has hardly any time left, so the race is over after a few more gates.
  RaceScoreManager::Instance()->SetTeamsTime(10, 0.1f);
  // Begins at 1 for the gate above, and each turn of the loop adds one gate to the count. With 6
  // turns it is 7, so the score must be 700. The bound of 50 ends the loop if the race never does.
  int gates = 1;
  for (; Race::IsOn() && gates < 50; ++gates) {
    Opponents().front()->AddGateTime(1);
    Frames(1);
  }
  Frames(2);
  EXPECT_EQ(finishesOfAll, 1);
  EXPECT_EQ(finalScore, gates * 100) << "the last gates count too";
  // The one finish for all replaces the finishes of the single racers.
  EXPECT_EQ(finishes, 0);
  EXPECT_EQ(RaceEndUtils::IsWinningTeamKnown().value().team, 1);
}

TEST_F(NetworkRace, AClientStartsByTheServersTickAndDecidesNoFinish) {
  ASSERT_NO_FATAL_FAILURE(StartAs(RaceRole::Current().isClient));
  int starts = 0;
  RaceEndController::onRaceStart.Add(this, [&] { ++starts; });
  Race::Instance()->On();
  EXPECT_TRUE(Opponents().empty());
  const SceneObject& base = CarSpawnManager::GetBasePoint().Object();
  // Does what the server's request would do on a client. The one bonus value must arrive as the
  // top speed of the new car.
  CarSpawnManager::Network::ClientRespawnPlayer(Player(), base.Position(), base.Rotation(),
                                                CarSpawnManager::NewProfileCar(Profile::defaultCarBaseId, 0),
                                                std::array{7.0f});
  EXPECT_EQ(PlayerContext::Car()->PersistentState().bonuses.topSpeed, 7);
  // Without a start tick the client must keep waiting, however many frames pass.
  Frames(300);
  EXPECT_EQ(starts, 0);

  // The start is now 100 ticks ahead, or 2 seconds, and 102 frames lead just past it.
  UNetwork::Ticks().startGameTick = UNetwork::Ticks().fixedTicks + 100;
  EXPECT_NEAR(RaceEndController::CountdownTime(), 2, 0.01f);
  Frames(102);
  EXPECT_EQ(starts, 1);
  CrossTheLine(Player());
  // Crossing the line changes nothing on a client by itself, because the verdict is the server's.
  EXPECT_FALSE(Player().isRaceEnded);
}

}  // namespace
}  // namespace zr
