/*
 * Takes a snapshot of the particle systems in the world and lists it as coloured rows. Collect
 * merges systems with equal name, visibility and culling into one entry and sorts the entries by
 * cost. OnFrame draws the stored entries until the button is pressed again, so the counts stand
 * still in between.
 */
#include "foundation/dev/particles_profiler.h"

#include <algorithm>
#include <tuple>

#include "platform/core/format.h"
#include "platform/particles/particle_system.h"
#include "platform/particles/particle_system_renderer.h"
#include "platform/scene/world.h"

namespace zr {

void ParticlesProfiler::Collect() {
  _entries.clear();
  for (const Ref<ParticleSystem>& system : World::Current().FindAll<ParticleSystem>()) {
    const Ref<ParticleSystemRenderer> renderer = system->Get<ParticleSystemRenderer>();
    const bool visible = renderer && renderer->IsVisible(), culling = system->pauseWhenInvisible;
    // The marks are part of the key, so systems of one name in different states get separate
    // entries. An invisible "Smoke" that is still simulated becomes "*Smoke!".
    const std::string key = (visible ? "" : "*") + system->Name() + (culling ? "" : "!");
    auto entry = std::ranges::find(_entries, key, &Entry::name);
    if (entry == _entries.end()) entry = _entries.insert(entry, {key, visible, culling});
    entry->particlesCount += system->ParticleCount();
    entry->activeSystemsCount++;
  }
  std::ranges::sort(_entries, {}, [](const Entry& entry) {
    // False sorts before true, so systems without culling lead and visible ones follow within each
    // half. The minus sign puts larger counts first.
    return std::tuple(entry.cullingEnabled, !entry.visible, -entry.particlesCount);
  });
}

void ParticlesProfiler::OnFrame() {
  constexpr float rowHeight = 20, nameWidth = 200, countWidth = 100;  // pixels
  _panel.Begin();
  if (_panel.Button({800, 50, 150, 150}, "Collect")) Collect();
  float y = 0;
  for (const Entry& entry : _entries) {
    // Skipped before y advances, so empty entries leave no gap; Entries() still returns them.
    if (entry.particlesCount == 0) continue;
    const Color color = entry.cullingEnabled ? Color{0, 1, 0, 1} : Color{1, 0, 0, 1};
    _panel.Box({0, y, nameWidth + countWidth, rowHeight}, {0, 0, 0, 0.5f});
    _panel.Text({0, y, nameWidth, rowHeight}, entry.name, color);
    _panel.Text({nameWidth, y, countWidth, rowHeight},
                Format("{0} [{1}]", entry.particlesCount, entry.activeSystemsCount), color);
    y += rowHeight;
  }
  _panel.End();
}

template struct Registered<ParticlesProfiler>;

}  // namespace zr
