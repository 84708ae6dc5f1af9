#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/canvas/text/label.h"
#include "ui/screens/collections/common/collections_tab_view.h"
#include "ui/screens/collections/common/collections_view_model.h"

namespace zr {

class Animator;
class Button;
class ToggleBaseGroup;
class UICarSlot;
class UICommonToggle;
class UIShaderStateController;

using OnCarClicked = std::function<void(schema::CarBaseId car, Ref<IActionWithCallback> item)>;

// One car in the grid. It is grey until it is claimed, and has a glowing frame while it can be.
class CollectionsZRCarIconView : public Component, public IActionWithCallback {
 public:
  void Init(OnCarClicked onClick);
  void Repaint(const ZRCollectionTabViewModel::CarIcon& car, schema::CarBaseId selectedCar,
               int collectorPoints);
  schema::CarModel Model() const { return _model; }

  void PlayAction(std::function<void()> onComplete) override;
  void OnCompleteDropEffect();

  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<SceneObject> _selectionFrame, _addFrame, _rewardIcon;
  Ref<Button> _btn;
  Ref<Image> _icon;
  Ref<UIShaderStateController> _shaderStateController;
  Color _lockedColor;
  Ref<Animator> _selectionAnim;  // may be missing
  Ref<SceneObject> _notification, _unboxingIcon,
      _progressBar;  // likewise; the last two stay as the layout has them

  // --- state ---
  schema::CarModel _model = schema::CarModel::None;
  schema::CarBaseId _baseId = schema::CarBaseId::None;
  int _collectorPoints = 0;
  std::function<void()> _onDropEffectCompleted;
};

// The grid of cars, and beside it the selected one with its description or its reward.
class CollectionsZRTabView : public CollectionsTabView {
 public:
  void Init(std::function<void(int tier)> onTierSelect, OnCarClicked onCarItemClicked);
  void ResetView() { _prevTargetItem = -1; }
  Routine Repaint(const ZRCollectionTabViewModel& model);
  void CenterScrollOnTargetItem(const CollectionsZRCarIconView& icon) { GlideToItem(_scroll, icon); }

  static void Describe(FieldTable& table);

 private:
  void RepaintSelectedCar(const ZRCollectionTabViewModel& model);

  // --- settings ---
  Ref<SceneObject> _gridContent, _carIconCache;
  Ref<CollectionsZRCarIconView> _carIconProto;
  Ref<ScrollView> _scroll;
  Ref<Label> _vehicleCountLabel, _descriptionLabel, _rewardLabel;
  std::string _vehicleCountText = "Cars {0}/{1}", _rewardText = "+{0} collector points";
  Ref<ToggleBaseGroup> _tierToggleGroup;
  std::vector<Ref<UICommonToggle>> _tierToggles;
  Ref<UICarSlot> _selectedCar;
  Ref<SceneObject> _descriptionBlock, _rewardBlock, _rewardIcon;
  Ref<CollectionsBonusView> _bonusView;

  // --- state ---
  UIPool<CollectionsZRCarIconView> _carIconsViewPool;
  int _prevTargetItem = -1;  // The list scrolls only when its target changes.
  OnCarClicked _onCarItemClicked;
};

}  // namespace zr
