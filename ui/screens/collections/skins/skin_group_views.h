#pragma once

#include <functional>
#include <vector>

#include "ui/screens/collections/common/collections_tab_view.h"
#include "ui/screens/collections/common/collections_view_model.h"

namespace zr {

class Animator;
class Button;
class Image;
class UICarClassIcon;
class UICarIcon;

// The effect is null unless the skin shows that it can be claimed.
using OnSelectSkin =
    std::function<void(int groupIndex, schema::CarBaseId skin, Ref<IActionWithCallback> effect)>;

// One skin. It is grey until it is claimed, and has a glowing frame while it can be.
class CollectionsSkinsGroupItemView : public Component, public IActionWithCallback {
 public:
  using OnSelect = std::function<void(schema::CarBaseId skin, Ref<IActionWithCallback> effect)>;

  void Init(OnSelect onSelectSkin) { _onSelectSkin = std::move(onSelectSkin); }
  void Repaint(const SkinsTabViewModel::SkinsGroupSkinDesc& skin, bool isSelected);
  schema::CarBaseId CarBaseId() const { return _carBaseId; }
  void PlayAction(std::function<void()> onComplete) override;

  void OnEnabled() override;

  static void Describe(FieldTable& table);

 private:
  void OnClick();

  // --- settings ---
  Ref<UICarIcon> _carIcon;
  Ref<SceneObject> _frameSelection, _frameAdd, _coinsVfxStart;
  Ref<Image> _labelIcon;  // may be missing; it stays as the layout has it
  Ref<Button> _button;
  Ref<Animator> _animator;
  Ref<UIShaderStateController> _stateController;

  // --- state ---
  schema::CarBaseId _carBaseId = schema::CarBaseId::None;
  int _collectorPoints = 0;
  OnSelect _onSelectSkin;
};

// A car model with its skins.
class CollectionsSkinsGroupView : public Component {
 public:
  void Init(OnSelectSkin onSelectSkin);
  void Repaint(const SkinsTabViewModel::SkinsGroupViewModel& group, schema::CarBaseId selectedSkin);

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionsSkinsGroupItemView> _itemPrototype;
  Ref<SceneObject> _rareIcon;
  Ref<UICarClassIcon> _carClassIcon;
  Ref<Label> _titleLabel;

  UIPool<CollectionsSkinsGroupItemView> _skinsPool;
  OnSelectSkin _onSelectSkin;
};

// The list of all groups. It glides to a tier that the player picks, and reports the tier that the player scrolls to.
class CollectionsSkinsGroupsView : public Component {
 public:
  using OnTier = std::function<void(int tierIndex)>;

  void Init(OnSelectSkin onSelectSkin, OnTier onSwitchTier, OnTier onScrollToTier);
  void ResetView() { _prevTierSelectedGroup = -1; }
  Routine Repaint(const SkinsTabViewModel& model);
  bool IsCenterScrollInProgress() const { return _centerScroll.IsRunning(); }

  static void Describe(FieldTable& table);

 private:
  using Views = std::vector<Ref<CollectionsSkinsGroupView>>;

  void SetTierIndex(int tier);
  void ScrollToTierIndex(int tier);
  void GenerateHeightByTier(const Views& views, const ByCarTier<int>& groupByTier);
  void CenterScrollOnSelectedGroup(Ref<CollectionsSkinsGroupView> group);
  void OnScroll(Vec2);

  // --- settings ---
  Ref<CollectionsSkinsGroupView> _groupPrototype;
  Ref<ScrollView> _scroll;

  // --- state ---
  UIPool<CollectionsSkinsGroupView> _groupsPool;
  OnSelectSkin _onSelectSkin;
  OnTier _onSwitchTier, _onScrollToTier;
  int _prevTierSelectedGroup = -1;   // the first group of the tier that the last repaint chose
  std::vector<float> _heightByTier;  // the content's position from which each tier is in view; canvas units
  int _tierIndex = 0;
  Routine _centerScroll;
};

}  // namespace zr
