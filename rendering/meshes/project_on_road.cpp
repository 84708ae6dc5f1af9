/*
 * Casts a ray from the object's rest position down to the road each frame, then moves, turns and
 * fades the object to match the hit. OnCreated records the rest position and OnEnabled the
 * material's own colour, so each frame starts from these and not from the previous frame's result.
 */
#include "rendering/meshes/project_on_road.h"

#include "platform/core/log.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/physics/physics.h"

namespace zr {

template struct Registered<ProjectOnRoad>;

Vec3 ProjectOnRoad::MatrixMultiplyPointInvertOrthoFast(const Matrix& matrix, const Vec3& point) {
  return MatrixMultiplyVectorInvertOrthoFast(matrix, point - matrix.Translation());
}

Vec3 ProjectOnRoad::MatrixMultiplyVectorInvertOrthoFast(const Matrix& matrix, const Vec3& vector) {
  // With unit axes at right angles, the dot products undo the rotation without a full matrix
  // inversion. Scale would break this.
  const auto along = [&](const Vec3& axis) { return Dot(matrix.Direction(axis), vector); };
  return {along(Vec3::Right()), along(Vec3::Up()), along(Vec3::Forward())};
}

void ProjectOnRoad::OnCreated() {
  if (const Ref<MeshRenderer> renderer = Get<MeshRenderer>()) mesh = renderer->mesh;
  _localPosition = Object().LocalPosition();
  _roadMask = Layers::Mask({"Road"});
  if (Object().LocalRotation() != Quat()) LogError("Local rotation should be identical ({0})", Name());
}

void ProjectOnRoad::OnEnabled() {
  _renderer = Get<Renderer>();
  if (_renderer) _baseColor = _renderer->MaterialAt(0)->MainColor();
}

void ProjectOnRoad::OnFrame() {
  constexpr float rayLength = 1000, lift = 0.15f, fadeDepth = 0.5f;  // metres
  const Ref<SceneObject> parent = Object().Parent();
  if (!parent) return;
  const Matrix& pose = parent->LocalToWorld();
  const Vec3 rest = MatrixMultiplyPointFast(pose, _localPosition), up = parent->Up();
  RayHit hit;
  // The ray starts one metre above the rest position, so that a road slightly higher than it is
  // still hit.
  const bool isOverRoad = PhysicsWorld::Main().RayCast({rest + up, -up}, rayLength, _roadMask, hit);
  const Vec3 local = MatrixMultiplyPointInvertOrthoFast(pose, isOverRoad ? hit.point + up * lift : rest);
  Object().SetLocalPosition(local);
  // The cross product gives a forward direction lying in the road's surface. It vanishes when the
  // normal runs along the parent's right axis; then, as off the road, the last rotation stays.
  if (const Vec3 forward = Cross(parent->Right(), hit.normal); isOverRoad && Normalized(forward) != Vec3())
    Object().SetRotation(Quat::LookAlong(forward, hit.normal));
  // A local height of -0.25 gives 0.5; -0.5 and below give 0, and 0 and above give 1.
  alpha = isOverRoad ? Clamp01(local.y / fadeDepth + 1) : 0;
  if (_renderer)
    _renderer->properties.Set(Shader::MainColorId(),
                              Tinted(_baseColor, {1, 1, 1, changeMaterialAlpha ? alpha : 1}));
}

void ProjectOnRoad::Describe(FieldTable& table) {
  table.Field("_changeMaterialAlpha", &ProjectOnRoad::changeMaterialAlpha);
}

}  // namespace zr
