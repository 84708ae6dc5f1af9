/*
 * Drives cars into pick-ups in a small scene and checks what is collected, what stays and what
 * moves. The fixture listens to the receivers' shared announcement and keeps the rewards in order,
 * so a test compares the whole list. Some tests let a launched car touch a placed pick-up, others
 * call the receiver directly to see its answer.
 */
#include "platform/drawing/camera.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/pickups/on_crash_coin.h"
#include "race/gameplay/pickups/on_crash_coins_pool.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/gameplay/pickups/power_up_animation_manager.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/gameplay/tests/gameplay_test.h"

namespace zr {

namespace {

class PickupsTest : public GameplayTest {
 protected:
  PickupsTest() {
    // The notification is static, so this one subscription hears the receivers of all cars in the
    // scene.
    PowerUpReceiver::onCollectPowerUp.Add(
        &listener, [this](Participant&, const PowerUpData& data) { collected.push_back(data.reward); });
  }
  static PowerUp& PlacePickup(const std::string& name, const Vec3& position) {
    return *Place("race/pickups/" + name, position).GetInChildren<PowerUp>();
  }

  std::vector<PowerUpReward> collected;
};

TEST_F(PickupsTest, ACoinIsCollectedAgainAndAgain) {
  PowerUp& coin = PlacePickup("coin", {2, 0, 30});
  for (size_t round = 1; round <= 2; ++round) {
    Launch({2, 0, 20}, 30);
    Steps(25);
    // The list is not cleared between the rounds: it must hold one coin after the first and two
    // after the second, which also rules out a coin that counts twice in one pass.
    EXPECT_EQ(collected, std::vector(round, PowerUpReward::Coin));
    EXPECT_TRUE(PowerUp::ActiveInstances().empty());
    // Long enough for the coin to come back, which the second round relies on.
    Steps(130);
    EXPECT_TRUE(coin.IsActiveAndEnabled());
  }
}

TEST_F(PickupsTest, WhoMayTakeWhat) {
  CarController& car = Launch({2, 0, 20}, 30);
  PowerUpReceiver& receiver = *car.GetPowerUpReceiver();
  const PowerUpData nitro{PowerUpReward::Nitro, 1};
  EXPECT_TRUE(receiver.CollectPowerUp(nitro));
  car.AddBoostCharge(10);
  Steps(2);
  EXPECT_FALSE(receiver.CollectPowerUp(nitro));  // a full tank, which is announced all the same
  EXPECT_TRUE(receiver.CollectPowerUp({PowerUpReward::AbilityMines}));
  EXPECT_EQ(car.ServerInput().abilityPickup, static_cast<int>(CarAbilityType::Mines));
  EXPECT_FALSE(receiver.CollectPowerUp({PowerUpReward::Unknown}));
  EXPECT_EQ(log.Take("Use unrecognized powerup: Unknown"), 1);
  car.Player()->isNotPlayable = true;
  // A coin has its own processor, so it is the driver's flag alone that refuses it.
  EXPECT_FALSE(receiver.CollectPowerUp({PowerUpReward::Coin}));
  // Both nitros are in the list, although the second was turned down. The unknown reward and the
  // coin are missing, because CollectPowerUp returned before it announced them.
  EXPECT_EQ(collected,
            (std::vector{PowerUpReward::Nitro, PowerUpReward::Nitro, PowerUpReward::AbilityMines}));
}

TEST_F(PickupsTest, ACarThatJoinsTheRaceIsShieldedAndAnotherShieldReplacesTheTime) {
  // Both cars join in the same way and differ only in the bot flag, which decides about the shield
  // here.
  CarController &human = AddCar({0, 0, 20}), &bot = AddCar({4, 0, 20}, true);
  EXPECT_TRUE(human.Destructible()->IsUndamageable());
  EXPECT_FALSE(bot.Destructible()->IsUndamageable());
  // The new shield's 0.5 is what counts from now on: it is still up after 20 steps and gone after
  // 30.
  human.GetPowerUpReceiver()->CollectPowerUp({PowerUpReward::Shield, 1, 0.5f});
  Steps(20);
  EXPECT_TRUE(human.GetCollidable()->IsShieldActive());
  Steps(10);
  EXPECT_FALSE(human.Destructible()->IsUndamageable());
}

TEST_F(PickupsTest, ASpeedUpZoneStaysAndPushesAlikeAtEveryFrameRate) {
  const PowerUp& zone = PlacePickup("speed_up_zone", {0, 0, 30});
  std::vector<float> gains;
  for (const int framesPerStep : {1, 4}) {
    CarController &pushed = Launch({0, 0, 20}, 30), &other = Launch({4, 0, 20}, 30);
    // The frames get shorter as their number grows: 75 whole steps or 300 quarters, the same time
    // in both rounds.
    for (int i = 0; i < 75 * framesPerStep; ++i) world.Frame(Time::Step() / framesPerStep);
    // The second car starts alike but passes beside the zone, so the difference leaves out what
    // both cars gain or lose anyway.
    gains.push_back(pushed.CurrentSpeedMs() - other.CurrentSpeedMs());
  }
  EXPECT_GT(gains[0], 5);
  EXPECT_NEAR(gains[0], gains[1], 0.3f);
  EXPECT_TRUE(zone.IsActiveAndEnabled());
}

TEST_F(PickupsTest, ACrashCoinBouncesSettlesAndDoesItAgainWhenItIsReused) {
  OnCrashCoinsPool& pool = *OnCrashCoinsPool::Instance();
  for (size_t round = 1; round <= 2; ++round) {
    SceneObject& coin = pool.GetCoin();
    coin.SetPosition({2, 1, 100});
    float highest = 0;
    for (int i = 0; i < 200; ++i) {
      Steps(1);
      highest = std::fmax(highest, coin.Position().y);
    }
    // The coin was let go at a height of 1, so only a bounce can have carried it above 1.2.
    EXPECT_GT(highest, 1.2f);
    EXPECT_FALSE(coin.GetInChildren<PowerUp>()->isDynamic);

    Launch({2, 0, 90}, 30);
    Steps(25);
    EXPECT_EQ(collected.size(), round);
    EXPECT_FALSE(coin.IsActive());
    // Still a single child after the second round: the pool handed out the collected coin again
    // instead of making another.
    EXPECT_EQ(pool.Object().ChildCount(), 1);
  }
}

TEST_F(PickupsTest, OnlyPickupsInViewSpin) {
  PowerUpAnimationManager& spin = SceneObject::Create("spin").Add<PowerUpAnimationManager>();
  spin.AttachCamera(SceneObject::Create("camera").Add<Camera>());
  const PowerUp& seen = PlacePickup("coin", {0, 0, 30});
  // One lies behind the camera, one far ahead and one far to the side. Their rotation must be
  // exactly the initial one, while the coin in view has turned by about 90 degrees.
  const std::vector unseen{&PlacePickup("coin", {0, 0, -5}), &PlacePickup("coin", {0, 0, 120}),
                           &PlacePickup("coin", {80, 0, 30})};
  Steps(25);
  EXPECT_NEAR(Angle(seen.Object().Rotation(), Quat()), 90, 1);
  for (const PowerUp* coin : unseen) EXPECT_EQ(coin->Object().Rotation(), Quat());
}

}  // namespace

}  // namespace zr
