#include "race/session/scene/race_course.h"

#include <algorithm>
#include <numeric>
#include <ranges>

#include "platform/core/format.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/session/definitions/scene_tracks_storage.h"
#include "race/session/flow/race_end_collider.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_point.h"
#include "race/track/road.h"
#include "race/track/track.h"
#include "race/track/track_places.h"

namespace zr {
namespace {

SceneObject& CreateAt(const TrackPlaces::Place& place, std::string name, SceneObject& parent) {
  SceneObject& object = SceneObject::Create(std::move(name), parent);
  object.SetPose(place.position, place.rotation);
  return object;
}

// The last one of the first team, which has the front half of the grid. So no two of a team share one of its four files.
constexpr int placeInTeamRace = 4;

// The numbers of the grid's places in the order in which they are taken: in the leagues first by humans, and by the first team
// before the second one. Whoever burns nitro at the start wrecks the car ahead in his file. With up to four humans, that is
// always a bot's.
std::vector<int> OrderOfPlaces(size_t count) {
  std::vector<int> numbers(count);
  std::iota(numbers.begin(), numbers.end(), 1);
  if (RaceEndController::IsTeamRace())
    std::ranges::reverse(numbers | std::views::take(placeInTeamRace));
  else if (RaceEndController::IsMultiplayer())
    std::ranges::rotate(numbers, numbers.begin() + 1);
  return numbers;
}

RaceEndCollider& AddFinishLine(const TrackPlaces& places, SceneObject& parent) {
  // metres; deep enough that the fastest car can't pass it within one step.
  constexpr float height = 6, depth = 3;
  SceneObject& finish = CreateAt(places.finish, "finish line", parent);
  BoxCollider& line = finish.Add<BoxCollider>();
  line.isTrigger = true;
  line.center = {0, height / 3, depth / 2};
  line.size = {places.finishWidth, height, depth};
  return finish.Add<RaceEndCollider>();
}

}  // namespace

template struct Registered<RaceCourse>;

void RaceCourse::OnCreated() {
  using Type = CarSpawnPoint::Type;
  const TrackPlaces places = TrackPlaces::Find(*Get<Road>()->track);
  SceneObject& course = SceneObject::Create("course", Object());
  course.SetActive(false);  // no hook runs before all parts have their settings

  SceneObject& grid = CreateAt(places.grid.at(size_t(playerGridPlace - 1)), "grid", course);
  const int playersPlace = RaceEndController::IsTeamRace() ? placeInTeamRace : playerGridPlace;
  for (const int number : OrderOfPlaces(places.grid.size()))
    CreateAt(places.grid[size_t(number - 1)], Format("spawn {0}", number), grid)
        .Add<CarSpawnPoint>()
        .spawnType = number == playersPlace ? Type::Base : Type::SpawnOpponentAtOnTime;
  for (int number = 1; const TrackPlaces::Place& place : places.respawns)
    CreateAt(place, Format("respawn {0}", number++), course).Add<CarSpawnPoint>().spawnType = Type::Respawn;
  SceneObject& finishLines = SceneObject::Create("finish lines", course);
  finishLines.Add<RaceEndCollidersCollection>();
  RaceEndCollider& finish = AddFinishLine(places, finishLines);

  course.SetActive(true);
  Race::Instance()->modeSettings.push_back(
      {.trackCodeName = trackCodeName, .startGroup = grid, .finishCollider = finish});
}

void RaceCourse::Describe(FieldTable& table) {
  table.Field("trackCodeName", &RaceCourse::trackCodeName)
      .Field("playerGridPlace", &RaceCourse::playerGridPlace);
}

template struct Registered<RouteChoice>;

void RouteChoice::OnCreated() {
  const SceneTracksStorage& tracks = SceneTracksStorage::Shipped();
  const int scene = tracks.GetSceneIndex(Object().InScene().Name());
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  const int selected = race ? tracks.GetTrackIndex(scene, race->trackLocation.trackCodeName) : -1;
  const SceneTracks::Data& route = tracks.GetTrackData(scene, std::max(selected, 0));
  Get<Road>()->track = Track::Load(route.file);
  Get<RaceCourse>()->trackCodeName = route.trackName;
}

void RouteChoice::Describe(FieldTable& table) {
  table.Priority(-1100);  // before the scene's singletons, of which the road is one
}

}  // namespace zr
