#pragma once

#include "platform/scene/object.h"

namespace zr {

class Label;

// Shows the standings when a race is over, and returns to the garage at a touch, the enter key or the back key. Stands in
// a race scene until the result screens take over.
class FirstResult : public Component {
 public:
  Ref<SceneObject> panel;
  Ref<Label> standingsText;

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
