/*
 * Runs the camera intro before a race, either round single cars or round two teams in turn.
 * OnStarted starts the coroutine Run on the rig's animator; it waits for the race bundle, then
 * plays moves one after another, while OnLateFrame updates the view and listens for a skip. The
 * end of the coroutine and a skip both go through NextCamera, where Finish lets only the first of
 * them select the next camera. CarCameraFlyAround reads its chosen positions and moves at the same
 * _currentStep, so both lists must reach that far before a FlyAround begins.
 */
#include "graphics/cameras/start/car_camera_fly_around.h"

#include <algorithm>

#include "foundation/upward/tutorial_state.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/session/spawning/car_spawn_point.h"
#include "race/traps/bosses/boss_nyc_controller.h"
#include "race/upward/race_intro_banners.h"

namespace zr {

template struct Registered<CarCameraFlyAround>;
template struct Registered<CarCameraFlyAroundTeam>;

namespace {

bool IsBossTrial() { return RaceEndController::GetRaceType() == schema::TRaceGoalType::BossTrial; }

// Empty outside a boss trial and for as long as the encounter has no car, so callers fall back to
// the grid.
Ref<SceneObject> BossCar() {
  const Ref<BossNYCController> encounter = IsBossTrial() ? BossNYCController::Instance() : nullptr;
  return encounter && encounter->Car() ? encounter->Car()->Object() : Ref<SceneObject>();
}

// The count must be above 0, because callers use the result as an index.
int RandomIndex(size_t count) { return Random::Shared().Range(0, static_cast<int>(count)); }

template <class T>
T TakeAt(std::vector<T>& list, int index) {
  T taken = list.at(static_cast<size_t>(index));
  list.erase(list.begin() + index);
  return taken;
}

// None for a player who has no car yet.
std::optional<Vec3> StartPlaceOf(const TeamCompetitionManager::TeamPlayer& player) {
  if (!player.participant || !player.participant->currentCarController) return {};
  // A car that stands more than 30 m from the start points in use counts with its own position.
  return CarCameraFlyAround::NearestSpawnPointTo(
      player.participant->currentCarController->Object().Position());
}

}  // namespace

// True only between two steps: the race has been prepared, but steering has not been learnt yet.
bool IntroCarCamera::IsTutorialIntro() {
  const TutorialState& tutorial = Tutorial();
  return tutorial.EnableTutorial() && tutorial.IsStepComplete(TutorialStepName::Step1PrepareRace) &&
         !tutorial.IsStepComplete(TutorialStepName::Step2Steering);
}

bool IntroCarCamera::IsSkipRequested() {
  const bool isPressed =
      Input::AnyKeyWentDown() || std::ranges::count(Input::Touches(), Touch::Phase::Began, &Touch::phase) > 0;
  // A press during a pause, when the time scale is 0, does not count as a skip.
  return isPressed && Time::Scale() > 0 && !UNetwork::IsConnected();
}

void IntroCarCamera::HideBanners() {
  RaceIntroBanners& banners = Upward<RaceIntroBanners>::Get();
  banners.HideAll();
  banners.SetVisibleTeamCarHud(false);
}

bool IntroCarCamera::Finish() {
  // The coroutine's end and a skip can both arrive here. The exchange sets the flag and returns
  // its old value, so a second caller gets false and must not switch cameras again.
  if (std::exchange(_isFinished, true)) return false;
  _animator->StopAllRoutines();
  HideBanners();
  _animator->SetEnabled(false);
  return true;
}

bool IntroCarCamera::RunLateFrame() {
  // During a blend, and once the flight is over, the base class drives the camera and no skip is
  // accepted.
  if (_isFinished || IsFadeEffect()) {
    CarCamera::OnLateFrame();
    return false;
  }
  UpdateCamera(Time::Delta(), Time::RealDelta());
  return IsSkipRequested();
}

// --- alone ---

Vec3 CarCameraFlyAround::NearestSpawnPointTo(const Vec3& point) {
  Vec3 nearest = point;
  // The limit doubles as the first value to beat. With starts 10 m and 20 m away, 100 is below 900
  // and is taken, then 400 is not below 100 and is passed over. A start at exactly 30 m does not
  // count.
  float least = MinSqrDistanceFromBasePoint;
  for (const Ref<CarSpawnPoint>& start : CarSpawnPoint::UsedStartPoints()) {
    if (!start) continue;
    const Vec3 position = start->Object().Position();
    if (LengthSquared(position - point) >= least) continue;
    least = LengthSquared(position - point);
    nearest = position;
  }
  return nearest;
}

int CarCameraFlyAround::FlyAroundsCount() const {
  const bool isEarlyTutorial =
      Tutorial().EnableTutorial() && !Tutorial().IsStepComplete(TutorialStepName::Step4Leagues);
  return isEarlyTutorial || RaceEndController::IsTeamRace() ? _numFlyArounds : _numFlyAroundsNoTeams;
}

void CarCameraFlyAround::OnStarted() { _animator->StartRoutine(Run()); }

Routine CarCameraFlyAround::Run() {
  constexpr int teammates = 3;
  while (!Race::IsBundleLoaded()) co_await NextFrame();
  const schema::TRaceMode mode = RaceEndController::CurrentMode();
  // These modes have no flight, and without any moves there is nothing to play; the next camera
  // comes at once, without a fade.
  if (mode == schema::TRaceMode::Event || mode == schema::TRaceMode::DailyChallenge ||
      _randomAnimations.empty()) {
    NextCamera(false);
    co_return;
  }
  const bool isMultiplayer = RaceEndController::IsMultiplayer();
  // This must precede both selections, because they take their length from FlyAroundsCount.
  if (isMultiplayer && RaceEndController::IsTeamRace()) _numFlyArounds = teammates;
  SelectPositions();
  SelectAnimations();

  const Ref<CarController> car = PlayerContext::Car();
  // Replaces the rotation that SelectPositions gave the rig; the base point's rotation serves only
  // while the player has no car.
  RigRoot().SetRotation(car ? car->Object().Rotation() : _basePointRotation);
  HideBanners();
  if (isMultiplayer) {
    // The list is copied, because players may leave during the flight.
    const TeamCompetitionManager::Team team =
        TeamCompetitionManager::Instance()->GetTeam(PlayerContext::Player().team);
    for (const TeamCompetitionManager::TeamPlayerPtr& player : team) {
      const std::optional<Vec3> place = StartPlaceOf(*player);
      // Passes over teammates without a car and the player, and stops flying once the chosen moves
      // are used up.
      if (!place || PlayerContext::IsPlayer(*player->participant) ||
          _currentStep >= _selectedAnimations.size())
        continue;
      // SelectPositions leaves the list empty in a multiplayer race without a boss, so the place
      // added here lands at index _currentStep, where FlyAround reads it.
      _selectedPositions.push_back(*place);
      Upward<RaceIntroBanners>::Get().ShowTeamPlayer(*player, true);
      co_await FlyAround();
    }
  } else {
    while (_currentStep < _selectedAnimations.size()) co_await FlyAround();
  }
  NextCamera(true);
}

Routine CarCameraFlyAround::FlyAround() {
  SetPosition(_selectedPositions.at(_currentStep));
  const float seconds = PlayMove(_selectedAnimations.at(_currentStep));
  _animator->Apply(Time::Delta());
  // A move of 2 s with the default delay of 1 s holds the step for 3 s. The index advances only
  // afterwards, so Follow can still move the place in the meantime.
  co_await Seconds(seconds + _delayBetweenFlyArounds);
  ++_currentStep;
}

void CarCameraFlyAround::SelectPositions() {
  const size_t count = static_cast<size_t>(FlyAroundsCount());
  if (const Ref<SceneObject> boss = BossCar()) {
    // Each step gets the boss's place, so the moves change but the subject does not.
    _selectedPositions.assign(count, boss->Position());
    return RigRoot().SetRotation(boss->Rotation());
  }
  const SceneObject& base = CarSpawnManager::GetBasePoint().Object();
  _selectedPositions.clear();
  _basePointRotation = base.Rotation();
  RigRoot().SetRotation(_basePointRotation);
  // Run adds the teammates' places one at a time as it comes to them.
  if (RaceEndController::IsMultiplayer()) return;

  std::vector<Vec3> candidates;
  for (const Ref<CarSpawnPoint>& start : CarSpawnPoint::UsedStartPoints())
    if (start && LengthSquared(start->Object().Position() - base.Position()) < MinSqrDistanceFromBasePoint)
      candidates.push_back(start->Object().Position());
  // Each start is taken out when used, so none is visited twice. With 7 flights and 5 candidates,
  // the last two go to the base point.
  while (_selectedPositions.size() < count)
    _selectedPositions.push_back(
        candidates.empty() ? base.Position()
                           : TakeAt(candidates, _useRandomAnimation ? RandomIndex(candidates.size()) : 0));
}

// Each move is used once if there are enough of them. Otherwise moves repeat, but never twice in a row.
void CarCameraFlyAround::SelectAnimations() {
  const int count = FlyAroundsCount(), names = static_cast<int>(_randomAnimations.size());
  _selectedAnimations.clear();
  if (names >= count) {
    std::vector<std::string> candidates = IsBossTrial() ? _randomAnimationsHuge : _randomAnimations;
    // Without chance the indexes run down, for three flights 2, 1, 0. Taking from the back keeps
    // the lower indexes valid, and the moves play in reverse order.
    for (int i = 0; i < count; ++i)
      _selectedAnimations.push_back(
          TakeAt(candidates, _useRandomAnimation ? RandomIndex(candidates.size()) : count - 1 - i));
    return;
  }
  // Run has already left if there are no names, so the modulo is by at least 1. With three names,
  // a pick of 2 after a 2 becomes (2 + 1) % 3 = 0.
  for (int i = 0, previous = -1; i < count; ++i) {
    const int pick = _useRandomAnimation ? RandomIndex(_randomAnimations.size()) : i % names;
    previous = pick == previous ? (previous + 1) % names : pick;
    _selectedAnimations.push_back(_randomAnimations[static_cast<size_t>(previous)]);
  }
}

void CarCameraFlyAround::Follow(const SceneObject& car) {
  // Overwrites the later steps too, so that the next FlyAround does not throw the rig back to
  // where the car stood before.
  std::ranges::fill(_selectedPositions, car.Position());
  RigRoot().SetPose(car.Position(), car.Rotation());
}

void CarCameraFlyAround::OnLateFrame() {
  // The rig has to be moved before RunLateFrame, which updates the camera from it.
  if (const Ref<SceneObject> boss = BossCar())
    Follow(*boss);
  else if (IsTutorialIntro() && PlayerContext::Car())
    Follow(PlayerContext::Car()->Object());
  // RunLateFrame stands first because it also updates the view; a boss trial and the tutorial only
  // ignore its answer.
  if (RunLateFrame() && !IsBossTrial() && !IsTutorialIntro()) NextCamera(true);
}

void CarCameraFlyAround::NextCamera(bool fade) {
  constexpr float farthestFadeSquared = 300;  // square metres; from farther away it cuts
  if (!Finish()) return;
  // The tutorial passes over the countdown camera and always blends into the chase.
  if (IsTutorialIntro()) return Race::Instance()->SelectCamera(TypeCarCamera::Race, true);
  const Ref<CarController> car = PlayerContext::Car();
  // At 15 m the square is 225 and the fade is allowed; at 20 m it is 400 and the view cuts.
  // Without a car it cuts too.
  const bool isNear =
      car && LengthSquared(car->Object().Position() - Object().Position()) <= farthestFadeSquared;
  Race::Instance()->SelectCamera(_nextCamera, fade && isNear);
}

// --- teams ---

void CarCameraFlyAroundTeam::SetPosition(int teamIndex) {
  Vec3 sum;
  float count = 0;
  for (const TeamCompetitionManager::TeamPlayerPtr& player :
       TeamCompetitionManager::Instance()->GetTeam(teamIndex))
    if (const std::optional<Vec3> place = StartPlaceOf(*player)) {
      sum += *place;
      ++count;
    }
  // The mean of the places: x values of 0, 4 and 8 put the rig at 4. If nobody in the team has a
  // car, the rig keeps its pose and there is no division by 0.
  if (count > 0) RigRoot().SetPose(sum / count, CarSpawnManager::GetBasePoint().Object().Rotation());
}

// The rig begins at the base point, where it stays in a race without teams.
void CarCameraFlyAroundTeam::OnStarted() {
  const SceneObject& base = CarSpawnManager::GetBasePoint().Object();
  RigRoot().SetPose(base.Position(), base.Rotation());
  _animator->StartRoutine(Run());
}

Routine CarCameraFlyAroundTeam::Run() {
  while (!Race::IsBundleLoaded()) co_await NextFrame();
  co_await NextFrame();
  Upward<RaceIntroBanners>::Get().HideAll();
  Upward<RaceIntroBanners>::Get().ShowCity();
  const Ref<CarController> car = PlayerContext::Car();
  RigRoot().SetRotation(car ? car->Object().Rotation() : Quat{});
  for (int team = 2; team >= 1; --team) {
    SetPosition(team);
    Upward<RaceIntroBanners>::Get().ShowTeam(team, RaceEndController::IsTeamRace());
    for (int i = 0; i < _animationsPerTeam; ++i, ++_currentStep) {
      // The last move is remembered across the change of team, so the first move of team 1 is also
      // picked with regard to the last one of team 2.
      _prevAnimation = PickOtherMove(_randomAnimations, _prevAnimation);
      co_await Seconds(PlayMove(_prevAnimation) + _delayBetweenFlyArounds);
    }
    Upward<RaceIntroBanners>::Get().ShowTeam(team, false);
  }
  NextCamera(false);
}

void CarCameraFlyAroundTeam::OnLateFrame() {
  if (!RunLateFrame()) return;
  // A skip leads to the countdown whatever camera the description names; a flight that runs to its
  // end uses the described one.
  _nextCamera = TypeCarCamera::CountDown;
  NextCamera(false);
}

void CarCameraFlyAroundTeam::NextCamera(bool fade) {
  if (Finish()) Race::Instance()->SelectCamera(_nextCamera, fade);
}

void IntroCarCamera::Describe(FieldTable& table) {
  // _isFinished and _currentStep are left out, since they belong to a flight in progress.
  AnimatedCarCamera::Describe(table);
  using T = IntroCarCamera;
  table.Field("nextCamera", &T::_nextCamera);
  table.Field("randomAnimations", &T::_randomAnimations);
  table.Field("delayBetweenFlyArounds", &T::_delayBetweenFlyArounds);
}

void CarCameraFlyAround::Describe(FieldTable& table) {
  IntroCarCamera::Describe(table);
  using T = CarCameraFlyAround;
  // Run overwrites this value in a multiplayer team race.
  table.Field("numFlyArounds", &T::_numFlyArounds);
  table.Field("numFlyAroundsNoTeams", &T::_numFlyAroundsNoTeams);
  table.Field("randomAnimationsHuge", &T::_randomAnimationsHuge);
  table.Field("useRandomAnimation", &T::_useRandomAnimation);
}

void CarCameraFlyAroundTeam::Describe(FieldTable& table) {
  IntroCarCamera::Describe(table);
  using T = CarCameraFlyAroundTeam;
  table.Field("animationsPerTeam", &T::_animationsPerTeam);
}

}  // namespace zr
