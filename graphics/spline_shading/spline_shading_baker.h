#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "rendering/spline_shading/segment_shading.h"

namespace zr {

class GroundShaderDescriptionsForSplineShadowing;
class RoadSegment;

// Gives every segment of the road its SegmentShading when a race scene loads, after the scenery has been placed. The
// ground's colour comes from the materials that rays meet around each point. Its light is that of the materials, darkened
// where a large object stands between the point and the sun.
class SplineShadingBaker : public Component {
 public:
  std::shared_ptr<GroundShaderDescriptionsForSplineShadowing> groundShaderDescriptions;
  float distanceBetweenSplines = 3, distanceBetweenPoints = 3;  // metres
  float samplingAreaSize = 3;                                   // metres across
  int samplingAreaRayCount = 5;
  float rayOffset = 1, rayLength = 3;       // metres: where above the road a ray starts, and how far it goes
  std::vector<std::string> layers{"Road"};  // that count as ground
  Color shade{0.45f, 0.48f, 0.56f, 1};      // share of the light that is left in a shadow
  float smallestShadowCaster = 12;          // metres of height

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void BakeSegment(const RoadSegment& segment);
  GroundColors SampleArea(const Vec3& center, const Vec3& up) const;
  bool IsInShade(const Vec3& point) const;

  // While it bakes.
  uint32_t _layerMask = 0;
  Vec3 _toSun = Vec3::Up();
  std::vector<Bounds> _shadowCasters;
};

}  // namespace zr
