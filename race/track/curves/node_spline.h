#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

// A smooth line through nodes that somebody has placed by hand. A place on it is named by its spline position: the share
// of the length, from 0 at the first node to 1 at the last. Evaluating it is slow; CachedSpline makes it cheap.
class NodeSpline : public Component {
 public:
  struct Node {
    Vec3 position;                   // in the object's frame
    Vec3 forward = Vec3::Forward();  // the direction in which the line passes
    static void Describe(FieldTable& table);
  };

  // --- settings; Update takes a change in ---
  std::vector<Node> nodes;

  void Update();

  // All in the world's frame, and zero until the first Update.
  float Length() const { return _samples.empty() ? 0 : _samples.back().distance; }  // metres
  Vec3 Position(float splinePosition) const { return At(splinePosition).position; }
  Vec3 Tangent(float splinePosition) const { return Normalized(At(splinePosition).tangent); }
  // The spline position between `from` and `to` that lies nearest to the point. It probes in steps of `step`, and then
  // narrows down around the best probe at most `iterations` times.
  float ClosestParameter(const Vec3& point, int iterations, float from, float to, float step) const;

  static void Describe(FieldTable& table);

 private:
  struct Sample {
    Vec3 position, tangent;
    float distance = 0;  // metres from the first node
  };
  Sample At(float splinePosition) const;

  std::vector<Sample> _samples;
};

// Markers, in order, at which a CachedSpline is cut into straight parts.
class LinearApproximation : public Component {
 public:
  std::vector<Ref<SceneObject>> points;

  int Count() const { return static_cast<int>(points.size()); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
