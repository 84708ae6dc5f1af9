/*
 * Steers its object along a list of points: once the current point is near enough the moving type
 * picks the next, then the object turns a little towards it and moves straight ahead. As it moves
 * along its own forward direction, its path bends in curves instead of following the lines between
 * the points. The speed is read anew in each frame, so other code can change it on the way.
 */
#include "race/creatures/megalodon/move_to_point.h"

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "platform/core/time.h"

namespace zr {

template struct Registered<MoveToPoint>;

void MoveToPoint::OnStarted() {
  if (points.size() <= 2) LogError("ponts count should be > 1");
  nextPointTransform = At(points, nextPointNumber);
}

void MoveToPoint::OnFrame() {
  // Without a point to start with, the object stays where it is.
  if (!nextPointTransform) return;
  nextPointTransform = GetNextPoint(nextPointTransform);
  MoveToNextPoint(*nextPointTransform);
}

Ref<SceneObject> MoveToPoint::GetNextPoint(Ref<SceneObject> point) {
  return CheckDistance(*point) < distanceThreshold ? MoveType(point, movingType) : point;
}

void MoveToPoint::MoveToNextPoint(const SceneObject& point) {
  SceneObject& own = Object();
  direction = point.Position() - own.Position();
  // Takes a share of the turn that is left, so the turn eases out: a speed of 1 and a frame of
  // 0.02 s close 2 % of it.
  own.SetRotation(Slerp(own.Rotation(), Quat::LookAlong(direction), rotationSpeed * Time::Delta()));
  own.SetPosition(own.Position() + own.Forward() * (moveSpeed * Time::Delta()));
}

float MoveToPoint::CheckDistance(const SceneObject& point) {
  return currentDistance = Distance(point.Position(), Object().Position());
}

// With no other point to go to, it keeps the one that it has.
Ref<SceneObject> MoveToPoint::MoveType(Ref<SceneObject> point, MovingType type) {
  const int count = static_cast<int>(points.size());
  switch (type) {
    case MovingType::Circle: nextPointNumber = nextPointNumber + 1 < count ? nextPointNumber + 1 : 0; break;
    case MovingType::PingPong:
      // Turns round before it steps, so an end isn't visited twice in a row: three points go 0, 1,
      // 2, 1, 0.
      if (pingPongDirect ? nextPointNumber + 1 >= count : nextPointNumber <= 0)
        pingPongDirect = !pingPongDirect;
      nextPointNumber += pingPongDirect ? 1 : -1;
      break;
    case MovingType::Random: {
      std::vector<Ref<SceneObject>> others = points;
      // Without this the point just reached could be drawn again. nextPointNumber stays as it was.
      std::erase(others, point);
      return others.empty() ? point : AtRandom(others);
    }
  }
  return At(points, nextPointNumber, point);
}

void MoveToPoint::Describe(FieldTable& table) {
  using T = MoveToPoint;
  table.Field("points", &T::points).Field("movingType", &T::movingType).Field("moveSpeed", &T::moveSpeed);
  table.Field("rotationSpeed", &T::rotationSpeed).Field("distanceThreshold", &T::distanceThreshold);
  table.Field("nextPointNumber", &T::nextPointNumber);
}

}  // namespace zr
