#pragma once

#include <any>
#include <string>
#include <string_view>

#include "foundation/scenes/scene_name.h"
#include "foundation/upward.h"
#include "platform/core/notification.h"
#include "platform/scene/routine.h"

// What scene loads, race starts and deep links need of the layers above. Each answers for itself with Upward::Offer;
// until then nothing happens.

namespace zr {

// Quality levels of the graphics.
class GraphicsPartner {
 public:
  virtual ~GraphicsPartner() = default;
  virtual void SetShouldLoadObstacles(bool) {}  // off on devices with little memory
  virtual void LoadQualityProfile() {}
};

}  // namespace zr
