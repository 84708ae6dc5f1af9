#pragma once

#include "platform/scene/object.h"

namespace zr {

// A kill zone: destroys whatever destructible object touches it, whatever its hit points.
class ColliderDestructor : public Component {
 public:
  void OnContactBegin(const Contact& contact) override;
};

}  // namespace zr
