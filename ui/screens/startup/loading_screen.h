#pragma once

#include "platform/scene/object.h"

namespace zr {

// Covers the screen while scenes change: lets the loaded scene start, and goes once it has.
class LoadingScreen : public Component {
 public:
  void OnCreated() override;
  static void Describe(FieldTable&) {}
};

}  // namespace zr
