#pragma once

#include <memory>

#include "platform/scene/object.h"

namespace zr {

class CarController;
struct CarOutlineSettings;
struct DissolveSettings;

// How the cars of a scene fade out when their race is over, and how team cars are outlined.
class VFXSettings : public Component {
 public:
  static void PlayFadeOutFor(CarController& car);
  static void AddOutlineTo(CarController& car);  // nothing for a car without a team

  void OnCreated() override { _instance = this; }
  static void Describe(FieldTable& table);

 private:
  static inline Ref<VFXSettings> _instance;

  std::shared_ptr<DissolveSettings> _fadeOut;
  std::shared_ptr<CarOutlineSettings> _defaultOutline;
};

}  // namespace zr
