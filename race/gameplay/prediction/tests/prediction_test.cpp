/*
 * Checks the look-ahead and the delayed destructions on both sides of the network without a real
 * connection. The fixture takes the place of the destruction network: it writes down the tick of
 * each announcement and finds drivers and cars by their index. A Role object sets the side for as
 * long as it lives, and must exist before the manager is started, because LateInit reads it.
 */
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/prediction/collision_prediction_manager.h"
#include "race/gameplay/tests/gameplay_test.h"
#include "race/net/u_network.h"
#include "race/upward/network/destruction_network.h"
#include "schema/types/packets.h"

namespace zr {

namespace {

// Server ids are the places of the drivers.
class PredictionTest : public GameplayTest, public Living, public DestructionNetwork::Absent {
 protected:
  // From here on the code under test reaches the overrides below through Upward.
  PredictionTest() { Upward<DestructionNetwork>::Offer(this); }
  void DestructCar(CarController&, Ref<DamageDealer>, DestructReason, const Vec3&, const Vec3&,
                   int tick) override {
    announced.push_back(tick);
  }
  Ref<Participant> ParticipantByServerId(int id) const override {
    // A negative id stands for nobody, as in a destruction without a dealer.
    return id < 0 ? nullptr : drivers.at(static_cast<size_t>(id)).get();
  }
  Ref<CarController> CarByServerId(int id) const override {
    return id < 0 ? nullptr : ParticipantByServerId(id)->currentCarController;
  }

  static CollisionPredictionManager& StartPrediction() {
    CollisionPredictionManager& manager = SceneObject::Create("prediction").Add<CollisionPredictionManager>();
    manager.Init();
    manager.LateInit();
    return manager;
  }

  std::vector<int> announced;  // ticks
};

TEST_F(PredictionTest, TheServerCarriesOutAKillThatItSeesComing) {
  // With the racer finished, it gets no target, so nothing may happen to the car ahead. The second
  // round differs only in that flag and must end in the kill.
  for (const bool hasFinished : {true, false}) {
    CarController &racer = Launch({2, 0, 20}, 40), &ahead = Launch({2, 0, 30}, 15);
    ahead.Destructible()->destructionModifier.isOneHitDestruction = true;
    racer.Player()->isRaceEnded = hasFinished;
    const Role server(true, false);
    CollisionPredictionManager& prediction = StartPrediction();
    prediction.Process();  // they would touch in the tenth step
    EXPECT_EQ(IsAlive(ahead), hasFinished);
    EXPECT_TRUE(IsAlive(racer));
    // The next round launches new cars at the same places, so these and the manager have to go
    // first.
    for (SceneObject* object : {&racer.Object(), &ahead.Object(), &prediction.Object()})
      DestroyNow(Ref(object));
  }
  // One entry for two rounds, as the finished racer causes none. Its tick of -1 shows that the
  // kill was not put off to a later one.
  EXPECT_EQ(announced, std::vector{-1});
}

TEST_F(PredictionTest, ATouchThatIsOnlyForeseenLeavesTheCarsAlone) {
  CarController &racer = Launch({2, 0, 20}, 40), &ahead = Launch({2, 0, 30}, 15);
  const Role server(true, false);
  // Neither car is set to break at one hit here, so the foreseen contact is a mere touch. It must
  // not leave an impact in the state of the real cars.
  StartPrediction().Process();
  for (const CarController* car : {&racer, &ahead})
    EXPECT_FALSE(car->State().externalInput.impact.synchronizeRbModel);
}

TEST_F(PredictionTest, TheServerHoldsADestructionUntilItsTickAndAnEarlierOneReplacesIt) {
  CarController &attacker = Launch({0, 0, 20}, 20), &victim = Launch({4, 0, 200}, 20);
  const Role server(true, false);
  DestructionPredictionManager due;
  // 20 is stored, 10 replaces it and 30 is kept as a second entry.
  for (int tick : {20, 10, 30})
    due.ServerAddPrediction({tick,
                             attacker.GetCollidable(),
                             victim.GetCollidable(),
                             {},
                             {},
                             DestructReason::JamCollision,
                             DamageType::JamCollision});
  due.Process(9);
  EXPECT_TRUE(IsAlive(victim));
  due.Process(10);
  EXPECT_FALSE(IsAlive(victim));
  // The entry for 30 was still waiting after tick 10. Its victim is dead by now, so it is dropped
  // without a second kill.
  due.Process(30);
  // Each addition is announced with its own tick, and the kill in tick 10 adds the -1.
  EXPECT_EQ(announced, (std::vector{20, 10, 30, -1}));
}

TEST_F(PredictionTest, AClientDestroysInTheAnnouncedTick) {
  CarController &victim = Launch({0, 0, 20}, 20), &attacker = Launch({4, 0, 200}, 20);
  Ref<Participant> scorer;
  Collisions().onTakedownByCar.Add(&listener, [&](Participant& by, Participant&) { scorer = by; });
  const Role client(false, true);
  CollisionPredictionManager& prediction = StartPrediction();
  // The ids follow the order of the launches: 0 is the victim, 1 the attacker.
  prediction.RegisterClientDestructionPrediction({.serverId = 0,
                                                  .dealerServerId = 1,
                                                  .reason = static_cast<int>(DestructReason::BoostCollision),
                                                  .tick = UNetwork::ClientTick() + 3});
  // Two of the three ticks pass without effect, and the third brings the destruction.
  Steps(2);
  EXPECT_TRUE(IsAlive(victim));
  Steps(1);
  EXPECT_TRUE(victim.IsDestroy());
  EXPECT_EQ(victim.Player()->DestructInfo().reason, DestructReason::BoostCollision);
  EXPECT_EQ(scorer, attacker.Player());
}

}  // namespace

}  // namespace zr
