/*
 * Places and moves the cameras that show a wrecked car. SetCar stores the cars, searches for a
 * viewpoint with physics queries and sets the first pose; from then on OnLateFrame updates it
 * frame by frame. TakedownCrashCamera keeps one spot and pulls in when the way to it is blocked,
 * CrashCamera circles at a radius that grows and shrinks, and CrashCameraOnRoad eases along a
 * short straight line. In all three the position has to be set before the rotation, because
 * LookingAt measures from where the object stands.
 */
#include "graphics/cameras/crash/crash_camera.h"

#include "graphics/cameras/car_camera.h"
#include "graphics/cameras/car_cameras_asset.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/session/participants/participant.h"
#include "race/track/road.h"
#include "race/track/road_position_static.h"

namespace zr {

template struct Registered<TakedownCrashCamera>;
template struct Registered<CrashCamera>;
template struct Registered<CrashCameraOnRoad>;
template struct Registered<CrashCameraCollidable>;

// Sweeps a ball instead of a thin ray, so a gap less than a metre wide counts as closed. With
// nothing in the way the result is exactly the distance from start to end, which is what
// IshaveCameraBarrier and ChoosePlace compare it with.
float CrashCameraAbstract::FreeWay(const Vec3& start, const Vec3& end) const {
  constexpr float radius = 0.5f;  // metres
  const float whole = Distance(start, end);
  RayHit hit;
  const bool isBlocked =
      PhysicsWorld::Main().SphereCast({start, Normalized(end - start)}, radius, whole, layerMask, hit);
  return isBlocked ? hit.distance : whole;
}

bool CrashCameraAbstract::IshaveCameraBarrier(const Vec3& start, const Vec3& end) const {
  return FreeWay(start, end) < Distance(start, end);
}

Quat CrashCameraAbstract::LookingAt(const Vec3& point, const Vec3& up) const {
  return Quat::LookAlong(point - Object().Position(), up);
}

// --- the takedown camera ---

void TakedownCrashCamera::SetCar(CarController& player, Ref<CarController> opponent) {
  _player = player;
  _opponent = opponent;
  const Ref<CarCamera> raceCamera = CarCamerasAsset::CurrentCamera();
  const SceneObject& view = raceCamera ? raceCamera->Object() : player.Object();
  const Ref<Participant> driver = player.Player();
  // Middle and OffsetAngle measure by this vector, so it is settled before ChoosePlace. The road
  // under the car comes first, then the driver's last road position, and the view's own up
  // direction only when neither is known.
  _upVector = RoadPositionStatic::IsValid(player.RoadState()) ? player.GetRoadSample().up
              : driver && driver->HasLastRoadPosition()       ? driver->LastRoadPosition().up
                                                              : view.Up();
  ChoosePlace(view.Rotation() * Vec3{0, _cameraHeight, -_cameraDistance}, OffsetAngle(view.Position()));
  // Sets the first pose at once, from the place just chosen.
  OnLateFrame();
}

// On the side of the hit, unless something stands there; then where there is the most room.
void TakedownCrashCamera::ChoosePlace(const Vec3& offset, float angle) {
  const Vec3 wreck = Middle();
  // Below any possible room, so the first turn is taken even if it is blocked right away.
  float most = -1;
  // For an angle of 30 the turns are 30, -30, 0, 90, -90 and 180 degrees. A later one needs
  // strictly more room to win, so a tie keeps the earlier.
  for (const float turn : {angle, -angle, 0.0f, 90.0f, -90.0f, 180.0f}) {
    const Vec3 place = _player->Object().Position() + Quat::AngleAxis(turn, Vec3::Up()) * offset;
    const float room = FreeWay(wreck, place);
    if (room > most) _place = place;
    most = std::max(most, room);
    if (room >= Distance(wreck, place)) return;
  }
}

Vec3 TakedownCrashCamera::Middle() const {
  constexpr float aboveRoad = 1.2f;  // metres
  return _player->Object().Position() + _upVector * aboveRoad;
}

float TakedownCrashCamera::OffsetAngle(const Vec3& raceCameraPosition) const {
  const SceneObject& car = _player->Object();
  if (const Ref<Participant> driver = _player->Player();
      driver && driver->DestructInfo().localCollisionPoint) {
    // The point is kept relative to the car and has to be brought into the world first. The angle
    // from the race camera's direction to that of the hit is the turn that carries the view over
    // to the hit.
    const Vec3 hit = car.LocalToWorld().Point(*driver->DestructInfo().localCollisionPoint);
    return SignedAngle(raceCameraPosition - car.Position(), hit - car.Position(), _upVector);
  }
  if (_opponent) {
    const bool isFromLeft = Dot(car.Right(), _opponent->Object().Position() - car.Position()) < 0;
    // With a level view along +z, a turn of +30 takes the offset (0, 2, -6) to about (-3, 2,
    // -5.2), which is on the left; hence the plus for a hit from the left.
    return isFromLeft ? _lookAngleInDegrees : -_lookAngleInDegrees;
  }
  // Neither a hit point nor an opponent is known: 30 to 45 degrees at the default, to a random
  // side.
  const float angle = Random::Shared().Range(_lookAngleInDegrees, 1.5f * _lookAngleInDegrees);
  return Random::Shared().Range(0, 2) == 1 ? -angle : angle;
}

// It stays in its place, or short of what has come between that and the wreck, such as the wall of a tunnel.
void TakedownCrashCamera::OnLateFrame() {
  constexpr float closest = 3;  // metres, or it would be inside of the car
  if (!_player) return;
  const Vec3 wreck = Middle();
  // _place is fixed but the wreck may still slide, so direction and free way are measured anew
  // each frame. A wall after 5 m puts the camera at 5 m, one after 1 m still at 3 m.
  Object().SetPosition(wreck + Normalized(_place - wreck) * std::max(FreeWay(wreck, _place), closest));
  Object().SetRotation(LookingAt(_player->Object().Position(), _upVector));
}

// --- the orbit camera ---

// It starts behind the car, or at the first free place from there on.
void CrashCamera::SetCar(CarController& player, Ref<CarController> opponent) {
  _player = player;
  _opponent = opponent;
  // The target and the radius go first, since ChooseAngleDelta, OrbitPoint and IsBlocked all read
  // them.
  _targetPosition = player.Object().Position();
  _orbitRadius = _initialOrbit;
  _angleDelta = ChooseAngleDelta();
  // OrbitPoint counts its angle from +z towards +x. A car with a yaw of 90 degrees faces +x;
  // adding pi gives 270, whose sine is -1, so the camera stands on the -x side.
  const float behind = player.Object().Rotation().EulerAngles().y * radiansPerDegree + pi;
  _cameraOnRailAngle = behind;
  // The step can be negative, hence fabs, but never zero, so the search ends after about one
  // circle. If every point is blocked, the angle set above stays.
  for (float turn = 0; std::fabs(turn) < 2 * pi; turn += _angleDelta) {
    if (IsBlocked(OrbitPoint(behind + turn))) continue;
    _cameraOnRailAngle = behind + turn;
    break;
  }
  Object().SetPosition(OrbitPoint(_cameraOnRailAngle));
  Object().SetRotation(LookingAt(_targetPosition));
}

// It circles towards the side on which the road has more room.
float CrashCamera::ChooseAngleDelta() const {
  constexpr float step = 10 * radiansPerDegree;
  const RoadPosition& road = _player->RoadState();
  if (!RoadPositionStatic::IsValid(road)) return 2 * step;
  const float right =
      LengthSquared(RoadPositionStatic::TraceSide(road, _orbitRadius).position - _targetPosition);
  const float left =
      LengthSquared(RoadPositionStatic::TraceSide(road, -_orbitRadius).position - _targetPosition);
  // Also true when both are zero. The doubled step makes the search in SetCar coarser and the
  // orbit faster.
  if (std::fabs(right - left) <= 1e-6f * std::fmax(right, left)) return 2 * step;
  // Behind a car at yaw 0 the angle is 180 degrees; a step of -10 leads to 170, whose sine is
  // positive, so the camera moves to the right.
  return right > left ? -step : step;
}

// The height does not shrink with the radius: at 1 m across and the default 7 m up, the camera
// looks almost straight down.
Vec3 CrashCamera::OrbitPoint(float angle) const {
  return _targetPosition +
         Vec3{_orbitRadius * std::sin(angle), _startCameraHeight, _orbitRadius * std::cos(angle)};
}

bool CrashCamera::IsBlocked(const Vec3& point) const {
  constexpr float clearance = 2;  // metres round the camera and round the wreck
  // One slot is enough, as it only matters whether anything is touched. The line of sight below
  // starts 2 m out from the target, to keep the wreck itself from counting as a barrier.
  Ref<Collider> touched[1];
  return PhysicsWorld::Main().OverlapSphere(point, clearance, layerMask, touched) > 0 ||
         IshaveCameraBarrier(_targetPosition + Normalized(point - _targetPosition) * clearance, point);
}

void CrashCamera::OnLateFrame() {
  constexpr float followSpeed = 10;  // per real second
  if (!_player || !_opponent) return;
  const float dt = Time::RealDelta();
  _targetPosition = _player->Object().Position();
  // A delta of 10 degrees at the default speed of 2 makes 20 degrees per real second. The clamp
  // holds a long frame to one delta.
  _cameraOnRailAngle += _angleDelta * Clamp01(dt * _cameraPositionSpeed);
  Object().SetPosition(Lerp(Object().Position(), OrbitPoint(_cameraOnRailAngle), followSpeed * dt));
  Object().SetRotation(LookingAt(_targetPosition));
  // Tests where the camera really is, which trails the orbit point. At the defaults the radius
  // loses 2.5 m or gains 1 m per second.
  const float growth = IsBlocked(Object().Position()) ? -_orbitShrinkSpeed : _orbitExpandSpeed;
  _orbitRadius = Clamp(_orbitRadius + growth * dt, _minOrbit, _maxOrbit);
}

// --- the road-side camera ---

bool CrashCameraOnRoad::Allow(const CarController& player, Ref<CarController>) const {
  constexpr float lookAhead = 10;  // metres
  if (!RoadPositionStatic::IsValid(player.RoadState())) return false;
  RoadPositionStatic::Sample ahead;
  RoadPositionStatic::TraceForward(player.RoadState(), lookAhead, ahead);
  // The road 10 m ahead is the measure, so an overturned car fails, and so does a sharp change of
  // slope in front of a car that lies flat.
  return Angle(player.Object().Up(), ahead.up) < _maxAngleByRoad;
}

// It takes the first free place along an inner lane, or the last one that it has tried.
void CrashCameraOnRoad::SetCar(CarController& player, Ref<CarController> opponent) {
  constexpr float searchStep = 0.5f, searchLength = 12, railLength = 2;  // metres
  _player = player;
  // The player stands in for a missing opponent, so BetweenCars gives the player's position and
  // OnLateFrame keeps running.
  _opponent = opponent ? opponent : _player;
  _targetPosition = BetweenCars();
  const RoadLane* lane = &RoadPositionStatic::GetCurrentLane(player.RoadState());
  // Of three lanes, either edge leads to the middle one. Of two, the front lane is left for the
  // back one and the next line returns to the front. A single lane has no neighbour and is kept.
  if (lane == &lane->segment->Lanes().front() && lane->RightLane()) lane = lane->RightLane();
  if (lane == &lane->segment->Lanes().back() && lane->LeftLane()) lane = lane->LeftLane();
  const float here = player.RoadState().splineParameter;
  // Steps back in the second half of the lane and ahead in the first. On a lane of 100 m, a car at
  // 80 starts the search at 73, a car at 20 at 27.
  const float first = here + (here > lane->Length() / 2 ? -_shiftOnSpline : _shiftOnSpline);

  const auto isRoadBeside = [this](const Vec3& right) {
    constexpr float radius = 2, way = 1;  // metres
    RayHit hit;
    return PhysicsWorld::Main().SphereCast({Object().Position(), right}, radius, way, Road::LayerMask(), hit);
  };
  Vec3 place, right;
  for (float offset = 0; offset < searchLength; offset += searchStep) {
    const CurvePointFast point = lane->GetPositionOnSpline(first + offset);
    place = point.position + Vec3::Up() * _cameraHeight;
    right = point.Right();
    if (IsFree(*lane, first + offset, place) && !isRoadBeside(right)) break;
  }
  Object().SetPosition(place);
  Object().SetRotation(LookingAt(_targetPosition));
  _cameraRailsEndPosition = place + right * railLength;
}

Vec3 CrashCameraOnRoad::BetweenCars() const {
  return Lerp(_player->Object().Position(), _opponent->Object().Position(), _shiftBtweenPlayerAndOpponent);
}

bool CrashCameraOnRoad::IsFree(const RoadLane& lane, float parameter, const Vec3& point) const {
  constexpr float clearance = 1, carDistance = 5;  // metres
  // Two slots tell the road alone, which is allowed, from the road plus something else.
  Ref<Collider> touched[2];
  const int count = PhysicsWorld::Main().OverlapSphere(point, clearance, Layers::all, touched);
  if (count > 1 || (count == 1 && touched[0]->Object().layer != Road::Layer())) return false;
  // Other cars are kept 5 m away along the same lane even if the sphere misses them. Lanes are
  // compared by address.
  return std::ranges::none_of(CarController::Instances(), [&](const CarController* car) {
    return car != _player.Get() && &RoadPositionStatic::GetCurrentLane(car->RoadState()) == &lane &&
           std::fabs(car->RoadState().splineParameter - parameter) < carDistance;
  });
}

void CrashCameraOnRoad::OnLateFrame() {
  if (!_player || !_opponent) return;
  const float dt = Time::Delta();
  const Vec3 player = _player->Object().Position();
  const bool areApart =
      LengthSquared(player - _opponent->Object().Position()) > _maxDistanceBeetwenPlayerAndOpponentSqr;
  _targetPosition = areApart ? Lerp(_targetPosition, player, dt * _targetSpeed) : BetweenCars();
  // Covers a share of the remaining way each frame, so the slide starts fast and slows towards its
  // end.
  Object().SetPosition(Lerp(Object().Position(), _cameraRailsEndPosition, dt * _cameraPositionSpeed));
  Object().SetRotation(Slerp(Object().Rotation(), LookingAt(_targetPosition), dt * _cameraRotationSpeed));
}

void CrashCameraAbstract::Describe(FieldTable& table) {
  table.Field("layerMask", &CrashCameraAbstract::layerMask);
}

void TakedownCrashCamera::Describe(FieldTable& table) {
  // Describe is static, so the base has to be called by name; layerMask is entered only there.
  CrashCameraAbstract::Describe(table);
  using T = TakedownCrashCamera;
  table.Field("lookAngleInDegrees", &T::_lookAngleInDegrees);
  table.Field("cameraHeight", &T::_cameraHeight);
  table.Field("cameraDistance", &T::_cameraDistance);
}

void CrashCamera::Describe(FieldTable& table) {
  CrashCameraAbstract::Describe(table);
  using T = CrashCamera;
  table.Field("minOrbit", &T::_minOrbit);
  table.Field("maxOrbit", &T::_maxOrbit);
  table.Field("initialOrbit", &T::_initialOrbit);
  table.Field("startCameraHeight", &T::_startCameraHeight);
  table.Field("cameraPositionSpeed", &T::_cameraPositionSpeed);
  table.Field("orbitShrinkSpeed", &T::_orbitShrinkSpeed);
  table.Field("orbitExpandSpeed", &T::_orbitExpandSpeed);
}

void CrashCameraOnRoad::Describe(FieldTable& table) {
  CrashCameraAbstract::Describe(table);
  using T = CrashCameraOnRoad;
  table.Field("shiftBtweenPlayerAndOpponent", &T::_shiftBtweenPlayerAndOpponent);
  table.Field("maxDistanceBeetwenPlayerAndOpponentSqr", &T::_maxDistanceBeetwenPlayerAndOpponentSqr);
  table.Field("shiftOnSpline", &T::_shiftOnSpline);
  table.Field("cameraHeight", &T::_cameraHeight);
  table.Field("targetSpeed", &T::_targetSpeed);
  table.Field("cameraPositionSpeed", &T::_cameraPositionSpeed);
  table.Field("cameraRotationSpeed", &T::_cameraRotationSpeed);
  table.Field("maxAngleByRoad", &T::_maxAngleByRoad);
}

}  // namespace zr
