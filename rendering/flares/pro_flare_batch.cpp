/*
 * Turns the enabled flares into quads, one for each single element or copy, and hands a mesh of
 * them to each view. A quad's number is its place in the walk over flares and elements, and it
 * links the quad's vertices, atlas picture, visibility id and colour entry. SetupFlares makes that
 * walk when the batch is dirty, and UpdateGeometry repeats it for each view at every update, so
 * both must count quads alike and stop at the same limit. For that reason quads that are hidden or
 * out of view still take their number.
 */
#include "rendering/flares/pro_flare_batch.h"

#include <utility>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/material.h"
#include "rendering/flares/gpu_visibility_checker.h"
#include "rendering/flares/pro_flare_common_data.h"
#include "rendering/post/post_processor.h"

namespace zr {
namespace {

// Texture coordinates and positions are both written in this order: top right, bottom right, top
// left, bottom left. The two triangles share the diagonal from corner 1 to corner 2 and turn the
// same way.
constexpr Vec2 quadCorners[] = {{1, 1}, {1, -1}, {-1, 1}, {-1, -1}};
constexpr uint32_t quadIndices[] = {0, 1, 2, 2, 1, 3};

// Invisible elements count as well, since AddQuads gives them a number too. An element of the type
// Multi without copies takes none.
size_t QuadCountOf(const ProFlareElement& element) {
  return element.type == ProFlareElement::Type::Multi ? element.subElements.size() : 1;
}

// What edge and middle of the screen add to an element.
struct FlareBoost {
  float size = 0, brightness = 0;
};

// The parts of edge and middle add up. An edge factor of 0.5 with a boost of 1 adds 0.5 to the
// size factor.
FlareBoost BoostOf(const ProFlare& flare, const ProFlareElement& e, const ProFlare::Factors& factors) {
  const float edge = flare.useDynamicEdgeBoost ? factors.edge : 0;
  const float center = flare.useDynamicCenterBoost ? factors.center : 0;
  return {
      edge * (e.overrideDynamicEdgeBoost ? e.dynamicEdgeBoostOverride : flare.dynamicEdgeBoost) +
          center * (e.overrideDynamicCenterBoost ? e.dynamicCenterBoostOverride : flare.dynamicCenterBoost),
      edge * (e.overrideDynamicEdgeBrightness ? e.dynamicEdgeBrightnessOverride
                                              : flare.dynamicEdgeBrightness) +
          center * (e.overrideDynamicCenterBrightness ? e.dynamicCenterBrightnessOverride
                                                      : flare.dynamicCenterBrightness)};
}

// With 0 in `anamorphic` the source is multiplied by -position: a source at 0.8 and a position of
// 0.5 give -0.4, across the middle. With 1 the factor is 1 at any position.
Vec2 PlaceOnFlareLine(const ProFlareElement& element, Vec2 source, float position) {
  const Vec3 &offset = element.offsetPostion, &held = element.anamorphic;
  return {offset.x + source.x * (held.x + (held.x - 1) * position),
          offset.y + source.y * (held.y + (held.y - 1) * position)};
}

}  // namespace

ProFlareBatch& ProFlareBatch::Instance() { return WorldState<ProFlareBatch>(); }

void ProFlareBatch::Initialize(std::shared_ptr<ProFlareCommonData> data) {
  if (!data) return;
  _data = std::move(data);
  _dirty = true;
  // The mesh is made once, so its room stays that of the first data that had an atlas, even when
  // other data follow.
  if (!_data->atlas || _dynamicMesh) return;
  _quadCount = static_cast<size_t>(std::clamp(_data->quadCount, 0, ProFlareCommonData::maxQuadCount));
  _vertices.resize(_quadCount * std::size(quadCorners));
  std::vector<uint32_t> indices;
  // The second quad gets the indices 4, 5, 6, 6, 5, 7. They never change; later only the number of
  // drawn ones does.
  for (uint32_t first = 0; first < _vertices.size(); first += std::size(quadCorners))
    for (uint32_t corner : quadIndices) indices.push_back(first + corner);
  _dynamicMesh.emplace("ProFlareBatch", DynamicMesh::Topology::Triangles);
  _dynamicMesh->SetPersistentVertices(_vertices);
  _dynamicMesh->SetPersistentIndices(indices);
}

const std::shared_ptr<Material>& ProFlareBatch::GetMaterial() {
  if (!_material && _data && _data->shader && _data->atlas) {
    _material = Material::ForScreen(_data->shader, Material::Blend::Premultiplied);
    _material->Set(Shader::MainTextureId(), _data->atlas->texture);
  }
  return _material;
}

void ProFlareBatch::AddFlare(ProFlare& flare) {
  _flares.push_back(&flare);
  _dirty = true;
}

// The erasure stands left of the || so that it runs even when the batch is already dirty. A flare
// that wasn't listed leaves the flag as it was.
void ProFlareBatch::RemoveFlare(ProFlare& flare) { _dirty = std::erase(_flares, &flare) || _dirty; }

void ProFlareBatch::SetupFlares() {
  GpuVisibilityChecker& checker = GpuVisibilityChecker::Instance();
  const auto& pictures = _data->atlas->elementsList;
  std::vector<Vec2> atlasUv, colorUv(_vertices.size());
  std::vector<int> visibilityIds;
  bool hasBadPicture = false, isOverfull = false;
  for (const ProFlare* flare : _flares)
    for (const ProFlareElement& element : flare->elements) {
      // The cast turns a negative id into a huge number, so one comparison rejects both ends.
      const bool hasPicture = static_cast<size_t>(element.elementTextureId) < pictures.size();
      const Rect picture = hasPicture ? pictures[element.elementTextureId].uv : Rect();
      // The ids so far never exceed the quad count, so the subtraction can't wrap. An element that
      // doesn't fit whole gets as many quads as are left.
      const size_t count = std::min(QuadCountOf(element), _quadCount - visibilityIds.size());
      hasBadPicture = hasBadPicture || !hasPicture;
      isOverfull = isOverfull || count < QuadCountOf(element);
      for (size_t i = 0; i < count; ++i) {
        for (Vec2 corner : quadCorners) {
          // The size of `atlasUv` is the number of the current vertex, so this has to come before
          // the push. All four corners get the same coordinates, those of the quad's one colour
          // entry.
          colorUv[atlasUv.size()] = checker.GetColorMapTexcoord(static_cast<int>(visibilityIds.size()));
          atlasUv.push_back(
              {corner.x > 0 ? picture.Right() : picture.x, corner.y > 0 ? picture.Top() : picture.y});
        }
        // A quad without a picture keeps its place, so that the numbers of those after it still
        // match, but is given no flare's id.
        visibilityIds.push_back(hasPicture ? flare->VisibilityID() : -1);
      }
    }
  // The flag is set only when there is something to report, as && skips the exchange otherwise.
  if ((hasBadPicture || isOverfull) && !std::exchange(_hasComplained, true))
    LogError(isOverfull ? "There are more lens flare elements than QuadCount"
                        : "A lens flare element names no picture of the atlas");
  checker.SetVisibilityIdForColorPass(visibilityIds);
  _dynamicMesh->SetPersistentUv0(atlasUv, true);
  _dynamicMesh->SetPersistentUv1(colorUv, true);
}

bool ProFlareBatch::Update() {
  const Ref<PostProcessor> postProcessor = PostProcessor::Instance();
  // The mesh is tested first: it exists only once `_data` is set, which makes the next access
  // valid.
  if (!_dynamicMesh || !_data->atlas || !postProcessor) return false;
  const bool hasChanged = std::exchange(_dirty, false);
  if (hasChanged) SetupFlares();
  for (int view = 0; view < postProcessor->ContextCount(); ++view) {
    // The view has to be selected first, because UpdateGeometry reads the scene camera. All views
    // share `_vertices`, so its contents are handed over before the next view overwrites them.
    postProcessor->SelectActiveContext(view);
    UpdateGeometry();
    _dynamicMesh->Swap();
    _dynamicMesh->SetDynamicVertices(_vertices);
    // Ten quads draw 60 indices. Vertices left beyond them from a fuller update are thus not
    // drawn.
    _dynamicMesh->SetDrawnIndices(_colorMapColors.size() * std::size(quadIndices));
    postProcessor->Context().flareMesh = _dynamicMesh->Current();
  }
  return hasChanged;
}

void ProFlareBatch::UpdateGeometry() {
  GpuVisibilityChecker& checker = GpuVisibilityChecker::Instance();
  const Vec3 forward = PostProcessor::Instance()->SceneCamera()->Object().Forward();
  // Has to precede FastTransform, which works with the cached camera.
  checker.UpdateCaches();
  _colorMapColors.clear();
  for (ProFlare* flare : _flares) {
    if (!flare->IsInitialised()) flare->Init();
    auto [screen, viewport] = checker.FastTransform(flare->Object().Position());
    const ProFlare::Factors factors = flare->FactorsFor(viewport, forward);
    if (factors.isInView) checker.RequestVisibilityCheck(screen, flare->VisibilityID());
    // Flares out of view go through here too, or the quads after them would take the wrong
    // pictures and colours. The source moves from 0..1 to -1..1, so 0.75 becomes 0.5.
    for (const ProFlareElement& element : flare->elements)
      AddQuads(*flare, element, factors, {2 * viewport.x - 1, 2 * viewport.y - 1});
  }
  checker.SetColorsForColorPass(_colorMapColors);
}

void ProFlareBatch::AddQuads(const ProFlare& flare, const ProFlareElement& element,
                             const ProFlare::Factors& factors, Vec2 source) {
  const FlareBoost boost = BoostOf(flare, element, factors);
  const float fade = (flare.useAngleBrightness ? factors.angle : 1) *
                     (flare.useDistanceFade ? factors.distance : 1) * factors.offScreenFade;
  const auto shade = [&](const Color& own) {
    Color color = Tinted(own, flare.globalTintColor);
    // An alpha of 0.33 with a boost of 0.05 and a fade of 0.5 ends at 0.19.
    color.a = (color.a + boost.brightness) * fade;
    return factors.isInView ? color : Color{0, 0, 0, 1};
  };
  // Out of view the sum starts at 0, so without a boost the quads collapse. The maximum keeps a
  // negative boost from turning a quad inside out.
  const float scale = std::max((factors.isInView ? 1 : 0) + boost.size, 0.0f) *
                      (flare.useAngleScale ? factors.angle : 1) *
                      (flare.useDistanceScale ? factors.distance : 1);
  // A scale of 1 and a global scale of 100 give a half size of 1, which spans the screen from -1
  // to 1.
  const Vec2 halfSize =
      element.size * (element.visible ? element.scale * 0.01f * flare.globalScale * scale : 0);
  // The turn over time is cut to less than a full circle before it becomes a float, so it doesn't
  // grow coarse as time runs on: 90 degrees per second after 10 seconds is 900, which leaves 180.
  const float angle = element.angle +
                      (element.rotateToFlare ? std::atan2(source.y, source.x) * degreesPerRadian : 0) +
                      (source.x + source.y) * element.rotationSpeed +
                      static_cast<float>(std::fmod(Time::Now() * element.rotationOverTime, 360));

  if (element.type == ProFlareElement::Type::Single)
    return AddQuad(PlaceOnFlareLine(element, source, element.position), halfSize, angle,
                   shade(element.elementTint));
  // Without `useRangeOffset` the copies share one place, and their own positions as well as the
  // element's offset and `anamorphic` have no effect.
  for (const SubElement& copy : element.subElements)
    AddQuad(element.useRangeOffset ? PlaceOnFlareLine(element, source, copy.position)
                                   : source * -element.position,
            halfSize * copy.scale, angle + copy.angle, shade(copy.color));
}

void ProFlareBatch::AddQuad(Vec2 center, Vec2 halfSize, float degrees, const Color& color) {
  if (_colorMapColors.size() == _quadCount) return;
  // Taken before the colour is appended, while the number of colours is still this quad's number.
  Vec3* vertex = &_vertices[_colorMapColors.size() * std::size(quadCorners)];
  const Color stored = UnpackColor(_colorMapColors.emplace_back(PackColor(color)));
  // Judged by the colour as packed. An alpha of 0.5 over channels that add up to 0.02 gives 5, so
  // a nearly black quad counts as dark however opaque it is.
  const float brightness = Round(255 * std::min(stored.a, stored.r + stored.g + stored.b));
  const bool isDrawn = halfSize.x > 0 && halfSize.y > 0 &&
                       (!_data->useBrightnessThreshold || brightness >= _data->brightnessThreshold);
  if (!isDrawn) return static_cast<void>(std::fill_n(vertex, std::size(quadCorners), Vec3()));
  const float cosine = std::cos(degrees * radiansPerDegree), sine = std::sin(degrees * radiansPerDegree);
  for (Vec2 corner : quadCorners) {
    // Scaled first, then turned anticlockwise: the corner (0.2, 0.1) turned by 90 degrees lands at
    // (-0.1, 0.2) from the centre.
    const float x = corner.x * halfSize.x, y = corner.y * halfSize.y;
    *vertex++ = {center.x + cosine * x - sine * y, center.y + sine * x + cosine * y, 0};
  }
}

}  // namespace zr
