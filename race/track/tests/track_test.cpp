#include "race/track/track.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "platform/core/format.h"
#include "platform/core/json.h"
#include "race/session/definitions/race_list.h"
#include "race/session/definitions/scene_tracks_storage.h"
#include "race/tests/road_fixture.h"
#include "race/track/road_position_static.h"
#include "race/track/track_places.h"

namespace zr {
namespace {

// Fails unless the check tells of `reason` in the track that it was given.
void ExpectRefusal(const std::string& reason, const std::function<void()>& check) {
  try {
    check();
    ADD_FAILURE() << "accepted: " << reason;
  } catch (const TrackError& error) {
    EXPECT_TRUE(std::string_view(error.what()).starts_with("content/tracks/first.json: " + reason))
        << error.what();
  }
}

TEST(Track, RefusesWhatCannotBeDriven) {
  World world;
  Track track;
  auto segment = [&](std::string_view name) -> Track::Segment& {
    return *std::ranges::find(track.segments, name, &Track::Segment::name);
  };
  struct Case {
    const char* reason;
    std::function<void()> damage;
  };
  const std::vector<Case> cases = {
      {"Segment '2 sweep' ends 20.0 m away from the start of '3 esses'",
       [&] { segment("3 esses").points.front().position.x += 20; }},
      {"Segment '6 bend' ends with another width or bank than '7 jump' starts with",
       [&] { segment("6 bend").points.back().width = 12; }},
      {"Segment '5 gap' has fewer than two points", [&] { segment("5 gap").points.clear(); }},
      {"Segment '8 hook' leads nowhere: the loop doesn't close", [&] { segment("8 hook").next.clear(); }},
      {"Segment '8 hook' leads to 'moon', which the track doesn't have",
       [&] { segment("8 hook").next = {"moon"}; }},
      {"No segment leads to '5 gap': the loop doesn't close", [&] { segment("3 esses").next.pop_back(); }},
      {"Segment '5 gap' bends more tightly than its width allows",
       [&] { segment("5 gap").points[4].width = 90; }},
      {"Segment '8 hook' bends by 2",  // more than 200 degrees: it takes in the straight and the next bend
       [&] {
         std::vector<Track::Point>& points = segment("8 hook").points;
         for (const char* name : {"1 grid", "2 sweep"})
           points.insert(points.end(), segment(name).points.begin() + 1, segment(name).points.end());
         segment("8 hook").next = {"3 esses"};
         std::erase_if(track.segments,
                       [](const Track::Segment& s) { return s.name[0] == '1' || s.name[0] == '2'; });
       }},
      {"Segment '1 grid' is 40 m long: it has to be longer than 60 m",
       [&] {
         std::vector<Track::Point>& points = segment("1 grid").points;
         points = {points.front(), points.front()};
         points.back().position.z += 40;
         segment("2 sweep").points.front() = points.back();
       }},
      {"Segment '3 esses' is steeper than 45 degrees, ",
       [&] { segment("3 esses").points[3].position.y = 5000; }},
  };
  for (const Case& c : cases) {
    track = *Resources::Load<Track>("tracks/first");
    c.damage();
    ExpectRefusal(c.reason, [&] { track.BuildSegments(); });
  }
}

// A car is thrown about where its game has other roads than the race server, so game servers refuse other versions.
TEST(Track, OtherRoadsNeedAHigherVersion) {
  double area = 0;    // square metres between the outer lanes
  double places = 0;  // changes, by metres, with each place of what stands on the roads
  std::string names;  // of races and their routes, and what stands there
  std::vector<std::string> files;
  {
    const World world;
    for (const RaceEventPtr& race : RaceListAsset::AllRaces().RaceList())
      names += race->codeName + race->trackLocation.trackCodeName;
    const SceneTracksStorage& shipped = SceneTracksStorage::Shipped();
    for (const std::string& scene : shipped.SceneNames())
      for (const SceneTracks::Data& route : shipped.GetSceneTracks(scene)->trackData) {
        names += route.trackName;
        files.push_back(route.file);
      }
  }
  for (const std::string& file : files) {
    World world;
    Road& road = SceneObject::Create("road").Add<Road>();
    road.track = Track::Load(file);
    road.Init();
    for (int id = 1; const RoadSegment* segment = Road::GetSegmentByIndex(id); ++id) {
      constexpr int pieces = 50;
      const SplineSurface& surface = segment->Surfaces().front();
      const float piece = segment->Lanes().front().Length() / pieces;
      for (float at = 0.5f; at < pieces; ++at)
        area += piece *
                Distance(surface.EvaluatePosition(at * piece, 0), surface.EvaluatePosition(at * piece, 1));
    }
    const auto add = [&](const auto& thing, float along) {
      const Vec3 at = TrackPlaces::On("thing", thing.segment, thing.distance + along, thing.side).position;
      places += at.x + 2 * at.y + 3 * at.z;  // a distance would hardly change with a step to the side
    };
    for (const Track::Segment& segment : road.track->segments) names += ToText(segment.surface);
    for (const Track::Ramp& ramp : road.track->ramps) {
      add(ramp, 0);
      names +=
          Format("{0} {1} {2} {3} {4}", ramp.width, ramp.length, ramp.height, ramp.launchAngle, ramp.gravity);
    }
    for (const Track::Object& row : road.track->objects) {
      for (int i = 0; i < row.count; ++i) add(row, row.spacing * static_cast<float>(i));
      names += row.templatePath;
    }
  }
  const size_t sumOfNames = std::hash<std::string>()(names) % 1'000'000;
  constexpr double knownArea = 745249.9, knownPlaces = 2980078.3;
  constexpr size_t knownNames = 457707;
  constexpr double tolerance = 1;  // mathematical libraries differ in the last digits
  EXPECT_TRUE(std::fabs(area - knownArea) < tolerance && std::fabs(places - knownPlaces) < tolerance &&
              sumOfNames == knownNames)
      << "Older games would drive on other roads than their friends. Raise the second number of Application::version "
         "(platform/core/application.h), which keeps them out, and put "
      << Format("{0:0.0}, {1:0.0} and {2}", area, places, sumOfNames) << " here.";
}

using TrackFile = OwnContentTest;

TEST_F(TrackFile, IsRefusedForANumberOrAFileThatCannotBeMeant) {
  Write("hat.json", R"({"name": "hat"})");
  for (const auto& [file, mistake] : {
           std::pair{R"({"Track": {"streets": [{"crest": 1e20}]}})", "Track.streets[0].crest is "},
           {R"({"Track": {"landmarks": [{"mesh": "hat"}]}})",
            "Track.landmarks[0].mesh: no asset of the right type"},
       }) {
    Write("tracks/new.json", file);
    EXPECT_THROW(Track::Load("tracks/new"), TrackError);
    EXPECT_EQ(log.Take(mistake), 1) << mistake;
    log.TakeAll();
  }
}

TEST_F(RoadTest, HoldsOnlyObjectsThatTheRaceCanMake) {
  road.track = Resources::Load<Track>("tracks/first");
  road.Init();
  using Object = Track::Object;
  for (const auto& [reason, damage] : std::initializer_list<std::pair<const char*, void (*)(Object&)>>{
           {"There is no group 'porps' for ", [](Object& row) { row.group = "porps"; }},
           {"'meshes/pickups/coin' isn't a template",
            [](Object& row) { row.templatePath = "meshes/pickups/coin"; }},
           {"A row of ", [](Object& row) { row.count = 5000, row.spacing = 0; }}}) {
    Track track = *road.track;
    damage(track.objects.front());
    ExpectRefusal(reason, [&] { TrackPlaces::Find(track); });
  }

  std::vector<std::string> made;
  for (const char* path : {"scenes/race.json", "scenes/Track_tutorial.json"}) {
    const Json scene = Json::Parse(Resources::ReadFile(path).value());
    for (const Json& object : scene["objects"].Items())
      for (const char* maker : {"TrackObjects", "GateChain", "LapChain"})
        if (object["components"].Has(maker)) made.push_back(object["name"].AsText());
  }
  EXPECT_TRUE(std::ranges::is_permutation(made, Track::groups));
}

// The segments whose road lies below a point, as the wheels find them.
RoadPosition::Preferred SegmentsBelow(const Vec3& point) {
  RoadPosition::Preferred below;
  for (int id = 1; const RoadSegment* segment = Road::GetSegmentByIndex(id); ++id) {
    const SplineSurface& surface = segment->Surfaces().front();
    SplineSurface::Place place;
    if (!surface.GetClosestPoint(point, 20, place)) continue;
    const Vec3 away = point - surface.EvaluatePosition(place.splineParameter, place.interpolation);
    if (Length(Vec2{away.x, away.z}) < 0.1f) below.ids[below.count++] = static_cast<uint8_t>(id);
  }
  return below;
}

TEST_F(RoadTest, ACarNeverLosesTheFirstTrack) {
  road.track = Resources::Load<Track>("tracks/first");
  road.Init();
  constexpr float speed = 0.8f;  // metres in a step: 40 m/s
  const std::vector<std::string> branches{"4 terrace", "5 gap"};
  for (const std::string& branch : branches) {
    std::vector<const RoadSegment*> lap;
    for (const Track::Segment& segment : road.track->segments)
      if (segment.name == branch || std::ranges::find(branches, segment.name) == branches.end())
        lap.push_back(Road::FindSegment(segment.name));

    RoadPosition position;
    Vec3 car = lap.front()->Surfaces().front().EvaluatePosition(speed, 0.5f);
    RoadPositionStatic::AttachToRoad(position, car, Vec3::Forward());
    float travelled = speed, expected = 0;
    for (const RoadSegment* segment : lap) {
      const float length = segment->Lanes().front().Length();
      expected += length;
      // Weaves from side to side within each segment, and flies for a while behind the ramp.
      for (float at = segment == lap.front() ? 2 * speed : 0; at < length; at += speed) {
        const float sway = std::sin(at / length * 2 * pi);
        const CurvePointFast place =
            segment->Surfaces().front().Evaluate(at, 0.5f + 0.45f * sway * sway * sway);
        const bool flies = segment->name == "7 jump" && at > 44 && at < 90;
        const Vec3 height = Vec3::Up() * (flies ? 4 * std::sin((at - 44) / 46 * pi) : 0);
        const Vec3 last = std::exchange(car, place.position + height);
        const RoadPosition before = position;
        RoadPositionStatic::UpdateTarget(position, car, car - last);
        if (!flies) RoadPositionStatic::SetSegments(position, SegmentsBelow(car));
        RoadPositionStatic::Validate(position);
        ASSERT_TRUE(RoadPositionStatic::IsValid(position)) << segment->name << " " << at;

        // Where the branches part they lie on the same ground, and a car may change from one to the other.
        const RoadSegment &from = *RoadPositionStatic::GetSegment(before),
                          &to = *RoadPositionStatic::GetSegment(position);
        const bool isSameStart = from.LeftEdge().crossRoad == to.LeftEdge().crossRoad;
        const float step = isSameStart ? position.splineParameter - before.splineParameter
                                       : Road::GetDistanceTo(before, position);
        ASSERT_GT(step, -0.05f) << segment->name << " " << at;
        ASSERT_LT(step, 3 * speed) << segment->name << " " << at;
        travelled += step;
      }
    }
    EXPECT_NEAR(travelled, expected, 2);
  }
}

}  // namespace
}  // namespace zr
