/*
 * Checks routes from their layout up to whole races. A small loop of streets is laid out without a
 * race, and its segments, objects and refusals are examined. The other tests run in a session,
 * where Routes::StartOn moves a race to a route and waits until the former race has gone, so that
 * one test can drive several routes in turn. EveryRoute uses it to send bots over the shipped
 * routes, and FirstRace to let a simulated player steer by buttons against the campaign's bots.
 */
#include <algorithm>
#include <array>
#include <functional>
#include <tuple>
#include <utility>

#include "platform/core/json.h"
#include "race/car/input/drive_buttons.h"
#include "race/session/definitions/race_event_utils.h"
#include "race/session/definitions/scene_tracks_storage.h"
#include "race/session/scoring/race_stats.h"
#include "race/tests/session_test.h"
#include "race/track/road.h"
#include "race/track/track.h"
#include "schema/types/campaign.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"

namespace zr {
namespace {

using Streets = WorldTest;

// Street a begins where e ends, at the origin, and goes on in the same direction, so those two
// meet without a bend. Only a has a short cut and becomes three segments; with one for each of the
// other four streets that makes 7.
TEST_F(Streets, BecomeALoopWithForksAndTellWhereRoomIsLacking) {
  const std::vector<Track::Street> square{{.name = "a", .to = {0, 0, 400}, .shortCut = 120},
                                          {.name = "b", .to = {400, 8, 400}},
                                          {.name = "c", .to = {400, 8, -200}, .jump = 60},
                                          {.name = "d", .to = {0, 0, -200}},
                                          {.name = "e", .to = {0, 0, 0}}};
  Track track;
  track.streets = square;
  track.OnRestored();
  const std::vector<RoadSegment> segments = track.BuildSegments();
  ASSERT_EQ(segments.size(), 7u);
  EXPECT_EQ(track.segments[0].next, (std::vector<std::string>{"a bend", "a cut"}));
  EXPECT_TRUE(segments[2].isImpassable && !segments[1].isImpassable);
  // Well before the fork there is room beside the street for those who take the short cut.
  EXPECT_GT(track.segments[0].points.end()[-3].width, track.streets[0].width + 10);
  // Behind it the street's own width returns.
  EXPECT_LT(track.segments[3].points[3].width, track.streets[1].width + 6);
  const auto nose = std::ranges::find(track.objects, "track/zones/fork_nose", &Track::Object::templatePath);
  // The nose stands 12 m before the stretch's end, so these 60 m reach back to 72 m before it.
  // That is within the last 75 m, in which ClearOfNose moves a gate over to the way around.
  EXPECT_TRUE(std::ranges::none_of(track.objects, [&](const Track::Object& object) {
    return object.group == "gates" && object.segment == "a" && object.distance > nose->distance - 60 &&
           std::fabs(object.side - nose->side) < 5;  // it would lead into the nose
  }));
  EXPECT_LT(segments[2].fastSplines[0].Length(), segments[1].fastSplines[0].Length() - 25);
  // AddArc banks by -Sign(turn) * bank * sin(share * pi), so the lean is strongest in mid-arc and
  // negative here. Hence the search for the minimum.
  EXPECT_LT(std::ranges::min(track.segments[3].points, {}, &Track::Point::bank).bank,
            -0.06f);  // a right-hand bend
  EXPECT_EQ(track.ramps.size(), 1u);

  // Each reason is only the beginning of the message. With a radius of 300 m, b's right angle
  // takes 300 m before the corner: 400 - 120 - 300 leaves -20 m, which is 30 m short of the
  // shortest straight allowed.
  const std::pair<const char*, std::function<void(std::vector<Track::Street>&)>> mistakes[] = {
      {"Street 'b' lacks ", [](auto& streets) { streets[1].radius = 300; }},
      {"Street 'd' crosses 'b'",
       [](auto& streets) {
         // d now runs from (400, -200) to (200, 700) and meets b's line z = 400 at about x = 267.
         // The new e crosses b too, but d comes first in the order of driving and is the one
         // refused.
         streets[3].to = {200, 0, 700};
       }},
  };
  for (const auto& [reason, make] : mistakes) {
    // The layout appends to segments, ramps and objects, so each mistake needs an empty track.
    track = {};
    track.streets = square;
    make(track.streets);
    try {
      track.OnRestored();
      ADD_FAILURE() << "accepted: " << reason;
    } catch (const TrackError& error) {
      EXPECT_TRUE(std::string_view(error.what()).starts_with(reason)) << error.what();
    }
  }
}

class Routes : public SessionTest {
 protected:
  // The race of that name is moved to the route, and the cars stand on its grid when this returns.
  void StartOn(const RaceEventPtr& race, const TrackLocation& route) {
    // Has to become empty before the wait below can end. Until the former race is gone,
    // Race::IsOn() could be speaking of that one.
    const Ref<Race> before = Race::Instance();
    race->trackLocation = route;
    Load(race);
    ASSERT_TRUE(FramesUntil([&] { return !before && Race::IsOn() && !LoadingSceneManager::IsLoading(); }));
  }
};

TEST_F(Routes, ExistForEveryShippedRaceAndHaveNames) {
  Start("finish_first");  // loads the configuration
  const std::pair<const char*, Json> languages[] = {
      {"ENG", Json::Parse(Resources::ReadFile("localization/ENG.json").value())},
      {"GER", Json::Parse(Resources::ReadFile("localization/GER.json").value())}};
  // Expects instead of asserting, so that one run lists all routes without data or a name.
  const auto expectRoute = [&](const std::string& scene, const std::string& route) {
    EXPECT_TRUE(SceneTracksStorage::Shipped().GetTrackData(scene, route)) << scene << " " << route;
    for (const auto& [language, names] : languages)
      EXPECT_TRUE(names.Has(route)) << route << " has no name in content/localization/" << language
                                    << ".json";
  };
  for (const RaceEventPtr& race : RaceListAsset::AllRaces().RaceList())
    expectRoute(race->trackLocation.sceneName, race->trackLocation.trackCodeName);
  for (const auto& race : *RemotePrefabsManager::Prefabs().campaignRacesPrefab)
    expectRoute(race->scene, race->track);
  for (const auto& race : *RemotePrefabsManager::Prefabs().gameEventPrefabs) {
    expectRoute(race->scene, race->track);
    if (!race->championship) continue;
    // On another route the cup's own cars would be rated lower, and others recommended.
    EXPECT_EQ(SceneTracksStorage::Shipped().GetTrackData(*race->scene, *race->track)->recommendedCarClass,
              *race->allowedCarClass)
        << *race->id;
  }
}

TEST_F(Routes, EndTheProgramWhenTheirFileCantBeRead) {
  const RaceEventPtr race = Definition("finish_first");
  const SceneTracks::Data* route = SceneTracksStorage::Shipped().GetTrackData("NY_BIG", track);
  // The storage gives out constant data, so the cast changes its entry in place. This has to
  // happen before Load, for the file is looked for in the frames after it.
  const_cast<SceneTracks::Data*>(route)->file = "tracks/none";
  Load(race);
  EXPECT_THROW(std::ignore = FramesUntil([] { return Race::IsOn(); }), TrackError);
  EXPECT_EQ(log.Take("content/tracks/none is missing"), 1);
}

class EveryRoute : public Routes, public testing::WithParamInterface<const char*> {
 protected:
  static bool HasTrick(const Track::Ramp& ramp) { return ramp.trick != CarTrick::None; }
  static bool PerformsTrick(const ParticipantPtr& bot) {
    return RaceStats::GetCountByAllCars(bot->id, RaceStatsType::AirTrick) > 0;
  }
};

TEST_P(EveryRoute, IsFinishedByBotsOfEveryClass) {
  const RaceEventPtr race = Definition("finish_first");
  race->stuffing = {"pickups",     "props",      "gates", "goals",
                    "checkpoints", "challenges", "tasks"};  // each has to find its place
  race->opponentBotSettings.matchByPlayer = false;
  for (const char* scene = GetParam();
       const std::string& route : SceneTracksStorage::Shipped().GetTracksForScene(scene)) {
    SCOPED_TRACE(route);
    if (route == track) continue;                          // every other test drives it
    // The first route is therefore started twice: once so that the cars can be listed, and again
    // with the bots chosen from them.
    if (!Race::Instance()) StartOn(race, {scene, route});  // loads the catalogue
    // The event is reused for every route. Without emptying the list, the second route would end
    // up with ten bots.
    auto& bots = race->opponentBotSettings.predefinedOpponents = {};
    for (const EnumInfo::Member& carClass : EnumOf<schema::CarClass>().Members())
      for (const CarInfo::CarPtr& car : CarInfo::CarAllList())
        if (car->data->carClass == static_cast<schema::CarClass>(carClass.value)) {
          bots.push_back({car->data->model});
          break;
        }
    ASSERT_EQ(bots.size(), 5u);
    race->opponentsLimit = 5;
    // An ASSERT inside StartOn leaves only StartOn. The wrapper ends the test as well.
    ASSERT_NO_FATAL_FAILURE(StartOn(race, {scene, route}));
    RunUntil(0.1f);
    PlayerContext::Car()->Freeze(false);  // the race would end with the player's finish
    ASSERT_TRUE(FramesUntil([] { return std::ranges::all_of(Opponents(), &Participant::isRaceEnded); }, 130));
    const bool isLesson = scene == GetName(SceneName::Track_tutorial) || route == "NY_School";
    for (const ParticipantPtr& bot : Opponents()) {
      EXPECT_GT(bot->stoppedTime, isLesson ? 20 : 45) << ToText(bot->currentCarName);
      EXPECT_GT(bot->coveredDistancePercent, 99) << ToText(bot->currentCarName);
    }
    const Track& layout = *Road::Instance()->track;
    // Where a route is laid out from streets, triple nitro and the hidden object come from AddFork
    // alone, so at least one street needs a short cut.
    for (const char* goal : {"race/pickups/triple_nitro", "track/hidden_object", "track/goal_volume"})
      EXPECT_TRUE(isLesson || std::ranges::count(layout.objects, goal, &Track::Object::templatePath)) << goal;
    // Holds both ways: some bot must use a ramp with a trick, and without such a ramp no trick may
    // be counted.
    EXPECT_EQ(std::ranges::any_of(Opponents(), PerformsTrick), std::ranges::any_of(layout.ramps, HasTrick));
  }
}

INSTANTIATE_TEST_SUITE_P(, EveryRoute,
                         testing::Values("NY_BIG", "LONDON_test", "TOKYO", "Beijing", "Track_tutorial"),
                         [](const auto& info) { return std::string(info.param); });

// A player at the buttons, in the starter car, against the bots of the campaign's first race.
class FirstRace : public Routes {
 protected:
  struct Driver {
    int reactionSteps;  // between two looks at the road
    float sloppiness;   // degrees by which the car may point elsewhere
    bool usesNitro;
  };

  // Seconds behind the winner.
  float Gap(const Driver& driver) {
    if (!Race::Instance()) Start("finish_first");
    const RaceEventPtr race = RaceEventUtils::GenerateCampaignRaceEvent(
        *RemotePrefabsManager::Prefabs().campaignRacesPrefab->front());
    RaceStarter::SetAutopilot(false);
    RaceEndController::SetMode(schema::TRaceMode::Campaign);
    StartOn(race, race->trackLocation);
    // The buttons stay as Steer left them for reactionSteps frames, which is what makes a driver
    // slow. The limit ends a race that the player never finishes, and the check behind the loop
    // then fails.
    while (!Player().isRaceEnded && RaceEndController::RaceTime() < 150) {
      Steer(driver);
      Frames(driver.reactionSteps);
    }
    EXPECT_TRUE(Player().isRaceEnded);
    // Starting from the player's own time keeps the gap from falling below zero and makes it
    // exactly 0 when no bot was faster. Bots that are still driving are passed over.
    float best = Player().stoppedTime;
    for (const ParticipantPtr& bot : Opponents())
      if (bot->isRaceEnded) best = std::min(best, bot->stoppedTime);
    return Player().stoppedTime - best;
  }

 private:
  static void Steer(const Driver& driver) {
    constexpr float lookAhead = 32;  // metres
    const Ref<CarController> car = PlayerContext::Car();
    const RoadSegment* segment = car ? RoadPositionStatic::GetSegment(car->RoadState()) : nullptr;
    // Released before anything else, even if nothing is pressed afterwards; otherwise the turn
    // from the last look would go on.
    DriveButtons::Reset();
    if (!segment || RaceEndController::RaceTime() <= 0) return;
    float distance = car->RoadState().splineParameter + lookAhead;
    // Beyond the segment's end the rest is measured on the default successor. From 180 m on a
    // segment of 200 m the target is at 212, so 12 m into the next one.
    if (const float length = segment->Lanes().front().Length(); distance > length) {
      distance -= length;
      segment = segment->RightEdge().defaultSegment->segment;
    }
    const Vec3 way = segment->Surfaces().front().EvaluatePosition(distance, 0.5f) - car->Object().Position();
    // Both directions are made level first, so that a slope or a jump doesn't count as a wrong
    // heading.
    const float turn = SignedAngle(ProjectOnPlane(car->Object().Forward(), Vec3::Up()),
                                   ProjectOnPlane(way, Vec3::Up()), Vec3::Up());
    if (std::fabs(turn) > driver.sloppiness)
      DriveButtons::Press(turn > 0 ? DriveButton::TurnRight : DriveButton::TurnLeft);
    else if (driver.usesNitro)
      DriveButtons::Press(DriveButton::Nitro);
  }
};

TEST_F(FirstRace, IsCloseForACarelessDriverAndWonByAGoodOne) {
  const auto middleGap = [this](const Driver& driver) {  // one crash decides a single race
    std::array gaps{Gap(driver), Gap(driver), Gap(driver), Gap(driver), Gap(driver)};
    std::ranges::sort(gaps);
    return gaps[2];
  };
  EXPECT_LT(middleGap({.reactionSteps = 10, .sloppiness = 6, .usesNitro = false}), 12);
  // No gap is negative, so a median of 0 means that at least three of the five races were won.
  EXPECT_EQ(middleGap({.reactionSteps = 3, .sloppiness = 2, .usesNitro = true}), 0);
}

}  // namespace
}  // namespace zr
