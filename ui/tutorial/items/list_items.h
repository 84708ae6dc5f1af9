#pragma once

#include "schema/enumerations/common.h"
#include "ui/tutorial/items/generic_items.h"

// Items that stand on a list, because the card at which their step points is made at run time.

namespace zr {

class Button;
class ScrollView;

// While its step runs, it holds the list still, lifts one card and puts a marker on it. Lists fill late and reuse their
// cards, so it looks for the card in every frame.
class DynamicTutorialUICardItem : public DynamicTutorialUIInstantiateItem {
 public:
  DynamicTutorialUICardItem();
  ~DynamicTutorialUICardItem() override;

  void SetActive(bool state) override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 protected:
  virtual Ref<SceneObject> FindCard() const = 0;  // none while it isn't shown
  virtual void HoldList(bool isHeld);             // the scroll view on the item's object, at its top
  virtual void OnCardChanged() {}
  Ref<SceneObject> ItemPrototypeParent() const override { return _card; }

  bool IsOn() const { return _isOn; }
  Ref<SceneObject> Card() const { return _card; }

 private:
  void PointAt(Ref<SceneObject> card);

  bool _isOn = false;
  Ref<SceneObject> _card;
  std::unique_ptr<DynamicTutorialUILayerController> _layerController;
};

// The player's current car in the car list.
class DynamicTutorialCustomUICarListItem : public DynamicTutorialUICardItem {
  Ref<SceneObject> FindCard() const override;
};

// The first event in the list of events.
class DynamicTutorialCustomUIEventsListItem : public DynamicTutorialUICardItem {
  Ref<SceneObject> FindCard() const override;
};

// --- the collections ---

class DynamicTutorialCustomUICollectionsCarItemAbstract : public DynamicTutorialUICardItem {
  virtual Ref<Component> CarItemCard() const = 0;
  Ref<SceneObject> FindCard() const final;
};

class DynamicTutorialCustomUICollectionsVehicleItem
    : public DynamicTutorialCustomUICollectionsCarItemAbstract {
 public:
  static void Describe(FieldTable& table);

 private:
  Ref<Component> CarItemCard() const override;

  schema::CarModel _carModel = schema::CarModel::None;
};

class DynamicTutorialCustomUICollectionsSkinItem : public DynamicTutorialCustomUICollectionsCarItemAbstract {
 public:
  static void Describe(FieldTable& table);

 private:
  Ref<Component> CarItemCard() const override;
  void HoldList(bool isHeld) override;  // where it is

  schema::CarModel _baseSkinCarModel = schema::CarModel::None;
};

// --- lists whose cards go by the name of their prototype ---

// The marker goes on a button inside the card.
class DynamicTutorialUICardButtonItem : public DynamicTutorialUICardItem {
 public:
  void Initialize() override;
  static void Describe(FieldTable& table);

 protected:
  Ref<Button> ButtonOf(Ref<SceneObject> card) const;  // none unless it is shown and enabled
  Ref<SceneObject> ItemPrototypeParent() const override;

  Ref<SceneObject> _cardPrototype;

 private:
  Ref<Button> _buttonPrototype;
  std::string _relativeButtonPath;  // from the card; empty: as it is in the prototype
};

// The campaign's first tier.
class DynamicTutorialUICampaignChapterListItem : public DynamicTutorialUICardButtonItem {
 public:
  Ref<Button> GetButton() const { return ButtonOf(FindCard()); }
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> FindCard() const override;
  void HoldList(bool isHeld) override;

  Ref<ScrollView> _scroller;
};

// The first chapter of the campaign's first tier.
class DynamicTutorialUICampaignSubchapterListItem : public DynamicTutorialUICardItem {
 public:
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> FindCard() const override;
  void HoldList(bool isHeld) override;

  Ref<SceneObject> _cardPrototype, _subChapterPrototype;
  Ref<ScrollView> _scroller;
};

// The first achievement that can be collected. The list of categories is lifted too, but takes no taps.
class DynamicTutorialUICollectionsListItem : public DynamicTutorialUICardButtonItem {
 public:
  DynamicTutorialUICollectionsListItem();
  ~DynamicTutorialUICollectionsListItem() override;

  Ref<Button> CollectButton() const { return ButtonOf(FindCard()); }
  bool IsItemCanBeCollected() const { return bool(CollectButton()); }

  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> FindCard() const override;
  void HoldList(bool isHeld) override;
  void OnCardChanged() override;
  void OnCollect();

  Ref<ScrollView> _categoryScroller, _descriptionScroller;
  std::unique_ptr<DynamicTutorialUILayerController> _categoryLayerController;
};

}  // namespace zr
