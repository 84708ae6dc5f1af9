/*
 * Finds the baked colours of a road segment by its id and blends them for a place on the road. A
 * component enters the world's map when it is created, provided its lines are complete. Sampling
 * then blends along the two nearest lines and after that between them. It makes no checks of its
 * own and relies on the one made at creation.
 */
#include "rendering/spline_shading/segment_shading.h"

#include <map>

#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/meshes/mesh.h"
#include "rendering/materials/color_maths.h"

namespace zr {

template struct Registered<SegmentShading>;

namespace {

struct ShadedSegments {
  std::map<int, Ref<SegmentShading>> byId;
};

// The two of `count` evenly spaced samples around a share of the way from the first to the last.
struct Neighbours {
  size_t first, second;
  float t;

  // With 5 samples a share of 0.6 gives place 2.4: samples 2 and 3 with t 0.4. A share of 1 gives
  // the last sample twice. `count` must be at least 1, since `count - 1` would wrap at 0.
  Neighbours(float share, size_t count) {
    const float place = Clamp01(share) * static_cast<float>(count - 1);
    first = std::min(ToInteger<size_t>(place), count - 1);
    second = std::min(first + 1, count - 1);
    t = place - static_cast<float>(first);
  }
};

}  // namespace

GroundColors SplineShadingData::SampleColors(size_t point0, size_t point1, float t) const {
  const auto sample = [&](const std::vector<uint32_t>& colors) {
    Color color = LerpUnclamped(UnpackColor(colors[point0]), UnpackColor(colors[point1]), t);
    color.a = 1;
    return color;
  };
  return {sample(light), sample(albedo)};
}

Ref<SegmentShading> SegmentShading::Of(int segmentId) {
  const auto& segments = WorldState<ShadedSegments>().byId;
  const auto found = segments.find(segmentId);
  return found == segments.end() ? nullptr : found->second;
}

GroundColors SegmentShading::SampleColors(float splineParameter, float lanePosition) const {
  const Neighbours across(lanePosition, splines.size());
  // The first line's number of points serves for both lines, which holds for registered data.
  const Neighbours along(InverseLerp(0, length, splineParameter), splines.front().light.size());
  const GroundColors left = splines[across.first].SampleColors(along.first, along.second, along.t);
  const GroundColors right = splines[across.second].SampleColors(along.first, along.second, along.t);
  return {LerpUnclamped(left.light, right.light, across.t),
          LerpUnclamped(left.albedo, right.albedo, across.t)};
}

void SegmentShading::OnCreated() {
  const size_t points = splines.empty() ? 0 : splines.front().light.size();
  const auto isWhole = [&](const SplineShadingData& spline) {
    return spline.light.size() == points && spline.albedo.size() == points;
  };
  // `all_of` is true for an empty list, so `points` is what turns away a component without lines.
  // A later component with the same id takes the place of an earlier one.
  if (points && std::ranges::all_of(splines, isWhole))
    WorldState<ShadedSegments>().byId[segmentId] = this;
  else
    LogError("The baked shading of segment {0} is incomplete", segmentId);
}

void SplineShadingData::Describe(FieldTable& table) {
  table.Field("Light", &SplineShadingData::light).Field("Albedo", &SplineShadingData::albedo);
}

void SegmentShading::Describe(FieldTable& table) {
  table.Field("segmentId", &SegmentShading::segmentId).Field("_length", &SegmentShading::length);
  table.Field("splines", &SegmentShading::splines);
}

}  // namespace zr
