/*
 * Draws a scene in which little moves by keeping a picture of what stands still and drawing only
 * the rest over it. RenderStill sets up _still and names the camera; StandsStill starts _still
 * anew whenever more than places has changed. DrawStillScene compares each item's pose with the
 * last frame's, renews the kept picture where it no longer holds, copies it to the target and
 * finds which pixels have changed. AddStillLayer adds the changes of another picture, so it has to
 * come after that. FindScreenChanges joins these with the changes of the interface.
 */
#include <span>
#include <tuple>
#include <utility>

#include "platform/core/time.h"
#include "platform/drawing/backend/overlay_layers.h"
#include "platform/drawing/backend/painter.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/still_scene.h"
#include "platform/input/input.h"
#include "platform/scene/fingerprint.h"

namespace zr {
namespace {

constexpr Rect wholePicture{-1, -1, 2, 2};

Rect PixelsOf(const Rect& area, const RenderTexture& target) {
  // Areas that meet have no pixel in common.
  const auto place = [](float at, int size) {
    return std::round(std::clamp((at + 1) / 2, 0.0f, 1.0f) * static_cast<float>(size));
  };
  const float left = place(area.x, target.Width()), bottom = place(area.y, target.Height());
  // The size is the distance between rounded edges. In 101 pixels, areas from -1 to 0 and from 0
  // to 1 share the edge at 51 and get 51 and 50 pixels.
  return {left, bottom, place(area.Right(), target.Width()) - left,
          place(area.Top(), target.Height()) - bottom};
}

// An area without width counts as empty and adds nothing, so a sum may start from one.
Rect Around(const Rect& a, const Rect& b) {
  if (a.width <= 0 || b.width <= 0) return a.width <= 0 ? b : a;
  const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
  return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Top(), b.Top()) - y};
}

// On all sides, by a share of the picture's height or width.
Rect Grown(const Rect& area, float share) {
  if (area.width <= 0) return area;
  return {area.x - share, area.y - share, area.width + 2 * share, area.height + 2 * share};
}

// Blended things show what lies behind them, which may move, and a stencil test depends on what
// others have drawn. Both are therefore drawn over the copied picture each time.
bool CanBeKept(const Material& material) {
  return material.blend == Material::Blend::Opaque &&
         material.stencil.test == Material::Stencil::Test::Always;
}

}  // namespace

bool StillScene::Render(Camera& camera, bool mayReuse) {
  if (Painter* painter = Painter::Current())
    return painter->RenderStill(camera, mayReuse && Device::CurrentQuality().reusesPictures);
  camera.Render();
  return false;
}

void StillScene::AddLayer(const RenderTexture& layer) {
  if (Painter* painter = Painter::Current()) painter->AddStillLayer(layer);
}

void Painter::AddStillLayer(const RenderTexture& layer) {
  if (!_still || !_still->kept) return;
  const Rect pixels = PixelsOf(wholePicture, layer);
  _still->layer.resize(static_cast<size_t>(layer.Width()) * static_cast<size_t>(layer.Height()));
  Gpu::Read(layer, pixels, _still->layer);
  // Without changes the whole screen is drawn anyway, so the layer only becomes what the next one
  // is compared with.
  if (_still->changes && !_still->layerBefore.empty())
    _still->changes->Add(PictureChanges::Between(_still->layer, _still->layerBefore, layer.Width(), pixels));
  else
    _still->layerBefore = _still->layer;
}

bool Painter::RenderStill(Camera& camera, bool mayReuse) {
  if (!mayReuse) _still = nullptr;
  if (mayReuse && !_still) _still = std::make_unique<Still>();
  _stillCamera = mayReuse ? &camera : nullptr;
  camera.Render();
  _stillCamera = nullptr;
  return _still && !_still->isDrawnWhole;
}

// Draws the items that have been added for the camera, those that stand still from a picture that is kept of them. Then it
// looks where that has changed anything.
void Painter::DrawStillScene(const Camera& camera) {
  constexpr int slowPeriod = 8;    // frames after which all that isn't kept is drawn, for what changes slowly
  constexpr int wholePeriod = 60;  // frames after which nothing on the screen is reused
  constexpr int settled = 30;      // frames without a movement after which something stands still
  Still& still = *_still;
  const int64_t frame = Time::Frame();
  // A copy, because draw clears the list and fills it from these, once for each of the two
  // pictures.
  const std::vector<DrawList::Item> items = _list.Items();
  const RenderTexture& target = *camera.target;
  const bool isNew = !still.kept;
  if (isNew) {
    // Entries belong to items by index. That holds because StandsStill takes the items into its
    // fingerprint in their order and drops _still when it differs.
    still.seen.resize(items.size());
    still.kept = std::make_shared<RenderTexture>(target.Width(), target.Height());
    still.picture.resize(static_cast<size_t>(target.Width()) * static_cast<size_t>(target.Height()));
    still.before = still.picture;
  }

  Rect moving, shadows;
  bool isKeptRight = !isNew;
  for (size_t i = 0; i < items.size(); ++i) {
    Still::Seen& seen = still.seen[i];
    const uint64_t places = Gpu::LookOf(items[i].shading, _defaults).places;
    const uint64_t pose = Fingerprint().Add(items[i].instance).Add(places).Value();
    const Rect before = std::exchange(seen.area, items[i].sight.area);
    if (std::exchange(seen.pose, pose) == pose || isNew) continue;
    seen.movedIn = frame;
    // A kept thing that moves is still painted into the kept picture at its old place, so that
    // picture is no longer right.
    isKeptRight = isKeptRight && !seen.isKept;
    moving = Around(moving, Around(before, seen.area));
    if (items[i].sight.castsShadow) shadows = Around(shadows, seen.area);
  }
  Rect renewed;
  // Shadows of what moved change on the screen only with a new shadow map, so their areas add up
  // until _shadowDrawings has counted on. This frame's areas stay for the next map too, which may
  // be drawn after the scene.
  still.shadows = Around(still.shadows, shadows);
  if (std::exchange(still.shadowDrawings, _shadowDrawings) != _shadowDrawings)
    renewed = Grown(std::exchange(still.shadows, shadows), 0.12f);  // these fall close to what moves
  if (!isKeptRight) {
    renewed = wholePicture;
    // Only here is it chosen anew what is kept. Something that moved in frame 100 can be taken in
    // from frame 131 on; until such a renewal it is drawn with the rest.
    for (size_t i = 0; i < items.size(); ++i)
      still.seen[i].isKept = CanBeKept(*items[i].shading.state) && frame - still.seen[i].movedIn > settled;
  }
  still.isDrawnWhole = !isKeptRight || frame % slowPeriod == 0;

  const TargetRules rules{
      .usesStencil = _list.TestsStencil(), .keepsAlpha = camera.keepsAlpha, .deadline = _deadline};
  const auto draw = [&](const RenderTexture& target, const Rect& pixels, bool areKept) {
    _list.Clear();
    for (size_t i = 0; i < items.size(); ++i)
      if (still.seen[i].isKept == areKept) _list.Items().push_back(items[i]);
    _list.Sort();
    BindTarget(&target);
    Gpu::LimitTo(&pixels);
    if (areKept) Gpu::Clear(camera.clear == Camera::Clear::Color ? &camera.background : nullptr);
    _list.Draw(rules, INT32_MIN, Material::skyQueue);
    if (areKept && camera.clear == Camera::Clear::Sky) DrawFullScreen(*_sky);
    _list.Draw(rules, Material::skyQueue);
    Gpu::LimitTo(nullptr);
  };
  if (renewed.width > 0) draw(*still.kept, PixelsOf(renewed, target), true);
  const Rect pixels =
      PixelsOf(still.isDrawnWhole ? wholePicture : Around(Grown(moving, 0.01f), renewed), target);
  Gpu::Copy(*still.kept, target, pixels);
  draw(target, pixels, false);

  Gpu::Read(target, pixels, still.picture);
  still.changes = PictureChanges::Between(still.picture, still.before, target.Width(), pixels);
  // The comparison above runs first in each case, so that `before` stays current. In a new
  // picture, and after 60 frames, its result is dropped, and FindScreenChanges then returns none.
  if (!isNew && frame < still.wholeFrame + wholePeriod) return;
  still.wholeFrame = frame;
  still.changes.reset();
}

// Whether nothing but the places of things has changed for some frames. Until then all is drawn as usual.
bool Painter::StandsStill(const Camera& camera) {
  constexpr int settled = 24;  // frames, in which also the bloom comes to rest
  FrameBlock block = _frame;
  block.eye.w = 0;  // the clock
  Fingerprint look;
  look.Add(block).Add(camera.clear).Add(camera.background).Add(Gpu::UseTarget(*camera.target).version);
  look.Add(Device::CurrentQuality().textureLimit);
  for (const DrawList::Item& item : _list.Items())
    look.Add(Gpu::LookOf(item.shading, _defaults).rest)
        .Add(Gpu::VersionOf(*item.mesh))
        .Add(item.firstIndex)
        .Add(item.indexCount);
  const int64_t frame = Time::Frame();
  const bool isWhole = _deadline == std::chrono::steady_clock::time_point::max();
  // This counts on one call a frame: after a skipped frame, or a second call in the same one, the
  // count starts anew and the kept picture goes with it.
  if (!isWhole || _still->look != look.Value() || _still->frame + 1 != frame)
    *_still = {.look = look.Value(), .since = frame};
  _still->frame = frame;
  // After a change in frame 100 this is true from frame 124 on.
  return frame - _still->since >= settled;
}

// Where the screen differs from the last frame, in pixels. None when all of it has to be drawn.
std::optional<std::vector<Rect>> Painter::FindScreenChanges() {
  const bool isStill = _still && _still->frame == Time::Frame(), isHidden = Overlay::CoversScreen();
  if (!Device::CurrentQuality().reusesPictures || (!isStill && !isHidden)) {
    // The next comparison then has nothing to go by and counts all triangles as changed.
    _overlay.clear();
    return {};
  }
  // Comes before the next early return, as it also stores this frame's triangles for the next
  // comparison.
  PictureChanges changes = FindOverlayChanges();
  if (_shown != _screen.get() || (!isHidden && !_still->changes)) return {};
  if (!isHidden) changes.Add(*_still->changes);
  std::vector<Rect> areas = changes.Areas();
  for (Rect& area : areas) area = PixelsOf(area, *_screen);
  return areas;
}

// Compares the triangles of the interface with those of the last frame.
PictureChanges Painter::FindOverlayChanges() {
  const Vec2 scale{2 / static_cast<float>(Screen::Width()), 2 / static_cast<float>(Screen::Height())};
  std::vector<OverlayTriangle> now;
  for (const OverlayLayer& layer : OverlayLayers()) {
    if (TargetOf(layer)) continue;
    for (const OverlayBatch& batch : layer.batches) {
      Fingerprint look;
      look.Add(batch.clipped).Add(batch.clip);
      if (batch.texture) look.Add(Gpu::VersionOf(*batch.texture));
      if (batch.material) {
        const Gpu::Look values = Gpu::LookOf(Shading::Of(*batch.material), _defaults);
        look.Add(values.places).Add(values.rest);
      }
      for (uint32_t i = batch.firstIndex; i + 2 < batch.firstIndex + batch.indexCount; i += 3) {
        const auto& [a, b, c] =
            std::tie(layer.vertices[layer.indices[i]], layer.vertices[layer.indices[i + 1]],
                     layer.vertices[layer.indices[i + 2]]);
        const auto [left, right] = std::minmax({a.position.x, b.position.x, c.position.x});
        const auto [low, top] = std::minmax({a.position.y, b.position.y, c.position.y});
        // The area is one pixel wider on each side: on a screen 1000 wide, 500 to 600 becomes 499
        // to 601, so x is -0.002 and the width 0.204.
        now.push_back({Fingerprint(look).Add(a).Add(b).Add(c).Value(),
                       {(left - 1) * scale.x - 1, (low - 1) * scale.y - 1, (right - left + 2) * scale.x,
                        (top - low + 2) * scale.y}});
      }
    }
  }
  const std::vector<OverlayTriangle> before = std::exchange(_overlay, std::move(now));
  const std::vector<OverlayTriangle>& after = _overlay;
  // Where some have come or gone, all between the first and the last difference counts.
  const bool areAligned = before.size() == after.size();
  const size_t shorter = std::min(before.size(), after.size());
  // Equal triangles are skipped from both ends, and the bound keeps the two runs from overlapping.
  // From A B C to A X B C, first is 1 and last is 2, so only X counts.
  size_t first = 0, last = 0;
  while (first < shorter && before[first] == after[first]) ++first;
  while (last < shorter - first && before[before.size() - 1 - last] == after[after.size() - 1 - last]) ++last;
  PictureChanges changes;
  for (const auto* triangles : {&before, &after})
    for (size_t i = first; i + last < triangles->size(); ++i)
      if (!areAligned || before[i] != after[i]) changes.Add((*triangles)[i].area);
  return changes;
}

}  // namespace zr
