/*
 * Puts creatures on a bridge in a simulated race and checks whether they hurt, hold and release
 * the cars. The fixture starts a race of two, replaces the creature on demand, sets cars down at a
 * chosen place and speed, and steps frames while it watches them. A parameterised test puts the
 * same four situations to each creature in its table, and the tests after it check habits of
 * single ones. The last two drive whole routes among bots, and try the choice of swimming points
 * without a race.
 */
#include "platform/maths/random.h"
#include "race/car/physics/car_physics.h"
#include "race/car/state/car_units.h"
#include "race/creatures/ape/gorvak.h"
#include "race/creatures/ape/gorvak_bomb.h"
#include "race/creatures/ape/gorvak_markers.h"
#include "race/creatures/common/along_road.h"
#include "race/creatures/dino/dino.h"
#include "race/creatures/drones/drones.h"
#include "race/creatures/gators/giant_gator.h"
#include "race/creatures/megalodon/megalodon.h"
#include "race/creatures/megalodon/move_to_point.h"
#include "race/creatures/phantom_dog/phantom_dog_fog.h"
#include "race/creatures/spider/spider.h"
#include "race/session/events/trap_states.h"
#include "race/tests/race_rules_fixture.h"
#include "race/track/track_places.h"

namespace zr {
namespace {

// The player and one rival on the long, level bridge of New York. Nobody steers either.
class Creatures : public RaceRulesTest {
 protected:
  static constexpr float origin = 200;  // metres along the bridge at which the creature stands

  void SetUp() override {
    // A fixed seed makes the creatures' rolls repeat from run to run.
    Random::Shared() = Random(1);
    const RaceEventPtr race = RaceListAsset::AllRaces().GetRaceByCodeName("NY_Park_race_cup");
    Tune(*race).trackLocation.trackCodeName = "NY_Bridge_multi_end_to_City_start";
    // The route test below brings its creatures in through the stuffing; here it stays empty, so
    // that Put decides what stands on the bridge.
    race->stuffing = {};
    race->opponentsLimit = 1;
    race->withoutStatists = true;
    Start(race);
    Drive();
    Pass(0.5);
    Player().hasAutopilot = Rival().isBot = false;
  }

  static Participant& Rival() { return Bot(0); }
  static CarController& Car() { return *PlayerContext::Car(); }
  static TrackPlaces::Place PlaceAt(float along, float side) {
    // Places count from the origin: an along of -37 is 163 m along the bridge.
    return TrackPlaces::On("test", "bridge", origin + along, side);
  }

  // Replaces the one before, while both cars wait out of its reach.
  void Put(std::string_view name) {
    for (const auto& [racer, side] : {std::pair{&Player(), 3.0f}, {&Rival(), -3.0f}}) {
      const TrackPlaces::Place place = TrackPlaces::On("test", "approach", 20, side);
      Send(*racer, place.position, 0);
    }
    DestroyNow(creature);
    // The template is copied beneath a holder that has the pose, which is why the tests look for
    // parts from Child(0).
    creature = SceneObject::Create("holder");
    creature->SetPose(PlaceAt(0, 0).position, PlaceAt(0, 0).rotation);
    Copy(Resources::LoadTemplate(Format("creatures/{0}", name)), creature);
    Frames(2);
  }

  // Whole and without a shield. At a speed of 0 it stays there until something moves it.
  static void Send(Participant& racer, const Vec3& position, float speed) {
    CarController& car = *racer.currentCarController;
    Race::ResetClientCar(racer, {position.x, PlaceAt(0, 0).position.y + 0.6f, position.z}, {});
    // The reset used the bridge's height at the origin. Only with the car at its new spot does its
    // road sample give the height there, which matters on the approach.
    car.Object().SetPosition({position.x, car.GetRoadSample().position.y + 0.6f, position.z});
    car.Destructible()->Heal();
    car.Destructible()->ActivateShield(false);
    car.State().physics.forwardSpeed = speed;
    car.State().physics.isMovementFreezed = speed == 0;
  }

  // Creatures hold cars in different ways, so a trap, a pause, switched-off physics or a
  // switched-off collider all count. A missing or destroyed car is not held.
  static bool IsHeld(const Participant& racer) {
    const Ref<CarController> car = racer.currentCarController;
    return car && !car->IsDestroy() &&
           (car->IsCarTrapped() || car->IsPause() || !car->Physics().IsEnabled() ||
            !car->Physics().CarCollider()->IsEnabled());
  }
  // A racer without a car has 0, so the time before a respawn counts as dead.
  static float Hp(const Participant& racer) {
    return racer.currentCarController ? racer.currentCarController->Destructible()->Hp() : 0;
  }
  static bool IsFreeOnTheRoad(const Participant& racer) {
    // Also makes sure that there is a car, which the lines below dereference.
    if (Hp(racer) <= 0 || IsHeld(racer)) return false;
    const CarController& car = *racer.currentCarController;
    return RoadPositionStatic::IsValid(car.RoadState()) &&
           Distance(car.Object().Position(), car.GetRoadSample().position) < 2.5f;
  }

  struct Fate {
    bool wasHeld = false;
    float loss = 0;  // hit points
  };
  Fate Watch(float seconds) {
    Fate fate;
    for (const double end = Time::Now() + seconds; Time::Now() < end; Frames(1)) {
      fate.wasHeld |= IsHeld(Player());
      // Full health is 1, so 0.6 left is a loss of 0.4. The greatest loss is kept, because a
      // respawn during the watch would otherwise hide a kill.
      fate.loss = std::max(fate.loss, 1 - Hp(Player()));
    }
    return fate;
  }

  void ExpectBothGetFree() {
    // The 8 seconds leave room for a killed car to come back first.
    EXPECT_TRUE(FramesUntil([] { return IsFreeOnTheRoad(Player()) && IsFreeOnTheRoad(Rival()); }, 8));
  }

  template <class Part>
  Part& Find() {
    // The argument includes inactive parts, such as the fog before it is shown.
    return *creature->GetInChildren<Part>(true);
  }
  void WakeTheGator() {
    // The rival breaks the sign, so the activation is counted for the rival and not for the player
    // under test.
    Find<GiantGatorTriger>().Destructible()->Break(*Rival().currentCarController);
    Pass(1.2);
  }

  Ref<SceneObject> creature;
};

struct CreatureCase {
  const char* name;
  float runUp;  // metres before the place of danger at which a driving car starts
  bool holds;
  float leastLoss, mostLoss;              // hit points
  std::optional<bool> hurtsAStandingCar;  // none: by the side from which it is hit
};

class EachCreature : public Creatures, public testing::WithParamInterface<CreatureCase> {
 protected:
  static constexpr float speed = 45;  // metres per second

  // Puts the creature up, waits until it is dangerous, and tells where.
  Vec3 Arm() {
    const std::string_view name = GetParam().name;
    Put(name);
    // Looks the part up at each call, since the ball and the shark are polled while they move.
    const auto at = [this](std::string_view part) { return creature->Child(0).Find(part)->Position(); };
    if (name == "giant_gator") return WakeTheGator(), PlaceAt(-10, 5).position;
    if (name == "bite_gator") return at("far");
    if (name == "croco") return at("contact");
    if (name == "dino") return at("left detector");
    if (name == "spider") {
      // The spider rolls in its first frame already, and a change of lane lasts a second. With
      // further rolls ruled out, 1.1 seconds let a change under way finish before the detector's
      // place is read.
      Find<SpiderController>().laneChangePerSecProb = 0;
      Pass(1.1);
      return at("spider/detector");
    }
    if (name == "dozer") {
      // The ball swings, so its place is read only once it has come down to within 2.6 m of the
      // road, and a moment later.
      EXPECT_TRUE(FramesUntil([&] { return at("ball").y < PlaceAt(0, 0).position.y + 2.6f; }, 10));
      Pass(0.3);
      return at("ball");
    }
    if (name == "megalodon") {
      // The shark moves about; the place is taken when its bite volume is within 5 m of the spot
      // beside the origin.
      EXPECT_TRUE(
          FramesUntil([&] { return Distance(at("shark/bite volume"), PlaceAt(0, 5).position) < 5; }, 10));
      return at("shark/bite volume") - Vec3::Forward() * 4;
    }
    if (name == "phantom_dog") {
      // The player's own car looses the dog through the trigger; the fog is shown only after a
      // delay.
      Send(Player(), at("trigger"), 0);
      EXPECT_TRUE(FramesUntil([&] { return Find<PhantomDogFogController>().IsActiveAndEnabled(); }, 4));
      return at("fog") - Vec3::Forward() * 2;
    }
    // The test arms the ape several times. A bomb left from the time before could otherwise land
    // and be taken for the new one.
    for (const Ref<GorvakBomb>& old : world.FindAll<GorvakBomb>(true)) SceneObjectPool::Destroy(old);
    std::optional<Vec3> landed;
    const auto listening =
        GorvakBomb::onBombHitTheGround.Add(creature.Get(), [&](const Vec3& point) { landed = point; });
    Send(Player(), at("trigger 1"), 0);
    EXPECT_TRUE(FramesUntil([&] { return landed.has_value(); }, 4));
    // The handler writes to a local variable by reference, so it must be gone before Arm returns.
    GorvakBomb::onBombHitTheGround.Remove(listening);
    // Without a landing the expectation above has failed already; the zero point merely lets the
    // test go on.
    return landed.value_or(Vec3());
  }

  // Calls Arm, so each use puts up a fresh creature and waits for it again.
  Vec3 RunUp() { return Arm() - Vec3::Forward() * GetParam().runUp; }
};

TEST_P(EachCreature, HurtsOrHoldsACarAndAlwaysLetsItGo) {
  const CreatureCase& expected = GetParam();
  {
    SCOPED_TRACE("driving");
    Send(Player(), RunUp(), speed);
    const Fate fate = Watch(3);
    EXPECT_EQ(fate.wasHeld, expected.holds);
    EXPECT_GE(fate.loss, expected.leastLoss);
    EXPECT_LE(fate.loss, expected.mostLoss);
    ExpectBothGetFree();
  }
  {
    SCOPED_TRACE("standing");
    Send(Player(), Arm(), 0);
    const bool isHurt = Watch(3.5).loss > 0;
    // Where the table leaves the answer open, the result is compared with itself and passes either
    // way.
    EXPECT_EQ(isHurt, expected.hurtsAStandingCar.value_or(isHurt));
    ExpectBothGetFree();
  }
  {
    SCOPED_TRACE("with a second car");
    // Kept for both cars, since a second RunUp would replace the creature.
    const Vec3 start = RunUp();
    Send(Player(), start, speed);
    // At 45 m/s, 18 m put the rival 0.4 seconds behind, so it arrives while the creature is busy
    // with the player.
    Send(Rival(), start - Vec3::Forward() * 18, speed);
    EXPECT_GT(Watch(3).loss, 0);
    ExpectBothGetFree();
  }
  SCOPED_TRACE("the race ends meanwhile");
  Send(Player(), RunUp(), speed);
  // Waits for the first hold or damage, so that the race ends in the middle of an attack.
  ASSERT_TRUE(FramesUntil([] { return IsHeld(Player()) || Hp(Player()) < 1; }, 3));
  Flow().MakeAllFinish();
  RunToResult();
  Pass(3);
  // The finish itself brings the car to a halt.
  ASSERT_GT(Hp(Player()), 0);
  // A creature may carry a car as its child; the car must be back on its own, with its physics on
  // and near the road. The check of hit points above also rules out a missing car, which Car()
  // could not dereference.
  EXPECT_FALSE(Car().Object().IsChildOf(*creature));
  EXPECT_TRUE(Car().Physics().IsEnabled());
  EXPECT_LT(Distance(Car().Object().Position(), Car().GetRoadSample().position), 2.5f);
  EXPECT_LT(Car().CurrentSpeedMs(), 1);
}

// A loss of 1 is a kill. Bounds such as 0.39 and 0.41 leave a hundredth on either side of a fixed
// damage, while the dog's are wide because its burn depends on the time spent inside. The spider
// spares a standing car, since its strike runs into the timeout.
INSTANTIATE_TEST_SUITE_P(, EachCreature,
                         testing::Values(CreatureCase{"giant_gator", 20, true, 0.39f, 0.41f, true},
                                         CreatureCase{"bite_gator", 20, true, 1, 1, true},
                                         CreatureCase{"croco", 25, true, 1, 1, true},
                                         CreatureCase{"dino", 10, true, 1, 1, false},
                                         CreatureCase{"dozer", 5, false, 0.59f, 0.61f, {}},
                                         CreatureCase{"ape", 10, false, 0.44f, 0.91f, {}},
                                         CreatureCase{"megalodon", 5, true, 1, 1, true},
                                         CreatureCase{"phantom_dog", 8, false, 0.1f, 0.6f, true},
                                         CreatureCase{"spider", 10, true, 0.34f, 0.36f, false}),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(Creatures, TheGiantGatorReportsItsBiteAndItsSignStandsAgain) {
  Put("giant_gator");
  Texts heard;
  TrapStates::onGatorActivate.Add(creature.Get(), [&](SceneObject&) { heard.push_back("rose"); });
  GiantGatorEvents::onDamagedByGator.Add(creature.Get(), [&](Participant&) { heard.push_back("bit"); });
  TrapStates::onGatorDeactivate.Add(creature.Get(), [&](SceneObject&) { heard.push_back("hid"); });
  WakeTheGator();
  // At 40 m/s the 20 m to the place that Arm gives for this gator take half a second.
  Send(Player(), PlaceAt(-30, 5).position, 40);
  ASSERT_TRUE(FramesUntil([] { return Car().IsCarTrapped(); }, 2));
  EXPECT_EQ(Car().CurrentSpeedometerValueMph(), 0);
  Pass(4);
  EXPECT_EQ(heard, (Texts{"rose", "bit", "hid"}));
  // Counted for the rival, who broke the sign in WakeTheGator.
  EXPECT_EQ(Count(Rival(), Stat::GiantGatorTrapActivation), 1);
  const GiantGatorTriger& sign = Find<GiantGatorTriger>();
  EXPECT_TRUE(FramesUntil([&] { return sign.billboard->IsActiveInHierarchy(); }, 9));
  EXPECT_FALSE(Find<GameplayGiantGator>().options.front().isActivated);
}

TEST_F(Creatures, TheDinoDropsItsCarAndChangesSidesWhenItsTailIsRunOver) {
  Put("dino");
  Send(Player(), PlaceAt(-50, -5).position, 45);
  ASSERT_TRUE(FramesUntil([] { return IsHeld(Player()); }, 2));
  // The rival crosses on the other side while the player is held. The dino then has to let its car
  // go unhurt and moving, before its bite does damage.
  Send(Rival(), PlaceAt(19, 6).position, 20);
  EXPECT_EQ(Watch(1.5).loss, 0);
  EXPECT_TRUE(IsFreeOnTheRoad(Player()));
  EXPECT_GT(Car().CurrentSpeedMs(), 1);
  Pass(2);
  // The side on which the player was caught at first must now be clear, and the opposite one
  // deadly.
  Send(Player(), PlaceAt(-60, -5).position, 45);
  EXPECT_FALSE(Watch(2).wasHeld);
  Send(Player(), PlaceAt(-60, 5).position, 45);
  EXPECT_EQ(Watch(2).loss, 1);
}

TEST_F(Creatures, TheDinoTurnsAgainWhenItsTailIsRunOverAtTheEndOfATurn) {
  Put("dino");
  DinoController& dino = Find<DinoController>();
  // The second call follows as soon as the dino is Idle again, with the opposite argument, and
  // must lead back to Idle as well.
  for (const bool turned : {true, false}) {
    dino.OnTailRunOver(turned);
    EXPECT_TRUE(FramesUntil([&] { return dino.CurrentState() == DinoController::State::Idle; }, 5));
  }
}

TEST_F(Creatures, ACarThatOnlyGrazesTheCrocoGetsAwayUnhurt) {
  Put("croco");
  // The general test gives this creature a run-up of 25 m to its contact point. From here, 2 m
  // before the origin, the car is past the origin after less than 0.05 seconds.
  Send(Player(), PlaceAt(-2, 5).position, 45);
  const Fate fate = Watch(3);
  EXPECT_FALSE(fate.wasHeld);
  EXPECT_EQ(fate.loss, 0);
  EXPECT_TRUE(IsFreeOnTheRoad(Player()));
}

TEST_F(Creatures, OnAClientTheSharkLetsTheCarGoThatItCannotHurt) {
  Put("megalodon");
  MegalodonMain& shark = Find<MegalodonMain>();
  Send(Player(), PlaceAt(-80, -5).position, 0);
  // The steps of the attack are called by hand, with the car standing 80 m before the origin, so
  // the test need not wait for the shark to swim by.
  shark.OnBiteVolume1Enter(Car());
  shark.StarAction();
  Frames(2);
  ASSERT_TRUE(IsHeld(Player()));
  {
    // The scope limits the role of client to this one call; the watch after it runs as before.
    const AsClient client;
    shark.Bax();
  }
  EXPECT_EQ(Watch(1).loss, 0);
  EXPECT_TRUE(IsFreeOnTheRoad(Player()));
  // The car was sent frozen, at a speed of 0, so its motion shows that the release set it going.
  EXPECT_GT(Car().CurrentSpeedMs(), 1);
}

TEST_F(Creatures, TheSpiderChangesLanesButNotDuringAnAttack) {
  Put("spider");
  SpiderController& spider = Find<SpiderController>();
  spider.laneChangePerSecProb = 0;
  Pass(1.1);
  const float side = spider.Object().Position().x;
  Send(Player(), PlaceAt(-37, side).position, 45);
  ASSERT_TRUE(FramesUntil([&] { return spider.CurrentState() != SpiderController::State::Idle; }, 1));
  // From now on a roll succeeds whenever it is made in Idle, so only the state keeps the spider in
  // its lane during the strike.
  spider.laneChangePerSecProb = 1;
  // The full damage shows that the strike ran to its end.
  EXPECT_NEAR(Watch(2.4).loss, spider.spiderDamage, 0.01);
  // The other lane mirrors the first: a spider that hung at x = 5 has to arrive near -5.
  EXPECT_TRUE(FramesUntil([&] { return std::fabs(spider.Object().Position().x + side) < 0.5f; }, 3));
}

TEST_F(Creatures, TheSpiderMayGoWithTheCarThatItCarries) {
  Put("spider");
  SpiderController& spider = Find<SpiderController>();
  spider.laneChangePerSecProb = 0;
  Pass(1.1);
  Send(Player(), PlaceAt(-37, spider.Object().Position().x).position, 45);
  ASSERT_TRUE(FramesUntil([&] { return spider.CurrentState() == SpiderController::State::MoveUp; }, 3));
  // Destroys the spider in the middle of the carry. OnDisabled has to stop the strike and release
  // the car; getting through this is the whole test.
  DestroyNow(creature);
}

TEST_F(Creatures, ACarThatTheFogHasKilledDoesNotBurnAfterItsRespawn) {
  Put("phantom_dog");
  PhantomDogFogController& fog = Find<PhantomDogFogController>();
  // Must outlast the test: up to 3 seconds to the kill, 8 to the respawn and 0.5 of watching stay
  // well below 30.
  fog.lifeTime = 30;
  fog.volumeExpansionOverLifeTime = Curve::Constant(4);
  fog.Object().SetPosition(PlaceAt(0, 5).position);
  // Shown by hand, so the dog takes no part.
  fog.Object().SetActive(true);
  int kills = 0;
  PhantomDogEvents::onDestructedByFog.Add(&fog, [&](Collidable&, Ref<Collidable>) { ++kills; });
  Send(Player(), fog.Object().Position(), 0);
  ASSERT_TRUE(FramesUntil([&] { return kills == 1; }, 3));
  ExpectBothGetFree();
  // 50 m from a fog of radius 4, damage could come only from a car still kept in the list of
  // victims.
  Send(Player(), PlaceAt(50, 0).position, 0);
  EXPECT_EQ(Watch(0.5).loss, 0);
}

TEST_F(Creatures, TheApeHitsItsMarkersInTheirOrderAndReportsItsAttackOnce) {
  Put("ape");
  std::vector<float> landings;
  int ends = 0;
  GorvakBomb::onBombHitTheGround.Add(creature.Get(), [&](const Vec3& point) { landings.push_back(point.z); });
  TrapStates::onGorvakDeactivate.Add(creature.Get(), [&] { ++ends; });
  Send(Player(), PlaceAt(-110, 0).position, 0);
  Pass(5);
  const auto& rows = Find<GorvakMarkerHolder>().markerGroups;
  ASSERT_EQ(landings.size(), rows.size());
  // One bomb for each row, in the order of the rows, within 3 m along the road.
  for (size_t i = 0; i < rows.size(); ++i) EXPECT_NEAR(landings[i], rows[i]->Object().Position().z, 3);
  EXPECT_EQ(Count(Player(), Stat::TrapActivation), 1);
  EXPECT_EQ(ends, 1);
}

TEST_F(Creatures, TheApeIsSentAwayWhenItsCallerHasPassedAndRisesAgainAtTheNextPoint) {
  Put("ape");
  const GameplayGorvak& trap = Find<GameplayGorvak>();
  int bombs = 0;
  GorvakBomb::onBombHitTheGround.Add(creature.Get(), [&](const Vec3&) { ++bombs; });
  const auto standAt = [&](float along, float seconds) {
    Send(Player(), PlaceAt(along, 7).position, 0);
    Pass(seconds);
  };
  // After 0.2 seconds the ape is up, but has not yet landed a bomb.
  standAt(-110, 0.2f);
  ASSERT_TRUE(trap.Activated() && trap.gorvak->IsActive());
  // Set down past the ape, the caller is out of its attack, which must end with no bomb landed.
  standAt(20, 3);
  EXPECT_FALSE(trap.Activated() || trap.gorvak->IsActive());
  EXPECT_EQ(bombs, 0);
  // A later point calls the ape again, and this time the attack runs through, with three bombs.
  standAt(45, 5);
  EXPECT_TRUE(trap.gorvak->IsActive());
  EXPECT_EQ(bombs, 3);
}

TEST_F(Creatures, ATriggerWithoutALimitCallsTheApeAgainAndAgain) {
  Put("ape");
  GorvakColliderTrigger& trigger = *creature->Child(0).Find("trigger 1")->Get<GorvakColliderTrigger>();
  // Here 0 stands for no limit, as the three counted visits show.
  trigger.maxActivationsPerRace = 0;
  trigger.attack.shootDuration = 0;
  for (int visits = 1; visits <= 3; ++visits) {
    Send(Player(), trigger.Object().Position(), 0);
    Pass(3);
    EXPECT_EQ(Count(Player(), Stat::TrapActivation), visits);
    // A car that stays inside causes no new entry, so it leaves the trigger between visits.
    Send(Player(), PlaceAt(-130, 0).position, 0);
    Pass(0.2);
  }
}

TEST_F(Creatures, DronesFlyAheadOfThePlayerAndRemoveThemselves) {
  Put("drones");
  const std::vector<Vec3> path = Find<DronesController>().GetDronePath(100, 300, DroneSettings());
  ASSERT_EQ(path.size(), 10u);
  // Ten points with the last 280 m ahead fit steps of 20 m that begin at 100 and stop short of
  // 300.
  EXPECT_NEAR(path.back().z - Car().Object().Position().z, 280, 1);
  ASSERT_TRUE(FramesUntil([&] { return static_cast<bool>(world.FindAny<DroneController>()); }, 10));
  const Ref<DroneController> drone = world.FindAny<DroneController>();
  const float start = drone->Object().Position().z;
  Pass(3);
  EXPECT_GT(drone->Object().Position().z, start + 50);
  // The reference turns empty once the drone has destroyed itself.
  EXPECT_TRUE(FramesUntil([&] { return !drone; }, 7));
}

class RouteWithCreatures : public RaceRulesTest, public testing::WithParamInterface<const char*> {};

TEST_P(RouteWithCreatures, IsDrivenToTheFinishAmongBots) {
  Random::Shared() = Random(1);
  const RaceEventPtr race = RaceListAsset::AllRaces().GetRaceByCodeName(Format("{0}_race_cup", GetParam()));
  Tune(*race).stuffing = {"creatures"};
  Start(race);
  // Without this a route that got no creatures would pass for nothing.
  ASSERT_GT(world.FindAll<AlongRoad>().size(), 0u);
  EXPECT_TRUE(FramesUntil([] { return Player().positionOnFinish > 0; }, 130));
}

INSTANTIATE_TEST_SUITE_P(, RouteWithCreatures,
                         testing::Values("NY_Bridge_multi_end_to_City_start", "NY_Park", "London_River",
                                         "London_Mall", "Tokyo_Neon", "Tokyo_Bay", "Beijing_Palace",
                                         "Beijing_Wall"));

using Swimming = WorldTest;

// The walk starts at point 0, which is not written down, and notes the name after each move.
// Circle over three points thus gives 1, 2, 0, 1, 2, and PingPong turns at the ends: 1, 2, 1, 0,
// 1. Random does not stay where it is, so two points must alternate; a single point is chosen
// again and again.
TEST_F(Swimming, ChoosesTheNextPointByItsType) {
  using enum MoveToPoint::MovingType;
  const std::tuple<MoveToPoint::MovingType, int, std::string> cases[] = {{Circle, 3, "12012"},
                                                                         {PingPong, 3, "12101"},
                                                                         {Random, 2, "10101"},
                                                                         {Random, 1, "00000"},
                                                                         {PingPong, 1, "00000"}};
  for (const auto& [type, count, expected] : cases) {
    // A new swimmer for each case, so that nothing carries over from the case before.
    MoveToPoint& swimmer = SceneObject::Create("shark").Add<MoveToPoint>();
    for (int i = 0; i < count; ++i) swimmer.points.push_back(SceneObject::Create(std::to_string(i)));
    std::string visited;
    for (Ref<SceneObject> point = swimmer.points.front(); visited.size() < expected.size();
         visited += point->name)
      point = swimmer.MoveType(point, type);
    EXPECT_EQ(visited, expected);
  }
}

}  // namespace
}  // namespace zr
