#pragma once

#include "platform/scene/object.h"

namespace zr {

// A roof: no snow or rain falls while the main camera is inside the unit cube of its object.
class WeatherShelter : public Component {
 public:
  void OnFrame() override;

 private:
  bool _isCameraInside = false;
};

}  // namespace zr
