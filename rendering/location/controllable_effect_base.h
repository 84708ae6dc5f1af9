#pragma once

#include "platform/scene/object.h"

namespace zr {

// An effect of the scene whose strength the render-settings volumes drive, such as snow or god rays.
class ControllableEffectBase : public Component {
 public:
  float intensity = 1;  // 0..1

  static void Describe(FieldTable& table) { table.Field("Intensity", &ControllableEffectBase::intensity); }
};

}  // namespace zr
