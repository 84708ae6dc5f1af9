/*
 * Measures how much of each lamp can be seen by drawing small patterned markers into the scene and
 * reading them back on the GPU. UpdateCaches must run before FastTransform, which places a lamp on
 * the screen; RequestVisibilityCheck then collects a marker and the place to sample.
 * RenderVisibilityMeshes queues the markers with the scene, and UpdateVisibilityTexture turns what
 * is left of them into one texel for each id. The colour pass looks up those texels by id. An id
 * thus links the request, the texel and the colour, and must stay allocated while it is in use.
 */
#include "rendering/flares/gpu_visibility_checker.h"

#include <bitset>
#include <numeric>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"
#include "platform/drawing/textures/texture.h"
#include "rendering/post/post_processor.h"
#include "rendering/post/post_processor_common_data.h"
#include "rendering/shaders/pixel_to_pixel.h"
#include "rendering/shaders/snid.h"

namespace zr {
namespace {

// Lies outside the texture both in pixels, for the visibility pass, and in texture coordinates,
// for the colour pass.
constexpr Vec2 noRequest{-2, -2};
constexpr Vec2 markerCorners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};

struct VisibilityIds {
  std::bitset<GpuVisibilityChecker::visibilityIdMaxCount> taken;
  // Doesn't go down when an id is freed, so the visibility pass still covers every id that may be
  // in use.
  size_t end = 0;  // no id from here on has been handed out yet
};

bool IsVisibilityId(int id) { return id >= 0 && id < GpuVisibilityChecker::visibilityIdMaxCount; }

// Chequers of two sizes in the four middle rows.
std::shared_ptr<Texture> MakeMarkerPattern() {
  constexpr int size = GpuVisibilityChecker::patternTextureSize;
  auto pattern = std::make_shared<Texture>(size, size);
  pattern->filter = Texture::Filter::Nearest;
  for (int row = 2; row < size - 2; ++row)
    for (int column = 0; column < size; ++column) {
      // In row 2, columns 0 to 2 have fine 1, 0, 1 and coarse 0, 0, 1. Blue is the reverse of
      // green, so together they are lit evenly over the four rows.
      const float fine = (row + column) % 2 ? 0 : 1, coarse = (row / 2 + column / 2) % 2 ? 0 : 1;
      pattern->pixels[row * size + column] = PackColor({fine, coarse, 1 - coarse, 1});
    }
  return pattern;
}

}  // namespace

// Makes one point for each pixel of a strip in the last columns and rows of the parent texture,
// row by row. A strip of 2 by 1 in a parent of 10 by 5 has its centres at (8.5, 4.5) and (9.5,
// 4.5). `texels` has the same order as the points, so an id is an index into both.
GpuVisibilityChecker::StripPass::StripPass(const std::string& name, std::string_view shader, int width,
                                           int height, int parentWidth, int parentHeight)
    : mesh(name, DynamicMesh::Topology::Points), material(Material::ForScreen(Shader::Find(shader))) {
  const Vec4 toTexcoord = PixelToPixel::TexelToTexcoord(parentWidth, parentHeight);
  const Vec4 toClip = PixelToPixel::PixelToClipSpace(parentWidth, parentHeight);
  std::vector<Vec3> points;
  for (int y = parentHeight - height; y < parentHeight; ++y)
    for (int x = parentWidth - width; x < parentWidth; ++x) {
      // The half moves the point to the centre of its pixel; on the corner, rounding would decide
      // which pixel is hit.
      const Vec2 center{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
      const Vec2 clip = PixelToPixel::ApplyTransform(toClip, center);
      points.push_back({clip.x, clip.y, 0});
      texels.push_back(PixelToPixel::ApplyTransform(toTexcoord, center));
    }
  std::vector<uint32_t> indices(points.size());
  std::iota(indices.begin(), indices.end(), 0);
  mesh.SetPersistentVertices(points);
  mesh.SetPersistentIndices(indices);
}

// Draws only the first `count` points. The swap follows the draw, since Current must still be the
// mesh filled for this one.
void GpuVisibilityChecker::StripPass::Draw(size_t count) {
  mesh.SetDrawnIndices(count);
  Immediate::Draw(*mesh.Current(), *material, {.section = 0});
  mesh.Swap();
}

GpuVisibilityChecker& GpuVisibilityChecker::Instance() { return WorldState<GpuVisibilityChecker>(); }

// The colour strip takes extra columns beside the bloom area and the visibility strip extra rows
// below or above it, so neither overlaps the bloom image.
GpuVisibilityChecker::GpuVisibilityChecker()
    : _colorPass("ColorPass", "Postprocess/ColorUpdater", colorMapWidth, colorMapHeight,
                 PostProcessor::bloomVirtualWidth + colorMapWidth, PostProcessor::bloomVirtualHeight),
      _visibilityPass("VisibilityPass", "Postprocess/VisibilityChecker", visibilityMapWidth,
                      visibilityMapHeight, PostProcessor::bloomVirtualWidth,
                      PostProcessor::bloomVirtualHeight + visibilityMapHeight),
      _requests(visibilityIdMaxCount, noRequest),
      _markerMaterial(
          Material::ForScreen(Shader::Find("Postprocess/VisibilityMarker"), Material::Blend::Add)) {
  _visibilityPass.mesh.SetPersistentUv1(_visibilityPass.texels);

  // The depth test is the measurement itself: whatever covers the lamp also removes the marker's
  // pixels. Additive blending keeps the scene's colour underneath.
  _markerMaterial->testsDepth = _markerMaterial->addsGlow = true;
  _markerMaterial->Set(Snid::Inst().mainTex, MakeMarkerPattern());
  // Taken as factor and offset, the second pair turns a depth of -1 to 1 into 1 to 0, while the
  // first leaves it as it is.
  _markerMaterial->Set("zTransform", GpuInfo::IsOpenGlCoords() ? Vec4{1, 0, 0, 0} : Vec4{-0.5f, 0.5f, 0, 0});
}

// Gives the lowest free id, which keeps the drawn part of the strip short. When none is left it
// logs an error and returns -1, which the other methods accept and ignore.
int GpuVisibilityChecker::AllocateVisibilityID() {
  VisibilityIds& ids = WorldState<VisibilityIds>();
  for (size_t id = 0; id < ids.taken.size(); ++id) {
    if (ids.taken[id]) continue;
    ids.taken[id] = true;
    ids.end = std::max(ids.end, id + 1);
    return static_cast<int>(id);
  }
  LogError("Lens flares visibilityID limit exceeded");
  return -1;
}

void GpuVisibilityChecker::FreeVisibilityID(int& id) {
  if (IsVisibilityId(id)) WorldState<VisibilityIds>().taken[static_cast<size_t>(id)] = false;
  // Forgetting the id makes a second call harmless; otherwise it could free an id that has since
  // gone to another lamp.
  id = -1;
}

// Entry i is the source for point i of the colour strip, so the ids must be in the same order as
// the colours given to SetColorsForColorPass.
void GpuVisibilityChecker::SetVisibilityIdForColorPass(std::span<const int> ids) {
  std::vector<Vec2> sources;
  for (int id : ids)
    sources.push_back(IsVisibilityId(id) ? _visibilityPass.texels[static_cast<size_t>(id)] : noRequest);
  _colorPass.mesh.SetPersistentUv0(sources, true);
}

void GpuVisibilityChecker::SetColorsForColorPass(std::span<const uint32_t> colors) {
  _colorCount = colors.size();
  _colorPass.mesh.SetDynamicColors(colors);
}

// Needs a post processor with a scene camera. The results of FastTransform are for this camera
// until the next call.
void GpuVisibilityChecker::UpdateCaches() {
  const Camera& camera = *PostProcessor::Instance()->SceneCamera();
  _cachedCameraMatrix = camera.Projection() * camera.View();
  _cachedCameraPixels = {camera.PixelRect().width, camera.PixelRect().height};
}

GpuVisibilityChecker::Projected GpuVisibilityChecker::FastTransform(const Vec3& world) const {
  constexpr float nearest = 0.001f;  // metres
  // Keeps a marker in front of the lamp that it stands for, and of the sky.
  constexpr float depthBias = 0.0001f;
  const Vec4 clip = _cachedCameraMatrix.Project({world.x, world.y, world.z, 1});
  // A point at or behind the camera would be mirrored or blown up by the division by w, so it gets
  // a place far off the screen and a negative distance instead.
  if (clip.w <= nearest) return {{-100, -100, 0}, {-100, -100, -1000}};
  const Vec3 viewport{(clip.x / clip.w + 1) / 2, (clip.y / clip.w + 1) / 2, clip.w};
  // The centre of a view of 1920 by 1080 gives (960, 540). Depth is limited to 1 before the bias
  // is taken off, so a lamp beyond the far plane is still drawn just in front of the sky.
  return {{viewport.x * _cachedCameraPixels.x, viewport.y * _cachedCameraPixels.y,
           std::min(clip.z / clip.w, 1.0f) - depthBias},
          viewport};
}

// Rounds the caller's position even when the id is refused. On whole pixels the pattern's texels
// fall exactly on those of the screen, which the comparison of neighbouring pixels needs.
void GpuVisibilityChecker::RequestVisibilityCheck(Vec3& screen, int id) {
  constexpr float patternUvOffset = -3;  // pixels
  screen = {Round(screen.x), Round(screen.y), screen.z};
  // There is room for one marker for each possible id, so the list can't grow without end while
  // nothing draws it.
  if (!IsVisibilityId(id) || _markerCorners.size() == std::size(markerCorners) * visibilityIdMaxCount) return;
  // With a pattern of 8 pixels, a marker at x = 100 reaches from 96 to 104 and is sampled from 97.
  for (Vec2 corner : markerCorners)
    _markerCorners.push_back(screen + Vec3{corner.x - 0.5f, corner.y - 0.5f, 0} * patternTextureSize);
  _requests[static_cast<size_t>(id)] = {screen.x + patternUvOffset, screen.y + patternUvOffset};
}

void GpuVisibilityChecker::RenderVisibilityMeshes(const Texture& sceneTexture, Camera& sceneCamera,
                                                  int layer) {
  if (!PostProcessor::Instance() || _markerCorners.empty()) return;
  const float amp = PostProcessor::Instance()->commonData->visibilityMarkerAmp;
  _markerMaterial->Set(Snid::Inst().vtxTransform,
                       PixelToPixel::PixelToClipSpace(sceneTexture.Width(), sceneTexture.Height()));
  _markerMaterial->Set(Snid::Inst().markerAmp, Vec4{amp, amp, amp, 1});

  Mesh& mesh = *_markerMesh.Current();
  mesh.Clear();
  for (uint32_t i = 0; i < _markerCorners.size(); ++i) {
    mesh.vertices.push_back({_markerCorners[i], {}, markerCorners[i % 4]});
    // Four corners make two triangles: the second marker, from i = 4, adds 4, 5, 6 and 4, 6, 7.
    if (i % 4 == 0) mesh.indices.insert(mesh.indices.end(), {i, i + 1, i + 2, i, i + 2, i + 3});
  }
  // The vertices are in pixels, so bounds made from them would say nothing about what the camera
  // sees.
  mesh.Changed(Mesh::neverCulled);
  // Must come before the swap, so that the queued mesh is the one just filled.
  sceneCamera.Queue({.mesh = _markerMesh.Current(), .material = _markerMaterial, .layer = layer});
  _markerMesh.Swap();
  _markerCorners.clear();
}

void GpuVisibilityChecker::UpdateVisibilityTexture(std::shared_ptr<Texture> sceneTexture,
                                                   std::shared_ptr<Texture> previous) {
  static const ShaderId texelToTexcoordId("_TexelToTexcoord"), previousId("_PrevVisibilityTex");
  const size_t count = WorldState<VisibilityIds>().end;
  if (!PostProcessor::Instance() || count == 0) return;
  const PostProcessorCommonData& data = *PostProcessor::Instance()->commonData;
  const float amp = data.visibilityMarkerAmp, end = data.visibilityMarkerEndThreshold;
  const float range = data.visibilityMarkerBeginThreshold - end;
  // The strips are drawn once for each view, but not in every frame where bloom is reused.
  const auto frames = static_cast<float>(std::max<int64_t>(Time::Frame() - _visibilityFrame, 1));
  _visibilityFrame = Time::Frame();
  // While time stands still the step is 0 / 0, which would stay in the texture for good.
  const float fadeTime = data.visibilityCheckerFilterTime * Time::Scale();
  // Two frames of 1/60 s with a filter time of 0.5 s give a step of about 0.067. Without a filter
  // time the new value counts at once. The time scale is in both parts of the fraction, so slow
  // motion doesn't slow the fade.
  const float step = Time::Scale() == 0 ? 0 : fadeTime > 0 ? Clamp01(frames * Time::Delta() / fadeTime) : 1;

  Material& material = *_visibilityPass.material;
  material.Set(texelToTexcoordId,
               PixelToPixel::TexelToTexcoord(sceneTexture->Width(), sceneTexture->Height()));
  // Gives the texture away, so its size has to be read before this.
  material.Set(Snid::Inst().mainTex, std::move(sceneTexture));
  material.Set(Snid::Inst().visibilityFactor, visibilityFactor);
  // As factor and offset, the first two turn a brightness s into (s / (4 * amp) - end) / range,
  // which is 0 at the end threshold and 1 at the begin threshold.
  material.Set(Snid::Inst().visibilityPassConst, Vec4{1 / (amp * 4 * range), -end / range, step, amp});
  material.Set(previousId, std::move(previous));
  _visibilityPass.mesh.SetDynamicUv0(std::span(_requests).first(count));
  _visibilityPass.Draw(count);
  // Reset only after the draw. An id that isn't requested again then samples outside the scene
  // instead of an old place.
  std::fill_n(_requests.begin(), count, noRequest);
}

// Reads the texels that the visibility pass has drawn, so it needs that pass's finished texture.
// It draws as many points as there were colours in the last call of SetColorsForColorPass.
void GpuVisibilityChecker::UpdateColorTexture(std::shared_ptr<Texture> visibilityTexture) {
  _colorPass.material->Set(Snid::Inst().mainTex, std::move(visibilityTexture));
  _colorPass.Draw(_colorCount);
}

}  // namespace zr
