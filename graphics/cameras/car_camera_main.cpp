/*
 * Works out the pose and field of view of the camera that follows the car from behind, and leaves
 * them in _cameraState for the base class to blend and apply. UpdateCamera runs the steps: it
 * derives a point of interest from car and road, lets filters chase the target and camera
 * positions, and then lays offsets such as wobble, swing and roll over the result. Later steps
 * read what earlier ones stored, so their order matters. OnCarAttach seeds the filters and settles
 * them in one long step, while OnCarSwitch lets them run on.
 */
#include "graphics/cameras/car_camera_main.h"

#include "graphics/cameras/car_cameras_asset.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/fill_abilities/car_ability_abstract.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"

namespace zr {

template struct Registered<CarCameraMain>;

// The value is the mean of the last 20 entries at most. After twenty zeros, adding 1 drops the
// oldest and gives 1 / 20 = 0.05. It counts calls, not seconds.
void CarCameraMain::Filter::Add(float value) {
  _values.push_back(value);
  if (_values.size() > 20) _values.erase(_values.begin());
  float sum = 0;
  for (float each : _values) sum += each;
  _value = sum / static_cast<float>(_values.size());
}

// The cast gives null when the current camera is absent or of another class, and the call then
// does nothing.
void CarCameraMain::Freeze(bool value) {
  if (auto* camera = dynamic_cast<CarCameraMain*>(CarCamerasAsset::CurrentCamera().Get()))
    camera->_isFrozen = value;
}

void CarCameraMain::OnCreated() {
  CarCamera::OnCreated();
  _jitter.Init();
  _maskLayerRoad = 1u << (Layers::Find("Road") & 31);
}

void CarCameraMain::OnCarAttach() {
  constexpr float settle = 10;  // seconds: long enough for every filter to arrive
  // This must come before UpdateCamera below, which returns at once while the camera is frozen.
  _isFrozen = false;
  _sloMoRotation.Stop();  // a car that was wrecked behind its ramp comes back elsewhere
  // The point has to be current first, because both position filters start from it.
  UpdatePointOfInteterest(settle);
  _actionCamera = CarCamerasAsset::UseActionCamera;
  Subscribe();
  _filteredTargetPosition = {_pointOfInterest.position, cameraPositionFilterTime, filterStep};
  _filteredCameraPosition = {GetCameraPosition(), cameraPositionFilterTime, filterStep};
  _nitroEffectFactorOuter = _nitroEffectFactorInner = {0, nitroEffectFadeTime, filterStep};
  _jumpFailLandingEffect.Reset();
  UpdateCamera(settle, settle);
  AttachEffects();
  _wobbler.Reset();
}

// The filters and the point stay as they are.
void CarCameraMain::OnCarSwitch() {
  Subscribe();
  AttachEffects();
}

// Filters are told their new target by several assignments in a row where the rules say so: each one that differs from
// the one before starts the filter's curve anew, which is part of how the camera moves.
void CarCameraMain::UpdateCamera(float dt, float dtUnscaled) {
  if (_isFrozen) return;
  UpdateTimeInAirAndLanding(dt);
  UpdatePointOfInteterest(dt);
  UpdateJitter(dt);
  UpdateFieldOfView(dt);
  _filteredTargetPosition.desired = _pointOfInterest.position;
  _filteredTargetPosition.Apply(dt);
  UpdateTargetOffset(dt);
  // GetCameraPosition also sets the target of _heightOffsetFilt, so that filter is advanced after
  // the call. The position itself still uses the height from before this step.
  _filteredCameraPosition.desired = GetCameraPosition() + TargetForward() * _targetOffsetFilter.Current();
  _heightOffsetFilt.Apply(dt);
  _filteredCameraPosition.Apply(dt);

  // This is the angle from the picture's centre to a given share of its half height. With
  // heightInClipSpace 0.5 and a field of view of 60 degrees it is atan(0.5 * 0.577), about 16
  // degrees. It needs this frame's field of view, which was updated above.
  const float angle =
      std::atan(heightInClipSpace * std::tan(_cameraState.fieldOfView * radiansPerDegree / 2));
  Vec3 position = _filteredCameraPosition.Current();
  const Vec3 look = Quat::AngleAxis(-angle * degreesPerRadian, TargetRight()) *
                    (_filteredTargetPosition.Current() - position);
  // The look direction is already fixed here, so the wobble shifts the camera without turning it.
  if (_actionCamera) position += Wobble(dt);
  Quat rotation = Quat::LookAlong(look, TargetUp());
  // This step takes real seconds, so it keeps its pace when game time is slowed.
  ApplySloMoRotation(dtUnscaled, position, rotation);
  position += AirSwing(rotation);
  // The lift follows the swing so that it judges the position the swing has led to.
  position += LiftOutOfRoad(position, rotation);
  rotation = rotation * Quat::AngleAxis(_jumpFailLandingEffect.Process(dt), Vec3::Forward());
  _cameraState.position = position;
  _cameraState.rotation = WithJitter(rotation);
  UpdateBoostScreenEffects(dt);
  _cameraState.croppingOffsetY = croppingOffsetY;
  _cameraState.croppingScaleY = croppingScaleY;
}

void CarCameraMain::UpdateTimeInAirAndLanding(float dt) {
  if (_car->IsInTheAir()) {
    _timeLanding = 0;
    _timeInAir += dt;
    return;
  }
  // The first frame on the ground still finds _timeInAir above zero and starts the landing clock.
  // After that the clock runs for as long as IsLanding holds, then returns to zero.
  _timeLanding = IsLanding() || _timeInAir > 0 ? _timeLanding + dt : 0;
  _timeInAir = 0;
}

// The boost mode picks the entry, and a speed-up zone moves it two further. The index is held
// between 0 and length - 2: for a list of 6, mode 1 in a zone gives 3, while a list of 4 limits
// that to 2.
size_t CarCameraMain::IndexByBoost(size_t length) const {
  const bool inSpeedUpZone = _car->GetPowerUpReceiver()->IsActive(PowerUpReward::SpeedUpZone);
  const int index = static_cast<int>(_car->BoostManager().BoostMode()) + (inSpeedUpZone ? 2 : 0);
  return static_cast<size_t>(std::clamp(index, 0, std::max(static_cast<int>(length) - 2, 0)));
}

void CarCameraMain::UpdateFieldOfView(float dt) {
  // An active ability outranks being in the air, which outranks the boost entry.
  _fovFilter.SetDesired(_car->Ability().IsActive() ? fieldOfViewAbility
                        : _car->IsInTheAir()       ? fieldOfViewAir
                                                   : fieldOfView.at(IndexByBoost(fieldOfView.size())));
  _fovFilter.Apply(dt);
  _cameraState.fieldOfView = _fovFilter.Current();
}

void CarCameraMain::UpdateTargetOffset(float dt) {
  const bool boosts = _car->BoostManager().BoostMode() != CarBoostInputManager::Mode::Disabled;
  _targetOffsetFilter.SetDesired(boosts ? targetOffsetForwardNitro : targetOffsetForward);
  // Drifting replaces the nitro offset, whereas an ability adds to whatever was chosen. With
  // forward 2, drift 1 and ability 3, drifting with an active ability gives 2 + 1 + 3 = 6.
  if (_car->IsDrifting()) _targetOffsetFilter.SetDesired(targetOffsetForward + targetOffsetForwardDrift);
  if (_car->Ability().IsActive())
    _targetOffsetFilter.SetDesired(_targetOffsetFilter.Desired() + targetOffsetForwardAbility);
  _targetOffsetFilter.Apply(dt);
}

Vec3 CarCameraMain::GetCameraPosition() {
  const float distance = distanceToTarget.Evaluate(_car->CurrentSpeedKmh()) + DistanceAdditive;
  const float rise = std::sin((angleOfCar + VerticalRotationAdditive) * radiansPerDegree);
  _heightOffsetFilt.SetDesired(heightOffset.at(IndexByBoost(heightOffset.size())));
  const float lowered = _heightOffsetFilt.Current();
  if (_car->Ability().IsActive())
    _heightOffsetFilt.SetDesired(heightOffsetAbility);
  else if (_car->IsInTheAir())
    _heightOffsetFilt.SetDesired(heightOffsetAir);
  // The distance counts in full backwards and its sine upwards. At distance 6, 30 degrees and a
  // height offset of 0.5, the camera stands 6 back and 6 * 0.5 - 0.5 = 2.5 up.
  const Vec3 fromPoint = TargetUp() * (distance * rise - lowered) - TargetForward() * distance;
  return _pointOfInterest.position + Quat::AngleAxis(HorizontalRotationAdditive, Vec3::Up()) * fromPoint;
}

void CarCameraMain::UpdatePointOfInteterest(float dt) {
  const CarNetworkProcessor& car = _car->NetworkProcessor();
  const Vec3 bodyForward = _target.Forward(), bodyUp = _target.Up();
  const bool inTheAir = car.CarPhysics_IsInTheAir();
  const Quat provisional = Quat::LookAlong(bodyForward, car.CarPhysics_GravityDirection());
  const CurvePointFast road = GetPointOfInterest(_target.Position(), provisional);
  const Vec3 roadForward = road.Forward(), roadUp = road.Up();

  // Within the deflection angle the road gives the heading; a car turned further from it, as in a
  // spin, takes over with its own.
  const bool followsRoad =
      std::fabs(SignedAngle(roadForward, bodyForward, bodyUp)) < _carFollowBodyDeflectionAngle;
  const Vec3 heading = ProjectOnPlane(followsRoad ? roadForward : bodyForward, roadUp);
  const Vec3 forward = SlerpDirection(heading, roadForward, _carVsRoadForwardRotationFollowRatio);
  // On the ground the up axis leans with the steering. In the air it is the road's during a trick,
  // and otherwise halfway between the body's and the road's.
  const Vec3 up =
      !inTheAir
          ? Quat::AngleAxis(car.CarPhysics_CurrentWheelSteering() * _axialRotationRate, forward) * roadUp
      : car.CarPhysics_IsInTheTrick() ? roadUp
                                      : SlerpDirection(bodyUp, roadUp, 0.5f);
  _pointOfInterest.position = inTheAir ? _target.Position() : road.position;
  // The turn covers a share of the remaining angle: a speed of 5 at 0.02 s closes a tenth of it.
  _pointOfInterest.rotation =
      Slerp(_pointOfInterest.rotation, Quat::LookAlong(forward, up), _poiRotationSpeed * dt);
}

// The road is used only once the game has started, the road position is valid and the car isn't
// paused. Before the start the given rotation is returned as it is; in the other cases the
// target's own axes give the heading.
CurvePointFast CarCameraMain::GetPointOfInterest(const Vec3& position, const Quat& rotation) {
  if (!RaceEndController::IsGameStarted()) return {rotation, position};
  if (_car->NetworkProcessor().Road_PositionIsValid() && !_car->IsPause())
    return GetPointOfInterestOnProject(position, rotation);
  return {Quat::LookAlong(Normalized(Cross(TargetRight(), TargetUp())), Vec3::Up()), position};
}

CurvePointFast CarCameraMain::GetPointOfInterestOnProject(const Vec3& position, const Quat& rotation) {
  const RoadPositionStatic::Sample here = _car->GetRoadSample();
  const bool onCrossroad = _car->RoadState().isInsideCrossroad;
  // Inside a crossroad the car's rotation gives the heading in place of the road's direction.
  const Vec3 forward = ProjectOnPlane(onCrossroad ? rotation * Vec3::Forward() : here.forward, here.up);
  CurvePointFast point{Quat::LookAlong(forward, here.up), position};

  const Ref<CarController> player = PlayerContext::Car();
  const bool looksAhead = player && !player->IsDrifting();
  // The sample ahead supplies the direction of the coming road. If the trace fails, or the
  // player's car is missing or drifting, the road at the car stands in.
  if (!looksAhead || !RoadPositionStatic::TraceForward(_car->RoadState(), 10, _sample)) _sample = here;
  _sample.position = position;
  if (_car->IsInTheAir()) {
    // With the point's own axes in the sample, the dot products in SmoothInterestPoint come to
    // zero, so a bend below doesn't add a new turn while the car flies.
    _sample.forward = point.Forward();
    _sample.right = point.Right();
    _sample.up = point.Up();
  }
  SmoothInterestPoint(point);
  return point;
}

void CarCameraMain::SmoothInterestPoint(CurvePointFast& point) {
  const CameraSmoothOptions& options = _animOptions;
  // This is the sideways part of the road's direction ahead, signed by the side it bends to. A
  // horizontalRotateSmooth of 1 switches it off.
  const float turnIn = (1 - Clamp01(options.horizontalRotateSmooth)) * Dot(_sample.forward, point.Right());
  if (!IsLanding()) {
    const float pitch =
        Clamp(Dot(point.Forward(), _sample.up) + GetCorrectRotation(_sample.position, _sample.up),
              options.minVerticalRotate, options.maxVerticalRotate);
    // The pitch is a dot product, not an angle: 0.1 turns the point by 9 degrees.
    point.rotation = Quat::AngleAxis(pitch * 90, point.Right()) * point.rotation;
  }
  _filter.Add(turnIn * _additionalAnglePower);
  const float a = Clamp01(std::fabs(turnIn) * options.horizontalRotateScale);
  // The smooth step holds back slight bends: a = 0.1 passes 0.028 of the filtered angle, a = 0.5
  // passes half and a = 1 all of it.
  point.rotation =
      point.rotation * Quat::AngleAxis((3 * a * a - 2 * a * a * a) * _filter.Value(), Vec3::Up());
  if (!_car->IsInTheAir()) return;
  // Without its roll.
  Vec3 right = point.Right();
  // Levelling the right axis and rebuilding up from it removes the roll but keeps the forward
  // direction.
  right.y = 0;
  point.rotation = Quat::LookAlong(point.Forward(), Cross(point.Forward(), Normalized(right)));
}

// Looks for road between camera and car, such as a bridge that both pass under.
float CarCameraMain::GetCorrectRotation(const Vec3& position, const Vec3& up) const {
  const float radius = _animOptions.radiusForRaycast;
  const Vec3 origin = _cameraState.position + up * radius;
  const Vec3 way = position + up * radius - _cameraState.position;
  const Vec3 direction = Normalized(way);
  RayHit hit;
  // The sweep stops one radius short of the raised point. A camera closer than that has no way
  // left to test and gets no correction.
  const float length = Length(way) - radius;
  if (length <= 0 ||
      !PhysicsWorld::Main().SphereCast({origin, direction}, radius, length, _maskLayerRoad, hit))
    return 0;
  // Both heights are measured along up, so a hit at or above the sweep's start doesn't count.
  const bool isUnderObstacle = Dot(hit.point - position, up) < Dot(origin - position, up);
  if (!isUnderObstacle) return 0;
  // A hit straight ahead gives about -1, which the obstacle limits then cut before the caller adds
  // it to the pitch.
  return Clamp(-Dot(Normalized(hit.point - origin), direction), _animOptions.minVerticalRotateByObstacle,
               _animOptions.maxVerticalRotateByObstacle);
}

void CarCameraMain::CameraSmoothOptions::Describe(FieldTable& table) {
  using T = CameraSmoothOptions;
  table.Field("minVerticalRotate", &T::minVerticalRotate).Field("maxVerticalRotate", &T::maxVerticalRotate);
  table.Field("horizontalRotateScale", &T::horizontalRotateScale);
  table.Field("horizontalRotateSmooth", &T::horizontalRotateSmooth)
      .Field("radiusForRaycast", &T::radiusForRaycast);
  table.Field("minVerticalRotateByObstacle", &T::minVerticalRotateByObstacle);
  table.Field("maxVerticalRotateByObstacle", &T::maxVerticalRotateByObstacle);
}

void CarCameraMain::Describe(FieldTable& table) {
  using T = CarCameraMain;
  table.Field("distanceToTarget", &T::distanceToTarget).Field("DistanceAdditive", &T::DistanceAdditive);
  table.Field("angleOfCar", &T::angleOfCar).Field("VerticalRotationAdditive", &T::VerticalRotationAdditive);
  table.Field("HorizontalRotationAdditive", &T::HorizontalRotationAdditive)
      .Field("heightOffset", &T::heightOffset);
  table.Field("heightOffsetAir", &T::heightOffsetAir).Field("heightOffsetAbility", &T::heightOffsetAbility);
  table.Field("targetOffsetForward", &T::targetOffsetForward)
      .Field("targetOffsetForwardNitro", &T::targetOffsetForwardNitro);
  table.Field("targetOffsetForwardDrift", &T::targetOffsetForwardDrift);
  table.Field("targetOffsetForwardAbility", &T::targetOffsetForwardAbility);
  table.Field("cameraPositionFilterTime", &T::cameraPositionFilterTime)
      .Field("heightInClipSpace", &T::heightInClipSpace);
  table.Field("fieldOfView", &T::fieldOfView).Field("fieldOfViewAir", &T::fieldOfViewAir);
  table.Field("fieldOfViewAbility", &T::fieldOfViewAbility).Field("croppingOffsetY", &T::croppingOffsetY);
  // From here on the private members are listed without their leading underscore, so the text
  // differs from the member's name.
  table.Field("croppingScaleY", &T::croppingScaleY).Field("heightOffsetFilt", &T::_heightOffsetFilt);
  table.Field("fovFilter", &T::_fovFilter).Field("targetOffsetFilter", &T::_targetOffsetFilter);
  table.Field("poiRotationSpeed", &T::_poiRotationSpeed)
      .Field("additionalAnglePower", &T::_additionalAnglePower);
  table.Field("carFollowBodyDeflectionAngle", &T::_carFollowBodyDeflectionAngle);
  table.Field("carVsRoadForwardRotationFollowRatio", &T::_carVsRoadForwardRotationFollowRatio);
  table.Field("axialRotationRate", &T::_axialRotationRate)
      .Field("landingBounceDuration", &T::_landingBounceDuration);
  table.Field("animOptions", &T::_animOptions);
  DescribeReactions(table);
}

}  // namespace zr
