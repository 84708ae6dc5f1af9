/*
 * Exercises the race definitions from single goals up to the shipped content. The first tests
 * build goals and events in code and compare their texts, thresholds and limits; the later ones
 * load the shipped races, tracks and stuffing and check that these agree with each other. Expected
 * errors are taken from the log and counted, which also pins down how often a failed lookup
 * reports itself.
 */
#include "race/session/definitions/race_event_utils.h"
#include "race/session/definitions/scene_stuffing.h"
#include "race/session/definitions/scene_tracks_storage.h"
#include "race/session/scoring/race_stats.h"
#include "race/tests/session_test.h"
#include "race/track/track.h"
#include "schema/enumerations/common.h"
#include "schema/types/campaign.h"
#include "schema/types/events.h"
#include "server/rules/car_limitation.h"

namespace zr {
namespace {

using Definitions = SessionTest;
using GoalType = schema::TRaceGoalType;

TEST_F(Definitions, GoalsComposeTheirTextsAndKnowWhenTheyAreReached) {
  RaceGoal goal = RaceGoal::CreateEventRaceRewardGoal(GoalType::NitroCollect, 3.7f, {}, "Get #need#",
                                                      "#need# in #timelimit#");
  // Stands for progress made in the race; the goal reads it live, hence the 2 in the HUD and on
  // the win screen.
  RaceStats::AddStatWithCostForCar(Player().id, RaceStatsType::Nitro, 2);
  EXPECT_FALSE(goal.showLeaderboard);
  EXPECT_EQ(goal.ObjectiveText(), "Get 3");
  EXPECT_EQ(goal.ObjectiveTextTimed(83.456f), "3 in " + RaceGoal::GetMinutesSecondsText(83.456f));
  EXPECT_EQ(goal.HudText(), "Collect 3 nitro bottles 2/3.7");
  EXPECT_EQ(goal.WinScreenLineHave()->value, "2");
  goal.SetCarLimitation(
      std::make_shared<InternalCarLimitation>(InternalCarLimitation::ForClass(schema::CarClass::Truck)));
  // With a car limitation the custom template "Get #need#" gives way to a text that names the car
  // class.
  EXPECT_EQ(goal.ObjectiveText(), "Collect 3 nitro bottles with Truck");
  EXPECT_FALSE(goal.IsCarMatch(schema::CarBaseId::Slugward_V02));

  // A general goal gets a need of 1, and air trials show two decimals.
  EXPECT_EQ(RaceGoal::CreateEventRaceGeneralGoal(GoalType::AirTrial, {}).ProgressNumbers(), "0.00/1.00");
  EXPECT_EQ(RaceGoal::CreateEventRaceGeneralGoal(GoalType::TakedownAvoid, {}).HudText(), "");
  EXPECT_THROW(RaceGoal::CreateEventRaceGeneralGoal(GoalType::None, {}).Have(), std::logic_error);
  // Place 0 is the case to watch: a plain test for "at most 1" would count it as a win.
  for (const int place : {0, 1, 5}) {
    Player().positionOnFinish = place;
    EXPECT_EQ(RaceGoal::CreateEventRaceGeneralGoal(GoalType::RaceCup, {}).IsReached(), place == 1) << place;
  }
  EXPECT_EQ(FormatRaceTime(83.456f), "1:23.456");
  EXPECT_EQ(FormatRaceTime(5), "0:05.000");
}

// Difficulties outside the range 0 to 1 are clamped, so 1.7 becomes 1 and -0.2 becomes 0.
TEST_F(Definitions, AreGeneratedFromTheConfiguration) {
  schema::TGameEventPrefab event;
  event.raceGoalType = GoalType::TimeTrial;
  event.raceTimeLimit = 90;
  event.aiDifficulty = 1.7;
  event.aiDifficultyGate = -0.2;
  const RaceEventPtr race = RaceEventUtils::GenerateRaceEvent("sprint", event);
  EXPECT_EQ(race->codeName, "EventRace");
  EXPECT_TRUE(race->withoutOpponents && race->timedRace);
  EXPECT_EQ(race->aiDifficulty.common, 1);
  EXPECT_EQ(race->aiDifficulty.gate, 0);
  EXPECT_FLOAT_EQ(race->statistSpawnSettings.spawnOffsetOverPositionNormalized.Evaluate(0.5f), 75);

  // For a time trial less is better: with a need of 60, 59.9 seconds reach the goal and 60.1 do
  // not.
  race->goal.need = 60;
  EXPECT_TRUE(RaceEventUtils::IsRaceGoalReached(race->goal, 59.9));
  EXPECT_FALSE(RaceEventUtils::IsRaceGoalReached(race->goal, 60.1));
  // A type that this check doesn't handle is reported as not reached, even with a value of 100,
  // and logs one error.
  race->goal.type = GoalType::RaceCup;
  EXPECT_FALSE(RaceEventUtils::IsRaceGoalReached(race->goal, 100));
  EXPECT_EQ(log.Take("No such race goal type: RaceCup"), 1);

  // The campaign race takes its goal from the one-star fields until its type is Optional; then the
  // optional goal replaces it.
  schema::TCampaignRacePrefab campaign;
  campaign.oneStarGoalType = GoalType::FinishTopNth;
  campaign.oneStarGoalParam = 3;
  campaign.optionalRaceGoal = GoalType::DriftTrial;
  EXPECT_EQ(RaceEventUtils::GenerateCampaignRaceEvent(campaign)->goal.ObjectiveText(), "Finish in the top 3");
  campaign.raceType = schema::TCampaignRaceType::Optional;
  EXPECT_EQ(RaceEventUtils::GenerateCampaignRaceEvent(campaign)->goal.type, GoalType::DriftTrial);
}

// Guards the content files against each other: a race that names a missing track, or a stuffing
// group that its track lacks, fails here with its code name.
TEST_F(Definitions, EveryShippedRaceIsOnAKnownTrackThatHasItsStuffing) {
  const RaceListAsset& list = RaceListAsset::AllRaces();
  const SceneTracksStorage& tracks = SceneTracksStorage::Shipped();
  for (const RaceEventPtr& race : list.RaceList()) {
    const SceneTracks::Data* data =
        tracks.GetTrackData(race->trackLocation.sceneName, race->trackLocation.trackCodeName);
    // An assertion rather than an expectation, because data is dereferenced right below.
    ASSERT_TRUE(data) << race->codeName;
    const auto layout = Resources::Load<Track>(data->file);
    for (const std::string& group : race->stuffing)
      EXPECT_TRUE(std::ranges::count(layout->objects, group, &Track::Object::group))
          << race->codeName << " lacks " << group;
  }
  EXPECT_EQ(list.GetRaceByCodeName(RaceListAsset::multiplayerRaceCodeName)->goal.type, GoalType::RaceCup_MP);
  EXPECT_FALSE(list.GetRaceByCodeName("nowhere"));
  EXPECT_EQ(tracks.SurfaceBySceneAndTrack("NY_BIG", "nowhere"), RoadSurfaceType::None);
  // One message comes from the race lookup and one from the track lookup. The second contains
  // "nowhere" only if the scene itself is known, so this also confirms that NY_BIG exists.
  EXPECT_EQ(log.Take("nowhere"), 2);
}

TEST_F(Definitions, ARaceKeepsOnlyTheStuffingThatItNames) {
  const auto storage = Resources::Load<SceneStuffingStorageAsset>("race/scene_stuffing");
  std::vector<std::string> offered;
  // Records the names at the start of the race, while all the objects still exist; afterwards the
  // destroyed ones have no name to read.
  Race::onRaceStart.Add(storage.get(), [&] {
    for (const Ref<SceneObject>& object : Race::Instance()->stuffing) offered.push_back(object->name);
  });
  Definition("time_trial")->stuffing = {"gates", "not in the scene"};
  Start("time_trial");
  EXPECT_EQ(offered, storage->data.front().stuffingOptions);
  for (const Ref<SceneObject>& object : Race::Instance()->stuffing)
    EXPECT_TRUE(!object || (object->name == "gates" && object->IsActive()));
  // Of the two names given, only "gates" matches an object, so all entries but one must have
  // become null. The list keeps its length.
  EXPECT_EQ(std::ranges::count(Race::Instance()->stuffing, nullptr), std::ssize(offered) - 1);
}

TEST_F(Definitions, AnExtraElementShowsOnlyInRacesThatSwitchItOn) {
  using Element = AdditionalRaceElement::ElementsMask;
  // Keeps its default element type, which the mask below includes; the bit for Survival is left
  // out.
  AdditionalRaceElement& traps = SceneObject::Create("saw").Add<AdditionalRaceElement>();
  AdditionalRaceElement& survival = SceneObject::Create("shelter").Add<AdditionalRaceElement>();
  survival.elementType = Element::Survival;
  AdditionalRaceElement::ApplyToScene(
      {.elementsBitMask = static_cast<int>(Element::Traps) | static_cast<int>(Element::Nemesis)});
  EXPECT_TRUE(traps.Object().IsActive());
  EXPECT_FALSE(survival.Object().IsActive());
}

// Whatever isn't a digit separates the numbers, so the minus sign in "-5" is lost and 5 remains.
// Normalising writes them back with single spaces.
TEST_F(Definitions, RushHourIndexesAreRunsOfDigits) {
  RaceAdditionalEffectsSettingsContainer::RushHourSettings rushHour{.indexes = "3, 7;12 -5"};
  EXPECT_EQ(rushHour.IndexesSaved(), (std::vector{3, 7, 12, 5}));
  rushHour.Normalise();
  EXPECT_EQ(rushHour.indexes, "3 7 12 5");
}

}  // namespace
}  // namespace zr
