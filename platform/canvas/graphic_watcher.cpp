/*
 * Watches graphics for code that draws them itself, and paints one of them into a separate drawing
 * on request. Each watched graphic has an entry with a hash of its last look; once per frame, in
 * the layout phase, the hashes are taken again and the listeners of those that differ are called.
 * Entries and the list of culled graphics live in the world's state.
 */
#include "platform/canvas/graphic_watcher.h"

#include <algorithm>
#include <list>
#include <utility>

#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic.h"
#include "platform/core/world_state.h"
#include "platform/scene/fingerprint.h"
#include "platform/scene/frame.h"

namespace zr {
namespace {

struct WatchedGraphics {
  struct Entry {
    Ref<Graphic> graphic;
    uint64_t look;
    Notification<> onChanged;
  };
  // The list also keeps the references that OnChanged has returned valid while entries are added.
  std::list<Entry> entries;  // a listener may add further ones
  std::vector<Ref<Graphic>> culled;
};

uint64_t LookOf(const Graphic& graphic) {
  if (!graphic.IsActiveAndEnabled()) return 0;  // all that are hidden look alike
  Fingerprint fingerprint;
  fingerprint.Add(graphic.color).Add(graphic.material.get());
  graphic.Sign(fingerprint.Add(graphic.Area().LocalRect()).Add(TextureAtlas::Instance().Generation()));
  return fingerprint.Value();
}

void TellChangedGraphics(World&) {
  auto& entries = WorldState<WatchedGraphics>().entries;
  // Drops entries without listeners, so a caller of OnChanged has to add its listener before the
  // next pass and not keep the bare reference.
  entries.remove_if([](const auto& entry) { return !entry.graphic || entry.onChanged.IsEmpty(); });
  // Comes before the looks are taken, so that what it changes counts in this frame.
  if (!entries.empty()) Canvas::ForceUpdate();
  for (auto& [graphic, look, onChanged] : entries) {
    // A listener called earlier in this loop may have destroyed this graphic; its look then counts
    // as unchanged.
    const uint64_t now = graphic ? LookOf(*graphic) : look;
    // The new look is stored before the listeners run.
    if (std::exchange(look, now) != now) onChanged.SafetyInvoke();
  }
}

[[maybe_unused]] const bool watchesGraphics = JoinFrame(FramePhase::Layout, &TellChangedGraphics);

}  // namespace

Notification<>& GraphicWatcher::OnChanged(Graphic& graphic) {
  auto& entries = WorldState<WatchedGraphics>().entries;
  for (auto& entry : entries)
    if (entry.graphic == &graphic) return entry.onChanged;
  // Starts with the present look, so only later changes are told.
  return entries.emplace_back(graphic, LookOf(graphic)).onChanged;
}

void GraphicWatcher::SetCulled(Graphic& graphic, bool culled) {
  std::vector<Ref<Graphic>>& all = WorldState<WatchedGraphics>().culled;
  // Removing the graphic first keeps it from being listed twice, and clears out destroyed ones on
  // the way.
  std::erase_if(all, [&](const Ref<Graphic>& other) { return !other || other == &graphic; });
  if (culled) all.push_back(graphic);
}

bool GraphicWatcher::IsCulled(const Graphic& graphic) {
  return std::ranges::any_of(WorldState<WatchedGraphics>().culled,
                             [&](const Ref<Graphic>& other) { return other.Get() == &graphic; });
}

// Paints whether or not the graphic is active or culled; the caller has to decide that.
void GraphicWatcher::Tessellate(Graphic& graphic, float pixelsPerUnit, CanvasDrawing& drawing) {
  drawing.vertices.clear();
  drawing.indices.clear();
  drawing.batches.clear();
  CanvasPainter painter(drawing);
  painter.project = [](Vec3 local) { return Vec2{local.x, local.y}; };  // and so nothing snaps to pixels
  painter.area = graphic.Area().LocalRect();
  painter.pixelsPerUnit = pixelsPerUnit;
  painter.material = graphic.material;
  graphic.Paint(painter);
}

}  // namespace zr
