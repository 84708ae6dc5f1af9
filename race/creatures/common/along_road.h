#pragma once

#include "platform/scene/object.h"

namespace zr {

// Bends a long template to the road on whose middle it stands. The position of each of its children is read as metres
// to the right of the middle, above the road and along it, and the child's rotation as relative to the road there.
class AlongRoad : public Component {
 public:
  void OnCreated() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
