/*
 * Runs cameras whose motion comes from animation clips. Code moves only the root of the rig, the
 * animator moves the camera within it, and UpdateCamera copies the resulting pose into the
 * camera's state. CarCameraAnimation uses none of this motion and selects a fly-around as soon as
 * it starts. CarCameraIdle loops: Play picks a clip and sets the time for the next one, and
 * OnLateFrame starts that when the time has come.
 */
#include "graphics/cameras/start/animated_car_camera.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/upward/looks/race_cameras.h"
#include "race/upward/race_intro_banners.h"

namespace zr {

template struct Registered<CarCameraAnimation>;
template struct Registered<CarCameraIdle>;

// Removes each copy of `previous` before drawing. From {a, b} after a comes b; from {a} after a
// nothing is left, so the first name is repeated. An empty list throws in at().
std::string PickOtherMove(const std::vector<std::string>& names, const std::string& previous) {
  std::vector<std::string> others = names;
  std::erase(others, previous);
  return others.empty() ? names.at(0) : AtRandom(others);
}

// Moving the root keeps the animated pose relative to the rig, which the clip would overwrite on
// the camera itself.
SceneObject& AnimatedCarCamera::RigRoot() const { return GetRoot(Object()); }

float AnimatedCarCamera::PlayMove(const std::string& name) {
  _animator->Play(name);
  return _animator->ClipLength(name);
}

void AnimatedCarCamera::UpdateCamera(float, float) {
  _cameraState.position = Object().Position();
  _cameraState.rotation = Object().Rotation();
}

void CarCameraAnimation::OnStarted() {
  SetPosition(CarSpawnManager::GetBasePoint().Object().Position());
  RaceIntroBanners& banners = Upward<RaceIntroBanners>::Get();
  banners.SetVisibleTeamCarHud(true);
  banners.ShowCity();
  banners.HideAll();
  _animator->SetEnabled(false);
  // Multiplayer races and events introduce the teams; other races fly around without them. The
  // race must already exist here.
  const bool showsTeams =
      RaceEndController::IsMultiplayer() || RaceEndController::CurrentMode() == schema::TRaceMode::Event;
  Race::Instance()->SelectCamera(showsTeams ? TypeCarCamera::FlyAroundTeam : TypeCarCamera::FlyAround, false);
}

// Without a player's car the rig stays where it was.
void CarCameraIdle::SetPosition() {
  if (const Ref<CarController> car = PlayerContext::Car())
    AnimatedCarCamera::SetPosition(car->Object().Position());
}

// At 100 s, a clip of 4 s and a pause of 0.5 s put the next move at 104.5 s.
void CarCameraIdle::NextAnim(float time) { _endTime = Time::Now() + time + _pauseBetweenAnimations; }

void CarCameraIdle::Play() {
  _lastPlayerAnimation = PickOtherMove(_defaultAnimations, _lastPlayerAnimation);
  NextAnim(PlayMove(_lastPlayerAnimation));
}

// Needs the player's car, whose road sample is read without a test. The rig is lined up with the
// road only here; later moves change its position but keep this heading.
void CarCameraIdle::OnStarted() {
  SetPosition();
  const RoadPositionStatic::Sample road = PlayerContext::Car()->GetRoadSample();
  RigRoot().SetRotation(Quat::LookAlong(road.forward, road.up));
  Play();
}

void CarCameraIdle::OnLateFrame() {
  // The rig is put back on the car before each new move, so a car that has driven on is in view
  // again.
  if (Time::Now() >= _endTime) {
    SetPosition();
    Play();
  }
  UpdateCamera(Time::Delta(), Time::RealDelta());
  // Writes straight to the camera, which is why fades have no effect on this one.
  _cameraState.ApplyToCamera(*_carCamera);
}

void CarCameraIdle::UpdateCamera(float dt, float dtUnscaled) {
  // The root has to move before the base class reads the pose, or the state would lag a frame
  // behind the car.
  if (_attachToCarPivotAnimation && _car) AnimatedCarCamera::SetPosition(_target.Position());
  AnimatedCarCamera::UpdateCamera(dt, dtUnscaled);
}

void AnimatedCarCamera::Describe(FieldTable& table) {
  table.Field("animator", &AnimatedCarCamera::_animator);
}

void CarCameraIdle::Describe(FieldTable& table) {
  // Static functions don't chain by themselves; without this call the animator would be missing
  // from the table.
  AnimatedCarCamera::Describe(table);
  using T = CarCameraIdle;
  table.Field("defaultAnimations", &T::_defaultAnimations);
  table.Field("pauseBetweenAnimations", &T::_pauseBetweenAnimations);
  table.Field("attachToCarPivotAnimation", &T::_attachToCarPivotAnimation);
}

}  // namespace zr
