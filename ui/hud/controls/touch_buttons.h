#pragma once

#include <memory>
#include <set>
#include <vector>

#include "platform/canvas/pointer.h"
#include "platform/scene/object.h"
#include "race/car/input/drive_buttons.h"
#include "race/car/state/car_state.h"
#include "race/upward/race_screen_buttons.h"

namespace zr {

class Animator;
class Button;
class Image;
class Material;

// The base of the touch buttons that drive. It only holds its button of DriveButtons, which also reads the keys and
// writes the car's input; a button that is hidden can't be pressed by its key either. Fingers that stay on it meanwhile
// press it again once it is shown.
class HUDDriveButton : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  virtual DriveButton Kind() const = 0;
  virtual bool CanPress() const { return Object().IsActiveInHierarchy(); }
  bool IsDown() const { return DriveButtons::IsDown(Kind()); }

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnDestroyed() override { DriveButtons::Release(Kind()); }

 private:
  std::set<int> _fingers;  // that are on it
};

// How a button looks at rest, pressed and unavailable.
struct HUDButtonLook {
  Ref<Image> image;  // unset for a button that only its key presses
  Color colorNormal, colorPressed, colorInactive;
  std::shared_ptr<Material> materialInactive;

  void Paint(bool isAvailable, bool isPressed) const;

  static void Describe(FieldTable& table);
};

class HUDTurnButton : public HUDDriveButton {
 public:
  enum class TurnType { Left, Right };

  Ref<Button> button;  // it steers only while this is interactable
  TurnType type = TurnType::Left;
  HUDButtonLook look;

  DriveButton Kind() const override {
    return type == TurnType::Left ? DriveButton::TurnLeft : DriveButton::TurnRight;
  }
  bool CanPress() const override;
  void OnFrame() override { look.Paint(true, IsDown()); }

  static void Describe(FieldTable& table);
};

// Holds a drift. Both brake buttons are one: letting go of either ends it.
class HUDBrakeButton : public HUDDriveButton {
 public:
  HUDButtonLook look;
  std::vector<Ref<SceneObject>> accentGos;  // with which a lesson points at it

  DriveButton Kind() const override { return DriveButton::Brake; }
  static bool IsBrakeAvailable();
  void ShowAccent(bool show) const;
  void OnFrame() override;
  static void Describe(FieldTable& table);
};

// Revs the engine during the countdown.
class HUDAcceleationButton : public HUDDriveButton {
 public:
  Ref<Animator> animator;

  DriveButton Kind() const override { return DriveButton::Accelerate; }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  bool _wasDown = false;
};

class HUDNitroButton : public HUDDriveButton {
 public:
  HUDButtonLook look;
  Ref<SceneObject> vfxReay;  // shown while a charge is ready and none burns

  DriveButton Kind() const override { return DriveButton::Nitro; }
  static bool IsNitroAvailable();
  static bool IsNitroHelperReady();
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  bool _isPressed = false;
};

// Fires the ability that the car has picked up. Hidden until the car has one.
class HUDAbilityButtonV2 : public HUDDriveButton {
 public:
  Ref<Animator> anim;
  Ref<Image> fill, icon;

  DriveButton Kind() const override { return DriveButton::Ability; }
  void OnCreated() override { Object().SetActive(false); }
  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void LoadAbilityIcon(CarAbilityType type);

  CarAbilityType _curent = CarAbilityType::None;  // whose icon is shown
};

}  // namespace zr
