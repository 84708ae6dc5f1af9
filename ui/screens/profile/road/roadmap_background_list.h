#pragma once

#include <vector>

#include "ui/screens/profile/road/roadmap.h"

namespace zr {

// The leagues' titles above the trophy road, and the lines between their stretches. It doesn't scroll itself: a title
// follows its segment, sticks at the list's left edge while its stretch is in view, and is pushed out by the next one.
class RoadmapBackgroundList : public Component {
 public:
  void Init(std::vector<Roadmap::Milestone> milestones);
  void OnScrollChanged();
  void Clear();

  static void Describe(FieldTable& table);

 private:
  // --- settings; all three objects are anchored at the list's left edge ---
  Ref<SceneObject> bkgProto, bkgSeparatorProto;
  Ref<AnchoredRect> hintText;
  float logoWidth = 100, logoXOffset = 0;  // canvas units

  // --- one of each for every league ---
  std::vector<Ref<AnchoredRect>> bkgRectList, anchors;
  std::vector<Ref<SceneObject>> backgrounds, separators;
};

}  // namespace zr
