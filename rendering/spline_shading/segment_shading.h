#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

struct GroundColors {
  Color light;   // that falls on the ground
  Color albedo;  // of the ground itself
};

// The baked colours along one line of a road segment, at evenly spaced points.
struct SplineShadingData {
  std::vector<uint32_t> light, albedo;  // 0xAABBGGRR; alpha isn't read

  GroundColors SampleColors(size_t point0, size_t point1, float t) const;
  static void Describe(FieldTable& table);
};

// The light and the ground colour of one road segment, baked along lines that run side by side from its left to its
// right. Cars take their ambient light from it, and objects beside the road their tint.
class SegmentShading : public Component {
 public:
  int segmentId = -1;
  float length = 0;                        // metres from the first point of a line to its last
  std::vector<SplineShadingData> splines;  // all with the same number of points

  static Ref<SegmentShading> Of(int segmentId);  // null for a segment that has none
  // `splineParameter` is in metres, and `lanePosition` runs from 0 at the first line to 1 at the last. Places beyond the
  // edges get the edge's colours.
  GroundColors SampleColors(float splineParameter, float lanePosition) const;

  void OnCreated() override;  // refuses data whose lines differ in length
  static void Describe(FieldTable& table);
};

}  // namespace zr
