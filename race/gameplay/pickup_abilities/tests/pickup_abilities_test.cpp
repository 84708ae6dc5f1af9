/*
 * Drives the ability and mine managers through whole simulation steps, with cars launched at set
 * places and speeds on a test track. A test arms an ability in the car's state, lets the steps
 * process it, then reads the outcome from car states or from the list of active mines. The last
 * test replaces the network with a recorder and plays the recorded packets back in the role of a
 * client.
 */
#include <limits>

#include "race/gameplay/pickup_abilities/car_ability_manager.h"
#include "race/gameplay/pickup_abilities/mines_manager.h"
#include "race/gameplay/tests/gameplay_test.h"
#include "race/upward/network/mine_network.h"
#include "schema/types/packets.h"

namespace zr {

namespace {

class PickupAbilitiesTest : public GameplayTest {
 protected:
  // Only fills the state that a press of the button would leave; nothing happens until the next
  // step reads it.
  static void Fire(CarController& car, CarAbilityType type) {
    CarState::Ability& block = car.State().ability;
    block.type = type;
    block.isAvailable = block.applyInput = true;
  }
  static bool IsStruck(const CarController& car) {
    return car.State().ability.effects.lightningTickDuration > 0;
  }

  // A reference into the manager, so what a test writes here is what the abilities use.
  CarAbilityManager::AbilitySettings& settings = CarAbilityManager::Instance()->settings;
  MinesManager& mines = *MinesManager::Instance();
};

// All cars but the traffic drive at 20, so their gaps hold: the player is 30 ahead of the
// attacker, the ghost 38 and the far car 50, which is out of reach.
TEST_F(PickupAbilitiesTest, LightningWarnsThenStrikesAheadButNoMateAndNoGhost) {
  settings.lightning.applyDelay = settings.lightning.effectDuration = 0.2f;
  CarController &player = Launch({0, 0, 50}, 20), &attacker = Launch({0, 0, 20}, 20),
                &mate = Launch({4, 0, 50}, 20);
  CarController &ghost = Launch({0, 0, 58}, 20), &traffic = LaunchTraffic({4, 0, 58}),
                &far = Launch({0, 0, 70}, 20);
  attacker.State().ability.team = mate.State().ability.team = 1;
  int warnings = 0;
  CarAbilityProcessorLightning::onWarning.Add(&listener, [&] { ++warnings; });
  Fire(ghost, CarAbilityType::Ghost);
  Fire(attacker, CarAbilityType::Lighting);

  // Eight steps still lie within the delay of 0.2 s and bring one warning each; by the fourteenth
  // the strike has come, and ten more outlast its effect.
  Steps(8);
  EXPECT_EQ(warnings, 8);
  EXPECT_FALSE(IsStruck(player));
  Steps(6);
  EXPECT_TRUE(IsStruck(player) && player.IsDrifting());
  EXPECT_FALSE(IsStruck(mate) || IsStruck(ghost) || IsStruck(far) || IsStruck(attacker));
  EXPECT_FALSE(IsAlive(traffic));
  EXPECT_FALSE(attacker.State().ability.isActive || attacker.State().ability.isAvailable);
  Steps(10);
  EXPECT_FALSE(IsStruck(player));
}

// The ghost closes in at 40 - 15 = 25 a second, so it needs 15 / 25 = 0.6 s to make up the gap of
// 10 and lead by 5.
TEST_F(PickupAbilitiesTest, AGhostPassesThroughACarUntilItsTimeIsOver) {
  CarController &ghost = Launch({2, 0, 20}, 40), &ahead = Launch({2, 0, 30}, 15);
  Fire(ghost, CarAbilityType::Ghost);
  Steps(75);
  EXPECT_GT(ghost.Object().Position().z, ahead.Object().Position().z + 5);
  Steps(150);
  EXPECT_FALSE(ghost.InGhostMode() || ghost.Physics().CarCollider()->isTrigger);
}

TEST_F(PickupAbilitiesTest, MinesLieInARowAndGoOffOnlyUnderOpponents) {
  settings.mines.minesNumber = 3;
  CarController &mate = Launch({2, 0, 20}, 20), &owner = Launch({2, 0, 40}, 20);
  owner.Player()->team = mate.Player()->team = 1;
  Fire(owner, CarAbilityType::Mines);
  Steps(1);
  EXPECT_EQ(mines.ActiveMines().size(), 1u);
  // The only mine belongs to the mate's own team, so for the mate there is none.
  EXPECT_EQ(mines.DistanceToClosestSqr(mate), std::numeric_limits<float>::max());
  Steps(150);
  EXPECT_EQ(mines.ActiveMines().size(), 3u);

  const CarController& opponent = Launch({2, 0, 20}, 20);
  // The first mine fell near the owner's start at 40 and this car starts at 20; the square root is
  // needed because the method returns the square.
  EXPECT_NEAR(std::sqrt(mines.DistanceToClosestSqr(opponent)), 20, 1);
  Steps(150);
  EXPECT_TRUE(mines.ActiveMines().empty());
}

// The mine has to outlive its owner's car: that is destroyed before the traffic, 10 behind, gets
// there.
TEST_F(PickupAbilitiesTest, AMineWhoseOwnerHasNoCarStillDestroysTraffic) {
  CarController &owner = Launch({0, 0, 30}, 20), &traffic = LaunchTraffic({0, 0, 20});
  mines.SpawnMine(owner);
  DestroyNow(Ref(owner.Object()));
  Steps(30);
  EXPECT_FALSE(IsAlive(traffic));
  EXPECT_TRUE(mines.ActiveMines().empty());
}

TEST_F(PickupAbilitiesTest, AClientShowsTheMinesOfTheServerAndMakesNone) {
  struct Wire : Living, MineNetwork {
    std::optional<int> ServerIdOf(const CarController&) const override { return 7; }
    Ref<Participant> ParticipantByServerId(int id) const override { return id == 7 ? player : nullptr; }
    void SendToAllClients(const schema::UPacketSpawnMine& packet) override { spawn = packet; }
    void SendToAllClients(const schema::UPacketDespawnMine& packet) override { despawn = packet; }
    Ref<Participant> player;
    schema::UPacketSpawnMine spawn;
    schema::UPacketDespawnMine despawn;
  } wire;
  Upward<MineNetwork>::Offer(&wire);
  const CarController& car = Launch({2, 0, 30}, 20);
  // The spawn packet names its owner by server id 7, which the client's lookup turns back into
  // this participant.
  wire.player = car.Player();
  const Role role(true, false);
  mines.SpawnMine(car);
  const Vec3 place = mines.ActiveMines().at(0)->Object().Position();
  mines.DestroyMine(0);

  Role::Set(false, true);
  mines.SpawnMine(car);
  mines.ProcessSpawnMinePacket(wire.spawn);
  // One mine, not two: the client's own SpawnMine made none and the packet made one.
  ASSERT_EQ(mines.ActiveMines().size(), 1u);
  EXPECT_EQ(mines.ActiveMines()[0]->Object().Position(), place);
  EXPECT_LT(Angle(mines.ActiveMines()[0]->Object().Rotation(), Quat()), 0.2f);
  mines.ProcessDespawnMinePacket(wire.despawn);
  EXPECT_TRUE(mines.ActiveMines().empty());
  mines.ProcessSpawnMinePacket({.playerId = 3});
  EXPECT_EQ(log.Take("Player not found!"), 1);
}

}  // namespace

}  // namespace zr
