#pragma once

#include <vector>

#include "ui/framework/lists/paged_views.h"

namespace zr {

// The pages that explain the seasonal event.
class HalloweenHome : public UISwipePages {
 public:
  static void Reset();  // back to the first page, on the seasonal screen if that is loaded
};

// Hides other objects for as long as it is shown.
class HalloweenPanel : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<SceneObject>> disableObjects;
};

}  // namespace zr
