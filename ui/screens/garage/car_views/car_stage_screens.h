#pragma once

#include <memory>
#include <string>

#include "ui/framework/screens/base_screen.h"

// Three screens about one car that no feature opens at present.

namespace zr {

class Button;
class CarSkinSwitch;
class Label;
class OwnedCar;
class Slider;
class WidgetCarParamController;

// One of the player's cars on the set of CarViewController.
class CarViewScreen : public SimpleScreen<CarViewScreen> {
 public:
  static void Show(std::string carId);

  void OnShow() override;
  void OnHide() override;
  Routine RepaintAsync() override;

 private:
  void CreateCarView() const;

  std::string _carId;
};

// Accompanies the opening of a new car's gift box: the treasures found, then the car's name.
class CarGiftScreen : public SimpleScreen<CarGiftScreen> {
 public:
  static void SetCar(const std::string& name, bool isSkin);

  void OnCreate() override;
  void OnShow() override;
  void OnHide() override;
  static void Describe(FieldTable& table);

 private:
  void SetSliderValue(float value);

  Ref<Slider> _slider;
  Ref<Label> _unlockLabel;
  Ref<Button> _backButton;
  Ref<SceneObject> _instruction;

  std::unique_ptr<Living> _listener;  // owns the subscriptions while the screen is shown
};

// A car with its parameters, in one skin after the other.
class CarHistoryScreen : public SimpleScreen<CarHistoryScreen> {
 public:
  void Repaint(std::shared_ptr<OwnedCar> car);

  void OnCreate() override;
  void OnShow() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _btnAr, _btnViewCar;
  Ref<CarSkinSwitch> _carSkinSwitch;

  std::shared_ptr<OwnedCar> _car;
  Ref<WidgetCarParamController> _carParamController;
};

}  // namespace zr
