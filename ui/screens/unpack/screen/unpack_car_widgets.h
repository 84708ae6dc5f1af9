#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Label;
class OwnedCar;
class UICarClassIcon;
class UICarTierLabel;
class UpgradeScreenParameter;

// Names the unboxed car on a canvas in the scene, above its roof.
class UnpackScreenCarHUD : public Component {
 public:
  void Repaint(const OwnedCar& car, bool isSkin);

  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<UICarTierLabel> _tier;
  Ref<UICarClassIcon> _carClass;
  Ref<Label> _rank, _carNameLabel;
  Ref<SceneObject> _carSkinLabelHolder, _carNameHolder, _carClassHolder;
};

// A bar for each visible parameter of a car.
class CarParametersPanel : public Component {
 public:
  void Repaint(const OwnedCar& car, bool showDelta);  // it never shows gains

  static void Describe(FieldTable& table);

 private:
  Ref<UpgradeScreenParameter> _upgradeScreenParameter;  // the template of a row

  std::vector<Ref<UpgradeScreenParameter>> _parameters;
};

// Hides objects for a while, and then shows those that were shown before.
class ObjectsDisabler {
 public:
  void Disable(const std::vector<Ref<SceneObject>>& objects);
  void Restore();

 private:
  std::vector<std::pair<Ref<SceneObject>, bool>> _savedState;
};

// Shares a picture of the screen without its buttons.
class NewCarUnlockedShareLogic : public Component {
 public:
  void Share();

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<SceneObject>> _excludeFromScreenshot;

  ObjectsDisabler _excludedObjectsDisabler;
};

}  // namespace zr
