/*
 * Checks how the player's profile takes in server halves, which client half wins a
 * synchronisation, and how the profile is saved to the file and uploaded. The ProfileTest cases
 * mostly hand a half to SetServerProfileFromServer, as a server reply does, and then read the
 * outcome through Profile, its fleets and PlayerLevelSystem. The Rules cases need no game: they
 * build a configuration or a curve by hand and compare the rules' answers with worked numbers.
 */
#include "server/profile/profile.h"

#include <algorithm>
#include <filesystem>
#include <limits>

#include "foundation/saves/local_saves.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/campaign.h"
#include "schema/types/prefabs.h"
#include "schema/types/progress.h"
#include "server/profile/client_profile_initializer.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/player_level_system.h"
#include "server/rules/refill.h"
#include "server/rules/rewards/trophy_tiers.h"
#include "server/tests/game_fixture.h"
#include "server/upward/car_unpacking.h"

namespace zr {
namespace {

using schema::CarBaseId;
using schema::TCashType;

class ProfileTest : public GameFixture {
 protected:
  // Replaces the whole client configuration. The default cars are carried over from the one in
  // force, so a test names just the tables it is about.
  void UsePrefabs(schema::Prefabs prefabs) {
    prefabs.carsDefault = RemotePrefabsManager::Prefabs().carsDefault;
    RemotePrefabsManager::Instance()->SetClientConfig({.prefabs = prefabs, .lastPersisted = 1});
  }
  std::shared_ptr<schema::ServerProfile> WithFund(schema::Map<TCashType, int64_t> values, int level = 1) {
    auto half = Half({CarBaseId::Slugward_V02});
    half->fund = schema::TFund{.values = values};
    half->level = level;
    return half;
  }
};

// The device's half starts from a sound one, with its own id, a country and stamp 50, and a case
// changes what it is about. Equal stamps go to the server's half, as 50 >= 50; a server stamp of
// 49 is the one case here that keeps the device's.
TEST_F(ProfileTest, NewerClientHalfWins) {
  schema::Bytes own(16, 1), other(16, 2);
  struct {
    const char* what;
    schema::ClientProfile device, server;
    bool takesServers;
  } cases[] = {
      {"equal stamps",
       {.profileId = own, .country = schema::TCountry{.isoCode = "x"}, .lastSaveTimestamp = 50},
       {.lastSaveTimestamp = 50},
       true},
      {"older server",
       {.profileId = own, .country = schema::TCountry{.isoCode = "x"}, .lastSaveTimestamp = 50},
       {.lastSaveTimestamp = 49},
       false},
      {"imported",
       {.profileId = own, .country = schema::TCountry{.isoCode = "x"}, .lastSaveTimestamp = 50},
       {.profileWasImported = true},
       true},
      {"erase",
       {.profileId = own,
        .country = schema::TCountry{.isoCode = "x"},
        .eraseWasRequested = true,
        .lastSaveTimestamp = 50},
       {},
       true},
      {"another account",
       {.profileId = other, .country = schema::TCountry{.isoCode = "x"}, .lastSaveTimestamp = 50},
       {},
       true},
      {"never on the server", {.profileId = own, .lastSaveTimestamp = 50}, {}, true},
      {"never saved", {.profileId = own, .country = schema::TCountry{.isoCode = "x"}}, {}, true},
  };
  for (auto& test : cases) {
    Player().profile.clientPart = test.device;
    EXPECT_EQ(Player().NeedToUseClientProfileFromServer({.id = own, .clientPart = test.server}),
              test.takesServers)
        << test.what;
  }
}

// Coins rise beyond the range of int while gears stay at 1, so a change is expected for coins and
// none for gears.
TEST_F(ProfileTest, ServerRepliesTellChangedBalances) {
  Player().SetServerProfileFromServer(WithFund({{TCashType::Coin, 5}, {TCashType::Gear, 1}}));
  std::vector<TCashType> changed;
  Profile::onChangedCash.Add(&Player(), [&](TCashType type) { changed.push_back(type); });
  Player().SetServerProfileFromServer(WithFund({{TCashType::Coin, 5'000'000'000}, {TCashType::Gear, 1}}));
  EXPECT_TRUE(std::ranges::find(changed, TCashType::Coin) != changed.end());
  EXPECT_TRUE(std::ranges::find(changed, TCashType::Gear) == changed.end());
  // The int getter stops at its maximum, but spending is checked against the full amount:
  // 4'000'000'000 fits into 5'000'000'000, though neither fits into an int.
  EXPECT_EQ(Profile::Coins(), std::numeric_limits<int>::max());
  EXPECT_TRUE(Profile::CanSpendCash(TCashType::Coin, 4'000'000'000));
  // A null half is refused with one line in the log, and the half that was there stays, as its
  // single car shows.
  Player().SetServerProfileFromServer(nullptr);
  EXPECT_EQ(log.TakeAll(), std::vector<std::string>{"Try setup serverProfile == null!"});
  EXPECT_EQ(Player().CarList().size(), 1u);
}

// Level 2 awards Whiskdash_V01 beside five coins. When that level and two new cars arrive in one
// half, the awarded car is left out of the unpacking and Finsnap_V01 remains.
TEST_F(ProfileTest, NewCarsAreUnpackedUnlessALevelBroughtThem) {
  schema::Prefabs prefabs;
  prefabs.playerLevels = {
      std::make_shared<schema::PlayerLevel>(schema::PlayerLevel{.number = int16_t(1)}),
      std::make_shared<schema::PlayerLevel>(
          schema::PlayerLevel{.number = int16_t(2), .awardItemIds = {"Coin#5", "Whiskdash_V01"}}),
  };
  UsePrefabs(prefabs);
  // Keeps the cars of the last call, since each call overwrites the list. What it doesn't override
  // is inherited from CarUnpacking::Absent.
  struct Unpacking : Living, CarUnpacking::Absent {
    void AddNewCar(const std::vector<CarBaseId>& added) override { cars = added; }
    std::vector<CarBaseId> cars;
  } unpacking;
  Upward<CarUnpacking>::Offer(&unpacking);
  const std::vector<CarBaseId>& unpacked = unpacking.cars;
  // Starts from an empty garage. The first car that then arrives isn't handed to the unpacking.
  Player().SetServerProfileFromServer(Half({}));
  Player().SetServerProfileFromServer(Half({CarBaseId::Slugward_V02}));
  EXPECT_TRUE(unpacked.empty());
  // Slugward_V02 is owned already, so it isn't new either.
  auto half = Half({CarBaseId::Slugward_V02, CarBaseId::Whiskdash_V01, CarBaseId::Finsnap_V01});
  half->level = 2;
  Player().SetServerProfileFromServer(half);
  EXPECT_EQ(unpacked, std::vector<CarBaseId>{CarBaseId::Finsnap_V01});
}

// Follows one fleet through several server halves: the car in it takes on a new level, is
// exchanged for another, and comes back when the other is no longer owned.
TEST_F(ProfileTest, FleetsFollowTheOwnedCars) {
  Player().SetServerProfileFromServer(Half({CarBaseId::Slugward_V02, CarBaseId::Whiskdash_V01}));
  Fleet& fleet = Player().Fleets().CurrentFleet();
  EXPECT_EQ(fleet.CurrentCar()->id, "Slugward_V02");
  // The client half gets its fleets without the player having chosen anything, and the first has
  // its slot 0 selected.
  ASSERT_EQ(Profile::Client().fleet.size(), 3u);
  EXPECT_EQ(Profile::Client().fleet[0]->selectedSlot, 0);

  Profile::CarPtr kept = fleet.CurrentCar();
  // Upgrades belong to the car's model and not to the single car. The fleet's car must show the
  // new level without being selected again.
  auto upgraded = Half({CarBaseId::Slugward_V02, CarBaseId::Whiskdash_V01});
  upgraded->modelUpgrades.Edit().push_back(std::make_shared<schema::TPlayerModelUpgradeInfo>(
      schema::TPlayerModelUpgradeInfo{.carModel = kept->ModelId(), .level = 4}));
  Player().SetServerProfileFromServer(upgraded);
  EXPECT_EQ(fleet.CurrentCar()->Level(), 4);
  EXPECT_EQ(Player().AvailableCarsList().size(), 1u);
  // The selected car takes the place of the old one, and the client half stores it by name, so the
  // choice is saved and uploaded with that half.
  EXPECT_TRUE(fleet.SelectCurrentCar(CarBaseId::Whiskdash_V01));
  EXPECT_EQ(*Profile::Client().fleet[0]->cars, std::vector<std::string>{"Whiskdash_V01"});
  Player().SetServerProfileFromServer(Half({CarBaseId::Slugward_V02}));
  EXPECT_EQ(fleet.CurrentCar()->id, "Slugward_V02");  // the other one is no longer the player's

  // A different skin is saved first, so that the check below can tell that remembering the car has
  // overwritten it.
  LocalSaves::Saves().SetSelectedSkin(CarBaseId::Slugward_V02, CarBaseId::Slugward_V03);
  Player().RememberSkinsOnSelectCar(kept);  // wears the car's own look
  EXPECT_EQ(LocalSaves::Saves().GetSelectedSkin(CarBaseId::Slugward_V02), CarBaseId::Slugward_V02);

  // A fleet without cars has no slot to select, so 3 leaves it at -1, and exchanging a car that it
  // doesn't hold fails with an error in the log.
  Fleet empty;
  empty.SetSelectedSlot(3);
  EXPECT_EQ(empty.SelectedSlot(), -1);
  EXPECT_FALSE(empty.ChangeCar(kept, kept));
  EXPECT_EQ(log.Take("Can't find car"), 1);
}

// Each of two models is owned in two skins. Selecting by model has to bring back the skin last
// worn, also after a change to the other model and back.
TEST_F(ProfileTest, ACarSelectedByTheGameWearsThePlayersPaint) {
  using enum CarBaseId;
  Player().SetServerProfileFromServer(Half({Slugward_V02, Whiskdash_V02, Whiskdash_V01, Slugward_V03}));
  Fleet& fleet = Player().Fleets().CurrentFleet();
  ASSERT_TRUE(fleet.SelectCurrentCar(Slugward_V03));  // as if on another device: this one doesn't know it
  // Slugward_V03 was selected just before and is kept. Whiskdash_V01 is expected although
  // Whiskdash_V02 comes first in the half, so the order of the owned cars doesn't decide. The
  // third step returns to the first model.
  for (auto [model, skin] : {std::pair(schema::CarModel::Slugward, Slugward_V03),
                             {schema::CarModel::Whiskdash, Whiskdash_V01},
                             {schema::CarModel::Slugward, Slugward_V03}}) {
    EXPECT_TRUE(fleet.SelectCurrentModel(model));
    EXPECT_EQ(fleet.CurrentCar()->BaseId(), skin);
  }
  // The saved skin is one that this player doesn't own and belongs to another model, so it must be
  // passed over.
  LocalSaves::Saves().SetSelectedSkin(Whiskdash_V01, Gillrider_V02);  // another account's
  EXPECT_TRUE(fleet.SelectCurrentModel(schema::CarModel::Whiskdash));
  EXPECT_EQ(fleet.CurrentCar()->BaseId(), Whiskdash_V01);
  // Without any car of the model, the selection fails.
  EXPECT_FALSE(fleet.SelectCurrentModel(schema::CarModel::Gillrider));
}

// Whatever moment a write is interrupted at, the next start finds the old or the new profile.
TEST_F(ProfileTest, InterruptedWritesLeaveAProfile) {
  auto bytes = [](const char* tag) {
    return schema::Encode(schema::Profile{.playerTag = tag}, schema::Protocol::Binary);
  };
  // The first five bytes of a valid encoding stand for a write that was cut short.
  std::string half = bytes("new").substr(0, 5);
  // A readable backup wins over the file, even over a complete new one, so {new, old} gives "old".
  // A damaged backup is passed over for the file, as in {old, half}. An empty string is a file
  // without content, unlike an absent value, which is no file at all; neither yields a profile.
  struct {
    std::optional<std::string> file, backup, expected;
  } cases[] = {
      {bytes("old"), {}, "old"},
      {bytes("new"), bytes("old"), "old"},
      {{}, bytes("old"), "old"},
      {bytes("old"), half, "old"},
      {half, {}, {}},
      {"", {}, {}},
      {{}, {}, {}},
  };
  for (auto& test : cases) {
    ProfileSaveLoad::DeleteProfileFile();
    if (test.file) DataFiles::Write(ProfileSaveLoad::saveFile, *test.file);
    if (test.backup) DataFiles::Write(ProfileSaveLoad::backupFile, *test.backup);
    std::optional<schema::Profile> loaded = ProfileSaveLoad::LoadProfile();
    EXPECT_EQ(loaded ? std::optional(*loaded->playerTag) : std::nullopt, test.expected);
    // Loading leaves no backup behind, whichever of the two was used and also when neither could
    // be.
    EXPECT_FALSE(DataFiles::Exists(ProfileSaveLoad::backupFile));
    // The encoded profiles carry just a tag, so the id of 16 bytes has to come from loading.
    EXPECT_TRUE(!loaded || loaded->id.size() == 16);
  }
  ProfileSaveLoad::DeleteProfileFile();
  // A directory under the file's name makes every write fail. Three failures in a row give a
  // single line in the log, which keeps a save that is retried on each frame from flooding it.
  std::filesystem::create_directory(DataFiles::FullPath(ProfileSaveLoad::saveFile));  // in the file's place
  for (int attempt = 0; attempt < 3; ++attempt) EXPECT_FALSE(ProfileSaveLoad::SaveProfileToFile({}));
  EXPECT_EQ(log.Take("Error during save profile"), 1);
  std::filesystem::remove(DataFiles::FullPath(ProfileSaveLoad::saveFile));
  // Once the obstacle is gone, the next save succeeds and can be read back.
  EXPECT_TRUE(ProfileSaveLoad::SaveProfileToFile({.playerTag = "kept"}));
  EXPECT_EQ(ProfileSaveLoad::LoadProfile()->playerTag, "kept");
  // Takes out of the log what the damaged files above have left there.
  for (const char* complaint : {"Found backup file", "No more data to read", "Error during load profile"})
    EXPECT_GT(log.Take(complaint), 0) << complaint;
}

// Follows the uploads from the time before the first synchronisation through an answered one and a
// refused one.
TEST_F(ProfileTest, UploadsAtMostEveryFewSeconds) {
  showUploads = true;
  // SaveProfile returns at once while wasSync is false, so no request is left open and the profile
  // counts as saved.
  Player().SaveProfile();
  EXPECT_TRUE(Player().Saved());  // nobody may save before the first synchronisation
  Login();
  auto upload = Next();
  EXPECT_EQ(upload.frame.method, schema::TRpcMethod::save);
  // Asked for while the first upload is unanswered, so it has to wait, and ten frames bring
  // nothing.
  Player().SaveProfile();
  Frames(10);
  EXPECT_FALSE(Take());  // one at a time
  // The number in the answer has to return as the version of the next upload, which is checked
  // below as 12.
  upload.Answer(schema::TSaveResponse{.profileLastPersisted = 12});
  auto second = Next();
  const auto refused = schema::Decode<schema::TSaveRequest>(second.frame.body);
  EXPECT_EQ(refused.version->lastPersisted, 12);
  second.Refuse(schema::TRpcErrorCode::TECHNICAL_ERROR);
  EXPECT_TRUE(FramesUntil([&] { return Player().SavingAllowed(); }));
  Frames(1);
  // The refused half was sent with an older stamp than the one the profile has now. Each local
  // save raises the stamp by at least 1, so what is stored after a refusal counts as newer than
  // what was sent.
  EXPECT_GT(Profile::Client().lastSaveTimestamp, refused.clientProfile->lastSaveTimestamp);
  // UploadProfile sets the time of the next upload when it sends, whatever the answer will be. The
  // pause therefore holds after a refusal too: two frames are too early, four more are enough.
  Player().SaveProfile();
  Frames(2);
  EXPECT_FALSE(Take());
  Frames(4);
  EXPECT_EQ(Next().frame.method, schema::TRpcMethod::save);
  EXPECT_GT(log.Take("TECHNICAL_ERROR"), 0);
  EXPECT_GT(log.Take("Technical error"), 0);
}

// Initialize also runs on each profile that the server sends, so a second run must not change
// anything. The encodings are compared as a whole, which covers the fields not named here.
TEST_F(ProfileTest, MissingPartsAreFilledOnce) {
  schema::Profile profile{.clientPart = schema::ClientProfile{.playerNotSeeYet = schema::TPlayerNotSeeYet{}}};
  ClientProfileInitializer::Initialize(profile);
  // An unset unlockedCar has to stay unset; filling is not meant for every field.
  EXPECT_FALSE(profile.clientPart->playerNotSeeYet->unlockedCar.IsSet());
  EXPECT_TRUE(profile.clientPart->playerNotSeeYet->shopItemsForActivatedPromoCodes.IsSet());
  std::string filled = schema::Encode(profile);
  ClientProfileInitializer::Initialize(profile);
  EXPECT_EQ(schema::Encode(profile), filled);
}

TEST_F(ProfileTest, LevelsFollowTheTable) {
  std::vector<std::shared_ptr<schema::PlayerLevel>> levels;
  // Every level takes 150 points except level 4, which takes 100.
  for (int number = 1; number <= 10; number++)
    levels.push_back(std::make_shared<schema::PlayerLevel>(
        schema::PlayerLevel{.number = int16_t(number), .experience = number == 4 ? 100 : 150}));
  // Index 2 is level 3, as the numbers start at 1.
  levels[2]->unlocks = std::vector{schema::TUnlockByLevel::Events};
  schema::Prefabs prefabs;
  prefabs.playerLevels = levels;
  UsePrefabs(prefabs);
  Player().SetServerProfileFromServer(WithFund({{TCashType::Exp, 20}}, 5));
  // From 50 points on level 3 to 20 on level 5: 100 to finish level 3, 100 for the whole of level
  // 4 and 20 more make 220. On the same level, going from 30 to 20 would be -10 and gives 0.
  EXPECT_EQ(PlayerLevelSystem::GetXpGained(50, 3), 220);
  EXPECT_EQ(PlayerLevelSystem::GetXpGained(30, 5), 0);
  EXPECT_FALSE(PlayerLevelSystem::IsCanLevelUp());
  EXPECT_EQ(PlayerLevelSystem::GetLevelForUnlock(schema::TUnlockByLevel::Events), 3);
  // An unlock that no level names falls to the last level.
  EXPECT_EQ(PlayerLevelSystem::GetLevelForUnlock(schema::TUnlockByLevel::SubscriptionTrial), 10);
  // Exactly the 150 points that level 5 takes are enough.
  Player().SetServerProfileFromServer(WithFund({{TCashType::Exp, 150}}, 5));
  EXPECT_TRUE(PlayerLevelSystem::IsCanLevelUp());
  // Level 10 is the table's last, so no amount of points leads further.
  Player().SetServerProfileFromServer(WithFund({{TCashType::Exp, 9999}}, 10));
  EXPECT_FALSE(PlayerLevelSystem::IsCanLevelUp());
}

// A plan of three upgrades worth 6 in all: two on leaving level 3, one on leaving level 5.
TEST(Rules, LevelsAndStarsImproveACar) {
  using schema::UpgradeParameter;
  // Takes a record by value and returns a shared copy of the same type, as the configuration's
  // lists hold pointers.
  auto share = [](auto record) { return std::make_shared<decltype(record)>(record); };
  schema::Prefabs prefabs;
  prefabs.upgradeParametersBase = {share(schema::UpgradeParameterSettings{
                                       .parameter = UpgradeParameter::MaxSpeed, .min = 100.0, .max = 200.0}),
                                   share(schema::UpgradeParameterSettings{
                                       .parameter = UpgradeParameter::Flotation, .min = 0.0, .max = 5.0})};
  // Half of the range from 100 to 200 makes the base speed 150, and half of 0 to 5 the flotation
  // 2.5.
  prefabs.upgradeParametersByCarModel = {share(
      schema::UpgradeParameterCar{.carModel = schema::CarModel::Finsnap, .maxSpeed = 0.5, .flotation = 0.5})};
  // The 8 are spread over four entries, 2 for each. The entry at 12 lies beyond the highest level,
  // 10, and so adds nothing, which leaves 6.
  prefabs.upgradeCarParametersLevels = {share(schema::CarUpgradeParametersLevel{
      .carModel = schema::CarModel::None, .levelsMaxSpeed = {3, 3, 5, 12}, .deltaMaxSpeed = 8.0})};
  prefabs.starInfluences = {
      share(schema::StarsInfluence{.tier = schema::CarTier::Tier1, .s1 = 0.0, .s7 = 0.1})};
  for (int level = 1; level <= 10; level++)
    prefabs.upgradeCarCommonLevels.Edit().push_back(
        share(schema::CarUpgradeLevels{.level = level, .tier = schema::CarTier::None}));
  // The upgrade levels above are given for tier None and still have to serve this car of Tier1.
  CarKind car{schema::CarModel::Finsnap, schema::CarRarity::Common, schema::CarTier::Tier1};
  // Level 3 still has 150; level 4 adds 2 * 2 and level 6 another 2. Level 15 counts as 10 and
  // gives 156 as well. Seven stars add a tenth of the range of 100, hence 160, not a tenth of 150.
  for (auto [level, stars, speed] :
       {std::tuple{1, 1, 150}, {3, 1, 150}, {4, 1, 154}, {6, 1, 156}, {15, 1, 156}, {1, 7, 160}})
    EXPECT_EQ(GetCarParameter(prefabs, car, UpgradeParameter::MaxSpeed, level, stars), speed) << level;
  EXPECT_EQ(GetCarParameter(prefabs, car, UpgradeParameter::Flotation, 9, 1), 2);  // 2.5, to the even number
  EXPECT_EQ(GetCarLevelsRange(prefabs, car).max, 10);
}

TEST(Rules, TicketsRefillAlongTheirCurve) {
  // From 2 at second 1000 up to 5, with 200 seconds for a unit, so it is full at 1600.
  schema::LinearSpline curve = RefillCurve(2, 1000, 5, 200 / 60.0);
  struct {
    int32_t time;
    float value;
    // At 1300, 300 seconds have brought 1.5 units, and the fourth is whole at 1400, 100 seconds
    // later. Before the curve begins and once it is full, the wait is 0.
    int nextUnit;
  } cases[] = {{900, 2, 0}, {1000, 2, 200}, {1300, 3.5f, 100}, {1600, 5, 0}, {2000, 5, 0}};
  for (auto& test : cases) {
    RefillPoint point = GetValueOnSpline(curve, test.time);
    EXPECT_FLOAT_EQ(point.value, test.value);
    EXPECT_EQ(SecondsToNextUnit(point, test.time, 5), test.nextUnit) << test.time;
  }
  EXPECT_EQ(GetValueOnSpline({}, 5).value, 0);

  // Twice as fast until a booster ends at 1100: a unit takes 100 seconds, then 200.
  curve.values = RefillCurve(2, 1000, 3, 100 / 60.0).values;
  // The first curve already ends with 3 at 1100, where the second begins, so just the second's end
  // is added: 5 at 1500. At 1050 there are 2.5 and 50 seconds to go; at 1200 there are 3.5 and 100
  // to go.
  curve.values.Edit().push_back(RefillCurve(3, 1100, 5, 200 / 60.0).values->back());
  for (auto [time, nextUnit] : {std::pair(1050, 50), {1200, 100}})
    EXPECT_EQ(SecondsToNextUnit(GetValueOnSpline(curve, time), time, 5), nextUnit) << time;
}

TEST(Rules, TrophiesOpenTiers) {
  schema::Prefabs prefabs;
  // Without any settings, the answer is the first tier.
  EXPECT_EQ(GetCarTierByTrophy(prefabs, 50), schema::CarTier::Tier1);
  for (auto [tier, trophies] :
       {std::pair{schema::CarTier::Tier1, 100}, {schema::CarTier::Tier2, 300}, {schema::CarTier::Tier3, 600}})
    prefabs.trophiesTierSettings.Edit().push_back(std::make_shared<schema::TTrophiesTierSettings>(
        schema::TTrophiesTierSettings{.tier = tier, .requiredTrophies = trophies}));
  // The tiers are compared by their numeric values. At exactly 100 trophies the current tier has
  // already risen to 1, while the tier to unlock is the same as at 50. Beyond the last threshold,
  // 600, the current tier stays at 2 and -1 says that nothing is left to unlock.
  for (auto [trophies, tier, next] :
       {std::tuple{50, 0, 1}, {100, 1, 1}, {301, 2, 2}, {599, 2, 2}, {601, 2, -1}}) {
    EXPECT_EQ(int(GetCarTierByTrophy(prefabs, trophies)), tier) << trophies;
    EXPECT_EQ(int(GetUnlockCarTierByTrophy(prefabs, trophies)), next) << trophies;
  }
}

}  // namespace
}  // namespace zr
