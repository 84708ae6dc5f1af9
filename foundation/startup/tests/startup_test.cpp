/*
 * Checks the services and settings that a game needs from its start: the local record of the
 * player, translations, the clock, and the answers that settings give for listed and unlisted
 * cases. The tests of saves, texts and time run in a world with its own content and write the
 * preferences or files that they need beforehand. The settings are filled in directly in memory.
 * Many expectations concern the edges: unreadable input, repeated choices, doubled entries and
 * indices out of range.
 */
#include "foundation/localization/localization.h"
#include "foundation/saves/local_saves.h"
#include "foundation/settings/car_settings.h"
#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/network_settings.h"
#include "foundation/settings/race_settings.h"
#include "foundation/settings/score_settings.h"
#include "foundation/time/calendar.h"
#include "foundation/time/unbiased_time.h"
#include "foundation/upward/friend_count.h"
#include "platform/content/storage.h"
#include "platform/core/json.h"
#include "platform/maths/random.h"
#include "schema/types/settings.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using schema::CarBaseId;

struct LocalSavesTest : OwnContentTest {
  // Reads the preferences again, so that a test sees what was written and not what is held in
  // memory.
  static Json Stored() { return Json::Parse(Preferences::GetText("localsaves")); }
};

TEST_F(LocalSavesTest, BeginWithAStoredDefaultRecord) {
  // The first access is enough to write the record; nothing is changed or saved explicitly.
  LocalSaves::Saves();
  EXPECT_EQ(Stored()["SelectedLanguage"], Json(0));
  EXPECT_TRUE(Stored()["_allCarSkinData"].IsArray());
  EXPECT_EQ(Stored()["EventStates"].Write(), R"({"Events":[]})");
}

TEST_F(LocalSavesTest, KeepATextAsideThatCannotBeRead) {
  Preferences::Set("localsaves", "{ broken");
  // The broken text gives default values and is replaced by a readable record. The old text is
  // kept under a second key, and one error is logged.
  EXPECT_EQ(LocalSaves::Saves().selectedLanguage, Lang::None);
  EXPECT_TRUE(Stored().IsObject());
  EXPECT_EQ(Preferences::GetText("localsaves.unreadable"), "{ broken");
  EXPECT_EQ(log.TakeAll().size(), 1);
}

TEST_F(LocalSavesTest, DropSkinsThatAreNoLongerThere) {
  // The skin "x" is no known car, so its entry is dropped on loading. Of the two entries for the
  // same car, the second remains.
  Preferences::Set("localsaves",
                   R"({"SelectedLanguage":5,"_allCarSkinData":[{"BaseId":"Borewing_V01","SkinBaseId":"x"},
    {"BaseId":"Borewing_V01","SkinBaseId":"Gillrider_V01"}]})");
  LocalSavesData& saves = LocalSaves::Saves();
  EXPECT_EQ(saves.selectedLanguage, Lang::GER);
  EXPECT_EQ(saves.allCarSkinData.size(), 1);
  EXPECT_EQ(saves.GetSelectedSkin(CarBaseId::Borewing_V01), CarBaseId::Gillrider_V01);
}

TEST_F(LocalSavesTest, CallNoFriendNewWhomTheyHaveNotCounted) {
  struct Friends : Living, FriendCount {
    int CountFriends() const override { return 3; }
  } friends;
  Upward<FriendCount>::Offer(&friends);
  // This record has a number of friends but no known number. The known one is then taken from the
  // offered FriendCount, 3, while the stored 1 stays as it is.
  Preferences::Set("localsaves", R"({"FriendsCount":1})");
  EXPECT_EQ(LocalSaves::Saves().knownFriendsCount, 3);
  EXPECT_EQ(LocalSaves::Saves().friendsCount, 1);
}

TEST_F(LocalSavesTest, RememberTheSkinOfEachCar) {
  LocalSavesData& saves = LocalSaves::Saves();
  const CarBaseId car = CarBaseId::Borewing_V01, skin = CarBaseId::Gillrider_V01;
  // The result tells whether anything changed, so the same choice made again gives false.
  EXPECT_TRUE(saves.SetSelectedSkin(car, skin));
  EXPECT_FALSE(saves.SetSelectedSkin(car, skin));
  EXPECT_EQ(saves.GetSelectedSkin(car), skin);
  // A car given as its own skin takes the place of the earlier choice, and this too counts as a
  // change only once.
  EXPECT_TRUE(saves.SetSelectedSkin(car, car));
  EXPECT_FALSE(saves.SetSelectedSkin(car, car));
  EXPECT_EQ(saves.GetSelectedSkin(car), car);

  saves.selectedLanguage = Lang::RUS;
  saves.maxFriendsCount = 3;
  // The reset keeps the language but clears what belongs to the profile, such as the highest
  // number of friends.
  saves.ClearDataOnProfileReset();
  EXPECT_EQ(saves.selectedLanguage, Lang::RUS);
  EXPECT_EQ(saves.maxFriendsCount, 0);
  EXPECT_EQ(saves.viewedLootboxPopup.index, -1);
  saves.maxFriendsCount = 3;
  LocalSaves::Delete();
  EXPECT_EQ(LocalSaves::Saves().maxFriendsCount, 0);
}

struct LocalizationTest : OwnContentTest {
  LocalizationTest() {
    Write("localization/ENG.json", R"({ "old key": "New text" })");
    // The comma before the closing brace is accepted. In the keys and values, the doubled
    // backslash yields a backslash and an n, not a line break.
    Write("localization/GER.json", R"({ "Race": "Rennen", "Empty": "", "Two\\nlines": "Zwei\\nZeilen", })");
    Write("localization/FRE.json", "{ broken");
  }
};

TEST_F(LocalizationTest, ShowsTheKeyWhereThereIsNoTranslation) {
  EXPECT_EQ(Localize("a\\nb"), "a\nb");
  ASSERT_TRUE(LocaleContainer::SelectLang(Lang::GER));
  EXPECT_EQ(Localize("Race"), "Rennen");
  // An empty translation counts as none, so the key is shown.
  EXPECT_EQ(Localize("Empty"), "Empty");
  EXPECT_EQ(Localize("Two\\nlines"), "Zwei\nZeilen");
  // A key is found whether its line break is written as a backslash and an n or as a real one.
  EXPECT_EQ(Localize("Two\nlines"), "Zwei\nZeilen");
  // Choosing the language that is already in use gives false.
  EXPECT_FALSE(LocaleContainer::SelectLang(Lang::GER));
}

TEST_F(LocalizationTest, KeepsTheLanguageWhenAnotherCannotBeRead) {
  LocalizationManager& manager = SceneObject::Create("localization").Add<LocalizationManager>();
  LocalSaves::Saves().selectedLanguage = Lang::GER;
  manager.Init();
  EXPECT_EQ(LocalizationManager::CurrentLang(), Lang::GER);
  // A failed change leaves the texts, the current language and the saved choice as they were.
  EXPECT_FALSE(LocalizationManager::SetLanguage(Lang::FRE));
  EXPECT_EQ(Localize("Race"), "Rennen");
  EXPECT_EQ(LocalSaves::Saves().selectedLanguage, Lang::GER);
  EXPECT_EQ(log.Take("FRE"), 2);
  EXPECT_TRUE(LocalizationManager::SetLanguage(Lang::ENG));
  EXPECT_EQ(LocalSaves::Saves().selectedLanguage, Lang::ENG);
}

TEST_F(LocalizationTest, FallsBackToEnglishAndTakesTheServersRowsInEveryLanguage) {
  LocaleContainer::SetServerRows({std::make_shared<schema::TLocalizationText>(
      schema::TLocalizationText{.KEY = "Race", .ENG = "Run", .TUR = "Yarış"})});
  // The server's row has no German text, and its English "Run" goes before "Rennen" from the
  // German file. "old key" stands only in the English file and is found from each of the three
  // languages. The fixture writes no Turkish file, yet Turkish can be chosen.
  for (const auto& [lang, race] : {std::pair(Lang::GER, "Run"), {Lang::TUR, "Yarış"}, {Lang::ENG, "Run"}}) {
    ASSERT_TRUE(LocaleContainer::SelectLang(lang));
    EXPECT_EQ(Localize("Race"), race);
    EXPECT_EQ(Localize("old key"), "New text");
  }
}

using UnbiasedTimeTest = OwnContentTest;

TEST_F(UnbiasedTimeTest, FollowsTheServerOnceItIsKnown) {
  EXPECT_FALSE(UnbiasedTime::IsInitialized());
  // Until the server's time is known, the device's clock is used; two seconds are allowed for the
  // time between the two readings.
  EXPECT_NEAR(UnbiasedTime::ToUnixSeconds(), time(nullptr), 2);
  UnbiasedTime::SetServerTime(FromUnixTimeStampSeconds(1000));
  // These 150 frames move the clock on by three seconds, from 1000 to 1003.
  Frames(150);
  EXPECT_EQ(UnbiasedTime::ToUnixSeconds(), 1003);
  UnbiasedTime::SetServerTime(FromUnixTimeStampSeconds(5000));
  EXPECT_EQ(UnbiasedTime::ToUnixMiliSeconds(), 5000000);
}

TEST(DateTimes, ConvertAndPrint) {
  DateTime late = FromUnixTimeStampMilliseconds(999);
  // Part of a second is cut off, so 999 milliseconds are still second 0.
  EXPECT_EQ(ToUnixTimestamp(late), 0);
  EXPECT_EQ(ToUnixTimestampMilliseconds(late), 999);
  EXPECT_EQ(StartOfDay(late), DateTime());
  EXPECT_EQ(ToCalendarTicks(DateTime()), 621'355'968'000'000'000);
  // The end of a day is its last moment, one unit of TimeSpan before the next midnight at 86400
  // seconds.
  EXPECT_EQ(EndOfDay(late) + TimeSpan(1), FromUnixTimeStampSeconds(86400));
  using namespace std::chrono_literals;
  // Hours run on past 24 and no part is padded with zeros. A negative span carries its sign in
  // each part that is not zero: -65 seconds are -1 minute and -5 seconds.
  EXPECT_EQ(ToShortTimeString(26h + 5s), "26:0:5");
  EXPECT_EQ(ToShortTimeString(-65s), "0:-1:-5");
}

TEST(NetworkSettings, ChooseTheServer) {
  NetworkSettings settings;
  settings.servers = {
      {.type = NetworkSettings::ServerType::QA, .url = "wss://qa/api", .certificateHash = "h"}};
  settings.defaultUrl = "wss://prod/api";
  settings.SetServerType("qa");
  // An unknown name is ignored, and the earlier choice remains. Case does not matter in the names.
  settings.SetServerType("staging");
  EXPECT_EQ(settings.GetServerType(), "qa");
  EXPECT_EQ(settings.ServerUrl(), "wss://qa/api");
  settings.SetServerType("Prod");
  EXPECT_EQ(settings.ServerUrl(), "");
  // The list has no entry for this type, so the default address is given.
  EXPECT_EQ(settings.ServerUrlByType(settings.serverType), "wss://prod/api");
  settings.SetServerType("local");
  EXPECT_EQ(settings.ServerUrl(), "ws://127.0.0.1:8080/api");
  EXPECT_EQ(settings.ServerCertificateHash(), "");
  EXPECT_EQ(settings.UploadSaveTimeDeltaSeconds(), 5);
  // An address set in this way stays in force whatever type is chosen later.
  settings.UseServer("ws://mine/api");
  settings.SetServerType("qa");  // as a scene may ask for
  EXPECT_EQ(settings.ServerUrl(), "ws://mine/api");
}

TEST(GameplaySettingsBlocks, AnswerFromTheirLists) {
  ScoreSettings score;
  score.pointsForGates = {{GateType::Gold, {100}}, {GateType::Gold, {100, 50.9f}}};
  // Of two entries for the same gate type the later one counts: its 50.9 is cut to 50. Number 2
  // lies past its end and brings 0, and the highest number is 1.
  EXPECT_EQ(score.GetGatePointsForNumber(1, GateType::Gold), 50);
  EXPECT_EQ(score.GetGatePointsForNumber(2, GateType::Gold), 0);
  EXPECT_EQ(score.GatePointMaxNumber(GateType::Gold), 1);
  EXPECT_EQ(score.GetScoreStatData(RaceStatsType::Coin).statType, RaceStatsType::Unknown);

  RaceEventsSettings events;
  events.eventDataList = {{GameplayNotificationType::Leading, {{.priority = 7}}}};
  EXPECT_EQ(events.GetDefaultEventData(GameplayNotificationType::Leading)->priority, 7);
  EXPECT_EQ(events.GetEventData(GameplayNotificationType::Leading, 1), nullptr);

  LaunchMinigameSettings launch;
  launch.launchData = {{schema::CarClass::Sport, {.riseSpeed = 1}},
                       {schema::CarClass::Racing, {.riseSpeed = 2}},
                       {schema::CarClass::Racing, {.riseSpeed = 3}}};
  // The last entry for a class wins, hence 3. A class that is not listed gets the first entry of
  // the list, hence 1.
  EXPECT_EQ(launch.GetData(schema::CarClass::Racing).riseSpeed, 3);
  EXPECT_EQ(launch.GetData(schema::CarClass::Truck).riseSpeed, 1);

  TeamCompetitionSettings teams;
  teams.pointsForPosition = {10, 5};
  // Positions outside the list bring 0, so the sum is 0 + 5 + 0.
  EXPECT_EQ(teams[-1] + teams[1] + teams[2], 5);

  using Delta = RankDeltaSettings;
  Delta ranks;
  ranks.campaignRankDelta = 3;
  // A difference of 4 exceeds the campaign's 3 and gives Low, while 1 lies within it and gives
  // Medium. Without a race type, the campaign's limit does not apply and 1 is already Low.
  EXPECT_EQ(ranks.GetRankType(5, 9, Delta::RaceType::Campaign), Delta::RankType::Low);
  EXPECT_EQ(ranks.GetRankType(5, 6, Delta::RaceType::Campaign), Delta::RankType::Medium);
  EXPECT_EQ(ranks.GetRankType(5, 5, Delta::RaceType::Campaign), Delta::RankType::Normal);
  EXPECT_EQ(ranks.GetRankType(5, 6, Delta::RaceType::None), Delta::RankType::Low);
}

TEST(GameplaySettingsBlocks, ComputeFromTheirCurves) {
  CarDynamicsSettings dynamics;
  EXPECT_EQ(dynamics.GetAccelByRoadSlope(10, 5), 0);
  dynamics.roadSlopeAccel = Curve::Linear(-90, -90, 90, 90);
  // The curve returns the slope itself. The second argument limits 10 to 5 but leaves the negative
  // -10 alone.
  EXPECT_FLOAT_EQ(dynamics.GetAccelByRoadSlope(10, 5), 5);
  EXPECT_FLOAT_EQ(dynamics.GetAccelByRoadSlope(-10, 5), -10);
  EXPECT_NEAR(CollisionSettings().JamDestructionLateralVelocityMps(), 0.5556f, 1e-4f);

  CarJumpSettings jump;
  Random& shared = Random::Shared();
  // The copy would draw the same bits as the original, so equal draws afterwards show that the
  // jump took nothing from the shared generator.
  Random before = shared;
  Quat turned = jump.GenerateJumpOrientation(Quat::Euler(0, 30, 0), -1);
  EXPECT_EQ(before.Bits(), shared.Bits()) << "others' chances must not depend on jumps";
  Vec3 angles = turned.EulerAngles();
  EXPECT_NEAR(angles.y, 30, 0.01f);
  // Angles are given from 0 to 360, so this is a roll of 20 to 25 degrees to the negative side,
  // while the heading of 30 is kept.
  EXPECT_TRUE(angles.z >= 335 && angles.z <= 340) << angles.z;
}

}  // namespace
}  // namespace zr
