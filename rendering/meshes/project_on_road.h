#pragma once

#include <memory>

#include "platform/scene/object.h"

namespace zr {

class Mesh;
class Renderer;

// Keeps a flat child of a car pressed onto the road below its rest position, and fades it out as the car leaves the
// road. Neither the car nor the object's rest pose may be scaled or, for the latter, turned.
class ProjectOnRoad : public Component {
 public:
  bool changeMaterialAlpha = true;

  std::shared_ptr<Mesh> mesh;  // of its renderer when the object was created
  float alpha = 0;  // 1 with the road at the parent's level, 0 with it half a metre lower or missing

  static Vec3 MatrixMultiplyPointFast(const Matrix& matrix, const Vec3& point) { return matrix.Point(point); }
  // The inverse of a matrix without scale, applied to a point and to a direction.
  static Vec3 MatrixMultiplyPointInvertOrthoFast(const Matrix& matrix, const Vec3& point);
  static Vec3 MatrixMultiplyVectorInvertOrthoFast(const Matrix& matrix, const Vec3& vector);

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Vec3 _localPosition;  // at rest
  uint32_t _roadMask = 0;
  Ref<Renderer> _renderer;
  Color _baseColor;
};

}  // namespace zr
