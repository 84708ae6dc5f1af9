#pragma once

#include <vector>

#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/maths/curve.h"
#include "platform/particles/gradient.h"

namespace zr {

// A ribbon along the way that its object has lately moved, turned towards the camera. Width, colour and the texture's
// u run from 0 at the object to 1 at the end of the trail. Without a material of its own it uses
// materials/particles/trail. It forgets its way when it is switched off.
class TrailRenderer : public Renderer {
 public:
  TrailRenderer() {
    castsShadow = false;
    _geometry.isPooled = true;
  }

  float time = 0.5f;               // seconds for which a point stays
  float minVertexDistance = 0.5f;  // metres between two points
  float widthMultiplier = 0.2f;    // metres
  Curve widthCurve;                // multiplies the width; without keys it is even
  Gradient colorGradient;
  bool emitting = true;  // while off, the trail stays behind and fades

  void Clear() { _points.clear(); }  // for example after a teleport

  const Mesh* DrawnMesh() const override { return &_geometry; }
  bool IsInWorldSpace() const override { return true; }
  Bounds LocalBounds() const override;
  void Prepare(const Camera& camera) override;

  void OnCreated() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  struct Point {
    Vec3 position;
    double time;    // scaled seconds since the start
    bool isJoined;  // to the point before it
  };

  std::vector<Point> _points;  // the oldest first; the last one follows the object
  bool _wasEmitting = false;
  Mesh _geometry;
};

}  // namespace zr
