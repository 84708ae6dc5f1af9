#pragma once

#include <algorithm>
#include <vector>

#include "platform/maths/maths.h"
#include "race/track/spline_curve.h"

namespace zr {

// The strip of road between two neighbouring lanes. A place on it is a spline parameter (metres along the left lane)
// and an interpolation (0 on the left lane, 1 on the right one). Places of equal parameter lie side by side across
// the road, also in bends where the lanes differ in length. The curves have to outlive the surface.
class SplineSurface {
 public:
  static constexpr float defaultStep = 0.5f;  // metres along the left lane that one patch covers

  SplineSurface(const SplineCurve& left, const SplineCurve& right, float step = defaultStep,
                float smallestRightStep = defaultStep / 2);

  CurvePointFast Evaluate(float splineParameter, float interpolation) const;
  Vec3 EvaluatePosition(float splineParameter, float interpolation) const;

  struct Place {
    float splineParameter = 0;
    float interpolation = 0;  // 0..1
  };
  // False when no patch has its middle within the radius. `expected` is a spline parameter near which the answer is
  // likely to be: it saves time and never changes the answer.
  bool GetClosestPoint(const Vec3& position, float radius, Place& found, float expected = -1) const;

  // Moves the parameter by a distance measured along the line of constant interpolation. False at either end of the
  // surface; `distance` then holds what is left of the way.
  bool TraceForward(float& distance, float& splineParameter, float interpolation) const;

  float ConvertSplineParamFromLeftToRight(float splineParameter) const {
    const Patch& patch = _patches[SplineParamToPatchIndex(splineParameter)];
    return patch.b + patch.k * splineParameter;
  }
  float ConvertSplineParamFromRightToLeft(float splineParameter) const;

  int GetPatchPointCount() const { return static_cast<int>(_centers.size()); }
  const Vec3& GetPatchPointByIndex(int index) const { return _centers[index]; }

 private:
  struct Patch {
    float param1;  // where it starts on the left lane
    float param2;  // where it starts on the right lane
    float k, b;    // right parameter = k * left parameter + b
  };
  struct Group {  // of neighbouring centres: left out as one when it is too far away
    static constexpr int size = 16;
    Vec3 center;
    float radius;
  };
  struct PatchSearch;

  int SplineParamToPatchIndex(float splineParameter) const {
    return std::clamp(ToInt(splineParameter * _invStep), 0, static_cast<int>(_patches.size()) - 1);
  }
  int FindPatch(const Vec3& position, float radius, float expected) const;

  const SplineCurve* _left;
  const SplineCurve* _right;
  std::vector<Patch> _patches;
  std::vector<Vec3> _centers;  // middle of each patch
  std::vector<Group> _groups;
  float _step = 0;
  float _invStep = 0;
};

}  // namespace zr
