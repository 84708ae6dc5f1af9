/*
 * Runs computer drivers through whole races, through the choosing and planning of their states,
 * and through single decisions such as collecting, aiming for a gate, passing or ramming. The
 * whole races step a BotRace and judge its lap statistics, while the CarTest cases place cars by
 * hand and compare exact weights, ticks or steering values. The network role, the tick counters
 * and the shared random generator are global, so tests set them before they step anything. For a
 * single state the weight is estimated first, because that is where it picks the target it later
 * steers by.
 */
#include "foundation/scenes/race_role.h"
#include "platform/maths/random.h"
#include "race/car/ai/follow_player_speed_controller.h"
#include "race/car/ai/opponent_parameters_controller.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/net/u_network.h"
#include "race/session/gates/gate_score.h"
#include "race/tests/bot_race.h"
#include "race/tests/car_fixture.h"
#include "race/upward/bot_inputs.h"
#include "schema/enumerations/achievements.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {
namespace {

// A race server for the length of a test.
struct ServerRole {
  // The role flags are global, hence the destructor: a test that left them set would turn the
  // tests after it into server tests.
  ServerRole() {
    RaceRole::Current().isServer = RaceRole::Current().isConnected = true;
    UNetwork::Ticks().startGameTick = 1;
  }
  ~ServerRole() { RaceRole::Current().isServer = RaceRole::Current().isConnected = false; }
};

// Steps 50 times for each second, so the four bots have 70 seconds in which to finish two laps or
// more.
TEST(Bots, RaceOnARaceServerByInputsPlannedAhead) {
  Random::Shared() = Random(1);
  BotRace race(4);
  // Declared after the race, so the role is taken up once the race has been built and is dropped
  // before the race is torn down.
  ServerRole server;
  for (int i = 0; i < 50 * 70; ++i) race.Step();
  race.Print();
  for (const auto& bot : race.bots) EXPECT_GE(bot->lapTimes.size(), 2u);
}

TEST(Bots, RaceAndTheBetterOnesWin) {
  Random::Shared() = Random(1);  // the same race each time
  BotRace race(8);
  for (int i = 0; i < 50 * 100; ++i) race.Step();
  race.Print();
  float best[2] = {0, 0};  // mean lap of each team, seconds
  int dirtLaps = 0, laps = 0, jumps = 0;
  for (const auto& bot : race.bots) {
    // ASSERT leaves the test at once, so the team means below are not worked out from a bot that
    // has hardly driven.
    ASSERT_GE(bot->lapTimes.size(), 3u);
    EXPECT_EQ(bot->stepsOffRoad, 0);
    // Eight bots make two teams of four, so a quarter of each bot's lap time adds up to the mean
    // of its team. Teams have to be numbered 1 and 2, or the index leaves the array.
    best[bot->driver.team - 1] += bot->LapTime() / 4;
    dirtLaps += bot->dirtLaps;
    laps += static_cast<int>(bot->lapTimes.size());
    jumps += bot->jumps;
  }
  // These are times, so the smaller one wins: team 1 has to be the quicker.
  EXPECT_LT(best[0], best[1]);
  EXPECT_GT(dirtLaps, 0);
  // Together with the check above: some laps go over dirt, but not all of them, so the bots do
  // choose between ways.
  EXPECT_LT(dirtLaps, laps);
  EXPECT_GT(jumps, 0);
}

// Wants control as much as it is told.
class PlainState : public UtilityAIState {
 public:
  PlainState(CarController& car, const UtilityStateSettings& settings, UtilityAIType type, float weight,
             bool isBusy)
      : UtilityAIState(car, settings, type, 1), weight(weight), _isBusy(isBusy) {}
  bool IsBusy() const override { return _isBusy; }
  // Counts the calls, which lets a test tell whether the processor asked this state or left it
  // alone.
  float EstimateWeight() override {
    ++estimates;
    return weight;
  }
  void Process() override {}
  // Writes the offset into the steering, so that a test can read back from the input in force how
  // many ticks ahead it was planned. The cast holds for offsets up to 127.
  void ProcessNetwork(CarClientInput& input, int frameOffset) override {
    input.strafeValue = static_cast<int8_t>(frameOffset);
    input.onSwipeDown = isDrifting;
  }

  float weight;
  bool isDrifting = false;  // online
  int estimates = 0;

 private:
  bool _isBusy;
};

// Drift gets control first. Raising Race to 1 changes nothing ten steps later, and Drift's single
// estimate shows that it was not even asked again. After another 60 steps the hold has run out and
// the heavier Race takes over.
TEST_F(CarTest, TheHeaviestStateKeepsControlWhileItIsBusy) {
  CarController& car = AddCar({2, 0, 20}, true);
  const UtilityStateSettings settings{true, 1};
  UtilityAIStateProcessor processor(car);
  processor.Process();  // nothing to do
  auto add = [&](UtilityAIType type, float weight, bool isBusy) {
    auto state = std::make_unique<PlainState>(car, settings, type, weight, isBusy);
    // Taken before the move, as the processor owns the state from then on. The returned pointer is
    // good only while the processor keeps that state.
    PlainState& added = *state;
    processor.Add(std::move(state));
    return &added;
  };
  PlainState* race = add(UtilityAIType::Race, 0.5f, true);
  PlainState* drift = add(UtilityAIType::Drift, 0.5f, true);
  processor.Process();
  EXPECT_EQ(processor.CurrentState(), UtilityAIType::Drift);  // of equal weights the later one's counts
  race->weight = 1;
  Steps(10);
  processor.Process();
  EXPECT_EQ(processor.CurrentState(), UtilityAIType::Drift);
  EXPECT_EQ(drift->estimates, 1);
  Steps(60);
  processor.Process();
  EXPECT_EQ(processor.CurrentState(), UtilityAIType::Race);

  PlainState* idle = add(UtilityAIType::Race, 1, false);  // replaces the first one
  // A state that isn't busy is not held on to: three calls with no step between them bring three
  // estimates.
  for (int i = 0; i < 3; ++i) processor.Process();
  EXPECT_EQ(idle->estimates, 3);
}

// Receives the inputs that the processor sends and keeps just their ticks, in the order of
// sending.
struct SentInputs : Living, BotInputs {
  void Send(CarController&, const CarClientInput& input) override { ticks.push_back(input.tick); }
  std::vector<int> ticks;
};

TEST_F(CarTest, ARaceServerPlansItsBotsInputsAhead) {
  CarController& car = AddCar({2, 0, 20}, true);
  SentInputs sent;
  Upward<BotInputs>::Offer(&sent);
  const UtilityStateSettings settings{true, 100};
  UtilityAIStateProcessor processor(car);
  auto state = std::make_unique<PlainState>(car, settings, UtilityAIType::Race, 1.0f, true);
  // Refers into the state itself, which stays where it is when the unique_ptr is moved, so the
  // test can still switch it later.
  bool& isDrifting = state->isDrifting;
  processor.Add(std::move(state));
  size_t planned = 0;
  UtilityAIStateProcessor::onUpdateInputList.Add(
      &sent, [&](CarController&, const auto& plan) { planned = plan.size(); });
  ServerRole server;
  UNetwork::Ticks().fixedTicks = 100;
  // Turns a server tick into the fixed tick count that yields it. If the server tick were 99 at
  // 100 fixed ticks, the offset would be 1 and plan(100) would set 101.
  const int offset = 100 - UNetwork::ServerTick();
  auto plan = [&](int tick) {
    UNetwork::Ticks().fixedTicks = tick + offset;
    // Cleared before processing, so that the result holds only what this one call sent.
    sent.ticks.clear();
    processor.Process();
    return sent.ticks;
  };
  // Inputs lie 4 ticks apart. The first call fills the plan up to 24 ticks ahead; later calls add
  // one input at a time. At 101 comes 128, at 102 nothing, and 132 follows at 103, when it is 29
  // ticks ahead.
  EXPECT_EQ(plan(100), (std::vector<int>{104, 108, 112, 116, 120, 124}));
  EXPECT_EQ(planned, 7u);  // with the one in force
  EXPECT_EQ(plan(101), std::vector<int>{128});
  EXPECT_EQ(plan(102), std::vector<int>{});
  EXPECT_EQ(car.ClientInput().strafeValue, 0);
  EXPECT_EQ(plan(103), std::vector<int>{132});
  plan(105);
  EXPECT_EQ(car.ClientInput().strafeValue, 4);  // the one for tick 104, planned 4 ticks ahead
  plan(108);
  // The input for tick 108 dates from the first call at 100, so it carries an offset of 8. Later
  // calls have not planned it anew.
  EXPECT_EQ(car.ClientInput().strafeValue, 8);

  // The flag is set only while the input for tick 140 is planned, and is off again for 144. So the
  // drift is in force from 140 to 143.
  isDrifting = true;
  EXPECT_EQ(plan(111), std::vector<int>{140});
  isDrifting = false;
  EXPECT_EQ(plan(115), std::vector<int>{144});
  auto driftAt = [&](int tick) {
    plan(tick);
    return std::pair(car.ClientInput().onSwipeDown, car.ClientInput().onRelease);
  };
  // PlainState does not set onRelease, so the release at 144 comes from the processor, which
  // notices that the swipe has ended. It lasts one tick and is gone at 145.
  EXPECT_EQ(driftAt(143), std::pair(true, false));
  EXPECT_EQ(driftAt(144), std::pair(false, true));  // or it would last until it fails
  EXPECT_EQ(driftAt(145), std::pair(false, false));
}

TEST_F(CarTest, BotsGetTheirKindInProportion) {
  SceneObject::Create("ai").Add<CarAIManager>().Init();
  auto racer = std::make_shared<CarAISettings>(), fighter = std::make_shared<CarAISettings>();
  const std::vector<CarAIShare> kinds{{racer, 1}, {fighter, 6}};  // of seven opponents
  std::vector<CarController*> cars;
  for (int i = 0; i < 7; ++i) {
    cars.push_back(&AddCar({2, 0, 20 + 10.0f * static_cast<float>(i)}, true));
    const Ref<CarAI> ai = CarAIManager::TryAddAI(*cars.back());
    // Asking again for the same car gives back the AI it already has.
    EXPECT_EQ(CarAIManager::TryAddAI(*cars.back()), ai);
    for (int life = 0; life < 3; ++life) ai->Init(kinds, RaceType::Vantor);  // respawns take no further place
  }
  // The pointer is held twice to begin with, by the local variable and by the list of kinds. Each
  // bot of that kind adds one, so the count tells how many bots got it.
  EXPECT_EQ(racer.use_count(), 2 + 1);  // one bot
  EXPECT_EQ(fighter.use_count(), 2 + 6);
  for (CarController* car : cars) CarAIManager::ReleaseAI(*car);
  EXPECT_EQ(racer.use_count(), 2);
  EXPECT_FALSE(CarAIManager::HaveAI(*cars.front()));
  EXPECT_THROW(CarAIManager::TryAddAI(*cars.front())->Init(kinds, RaceType::Twinstack), std::logic_error);
}

// An index is the place in the asset's own list, counted from 0, and -1 means that the name is
// unknown. Reordering the asset's kinds therefore changes the result.
TEST(CarAIAsset, NamesItsKinds) {
  World world;
  const auto kinds = Resources::Load<CarAIAsset>("settings/ai/opponents");
  EXPECT_EQ(kinds->ListOfNames(), (std::vector<std::string>{"racer", "fighter"}));
  EXPECT_EQ(kinds->GetAIIndexByName("fighter"), 1);
  EXPECT_EQ(kinds->GetAIIndexByName("dreamer"), -1);
}

TEST(FollowPlayer, WorksOutAnAcceleration) {
  const FollowPlayerSpeedControllerV2::PidSettings settings;
  FollowPlayerSpeedControllerV2::PidController controller{{}, 28};
  EXPECT_EQ(controller.Process(settings, 30, 100, 0.02f), 5);  // 31.5, held at the limit
  // The sum grows by error times step, 30 * 0.02 = 0.6, even though the output was held at its
  // limit.
  EXPECT_NEAR(controller.sum, 0.6f, 1e-5f);
  // Adding up further would give 0.6 + 10 * 0.02 = 0.8, but this close the sum is dropped instead.
  controller.Process(settings, 10, 100, 0.02f);
  EXPECT_EQ(controller.sum, 0);  // near enough and at speed
}

// Writes a settings pointer into the controller by the field's described name. T must be exactly
// the type that the field points to, as the cast checks nothing, and the name must exist, as the
// result of Find is used at once.
template <class T>
void Set(OpponentParametersController& controller, std::string_view field, std::shared_ptr<T> settings) {
  const size_t offset = TypeOf<OpponentParametersController>().Find(field)->offset;
  *reinterpret_cast<std::shared_ptr<T>*>(reinterpret_cast<std::byte*>(&controller) + offset) = settings;
}

TEST_F(CarTest, OpponentsAreBalancedByTheirStanding) {
  CarController &car = AddCar({2, 0, 20}, true), &wrecked = AddCar({2, 0, 40}, true);
  SceneObject& object = SceneObject::Create("balancing");
  auto settings = std::make_shared<OpponentParametersControllerSettings>();
  // Entry i gives i percent for the place and up to 3 percent for time. Standings count from 1, so
  // standing 5 reads entry 4 and yields 1.04.
  for (int place = 0; place < 8; ++place) settings->settings.push_back({static_cast<float>(place), 3});
  auto& controller = object.Add<OpponentParametersController>();
  Set(controller, "settings", settings);
  controller.Init();

  const CarParametersMutator& mutator = car.ParametersMutator();
  // Lets a little over one second pass, 51 steps at 50 to the second, so that each call sees the
  // next change of the bonus.
  auto second = [&](int standing) {
    car.Player()->positionOnFinish = standing;
    Steps(51);
    return mutator.desiredValue;
  };
  EXPECT_EQ(second(5), 1);  // not in the first seconds
  session.SetRaceTime(6);
  CarController::onCompleteInitialization.SafetyInvoke(wrecked);  // comes back just then
  EXPECT_FLOAT_EQ(second(5), 1.04f);                              // by its place
  EXPECT_FLOAT_EQ(second(4), 1.05f);  // 3 % for its place, and 2 % in each second since it moved up ...
  EXPECT_FLOAT_EQ(second(4), 1.06f);  // ... up to 3 %
  EXPECT_FLOAT_EQ(second(4), 1.06f);
}

TEST_F(CarTest, ARaceServerBalancesItsOpponentsByATableOfItsOwn) {
  session.SetRaceTime(6);
  CarController& car = AddCar({2, 0, 20}, true);
  car.Player()->positionOnFinish = 1;
  for (const bool onServer : {false, true}) {
    auto& controller = SceneObject::Create("balancing").Add<OpponentParametersController>();
    for (const auto& [field, percent] : {std::pair{"settings", 1.0f}, {"settingsNetwork", 5.0f}}) {
      auto settings = std::make_shared<OpponentParametersControllerSettings>();
      settings->settings = {{percent, 0}};
      Set(controller, field, settings);
    }
    {
      // The role lasts only for Init and is gone before the steps below. The table is therefore
      // chosen in Init and kept afterwards.
      const std::optional<ServerRole> role =
          onServer ? std::optional<ServerRole>(std::in_place) : std::nullopt;
      controller.Init();
    }
    Steps(51);
    EXPECT_FLOAT_EQ(car.ParametersMutator().desiredValue, onServer ? 1.05f : 1.01f);
    // Removed before the next round, or two controllers would be balancing the same car.
    DestroyNow(Ref<Component>(controller));
  }
}

// A campaign race that names its balancing.
struct CampaignSprings : Living, RaceSprings {
  // The relative places and their bonuses go in pairs: one place ahead of the player gives 3
  // percent, two places give 4. The time bonus then moves by 2 percent a second down to -4, which
  // takes 4 percent back to nothing within two seconds.
  CampaignSprings() {
    spring->id = "close";
    spring->isRelative = true;
    spring->position = {-1, 0, 1, 2};
    spring->positionBonus = {1, 2, 3, 4};
    spring->maxTimeBonus = {-4, -4, -4, -4};
    spring->timeBonusPerSecond = 2;
    auto& config = SceneObject::Create("config").Add<RemotePrefabsManager>();
    config.Init();
    auto prefabs = std::make_shared<schema::Prefabs>();
    prefabs->spring = {spring};
    config.SetClientConfig({.prefabs = prefabs, .lastPersisted = 1});
    RaceEndController::SetMode(schema::TRaceMode::Campaign);
    Upward<RaceSprings>::Offer(this);
  }
  // The first name has to match the id given to the spring in the constructor, as that links this
  // choice to the settings in the prefabs.
  Choice CurrentSpring() const override { return {"close", "Campaign", "Harbour"}; }
  std::shared_ptr<schema::RaceSpringSettings> spring = std::make_shared<schema::RaceSpringSettings>();
};

TEST_F(CarTest, ARacesOwnBalancingCountsFromThePlayer) {
  session.SetRaceTime(6);
  CampaignSprings springs;
  AddCar({2, 0, 60}).Player()->positionOnFinish = 4;  // the player
  CarController& car = AddCar({2, 0, 20}, true);
  auto& controller = SceneObject::Create("balancing").Add<OpponentParametersController>();
  Set(controller, "settings", std::make_shared<OpponentParametersControllerSettings>());
  auto defaults = std::make_shared<OpponentParametersControllerSettingsRelative>();
  defaults->timeBonusMax = Curve::Constant(-1);  // gives the direction
  Set(controller, "settingsRelative", defaults);
  controller.Init();

  auto second = [&](int standing) {
    car.Player()->positionOnFinish = standing;
    Steps(51);
    return car.State().parametersMutator.desiredValue;
  };
  EXPECT_FLOAT_EQ(second(3), 1.03f);  // one place ahead; the time bonus has yet to start
  EXPECT_FLOAT_EQ(second(2), 1.02f);  // 4 % for two places, less 2 % in each second
  EXPECT_FLOAT_EQ(second(2), 1.00f);
  EXPECT_FLOAT_EQ(second(2), 1.00f);
}

// The bot makes no mistakes, so that its decisions can be told.
class BotStateTest : public CarTest {
 protected:
  BotStateTest() { session.SetRaceTime(10); }

  // What the state makes of the steering once it is asked.
  int SteeringOf(UtilityAIState& state) {
    // A state decides only when its period is due and otherwise repeats its cached input. Two
    // calls more than the period make sure that it decides, and clearing the input before each
    // call means that the result comes from the last one.
    for (int i = 0; i <= state.ProcessingPeriod() + 1; ++i) {
      bot.ClientInput().Clear();
      state.Process();
    }
    return bot.ClientInput().strafeValue;
  }
  template <class T>
  T& Place(const Vec3& position) {
    SceneObject& object = SceneObject::Create("thing");
    // Switched off until the caller has filled in its data or added a collider. The caller has to
    // switch it on.
    object.SetActive(false);
    object.SetPosition(position);
    T& thing = object.Add<T>();
    return thing;
  }

  CarController& bot = AddCar({2, 0.4f, 20}, true);
};

TEST_F(BotStateTest, CollectsWhatItKnowsTheWorthOf) {
  UtilityAIStateCollect::Settings settings;
  settings.weightOverDistance = settings.weightOverAngle = Curve::Constant(1);
  settings.weightOverItemType = {
      {PowerUpReward::Coin, 0.5f}, {PowerUpReward::Nitro, 0.8f}, {PowerUpReward::Shield, 0}};
  UtilityAIStateCollect state(bot, settings);
  auto place = [&](const Vec3& position, PowerUpReward reward) {
    PowerUp& powerUp = Place<PowerUp>(position);
    powerUp.data.reward = reward;
    powerUp.Object().SetActive(true);
  };
  place({2, 0.4f, 30}, PowerUpReward::Shield);
  place({2, 0.4f, 30}, PowerUpReward::AbilityGhost);  // not listed
  place({2, 0.4f, 90}, PowerUpReward::Nitro);         // too far away
  EXPECT_EQ(state.EstimateWeight(), 0);
  EXPECT_FALSE(state.IsBusy());
  // The coin and the nitro lie equally far ahead and 3 m to either side of the bot, and both
  // curves are constant, so only the worth of the item decides: 0.8 beats 0.5.
  place({-1, 0.4f, 40}, PowerUpReward::Coin);
  place({5, 0.4f, 40}, PowerUpReward::Nitro);
  EXPECT_EQ(state.EstimateWeight(), 0.8f);
  // That is 3 * 0.5 * 0.25 = 0.375, or 37 in hundredths with the rest cut off.
  EXPECT_EQ(SteeringOf(state), 37);  // half the 3 m to the side, at a quarter of full strength
}

TEST_F(BotStateTest, AimsForTheLaneOfAGate) {
  UtilityAIStateGate::Settings settings;
  settings.weightOverDistanceNormalized = Curve::Linear(0, 1, 1, 0);
  UtilityAIStateGate state(bot, settings);
  EXPECT_EQ(state.EstimateWeight(), 0);
  Place<CarSpawnPoint>({2, 0, 10}).Object().SetActive(true);
  session.spawner.PrepareSpawnPoints();
  SceneObject& gatePlace = SceneObject::Create("gate");
  gatePlace.SetPosition({0, 0.4f, 45});
  Copy(Resources::LoadTemplate("track/gates/gate"), gatePlace);
  Race::onSwitchStateToOn.SafetyInvoke();
  // The gate is 25 m ahead and the curve falls from 1 to 0 in a straight line, so a weight of 0.5
  // puts it halfway along the range.
  EXPECT_NEAR(state.EstimateWeight(), 0.5f, 0.01f);
  state.Process();
  EXPECT_TRUE(bot.ServerInput().physics.setFLaneGoalDesired);
  // The goal is a place across the road, not a steering value: the gate stands at 0 while the bot
  // drives at 2.
  EXPECT_EQ(bot.ServerInput().physics.fLaneGoalDesired, 0);
  ServerRole server;
  EXPECT_NEAR(state.EstimateWeight(), 0.5f, 0.01f);  // by the distance along the road
}

TEST_F(BotStateTest, SteersRoundObstacles) {
  UtilityAIStateObstacle::Settings settings;
  settings.weightOverDistanceNormalized = Curve::Constant(1);
  settings.weightMaxOverType = {{UtilityAiObstacle::ObstacleType::Obstalce, 0.7f}};
  UtilityAIStateObstacle state(bot, settings);
  UtilityAiObstacle& obstacle = Place<UtilityAiObstacle>({1.5f, 0.4f, 45});
  obstacle.Object().Add<BoxCollider>();
  obstacle.Object().SetActive(true);
  EXPECT_EQ(state.EstimateWeight(), 0.7f);
  EXPECT_GT(SteeringOf(state), 50);  // it stands to the left
  // The object stays active, so this shows that an obstacle counts only by an enabled collider.
  obstacle.Object().Get<BoxCollider>()->SetEnabled(false);
  EXPECT_EQ(state.EstimateWeight(), 0);
}

TEST_F(BotStateTest, OvertakesBlocksAndRamsOthers) {
  UtilityAIStateOvertake::Settings overtaking;
  overtaking.speedFactorOverDeltaSpeedKmh = overtaking.distanceFactorOverDistanceNormalized =
      Curve::Constant(0.5f);
  UtilityAIStateBlock::Settings blocking;
  blocking.distanceFactorOverDistanceNormalized = Curve::Constant(0.6f);
  const UtilityAIStateAttack::Settings attacking;
  UtilityAIStateOvertake overtake(bot, overtaking);
  UtilityAIStateBlock block(bot, blocking);
  UtilityAIStateAttack attack(bot, attacking);
  CarController& other = AddCar({3, 0.4f, 32}, true);
  bot.State().physics.forwardSpeed = 40;
  other.State().physics.forwardSpeed = 30;

  // Both curves give 0.5 and the road factor is 1, hence 0.5 * 0.5 * 1.
  EXPECT_EQ(overtake.EstimateWeight(), 0.25f);
  EXPECT_LT(SteeringOf(overtake), 0);  // on the side where the other one isn't
  EXPECT_EQ(block.EstimateWeight(), 0);
  EXPECT_EQ(attack.EstimateWeight(), 0);  // calm in the first seconds, and without nitro
  other.Player()->isNotPlayable = true;
  EXPECT_EQ(overtake.EstimateWeight(), 0);
  EXPECT_EQ(attack.EstimateWeight(), 1);  // ambient cars may be rammed at any time
  EXPECT_GT(SteeringOf(attack), 0);

  other.Player()->isNotPlayable = false;
  other.Object().SetPosition({3, 0.4f, 10});  // now behind, and faster
  other.State().physics.forwardSpeed = 50;
  EXPECT_EQ(overtake.EstimateWeight(), 0);
  // The other car is about 10 m behind and 10 m/s faster, so it arrives in 1 s, while moving 1 m
  // over takes 0.5 s. There is time enough, closeness is 1, and only the distance factor of 0.6
  // remains.
  EXPECT_EQ(block.EstimateWeight(), 0.6f);
  EXPECT_GT(SteeringOf(block), 0);
  other.Object().SetActive(false);  // back in the pool
  // An inactive car no longer counts as alive, so the state lets go of its target and has nothing
  // to steer by.
  EXPECT_EQ(SteeringOf(block), 0);
  EXPECT_FALSE(block.IsBusy());
}

}  // namespace
}  // namespace zr
