#pragma once

#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "ui/framework/lists/scroll_rect_pool.h"
#include "ui/framework/lists/ui_pool.h"
#include "ui/screens/garage/car_cards/car_list_card_view.h"
#include "ui/screens/garage/car_list/car_list_view_model.h"

namespace zr {

class ScrollView;

// The line with a tier's emblem that stands before its cards. It is grey while the player owns none of them.
class CarListSeparatorView : public Component {
 public:
  void Repaint(bool tierUnlocked, schema::CarTier tier);

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _tierIcon, _line;
  std::shared_ptr<Shader> _grayscaleShader;
  Vec4 _softness;  // top, bottom, left, right

  std::optional<UIGrayscaleController> _grayscaleController;
};

// The grid of one tier: an empty slot for each car. The pool puts cards into the slots that are on the screen.
class CarListGroupView : public Component {
 public:
  using OnCar = std::function<void(schema::CarBaseId)>;

  static constexpr float updateThreshold = 0.01f;  // of movement before new cards are looked for again

  void Repaint(std::vector<CarListCardDesc> cars, OnCar onNewCarCardFullyVisible, OnCar onCarSelect,
               ScrollRectPool<CarListCardView>& cardsPool);
  const std::vector<CarListCardDesc>& Cars() const { return _cars; }
  Ref<AnchoredRect> Holder(size_t index) const { return _holders.at(index); }

  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<AnchoredRect> _carCardHolder;  // the template of a slot

  std::vector<CarListCardDesc> _cars;
  std::vector<Ref<AnchoredRect>> _holders;  // never fewer than there were cars
  float _prevPos = 0;
  OnCar _onNewCarCardFullyVisible, _onCarSelect;
};

// The car list's scroll: a separator and a grid for each tier that has cards. It knows in which tier it stands, and can
// bring a car or a tier into view. Positions are those of its content, in canvas units.
class CarListScrollView : public Component {
 public:
  struct Callbacks {
    std::function<void(schema::CarTier)> onEnterScrollTier;  // also at the end of a glide
    CarListGroupView::OnCar onNewCarCardFullyVisible, onSelectCar;
  };

  void Init(const Callbacks& callbacks);  // counts once until ResetView
  void Repaint(const CarListViewModel& model);
  void ResetView();  // it still remembers its position

  void OnCreated() override;
  void OnFrame() override { _carListCardsPool.Update(); }
  static void Describe(FieldTable& table);

 private:
  struct Target {
    Ref<AnchoredRect> rectangle;
    float shift = 0;  // from the left edge of the view to its middle
  };

  void RepaintGroups(const CarListService::Groups& groups);
  std::optional<Target> GetCardTargetTransformAndScrollShift(schema::CarBaseId car) const;
  std::optional<Target> GetTierTarget(schema::CarTier tier) const;
  float PositionOf(const Target& target, bool clampToContent) const;
  void InvokeCenterScroll(const std::optional<Target>& target, schema::CarTier tier);
  void SetScrollPos(float x);
  void UpdateScrollPosTier(float x, bool force);

  // --- settings ---
  Ref<CarListGroupView> _groupViewProto;
  Ref<CarListSeparatorView> _separatorItemProto;
  Ref<CarListCardView> _carCardProto;
  Ref<ScrollView> _scroll;
  Ref<SceneObject> _carCardsRoot;  // where cards are made
  float _autoScrollAnchor = 0.5f;  // share of the view's width at which the content is anchored
  float _autoScrollDelay = 0;      // seconds before a glide

  bool _isInitialized = false, _isOnScrollEnabled = false;
  Callbacks _callbacks;
  UIPool<CarListSeparatorView> _carListSeparatorsPool;
  UIPool<CarListGroupView> _carListGroupsPool;
  ScrollRectPool<CarListCardView> _carListCardsPool;
  std::vector<schema::CarTier> _tiers;  // that are shown, with their separators and groups
  std::vector<Ref<CarListSeparatorView>> _separatorViews;
  std::vector<Ref<CarListGroupView>> _groupViews;
  std::optional<float> _scrollPosX;  // none before the list has first moved
  schema::CarTier _scrollPosIntTier = schema::CarTier::None;
  std::map<schema::CarTier, float> _scrollPosXByIntTier;
  Routine _centring;
};

}  // namespace zr
