/*
 * Lays a car's shadow onto the road in a race. The quad is measured in the car's frame at creation
 * and replaced by the shared grid and shader at start. From then on the wheels report road points
 * into a ring, each step checks that the reports are complete, and before rendering a surface is
 * fitted to the points beneath the shadow and passed to the material. The fitted surface and the
 * scratch list belong to the shared data, so a car must fit and copy its result within one call. A
 * second component looks up the body and wheel nodes of its car.
 */
#include "graphics/car_look/shadow/car_projected_shadow.h"

#include <utility>

#include "foundation/objects/object_extensions.h"
#include "graphics/car_look/renderer_hiding.h"
#include "graphics/car_look/wheels/car_wheels.h"
#include "platform/core/log.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/physics/car_wheel_physics.h"
#include "race/car/processor/car_network_processor.h"
#include "race/session/scene/race.h"
#include "rendering/shaders/snid.h"

namespace zr {

template struct Registered<CarProjectedShadow>;
template struct Registered<CarVelocityMask>;

void CarProjectedShadow::OnCreated() {
  _renderer = Get<MeshRenderer>();
  if (!Race::Instance()) return;
  _sharedData = CarProjectedShadowManager::SharedData();
  _material = _renderer->MaterialAt(0);
  // Without physics _carController stays empty too, and OnBeforeRender() returns early.
  if (!_physics) return;
  _carController = _physics->Get<CarController>();
  MeasureQuad();
}

// It is measured in the car's frame, so that the car may face anywhere when it is made.
void CarProjectedShadow::MeasureQuad() {
  const Matrix toCar = _physics->Object().WorldToLocal() * Object().LocalToWorld();
  // The origin of the shadow's own node. Corners are sorted by the side of it on which they lie,
  // so it has to be inside the quad.
  const Vec3 middle = toCar.Translation();
  Vertex corners[2][2];  // by their sides along x and z
  for (Vertex vertex : _renderer->mesh->vertices) {
    vertex.position = toCar.Point(vertex.position);
    // The comparisons serve as indices: with the middle at 0, a corner at x = -1, z = 2 goes to
    // [0][1].
    corners[vertex.position.x > middle.x][vertex.position.z > middle.z] = vertex;
  }
  // The mean place and texture coordinate of a side.
  const auto across = [&](int x) {
    // The pair holds a position in x and a texture coordinate in y, so one subtraction below
    // yields the extent of both.
    return Vec2{corners[x][0].position.x + corners[x][1].position.x,
                corners[x][0].uv.x + corners[x][1].uv.x} /
           2;
  };
  const auto along = [&](int z) {
    return Vec2{corners[0][z].position.z + corners[1][z].position.z,
                corners[0][z].uv.y + corners[1][z].uv.y} /
           2;
  };
  const Vec2 left = across(0), rear = along(0), width = across(1) - left, length = along(1) - rear;
  // For sides at x = -1 and x = 1 the scale is 2 and the offset -1, which takes 0 to -1 and 1 to
  // 1. Along z it works the same way, and heights keep their scale of 1.
  _positionScaleOffset = Matrix::Pose({left.x, 0, rear.x}, {}, {width.x, 1, length.x});
  _texcoordScaleOffset = {width.y, length.y, left.y, rear.y};
}

void CarProjectedShadow::OnStarted() {
  constexpr Vec3 farAway{10000, 10000, 10000};
  if (!IsProjected()) return;
  // The ring must have its size before the wheels are subscribed, as their callback writes into it
  // and wraps by its size. The far points fall outside the shadow, so FitSurface() leaves them out
  // until real ones replace them.
  _roadSurfacePoints.assign(CarProjectedShadowManager::SurfacePointCount(), farAway);
  if (!_physics)
    LogError("Can't find CarPhysyc for: {0}", GetRoot(Object()).name);
  else
    for (const Ref<CarWheelPhysics>& wheel : _physics->wheels)
      wheel->onRoadPointFound.Add(this, &CarProjectedShadow::OnRoadPointFound);
  // Shader and grid go together: the grid is only a unit square until the shader places its
  // vertices.
  _material->shader = _sharedData->shader;
  _renderer->mesh = _sharedData->mesh;
}

void CarProjectedShadow::OnRoadPointFound(const Vec3& point, const Vec3& normal) {
  ++_pointsReported;
  _roadSurfacePoints[_roadSurfacePointInsertIndex] = point + normal * _sharedData->nOffset;
  // At the end of the ring the index returns to 0, so a new point overwrites the oldest.
  _roadSurfacePointInsertIndex = (_roadSurfacePointInsertIndex + 1) % _roadSurfacePoints.size();
}

void CarProjectedShadow::OnStep() {
  // The count is taken and set back to 0 for the next step. One wheel without a road point is
  // enough to make the surface invalid.
  _isSurfaceValid = std::exchange(_pointsReported, 0) == CarWheels::WheelCount;
}

void CarProjectedShadow::OnBeforeRender(Camera&) {
  if (!IsProjected() || !_carController) return;
  const CarNetworkProcessor& state = _carController->NetworkProcessor();
  const Matrix pose = _physics->Object().LocalToWorld() * _carController->NetworkErrorMatrix();
  const Vec3 center = pose.Translation(), up = state.CarPhysics_Up();
  // The car's forward direction is flattened onto the plane across its up vector, and the measured
  // quad is then placed in that frame.
  const Matrix shadowToWorld =
      Matrix::Pose(center, Quat::LookAlong(ProjectOnPlane(pose.Direction(Vec3::Forward()), up), up)) *
      _positionScaleOffset;
  // Once this fails it stays false until the next step. When the fit is skipped, the shared
  // surface may still be another car's, but the attenuation's z is then 0.
  _isSurfaceValid = _isSurfaceValid && FitSurface(Inverse(shadowToWorld));

  // A car in the air still keeps its shadow surface while CarPhysics_TraceRoad() holds.
  const bool isFlying = state.CarPhysics_IsInTheAir() && !state.CarPhysics_TraceRoad();
  Vec4 attenuation = _sharedData->shadowAttenuationConst;
  attenuation.z = _isSurfaceValid && !isFlying && !_physics->Rigidbody()->isKinematic ? 1 : 0;
  const Snid& ids = Snid::Inst();
  _material->Set(ids.splineFactors, _sharedData->surface.splineFactors);
  _material->Set(ids.shadow2World, shadowToWorld);
  _material->Set(ids.zOffset, _sharedData->zOffset);
  _material->Set(ids.carShadowCenter, center);
  _material->Set(ids.carShadowDown, -up);
  _material->Set(ids.carShadowAttenuation, attenuation);
  _material->Set(ids.texcoordScaleOffset, _texcoordScaleOffset);
}

bool CarProjectedShadow::FitSurface(const Matrix& worldToShadow) {
  constexpr float widestSpread = 3;  // metres
  std::vector<Vec3>& below = _sharedData->pointsScratch;
  below.clear();
  // The inverse matrix takes the quad to the range 0 to 1 in x and z, so this keeps the points
  // beneath the shadow. Height isn't limited here and remains in metres.
  for (const Vec3& world : _roadSurfacePoints)
    if (const Vec3 point = worldToShadow.Point(world);
        point.x >= 0 && point.x <= 1 && point.z >= 0 && point.z <= 1)
      below.push_back(point);
  return _sharedData->surface.BuildFromPoints(below) < widestSpread;
}

void CarProjectedShadow::Enabled(bool shown) {
  // Uses a reason of its own, so showing the shadow again doesn't undo another feature's hiding.
  if (_renderer) SetHidden(*_renderer, HideReason::ShadowOff, !shown);
}

void CarProjectedShadow::EnableShadowForTextureRender() {
  // Must be set before OnStarted(), which otherwise swaps in the grid; nothing here brings the
  // quad back.
  _forTextureRender = true;
  Enabled(true);
}

void CarProjectedShadow::CopyFrom(const CarProjectedShadow&) {
  // Nothing is taken from the source, because the physics must be that of the car above this
  // object.
  _physics = Object().GetInParents<CarPhysics>(true);
}

void CarProjectedShadow::Describe(FieldTable& table) {
  table.Field("physics", &CarProjectedShadow::_physics);
}

void CarVelocityMask::OnCreated() {
  SetEnabled(true);
  // Switched off without a HideReason, so a later SetHidden() records it as disabled and leaves it
  // off when its reasons end.
  if (const Ref<MeshRenderer> renderer = Get<MeshRenderer>()) renderer->SetEnabled(false);
}

void CarVelocityMask::CopyFrom(const CarVelocityMask&) {
  const SceneObject& car = GetRoot(Object());
  // The nodes are looked up in this object's own car. The body has slot 0 and the wheels follow,
  // so DetailCount must be at least WheelCount + 1.
  _batchTransforms[0] = GetFirstChildByName(car, "carbody");
  for (size_t i = 0; i < CarWheels::WheelCount; ++i)
    _batchTransforms[i + 1] = GetFirstChildByNamePart(car, CarWheels::wheelToNodeName[i], true);
}

}  // namespace zr
