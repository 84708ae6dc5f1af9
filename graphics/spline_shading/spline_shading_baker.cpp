/*
 * Casts rays down onto the ground at a grid of points on the road's segments and stores the
 * averaged light and albedo, packed, in a SegmentShading on a new object per segment. OnCreated
 * first prepares what the other methods read: the layer mask, the direction to the sun and the
 * boxes of tall shadow casters. BakeSegment then lays out the grid, takes the colours from
 * SampleArea and darkens the light where IsInShade says so. The boxes and the description cache
 * are emptied only after the last segment.
 */
#include "graphics/spline_shading/spline_shading_baker.h"

#include "foundation/scenes/destroy_for_server.h"
#include "platform/drawing/light.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/physics/physics.h"
#include "race/track/road.h"
#include "rendering/materials/color_maths.h"
#include "rendering/spline_shading/ground_shader_descriptions.h"

namespace zr {

template struct Registered<SplineShadingBaker>;

namespace {

// On one axis the ray is between the box's faces from middle - half to middle + half. It meets the
// box if these intervals overlap on all three axes at or beyond 0, which leaves out boxes behind
// the origin. Intervals of 4 to 6 and 5 to 9 leave 5 to 6, but 4 to 6 and 7 to 9 leave nothing.
// The direction needn't have unit length, but none of its parts may be zero.
bool RayMeets(const Bounds& box, const Ray& ray) {
  float enters = 0, leaves = std::numeric_limits<float>::infinity();
  for (float Vec3::*axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
    const float middle = (box.center.*axis - ray.origin.*axis) / ray.direction.*axis;
    const float half = box.extents.*axis / std::fabs(ray.direction.*axis);
    enters = std::max(enters, middle - half);
    leaves = std::min(leaves, middle + half);
    if (enters > leaves) return false;
  }
  return true;
}

// A triangle takes three indices, so triangle 10 starts at index 30. With sections that start at
// 0, 30 and 90 it belongs to section 1. The sections must be in rising order of firstIndex, and a
// section's number is also that of its material.
const Material& MaterialOfTriangle(const Renderer& renderer, const Mesh& mesh, int triangle) {
  size_t section = 0;
  while (section + 1 < mesh.sections.size() &&
         mesh.sections[section + 1].firstIndex <= 3 * static_cast<uint32_t>(triangle))
    ++section;
  return *renderer.MaterialAt(section);
}

// At least two, and no farther apart than `spacing`.
int SampleCount(float length, float spacing) { return std::max(ToInt(std::ceil(length / spacing)), 1) + 1; }

}  // namespace

void SplineShadingBaker::OnCreated() {
  if (DestroyForServer(*this)) return;
  for (const std::string& layer : layers) _layerMask |= Layers::Mask({layer});
  // The small slant keeps every part of the direction from being zero.
  if (Sun::Current()) _toSun = -Sun::Current()->Object().Forward();
  // RayMeets divides by each part. Without a sun _toSun is still Vec3::Up(), and shadows fall
  // practically straight down.
  _toSun += Vec3::One() * 1e-6f;
  // Extents are half sizes, so a box with extents.y of 6 just reaches the default height of 12.
  for (const Renderer* renderer :
       Renderer::All())  // the box of the ground, which is solid, would cover everything
    if (renderer->castsShadow && !renderer->Get<Collider>() &&
        2 * renderer->WorldBounds().extents.y >= smallestShadowCaster)
      _shadowCasters.push_back(renderer->WorldBounds());
  // The ids must follow each other from 1, as the first one without a segment ends the loop.
  for (int id = 1; const RoadSegment* segment = Road::GetSegmentByIndex(id); ++id) BakeSegment(*segment);
  _shadowCasters = {};
  groundShaderDescriptions->ClearCache();
}

void SplineShadingBaker::BakeSegment(const RoadSegment& segment) {
  const SplineSurface& surface = segment.Surfaces().front();
  SceneObject& object = SceneObject::Create(segment.name, Object());
  object.SetActive(false);  // until its data is complete
  SegmentShading& shading = object.Add<SegmentShading>();
  shading.segmentId = segment.Id();
  shading.length = segment.Lanes().front().Length();
  // The width is measured at the start of the segment only, and the number of lines holds for its
  // whole length. A width of 10 with a spacing of 3 gives 5 lines, 2.5 apart.
  const float width = Distance(surface.EvaluatePosition(0, 0), surface.EvaluatePosition(0, 1));
  const int lines = SampleCount(width, distanceBetweenSplines);
  const int points = SampleCount(shading.length, distanceBetweenPoints);
  // Runs from 0 for the first index to 1 for the last. SampleCount gives at least 2, so the
  // divisor is never zero.
  const auto share = [](int index, int count) {
    return static_cast<float>(index) / static_cast<float>(count - 1);
  };
  for (int line = 0; line < lines; ++line) {
    SplineShadingData& spline = shading.splines.emplace_back();
    for (int point = 0; point < points; ++point) {
      const CurvePointFast place =
          surface.Evaluate(shading.length * share(point, points), share(line, lines));
      const auto [light, albedo] = SampleArea(place.position, place.Up());
      // The shade is tested once, at the point itself and not for each ray. It darkens the light
      // only; the albedo stays as sampled.
      spline.light.push_back(PackColor(IsInShade(place.position) ? light * shade : light));
      spline.albedo.push_back(PackColor(albedo));
    }
  }
  object.SetActive(true);
}

// The first ray goes through the middle of the area, and the others through its rim. White where none meets the ground.
GroundColors SplineShadingBaker::SampleArea(const Vec3& center, const Vec3& up) const {
  const Vec3 toRim = Quat::FromTo(Vec3::Up(), up) * Vec3::Forward() * (samplingAreaSize / 2);
  GroundColors mean;
  float samples = 0;
  for (int i = 0; i < samplingAreaRayCount; ++i) {
    // With five rays, those after the first go to 90, 180, 270 and 360 degrees. The maximum avoids
    // a division by zero when there is a single ray.
    const float degrees =
        360 * static_cast<float>(i) / static_cast<float>(std::max(samplingAreaRayCount - 1, 1));
    const Vec3 origin = center + up * rayOffset + (i ? Quat::AngleAxis(degrees, up) * toRim : Vec3());
    RayHit hit;
    if (!PhysicsWorld::Main().RayCast({origin, -up}, rayLength, _layerMask, hit)) continue;
    const Ref<MeshRenderer> renderer = hit.collider->Get<MeshRenderer>();
    const auto* collider = dynamic_cast<const MeshCollider*>(hit.collider.Get());
    // The triangle leads to a material only through a mesh, so hits on other colliders are left
    // out of the mean.
    if (!renderer || !collider) continue;
    const auto sample =
        groundShaderDescriptions->Sample(MaterialOfTriangle(*renderer, *collider->mesh, hit.triangle), hit,
                                         *collider->mesh, Dot(hit.normal, _toSun));
    if (!sample) continue;
    // Keeps a running mean of the rays that gave a sample. Values of 0.2, 0.4 and 0.9 have the
    // weights 1, 1/2 and 1/3 and make it 0.2, 0.3 and 0.5.
    const float weight = 1 / ++samples;
    mean = {LerpUnclamped(mean.light, sample->light, weight),
            LerpUnclamped(mean.albedo, sample->albedo, weight)};
  }
  return mean;
}

// Tests boxes and not the shapes in them, so a point inside a caster's box counts as shaded too.
bool SplineShadingBaker::IsInShade(const Vec3& point) const {
  return std::ranges::any_of(_shadowCasters, [&](const Bounds& box) {
    return RayMeets(box, {point, _toSun});
  });
}

void SplineShadingBaker::Describe(FieldTable& table) {
  using B = SplineShadingBaker;
  table.Priority(20);  // after the roadside, before the objects that take their colours from the shading
  table.Field("groundShaderDescriptions", &B::groundShaderDescriptions);
  table.Field("distanceBetweenSplines", &B::distanceBetweenSplines);
  table.Field("distanceBetweenPoints", &B::distanceBetweenPoints)
      .Field("samplingAreaSize", &B::samplingAreaSize);
  table.Field("samplingAreaRayCount", &B::samplingAreaRayCount).Field("rayOffset", &B::rayOffset);
  table.Field("rayLength", &B::rayLength).Field("layers", &B::layers).Field("shade", &B::shade);
  table.Field("smallestShadowCaster", &B::smallestShadowCaster);
}

}  // namespace zr
