#pragma once

#include <string>
#include <vector>

#include "foundation/dev/dev_panel.h"

namespace zr {

// An overlay that lists the live particle systems by name with their particle counts, when its button is pressed.
class ParticlesProfiler : public Component {
 public:
  struct Entry {
    std::string name;  // "*" before it: not visible; "!" after it: simulated even while it is not visible
    bool visible = false, cullingEnabled = false;
    int particlesCount = 0, activeSystemsCount = 0;
  };

  // The costliest come first: those without culling, then the visible ones, then by their number of particles.
  void Collect();
  const std::vector<Entry>& Entries() const { return _entries; }

  void OnCreated() override { Object().SurviveSceneLoads(); }
  void OnFrame() override;
  static void Describe(FieldTable&) {}

 private:
  std::vector<Entry> _entries;
  DevPanel _panel;
};

}  // namespace zr
