/*
 * Declares the item views and the two lists that hold them. Each list owns a pool made from a
 * prototype, so Init has to run before the first Repaint. Repaint then takes the whole view model
 * and a callback, through which clicks are reported as the index of a set or as a car model. The
 * views keep no selection of their own.
 */
#pragma once

#include <functional>
#include <string>

#include "platform/canvas/text/label.h"
#include "ui/screens/collections/common/collections_tab_view.h"
#include "ui/screens/collections/common/collections_view_model.h"

// The two lists of the upgrade tab: all sets, and the cars of the selected one.

namespace zr {

class Animator;
class Button;
class UICarIcon;
class UICarTierLabel;

// Repaint leaves the highlight as it is, so a reused view also needs a call to SetSelected.
class CollectionsUpgradeSetView : public Component {
 public:
  void Repaint(const UpgradeTabViewModel::SetModel& set, std::function<void()> onClick);
  void SetSelected(bool isSelected);

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _image;
  Ref<Label> _titleLabel, _progressLabel;
  Ref<SceneObject> _selectionFrame, _notification;
  Color _normalTextColor, _selectionTextColor;
  Ref<Button> _btn;
  // Stands in place of the percentage once the last set level is reached.
  std::string _completedText = "MAX";
};

class CollectionsUpgradeFlowView : public Component {
 public:
  void Init() { InitPoolBeside(_setsViewPool, _setPrototype); }
  void Repaint(const UpgradeTabViewModel& model, const std::function<void(int)>& onSelectSet);
  // Called only when the model asks for it, so that an ordinary repaint leaves the player's scroll
  // position alone.
  void CenterScrollOnSelectedSet(const CollectionsUpgradeSetView& set) { GlideToItem(_scroll, set); }

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _setsHolder;
  Ref<CollectionsUpgradeSetView> _setPrototype;
  Ref<ScrollView> _scroll;

  UIPool<CollectionsUpgradeSetView> _setsViewPool;
};

// A car of a set: owned, waiting to be unpacked, or locked.
class CollectionsUpgradeCarItemView : public Component {
 public:
  void Repaint(const UpgradeTabViewModel::CarViewModel& car, bool isSelected, std::function<void()> onClick);

  static void Describe(FieldTable& table);

 private:
  Ref<UICarIcon> _carIcon;
  Ref<Image> _progressBar;  // may be missing; it is never shown
  Ref<Label> _level;
  Ref<UICarTierLabel> _tier;
  // The unboxing icon and the add frame go together for a boxed car; the locked frame excludes
  // them.
  Ref<SceneObject> _unboxingIcon, _upgradeIcon, _lockIcon, _selectionFrame, _addFrame, _lockedFrame;
  Ref<Button> _btn;
  Ref<Animator> _animator;
  Ref<UIShaderStateController> _shaderStateController;
};

class CollectionsUpgradeCarsView : public Component {
 public:
  void Init() { InitPoolBeside(_carsViewPool, _carPrototype); }
  void Repaint(const UpgradeTabViewModel& model, const std::function<void(schema::CarModel)>& onSelectCar);

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _carsHolder;
  Ref<CollectionsUpgradeCarItemView> _carPrototype;

  UIPool<CollectionsUpgradeCarItemView> _carsViewPool;
};

}  // namespace zr
