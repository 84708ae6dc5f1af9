/*
 * Checks the collections against the server: that claims pay once, that their bonuses reach a
 * race, and that the server's rules give the same sums as the game. FillGarage opens something of
 * every kind, Claims lists one claim for each, and ExpectEachClaimPaidOnce compares the totals
 * afterwards. The claim tests differ in what happens around a claim: a rebuild, a repetition or a
 * dropped connection. The others write the profile or the configuration directly, or give cars,
 * and look at what the collections make of it.
 */
#include "schema/types/collections.h"
#include "meta/bonuses/bonus_lists.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/collections/collections_manager.h"
#include "meta/modes/tests/progression_test.h"
#include "race/car/state/car_persistent_state.h"
#include "schema/types/achievements.h"
#include "schema/types/cars_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/car_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/rules/claimed_bonuses.h"

namespace zr {
namespace {

using schema::CarBaseId;
using schema::CarModel;

// The claims go through the collections' public methods, as a player's would, and are judged by
// points, gears and bonuses. A double payment therefore shows as a sum that is too high.
struct CollectionsTest : ProgressionTest {
  static CollectionsManager& Collections() { return CollectionsManager::Instance(); }
  static std::vector<float> Bonuses() {
    return BonusManager::Instance().GetBonusValues(CarModel::Slugward, SceneName::NY_BIG);
  }

  // Leaves one thing of every kind to be claimed.
  void FillGarage() {
    Give({"Slugward_V01", "Whiskdash_V01", "Gear#9000", "MuscleBasic#90"});
    // Four level-ups are sent without waiting in between; AwaitServer then waits for them
    // together. They bypass the game's own upgrade code, so the collections are told by hand.
    for (int level = 1; level < 5; level++) server::LevelUpCar({.carId = Profile::defaultCarBaseId});
    AwaitServer();
    Collections().OnCarLevelUpgrade(CarModel::Slugward);
  }
  static std::vector<std::function<void(ClaimCallbacks)>> Claims() {
    // The collector level stands last because the claims before it bring the points that open it.
    // The lambdas fetch the manager anew on each call, so they hold no item that a rebuild
    // replaces.
    return {[](ClaimCallbacks then) { Collections().Cars().ClaimCar(CarModel::Slugward, then); },
            [](ClaimCallbacks then) { Collections().Skins().ClaimCar(CarBaseId::Slugward_V01, then); },
            [](ClaimCallbacks then) { Collections().Upgrades().ClaimLevel(0, then); },
            [](ClaimCallbacks then) { Collections().Achievements().Claim("upgrades", then); },
            [](ClaimCallbacks then) { Collections().CollectorLevels().ClaimNextLevel(then); }};
  }
  // By content/prefabs/collections.json.
  static void ExpectEachClaimPaidOnce(int gearsBefore) {
    const BonusManager& bonuses = BonusManager::Instance();
    // Car, skin, set and achievement bring points, 45 in all; claiming the collector level itself
    // adds none.
    EXPECT_EQ(Collections().CollectorLevels().CollectorPoints(), 20 + 10 + 10 + 5);
    EXPECT_EQ(Collections().CollectorLevels().CollectorLevel(), 2);
    EXPECT_EQ(Profile::Gears(), gearsBefore + 200 + 500);
    // Two bonuses of one kind add up, so one paid twice would give 1.5 and not 1.
    EXPECT_EQ(bonuses.GetBonus("TopSpeed"), 0.5f + 0.5f);
    EXPECT_EQ(bonuses.GetBonus(CarModel::Slugward, "LaunchAcceleration"), 2);
    // A bonus for one model must not leak to another that the player also owns.
    EXPECT_EQ(bonuses.GetBonus(CarModel::Whiskdash, "LaunchAcceleration"), 0);
    EXPECT_EQ(bonuses.GetBonus(CarModel::Boxbolter, "Acceleration"), 0.05f);
  }
};

TEST_F(CollectionsTest, ClaimsPayOnceSurviveARebuildAndReachTheCarInTheRace) {
  FillGarage();
  const int gears = Profile::Gears();
  const CollectionsNotificationInfo waiting = Collections().NotificationInfo();
  // Shows before the first claim that each of these four kinds really has something waiting;
  // otherwise a claim could do nothing unnoticed.
  EXPECT_EQ(std::tuple(waiting.cars, waiting.skins, waiting.upgrades, waiting.achievements),
            std::tuple(2, 2, 1, 6));

  int accepted = 0, completed = 0;
  for (const auto& claim : Claims()) {
    // onSuccess and onComplete are counted apart, so a claim that ends without being accepted
    // would show as a difference between the two.
    claim({.onSuccess = [&] { accepted++; }, .onComplete = [&] { completed++; }});
    // A rebuild may come between the new profile and the reply's handler.
    const auto token = Profile::onProfileUpdate.Add(&Collections(), [] { Collections().Init(); });
    // The wait must end inside the loop's step, while the rebuilding handler is still subscribed.
    // It is removed afterwards, so the next claim meets one rebuild for a profile update and not
    // two.
    AwaitServer();
    Profile::onProfileUpdate.Remove(token);
  }
  EXPECT_EQ(std::pair(accepted, completed), std::pair(5, 5));
  ExpectEachClaimPaidOnce(gears);
  EXPECT_EQ(std::ranges::count(CollectionsUtils::GetBonusesByCar(CarBaseId::Slugward_V01), true,
                               &BonusItem::isClaimed),
            4);

  CampaignManager::Instance()->StartRace(CampaignManager::Instance()->GetActiveRaceById("race_1_1"));
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  EXPECT_EQ(PlayerContext::Car()->PersistentState().bonuses.topSpeed, 1);
  // The race holds the launch bonus of 2 as the factor 1.02, while the top speed is the plain sum
  // of 0.5 and 0.5.
  EXPECT_FLOAT_EQ(PlayerContext::Car()->PersistentState().bonuses.launchAcceleration, 1.02f);
}

TEST_F(CollectionsTest, TheServersWorkOutTheSameBonusesAsTheGame) {
  FillGarage();
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  // The claims are written straight into the local profile, without any call to the server.
  // Nothing changes in the collections until Init reads them.
  schema::TCollectionProgress& claims = Profile::Server().collectionProgress.Edit();
  claims.claimedCars = {CarModel::Slugward, CarModel::Whiskdash};
  claims.claimedCarSkins = {CarBaseId::Slugward_V01};
  claims.collectorData.Edit().level = 4;
  // A set level of 3 means two claimed entries, since level 1 comes with the first car and has
  // none.
  claims.upgradesCollectionProgress.Edit()[*prefabs.upgradesCollection[0]->id] = 3;
  for (const auto& achievement : prefabs.achievementsCollection)
    claims.achievementStates.Edit().push_back(std::make_shared<schema::AchievementStateItem>(
        schema::AchievementStateItem{.id = achievement->id, .lastClaimedStage = 0}));
  Collections().Init();

  const BonusManager& own = BonusManager::Instance();
  // Keeps the comparison below from passing merely because both sides are zero.
  EXPECT_GT(own.GetOverallBonusCarRankGain(CarModel::Slugward), 0);
  for (const auto& car : prefabs.carsCollection) {
    const std::vector<ClaimedBonus> bonuses = ClaimedBonusesFor(prefabs, claims, car->carModel);
    EXPECT_EQ(BonusRankGain(prefabs, bonuses), own.GetOverallBonusCarRankGain(*car->carModel));
    // Two scenes are compared because a bonus is asked for by car and scene.
    for (const SceneName scene : {SceneName::NY_BIG, SceneName::TOKYO})
      for (const auto& bonus : prefabs.collectionBonuses)
        EXPECT_FLOAT_EQ(SumOfBonus(prefabs, bonuses, *bonus->id, GetName(scene)),
                        own.GetBonus(car->carModel, scene, *bonus->id));
  }
}

TEST_F(CollectionsTest, ASkinDoesNotOpenTheClaimOfACarThatThePlayerLacks) {
  // The order matters, as the cars add up: with Gillrider_V01 given first, the case without it
  // could no longer be seen.
  for (const auto& [car, isClaimable] :
       {std::pair("Gillrider_V02", false), std::pair("Gillrider_V01", true)}) {
    Give({car});
    EXPECT_EQ(Collections().Cars().CanCarBeClaimed(CarModel::Gillrider), isClaimable) << car;
  }
}

TEST_F(CollectionsTest, ClaimsPayOnceWithoutARebuild) {
  FillGarage();
  const int gears = Profile::Gears();
  for (const auto& claim : Claims()) {
    claim({});
    AwaitServer();
    // The first claim is settled by now, so this one either finds nothing open or takes the next
    // thing; the totals allow for neither a second payment nor a further claim.
    claim({});
    AwaitServer();
  }
  ExpectEachClaimPaidOnce(gears);
}

TEST_F(CollectionsTest, ClaimsPayOnceWhenTheConnectionDropsAroundThem) {
  FillGarage();
  const int gears = Profile::Gears();
  for (const auto& claim : Claims()) {
    // Both drops hit the same claim in turn: one before the request gets through, one after it,
    // when the server may have booked the claim though the game saw no reply.
    for (Drop when : {Drop::BeforeRequest, Drop::AfterRequest}) {
      claim({});
      // A fatal failure in a helper leaves only the helper; the macro ends the test as well.
      ASSERT_NO_FATAL_FAILURE(DropConnection(when));
    }
    claim({});  // the player tries again if it still seems open
    AwaitServer();
  }
  ExpectEachClaimPaidOnce(gears);
}

TEST_F(CollectionsTest, ReadsLevelsSetsAndStagesFromTheProfile) {
  auto level = [](int number, int points, std::vector<std::string> bonuses) {
    return std::make_shared<schema::CollectorLevel>(
        schema::CollectorLevel{.level = number, .points = points, .bonuses = bonuses});
  };
  // Claimed level 1 with 300 points lies past the rows at 100 and 250 but short of 500. The text
  // "broken" has no value to parse.
  Config().collectorLevels = {level(1, 0, {"TopSpeed#1", "broken"}), level(2, 100, {"TopSpeed#2"}),
                              level(3, 250, {"NitroTime#3"}), level(4, 500, {})};
  Profile::Server().collectionProgress.Edit().collectorData =
      schema::TCollectorData{.level = 1, .points = 300};
  Profile::Server().collectionProgress.Edit().upgradesCollectionProgress.Edit()["street_set"] = 3;
  // An unknown name at the head of the list must be left out without costing the set its valid
  // entries.
  Config().upgradesCollection[0]->levels.Edit().insert(Config().upgradesCollection[0]->levels.Edit().begin(),
                                                       "nowhere");
  // With no known stage left, this achievement is expected to vanish from the list.
  Config().achievementsCollection[0]->stages = {"nowhere"};
  const size_t achievements = Collections().Achievements().Achievements().size();
  Profile::Server().collectionProgress.Edit().achievementStates.Edit().push_back(
      std::make_shared<schema::AchievementStateItem>(
          schema::AchievementStateItem{.id = "city_races", .lastClaimedStage = 2}));
  Collections().Init();
  // Three entries above are damaged, and three messages are expected.
  EXPECT_EQ(log.TakeAll().size(), 3u);
  EXPECT_EQ(Collections().Achievements().Achievements().size(), achievements - 1);
  EXPECT_EQ(Collections().Achievements().GetAchievementById("city_races")->PrevStage()->stageId,
            "city_races_3");  // the last one stays the one to be shown

  const CollectorLevelManager& levels = Collections().CollectorLevels();
  EXPECT_EQ(std::pair(levels.FutureLevel(), levels.MaxLevel()), std::pair(3, 4));
  EXPECT_FLOAT_EQ(levels.ProgressAtCurrentLevel(), 3);
  EXPECT_FLOAT_EQ(levels.GetProgressAtLevel(3, 300), 0.2f);
  EXPECT_FLOAT_EQ(levels.GetProgressAtLevel(4, 600), 1);
  // Level 2 brings TopSpeed, which level 1 has already given, so NitroTime at level 3 is the first
  // new kind.
  EXPECT_EQ(levels.TryFindNextLevelWithNewBonus()->level, 3);
  // Level 2 is reached but not claimed, so its bonus of 2 stays out of the sum.
  EXPECT_EQ(BonusManager::Instance().GetBonus("TopSpeed"), 1);

  // The set's second entry.
  EXPECT_EQ(BonusManager::Instance().GetBonus(CarModel::Whiskdash, "LaunchAcceleration"), 2);
  EXPECT_EQ(BonusManager::Instance().GetBonus(CarModel::Whiskdash, "NitroTime"), 0);
  // Held as a reference over the next gift: the set is to be recounted in place, going from 0 to 1
  // with its first owned car.
  const CarsSet& untouched = *Collections().Upgrades().Sets()[1];
  EXPECT_EQ(untouched.claimedLevel, 0);
  log.Allow("<broken>");  // the bonuses are read anew for another car
  Give({"Gillrider_V01"});
  EXPECT_EQ(untouched.claimedLevel, 1);
}

}  // namespace
}  // namespace zr
