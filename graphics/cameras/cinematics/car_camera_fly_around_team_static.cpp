/*
 * Plays a timeline around the starting grid before a race and then hands over to the next camera.
 * Run chooses the timeline by track, starts it, waits in a networked race for the cars, sorts them
 * to two markers and starts it again, in team races with tracks chosen by our team's place.
 * UpdateCamera copies this object's pose into the camera's state. The timer, a skip request and
 * the fallback all end in NextCamera, which acts once.
 */
#include "graphics/cameras/cinematics/car_camera_fly_around_team_static.h"

#include <stdexcept>
#include <utility>

#include "foundation/objects/object_extensions.h"
#include "graphics/cameras/car_cameras_asset.h"
#include "graphics/cameras/start/car_camera_fly_around.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "graphics/car_fx/shaders/car_disolve.h"
#include "meta/leagues/league_manager.h"
#include "platform/core/time.h"
#include "platform/timeline/playable_director.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/session/spawning/car_spawn_point.h"
#include "race/upward/looks/car_vfx.h"
#include "race/upward/race_intro_banners.h"

namespace zr {

template struct Registered<CarCameraFlyAroundTeamStatic>;

namespace {

using StaticIntro = CarCameraFlyAroundTeamStatic;

std::vector<Ref<CarController>> CarsOfTeam(int team) {
  std::vector<Ref<CarController>> cars;
  // Players still without a car are left out. An empty team throws, as StandsNearerFirst would
  // take its middle to be the origin.
  for (const auto& player : TeamCompetitionManager::Instance()->GetTeam(team))
    if (player->participant && player->participant->currentCarController)
      cars.push_back(player->participant->currentCarController);
  if (cars.empty()) throw std::logic_error("there's an empty team !!!!1");
  return cars;
}

// Compares squared distances from the cars' mean position: cars at 2 and 4 on a line have their
// middle at 3, nearer to a marker at 0 (9) than to one at 10 (49). A tie counts as the second.
bool StandsNearerFirst(std::span<const Ref<CarController>> cars, const Vec3& first, const Vec3& second) {
  Vec3 middle;
  for (const Ref<CarController>& car : cars)
    middle += car->Object().Position() / static_cast<float>(cars.size());
  return LengthSquared(middle - first) < LengthSquared(middle - second);
}

bool AllPlayersHaveCars() {
  return std::ranges::all_of(TeamCompetitionManager::Instance()->Players(), [](const auto& player) {
    return player->participant && player->participant->currentCarController;
  });
}

}  // namespace

bool StaticIntro::LocalSettings::HaveTheSame(const TrackLocation& other) const {
  return trackLocation.sceneName == other.sceneName && trackLocation.trackCodeName == other.trackCodeName;
}

int& StaticIntro::OurTeamNumber() {
  struct OurTeam {
    int slot = 0;
  };
  return WorldState<OurTeam>().slot;
}

const StaticIntro::Team* StaticIntro::GetTeam(int slot) const {
  return slot == 1 && _team1 ? &*_team1 : slot == 2 && _team2 ? &*_team2 : nullptr;
}

void StaticIntro::OnCreated() {
  _instance = this;
  CarCamera::OnCreated();
}

Routine StaticIntro::Run() {
  const SceneObject& grid = *CarSpawnManager::GetBasePoint().Object().Parent();
  GetRoot(Object()).SetPose(grid.Position(), grid.Rotation());
  _playableDirector->Object().SetLocalPose({}, {});
  while (!Race::IsBundleLoaded()) co_await NextFrame();

  RaceEndController::HideUI();
  IntroCarCamera::HideBanners();
  Upward<RaceIntroBanners>::Get().ShowCity();
  const RaceEventPtr race = RaceEndController::TargetRaceEvent();
  const auto intro = std::ranges::find_if(_localSettings, [&](const LocalSettings& each) {
    return race && each.HaveTheSame(race->trackLocation);
  });
  if (intro == _localSettings.end()) {
    StartRoutine(HandOverAfter(0, _ifNoLocalSettingsFoundFallback));
    co_return;
  }
  const bool isAlone = (!Race::Instance() || !Race::Instance()->OpponentsExist()) && !UNetwork::IsConnected();
  SetActiveSafe(_versus, !isAlone);
  // Alone or in an event the timeline runs from its beginning, with no wait and no teams.
  if (isAlone || RaceEndController::CurrentMode() == schema::TRaceMode::Event) {
    Play(intro->timeline, 0);
    co_return;
  }

  // Runs already while the other players' cars are awaited. The teams come after the wait, since
  // CarsOfTeam throws for a team without cars.
  Play(intro->timeline, CalculateTime(intro->timeline->Duration()));
  while (UNetwork::IsConnected() && !AllPlayersHaveCars()) co_await NextFrame();
  InitTeams(intro->team1Position, intro->team2Position);
  if (RaceEndController::IsTeamRace()) {
    const bool isFirst = OurTeamIsFirst(intro->team1Position->Position(), intro->team2Position->Position());
    OurTeamNumber() = isFirst ? 1 : 2;
    // With our team at the first marker, team2Tracks play and team1Tracks are muted; at the second
    // it is the other way round.
    EnableDisableTracks(intro->timeline, isFirst ? intro->team2Tracks : intro->team1Tracks,
                        isFirst ? intro->team1Tracks : intro->team2Tracks);
  }
  // The clock went on during the wait, so the time is computed anew. This may start a second
  // hand-over timer; whichever comes first stops the other.
  Play(intro->timeline, CalculateTime(intro->timeline->Duration()));
  ShowCarDisolve();
}

float StaticIntro::CalculateTime(float duration) {
  constexpr float endsBeforeStart = 3;  // seconds
  // Race time is negative before the start. A timeline of 12 s at race time -10 begins at 12 + 3 -
  // 10 = 5 and has 7 s left, so it ends 3 s before the start; at -20 the sum is -5 and it begins
  // at 0.
  return RaceEndController::Instance()
             ? std::max(0.0f, duration + endsBeforeStart + RaceEndController::RaceTime())
             : 0;
}

// The debug loop ignores the time and never hands over; in the tutorial intro the timeline holds
// its end without a timer.
void StaticIntro::Play(std::shared_ptr<Timeline> timeline, float time) {
  if (_debugAnimation) return _playableDirector->Play(timeline, PlayableDirector::WrapMode::Loop);
  _playableDirector->Play(timeline, PlayableDirector::WrapMode::Hold);
  _playableDirector->time = time;
  if (!IntroCarCamera::IsTutorialIntro())
    StartRoutine(HandOverAfter(timeline->Duration() - time, _nextCamera));
}

Routine StaticIntro::HandOverAfter(float seconds, TypeCarCamera type) {
  co_await Seconds(std::max(seconds, 0.0f));
  NextCamera(type, false);
}

void StaticIntro::EnableDisableTracks(std::shared_ptr<Timeline> timeline, std::span<const int> enable,
                                      std::span<const int> disable) const {
  // The track numbers belong to the timeline, so it is set first, and the graph is rebuilt last to
  // take up the mute flags. A track in both lists ends up muted.
  _playableDirector->playableAsset = std::move(timeline);
  for (const int track : enable) _playableDirector->SetMuted(static_cast<size_t>(track), false);
  for (const int track : disable) _playableDirector->SetMuted(static_cast<size_t>(track), true);
  _playableDirector->RebuildGraph();
}

void StaticIntro::InitTeams(Ref<SceneObject> marker1, Ref<SceneObject> marker2) {
  // Both slots get their marker even if no cars follow. Outside team races the one team goes into
  // the second slot, whichever marker it stands near.
  _team1 = Team{marker1, {}, {}};
  _team2 = Team{marker2, {}, {}};
  const bool isTeamRace = RaceEndController::IsTeamRace();
  for (const int number :
       isTeamRace ? std::vector{1, 2} : std::vector{TeamCompetitionManager::defaultTeamSingle}) {
    const std::vector<Ref<CarController>> cars = CarsOfTeam(number);
    const bool isFirst = StandsNearerFirst(cars, marker1->Position(), marker2->Position());
    (isTeamRace && isFirst ? _team1 : _team2) = Team{isFirst ? marker1 : marker2, GetDisolves(cars), cars};
  }
}

bool StaticIntro::OurTeamIsFirst(const Vec3& marker1, const Vec3& marker2) {
  return !RaceEndController::IsTeamRace() || StandsNearerFirst(CarsOfTeam(1), marker1, marker2);
}

std::vector<Ref<CarDisolve>> StaticIntro::GetDisolves(std::span<const Ref<CarController>> cars) const {
  std::vector<Ref<CarDisolve>> disolves;
  for (const Ref<CarController>& car : cars) {
    const Ref<CarDisolve> disolve = disolves.emplace_back(GetOrCreate<CarDisolve>(car));
    VfxData::Of(*car).disolveEffect = disolve;
    disolve->settings = _carDisolveSettings;
  }
  return disolves;
}

void StaticIntro::ShowCarDisolve() {
  for (CarController* car : CarController::Instances()) Upward<CarVfx>::Get().SetDissolveActive(*car, true);
}

void StaticIntro::TurnOffDisolves(const Team* team) {
  // A slot is empty when the intro ends before the teams are sorted.
  if (!team) return;
  for (const Ref<CarDisolve>& disolve : team->disolves)
    if (disolve) disolve->SetEnabled(false);
}

void StaticIntro::TurnOffTeamDisolves() const {
  TurnOffDisolves(GetTeam(1));
  TurnOffDisolves(GetTeam(2));
}

void StaticIntro::StopPlaying() {
  // This also ends Run if it still waits for cars, and the pending hand-over.
  StopAllRoutines();
  IntroCarCamera::HideBanners();
  if (_playableDirector) _playableDirector->Stop();
}

void StaticIntro::NextCamera(TypeCarCamera type, bool fade) {
  // The timer and a skip request can both arrive; the second would select a camera again.
  if (std::exchange(_isFinished, true)) return;
  StopPlaying();
  if (RaceEndController::IsTeamRace()) TurnOffTeamDisolves();
  Race::Instance()->SelectCamera(type, fade);
}

void StaticIntro::Skip() {
  auto* intro = dynamic_cast<StaticIntro*>(CarCamerasAsset::CurrentCamera().Get());
  if (!intro) return;
  PlayableDirector& director = *intro->_playableDirector;
  // Jumps to the end before stopping. Unlike NextCamera, this path selects no camera and leaves
  // _isFinished alone.
  if (director.playableAsset) director.time = director.playableAsset->Duration();
  intro->StopPlaying();
  intro->TurnOffTeamDisolves();
}

void StaticIntro::OverrideDirectorTransform(const Vec3& position, const Quat& rotation, bool enable) {
  _overridePosition = position;
  _overrideRotation = rotation;
  _overrideTransform = enable;
}

void StaticIntro::OnLateFrame() {
  // An override lasts one frame, so it has to be set anew for each frame in which it should hold.
  if (std::exchange(_overrideTransform, false))
    _playableDirector->Object().SetLocalPose(_overridePosition, _overrideRotation);
  else
    _playableDirector->Object().SetLocalPose({}, {});
  if (_debugAnimation) return;
  // Once finished or while fading, the base class handles the frame and a skip request is no
  // longer looked at.
  if (_isFinished || IsFadeEffect()) return CarCamera::OnLateFrame();

  UpdateCamera(Time::Delta(), Time::RealDelta());
  const bool isOfflineLeagueRace = LeagueManager::Instance() && LeagueManager::Instance()->IsOfflineRace();
  if (IntroCarCamera::IsSkipRequested() && !IntroCarCamera::IsTutorialIntro() && !isOfflineLeagueRace)
    NextCamera(TypeCarCamera::CountDown, false);
}

void StaticIntro::UpdateCamera(float, float) {
  _cameraState.position = Object().Position();
  _cameraState.rotation = Object().Rotation();
}

void StaticIntro::LocalSettings::Describe(FieldTable& table) {
  using T = LocalSettings;
  table.Field("name", &T::name);
  table.Field("trackLocation", &T::trackLocation);
  table.Field("timeline", &T::timeline);
  table.Field("team1Tracks", &T::team1Tracks);
  table.Field("team2Tracks", &T::team2Tracks);
  table.Field("team1Position", &T::team1Position);
  table.Field("team2Position", &T::team2Position);
}

void StaticIntro::Describe(FieldTable& table) {
  using T = StaticIntro;
  table.Field("playableDirector", &T::_playableDirector).Field("versus", &T::_versus);
  table.Field("nextCamera", &T::_nextCamera);
  table.Field("localSettings", &T::_localSettings);
  table.Field("ifNoLocalSettingsFoundFallback", &T::_ifNoLocalSettingsFoundFallback);
  table.Field("carDisolveSettings", &T::_carDisolveSettings);
  table.Field("disolveBehaviourOnSkip", &T::_disolveBehaviourOnSkip);
  table.Field("debugAnimation", &T::_debugAnimation);
  table.Field("wireframeQueue", &T::wireframeQueue);
}

}  // namespace zr
