#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

// Keeps the name plates of a race readable: a plate fades out while it would lie on a nearer one or behind a text of the
// race screen.
class CarPlateArranger : public Component {
 public:
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  void AddTextsBelow(SceneObject& object);

  std::vector<Rect> _taken;  // pixels; a member only to keep its memory
};

}  // namespace zr
