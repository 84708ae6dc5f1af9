/*
 * Drives GameplayDestructible through real damage calls and checks hit points, notifications,
 * network messages, removal times and crash pieces. The fixture launches one car and keeps a
 * reference to its destructible, and the role test launches a fresh victim for each case, since a
 * destroyed car can't be hit again. The delay test uses a bare crate instead of a car, and the
 * last test calls CrashController directly, without damaging the car.
 */
#include <limits>

#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/crash_controller.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/tests/gameplay_test.h"
#include "race/upward/looks/car_paint_colors.h"
#include "race/upward/network/destruction_network.h"

namespace zr {

namespace {

class DestructibleTest : public GameplayTest {
 protected:
  CarController& car = Launch({2, 0, 20}, 20);
  // Initialised from car, so it has to stay declared below it.
  GameplayDestructible& life = *car.Destructible();
};

// Notes the destructions that a program sends to the others.
struct SentDestructions : Living, DestructionNetwork::Absent {
  // Puts itself in place as the destruction network, so both calls below are counted instead of
  // sent; what it doesn't override comes from Absent.
  SentDestructions() { Upward<DestructionNetwork>::Offer(this); }
  void DestructCar(CarController&, Ref<DamageDealer>, DestructReason, const Vec3&, const Vec3&,
                   int) override {
    ++toClients;
  }
  void DestructCarClient(CarController&, Ref<DamageDealer>, DestructReason, const Vec3&,
                         const Vec3&) override {
    ++toServer;
  }
  int toClients = 0, toServer = 0;
};

TEST_F(DestructibleTest, SurvivesHalfAndDiesWithTheReasonOfTheLastHit) {
  std::vector<float> hits;
  int damages = 0;
  life.onHit.Add(&listener,
                 [&](Collidable&, float damage, DamageType, Ref<DamageDealer>) { hits.push_back(damage); });
  life.onGetDamage.Add(&listener, [&](Collidable&) { ++damages; });

  // The shielded hit of 5 still reaches onHit, but with damage 0, and doesn't raise onGetDamage.
  // The hit of 0.5 raises both. The deadly one raises only onGetDamage, because onHit is for hits
  // that are survived: two entries in hits, two in damages.
  life.ActivateShield(true);
  life.DoDamage(5);
  life.ActivateShield(false);
  life.DoDamage(0.5f, {}, DamageType::Trap);
  EXPECT_EQ(life.Hp(), 0.5f);
  life.DoDamage(std::numeric_limits<float>::max(), {}, DamageType::Ability);

  EXPECT_EQ(life.Hp(), 0);
  EXPECT_TRUE(car.IsDestroy());
  EXPECT_EQ(car.Player()->DestructInfo().reason, DestructReason::Ability);
  EXPECT_EQ(hits, (std::vector{0.0f, 0.5f}));
  EXPECT_EQ(damages, 2);
}

TEST_F(DestructibleTest, APredictionAndAHitBehindTheFinishChangeNothingButEliminationDoes) {
  // Made before the race is marked as ended, so it is the prediction flag alone that keeps the hit
  // points at 1 here.
  life.DoDamage(1, {}, DamageType::Collision, nullptr, true);
  car.Player()->isRaceEnded = true;
  life.DoDamage(1, {}, DamageType::Collision);
  EXPECT_EQ(life.Hp(), 1);
  life.DoDamage(1, {}, DamageType::Eliminate);
  EXPECT_FALSE(life.IsAlive());
}

TEST_F(DestructibleTest, TheRoleDecidesWhoDestroysAndWhoIsTold) {
  struct Case {
    bool isServer, initiateByClient, isOneHit;
    bool dies;
    int toClients, toServer;
  };
  // In order: a server destroys and tells the clients; a client leaves a foreign hit to the
  // server; a client's own hit destroys and tells the server; a one-hit car dies on the client
  // without a message.
  for (const Case& c : {Case{true, false, false, true, 1, 0},
                        {false, false, false, false, 0, 0},
                        {false, true, false, true, 0, 1},
                        {false, false, true, true, 0, 0}}) {
    CarController& victim = Launch({2, 0, 200}, 20);
    victim.Destructible()->destructionModifier.isOneHitDestruction = c.isOneHit;
    SentDestructions sent;
    const Role role(c.isServer, !c.isServer);
    victim.Destructible()->DoDamage(1, {}, DamageType::Collision, nullptr, false, c.initiateByClient);
    EXPECT_EQ(victim.IsDestroy(), c.dies);
    EXPECT_EQ(std::pair(sent.toClients, sent.toServer), std::pair(c.toClients, c.toServer));
  }
}

TEST_F(DestructibleTest, TheDelayIsCutShortWhenTheWreckRestsOrIsCrushed) {
  struct Case {
    float removeOnAngularVelocity;
    bool removeInstantly;
    int steps;  // until it is gone, give or take a few
  };
  for (const Case& c : {Case{0, false, 50}, {30, false, 16}, {0, true, 1}}) {
    SceneObject& crate = SceneObject::Create("crate");
    crate.Add<Collidable>();
    GameplayDestructible& destructible = crate.Add<GameplayDestructible>();
    destructible.delayBeforeDestroy = 1;
    destructible.destructionModifier.removeOnAngularVelocity = c.removeOnAngularVelocity;
    destructible.DoDamage(1);
    // Set only after the destruction has begun, so the running wait has to notice the change. The
    // full delay of 1 second is expected to take about 50 steps.
    destructible.destructionModifier.removeInstantly = c.removeInstantly;
    int steps = 0;
    for (; destructible.IsEnabled() && steps < 100; ++steps) Steps(1);
    EXPECT_NEAR(steps, c.steps, 3);
  }
}

TEST_F(DestructibleTest, CrashPiecesGrowWithTheSpeedAndWearTheCarsPaint) {
  struct RedPaint : Living, CarPaintColors {
    Color DoorsColor(const CarController&) const override { return {1, 0, 0}; }
  } paint;
  Upward<CarPaintColors>::Offer(&paint);
  CrashController::Create();
  CrashController::Warmup();
  auto crashAt = [&](float speed) {
    // Takes back the pieces of the previous call, so that each count belongs to one speed.
    CrashController::ResetFragments();
    Contact crash{.relativeVelocity = {0, 0, speed}, .count = 1, .points = {{{{2, 1, 100}, Vec3::Up()}}}};
    CrashController::SpawnFragments(crash, car);
    Steps(1);
    std::vector<Ref<Body>> flying = world.FindAll<Body>();
    // The search finds the car's own body too, which isn't a piece.
    std::erase(flying, car.Physics().Rigidbody());
    return flying;
  };

  EXPECT_TRUE(crashAt(10).empty());
  EXPECT_EQ(crashAt(1e5f).size(), 130u);  // all that the cache has
  const std::vector<Ref<Body>> pieces = crashAt(40);
  EXPECT_GT(pieces.size(), 30u);
  for (const Ref<Body>& piece : pieces) {
    EXPECT_GT(Length(piece->Velocity()), 2);
    const bool isRed = piece->Get<Renderer>()->MaterialAt(0)->GetColor("_Color") == Color{1, 0, 0};
    // Works both ways: a paint chip must be red, and a piece of another kind must not be.
    EXPECT_EQ(isRed, piece->Name() == "Paint chip");
  }
}

}  // namespace

}  // namespace zr
