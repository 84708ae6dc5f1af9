#pragma once

#include <memory>

#include "platform/scene/object.h"

namespace zr {

class OwnedCar;

// Shows the skins of a model on the main platform, one after the other.
class CarSkinSwitch : public Component {
 public:
  static constexpr size_t maxSkinsCount = 5;

  void SetCar(std::shared_ptr<OwnedCar> car);

  void OnFrame() override;
  void OnDisabled() override { ShowSkin(); }
  static void Describe(FieldTable& table);

 private:
  void ShowSkin() const;

  float _switchSkinDelay = 3;  // seconds

  float _timer = 0;  // seconds since the last change
  size_t _skin = 0;  // in the model's list
  std::shared_ptr<OwnedCar> _car;
};

}  // namespace zr
