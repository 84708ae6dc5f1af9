/*
 * Runs whole races to check what traps do to cars, when their effects start and end, and how
 * bosses pay, escape and change phase. Traps holds the shared helpers, and EachTrap puts the rows
 * of one table through the same two tests. A test starts a race, subscribes with Listen before a
 * trap can act, places the trap or applies its effect, lets time pass, then compares the log in
 * heard, the hit points and the balls in flight. Car() dereferences the player's car, so after a
 * wreck a test waits until PlayerContext::Car() holds one again.
 */
#include "foundation/settings/collision_settings.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/state/car_state.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/nemesis/nemesis_manager.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/tests/race_rules_fixture.h"
#include "race/track/fittings/track_fittings.h"
#include "race/track/road.h"
#include "race/traps/bosses/boss_minion.h"
#include "race/traps/bosses/boss_nyc_controller.h"
#include "race/traps/bosses/boss_trap_controller.h"
#include "race/traps/effects/fireball.h"
#include "race/traps/effects/trap_effects.h"

namespace zr {
namespace {

class Traps : public RaceRulesTest {
 protected:
  using Effect = EffectsManager::EffectType;

  // A fixed seed makes the random choices of a run repeat, such as the side to which a launch
  // throws the car.
  Traps() { Random::Shared() = Random(1); }

  // Logs the player's effects in order, as "+Burner" when one is added and "-Burner" when it is
  // removed. Effects on bots are filtered out, so a full field doesn't disturb the log.
  void Listen() {
    for (const auto& [event, sign] :
         {std::pair{&EffectsManager::onAddEffect, "+"}, {&EffectsManager::onRemoveEffect, "-"}})
      event->Add(Race::Instance().Get(), [this, sign](const EffectData& data) {
        if (data.carController->IsPlayer()) heard.push_back(Format("{0}{1}", sign, data.effectType));
      });
  }
  static CarController& Car() { return *PlayerContext::Car(); }
  static float Hp() { return Car().Destructible()->Hp(); }
  // The trap takes the car's rotation and lies along its forward axis; 0 metres puts it right
  // where the car is.
  static Ref<SceneObject> PutAhead(std::string_view name, float metres) {
    const Ref<SceneObject> trap = Copy(Resources::LoadTemplate(Format("traps/{0}", name)));
    trap->SetPose(Car().Object().Position() + Car().Object().Forward() * metres, Car().Object().Rotation());
    return trap;
  }
  // Balls that rest in the pool are inactive and don't count, so 0 means that they have all been
  // given back.
  int FlyingBalls() {
    return static_cast<int>(std::ranges::count_if(
        world.FindAll<FireballController>(), [](const auto& ball) { return ball->IsActiveAndEnabled(); }));
  }
  // On the grid of a whole route, alone with its boss.
  void StartOn(std::string route, Goal goal, float need) {
    // The race is looked up under this name for either goal; its route and goal are then replaced
    // before it starts.
    const RaceEventPtr race = RaceListAsset::AllRaces().GetRaceByCodeName("NY_Park_boss_trial");
    Tune(*race).trackLocation.trackCodeName = std::move(route);
    race->goal.type = goal;
    race->goal.need = need;
    Start(race);
    Flow().RaceTimeMutator().SetTimeLeft(-1000);
  }

  Texts heard;
};

struct TrapCase {
  const char* name;
  float ahead;                // metres
  float leastLoss, mostLoss;  // hit points that a car loses when it drives through
  bool killsAStandingCar;
  std::vector<std::string> effects;
};

class EachTrap : public Traps, public testing::WithParamInterface<TrapCase> {};

TEST_P(EachTrap, HurtsACarThatDrivesThroughAndThenLetsGo) {
  // Without opponents nobody else can hurt the player, so the loss measured below is the trap's
  // own.
  StandOnGrid(Goal::RaceCup, [](RaceEvent& race) { race.withoutOpponents = true; });
  Listen();
  Drive();
  Pass(2);
  PutAhead(GetParam().name, GetParam().ahead);
  Pass(9);
  EXPECT_EQ(heard, GetParam().effects);
  EXPECT_GE(1 - Hp(), GetParam().leastLoss);
  EXPECT_LE(1 - Hp(), GetParam().mostLoss);
  EXPECT_EQ(FlyingBalls(), 0);
}

TEST_P(EachTrap, LeavesNothingOnCarsThatStandInItOrFinishMeanwhile) {
  StandOnGrid(Goal::RaceCup);
  int wrecks = 0;
  // Declared after wrecks and so destroyed before it, which ends the subscription while the
  // counter still exists.
  const Living listener;  // the cars also go when the world does
  Player().onDestroyCar.Add(&listener, [&](Participant&) { ++wrecks; });
  // The fireball source, 70 metres ahead in the table, is put at 60 here; the others, at 10, go to
  // 0, under the standing car.
  PutAhead(GetParam().name, GetParam().ahead > 50 ? 60 : 0);
  Pass(8);
  // Only the saw has to wreck the car; for the other traps a wreck is allowed but not required.
  EXPECT_GE(wrecks, GetParam().killsAStandingCar ? 1 : 0);

  Drive();  // The whole field comes through it.
  Pass(5);
  // The player may be wrecked at this moment, and then there is no car to place a trap at.
  if (PlayerContext::Car()) PutAhead(GetParam().name, 0);
  Flow().MakeAllFinish();
  RunToResult();
  Pass(7);
  EXPECT_TRUE(PlayerContext::Car() && !Car().IsDestroy());
}

// The last argument names each case after its trap, so those names may hold only letters, digits
// and underscores.
INSTANTIATE_TEST_SUITE_P(
    , EachTrap,
    testing::Values(TrapCase{"burner", 10, 0.5f, 0.62f, false, {"+Burner", "-Burner"}},
                    TrapCase{"nitrogen", 10, 0, 0, false, {"+Nitrogen", "-Nitrogen"}},
                    TrapCase{"saw", 10, 0.2f, 0.8f, true, {"+Saw", "-Saw"}},
                    TrapCase{"launcher", 10, 0, 0, false, {}},
                    TrapCase{"fireball_source", 70, 0.59f, 0.61f, false, {"+Fireball", "-Fireball"}}),
    [](const auto& info) { return info.param.name; });

TEST_F(Traps, TheLaunchPadStartsAShortJump) {
  StandOnGrid(Goal::RaceCup, [](RaceEvent& race) { race.withoutOpponents = true; });
  Drive();
  Pass(2);
  PutAhead("launcher", 10);
  const float road = Car().Object().Position().y;
  ASSERT_TRUE(FramesUntil([] { return Car().IsInTheAir(); }, 3));
  float highest = 0;
  // The condition also records the height on each frame until the car lands, so the peak isn't
  // missed.
  EXPECT_TRUE(FramesUntil(
      [&] {
        highest = std::max(highest, Car().Object().Position().y - road);
        return !Car().IsInTheAir();
      },
      2));
  EXPECT_GT(highest, 0.5f);
}

TEST_F(Traps, AFireRestartsInsteadOfDoublingAndNitrogenOrALaunchPutsItOut) {
  StandOnGrid(Goal::RaceCup);
  Listen();
  EffectsManager::ApplyEffect(Car(), Effect::Burner);
  Pass(2);
  EffectsManager::ApplyEffect(Car(), Effect::Burner);
  Pass(4);
  // One fire burns for 2 + 4 = 6 seconds. If the second had been added to the first, the loss
  // would be that of 2 + 2 * 4 = 10. Damage comes in ticks, hence the tolerance.
  EXPECT_NEAR(1 - Hp(), 6 * GameplaySettings::Traps().burner.damagePerSec, 0.12);
  for (const Effect effect : {Effect::Nitrogen, Effect::Launcher, Effect::Burner, Effect::Launcher})
    EffectsManager::ApplyEffect(Car(), effect);
  // The restart is announced by a second "+Burner" with no "-Burner" before it. Nitrogen is
  // announced before the fire goes out, and a launch leaves no entry of its own.
  EXPECT_EQ(heard, (Texts{"+Burner", "+Burner", "+Nitrogen", "-Burner", "+Burner", "-Burner"}));
  EXPECT_NE(Car().State().externalInput.impact.suspensionHorizontal, Vec3::Zero());
}

TEST_F(Traps, AFireballWeakensWithDistanceAndReturnsToItsPoolWithItsCar) {
  StandOnGrid(Goal::RaceCup);
  Tune(GameplaySettings::Traps()).fireball.damage = 20;
  // The three points fit 20 / (1 + metres)^3: 20 / 8 = 2.5 at one metre and 20 / 64 = 0.3125 at
  // three.
  for (const auto& [metres, damage] : {std::pair{0.0f, 20.0f}, {1, 2.5f}, {3, 0.3125f}})
    EXPECT_FLOAT_EQ(EffectFireball::GetDamageByDistance(metres), damage);

  SceneObject& far = SceneObject::Create("far");
  far.SetPosition({0, 500, 0});
  // Unlike a fire, a fireball doesn't restart the one before: three applications hold three balls.
  // No frame passes before the car goes, so none can have hit it.
  for (int i = 0; i < 3; ++i)
    EffectsManager::ApplyEffect(*Bot(0).currentCarController, Effect::Fireball, far);
  EXPECT_EQ(FlyingBalls(), 3);
  Bot(0).DestroyCar();
  EXPECT_EQ(FlyingBalls(), 0);
}

TEST_F(Traps, ASpinningThingFollowsTheTickOnAClient) {
  StandOnGrid(Goal::RaceCup);
  RotationAnimation& spin = SceneObject::Create("fan").Add<RotationAnimation>();
  spin.frameVal = {0, 1, 0};
  const AsClient client;
  UNetwork::Ticks().fixedTicks = 625;
  // A single step reaches the full angle, so it comes from the tick count and isn't summed up step
  // by step.
  spin.OnStep();
  EXPECT_NEAR(spin.Object().LocalRotation().EulerAngles().y, 30, 0.01);
}

TEST_F(Traps, ABossPaysWhoDestroysItAndTheNextOneEscapesWithoutPaying) {
  StartOn("NY_Bridge_multi_end_to_City_start", Goal::RaceCup, 1);
  BossTrapController& trap = *BossTrapController::Instance();
  trap.spawnDelay = 3;
  Bus().onBossArrived.Add(&trap, [this] { heard.push_back("arrived"); });
  Bus().onBossEscaped.Add(&trap, [this] { heard.push_back("escaped"); });
  ASSERT_TRUE(trap.IsActive());
  EXPECT_LT(Distance(trap.Car()->Object().Position(), Car().Object().Position()),
            100);  // or nobody would catch it
  EXPECT_FALSE(trap.IsSegmentAllowed(*Road::FindSegment(trap.exitSegment)));

  // Taken before the loop, since the player's car is destroyed after the first hit and Car() can't
  // be used for the second.
  const Ref<Collidable> attacker = Car().GetCollidable();
  for (const float damage : {0.4f, 1.0f}) {
    CollisionProcessor::Instance()->DoDamage(attacker, *trap.Car()->GetCollidable(), DamageType::Collision,
                                             damage * trap.hitPoints);
    if (trap.IsActive()) Car().DestroyCar();  // The wreck takes the boss with it.
  }
  const auto earned = [] {
    return std::array{Value(Player(), Stat::BossDamage), Value(Player(), Stat::BossLastDamage),
                      Value(Player(), Stat::BossMaxDamage)};
  };
  EXPECT_EQ(earned(), (std::array{500, 250, 250}));
  // Shorter than the spawn delay of 3, so the next boss can't have come yet.
  Pass(2.5);
  EXPECT_FALSE(trap.IsActive());

  Drive();
  Pass(1);
  ASSERT_TRUE(FramesUntil([] { return bool(PlayerContext::Car()); }, 10));
  Car().Freeze(false);
  ASSERT_TRUE(FramesUntil([&] { return heard.size() == 2; }, 150));
  EXPECT_EQ(heard, (Texts{"arrived", "escaped"}));
  // The same figures as before: the second boss has added nothing.
  EXPECT_EQ(earned(), (std::array{500, 250, 250}));
  EXPECT_TRUE(
      trap.IsSegmentAllowed(*Road::FindSegment(trap.exitSegment)));  // It has passed the lap trigger once.
}

TEST_F(Traps, ABossTrialTurnsToAttackAtHalfItsHitsAndIsWonWithTheLast) {
  using Phase = BossNYCController::BehaviourPhase;
  StartOn("NY_Park", Goal::BossTrial, 5);
  BossNYCController& encounter = *BossNYCController::Instance();
  const auto minions = [this](const SceneObject& carrier) {
    return std::ranges::count_if(world.FindAll<BossMinionControllerV2>(), [&](const auto& minion) {
      return minion->IsActive() && minion->Object().IsChildOf(carrier);
    });
  };
  // Reports a contact with the player's car straight to the hit counter, so a hit doesn't depend
  // on catching the boss.
  const auto ram = [&] {
    Contact contact;
    contact.other = Car().Get<CapsuleCollider>();
    encounter.Car()->Get<BossNYCHitCounter>()->OnContactBegin(contact);
  };
  std::ptrdiff_t escort = 0;  // comes one by one, and may be wrecked
  for (int i = 0; i < 24; ++i) {
    Pass(1);
    escort = std::max(escort, minions(encounter.Car()->Object()));
    EXPECT_LT(std::fabs(encounter.Lead()), 40);  // It keeps within the player's reach.
  }
  EXPECT_EQ(escort, 6);
  encounter.clampSpeedDeltaOverDistance = Curve::Constant(30);  // and now out of it: only ram() hits

  Drive();
  Pass(3);
  const float speed = encounter.Car()->CurrentSpeedMs();
  // Takes all the hit points that are left, in the boss's name, so the wreck is credited to it.
  Car().Destructible()->DoDamage(Hp(), encounter.Car()->Get<DamageDealer>(), DamageType::Collision);
  EXPECT_EQ(Player().DestructInfo().attackerName, "Boss");
  // It waits for a wrecked player.
  EXPECT_TRUE(FramesUntil([&] { return encounter.Car()->CurrentSpeedMs() < speed - 10; }, 3));
  ASSERT_TRUE(FramesUntil([] { return bool(PlayerContext::Car()); }, 10));

  // Real contacts on the way may have counted already, so the loop goes on from there.
  const int hitsOnTheWay = static_cast<int>(RaceEndController::Goal()->Have());
  for (int hits = hitsOnTheWay + 1; hits <= 5; ++hits) {
    // Half of 5 is 2.5, so the third hit turns the boss: it still guards before hit 3 and attacks
    // before hit 4.
    EXPECT_EQ(encounter.Phase(), hits <= 3 ? Phase::Guard : Phase::Attack);
    const double nextHit = Time::StepNow() + 1.1;  // time is slow around a wreck
    ASSERT_TRUE(FramesUntil([=] { return Time::StepNow() >= nextHit; }));
    ram();
    // A second contact right after the first must not count, which is why the hits are spaced by
    // 1.1 seconds.
    ram();
    ASSERT_EQ(RaceEndController::Goal()->Have(), hits);
  }
  EXPECT_TRUE(Player().isRaceEnded && Flow().IsCompleted());
  EXPECT_GT(Player().stoppedTime, 0);
  EXPECT_FALSE(encounter.Car()->Destructible()->IsAlive());
  RunToResult();
  Frames(1);
  EXPECT_EQ(minions(encounter.Car()->Object()), 0);
}

}  // namespace
}  // namespace zr
