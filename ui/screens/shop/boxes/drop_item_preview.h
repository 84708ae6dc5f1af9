#pragma once

#include "meta/lootboxes/possible_drop_list.h"
#include "ui/framework/lists/base_list_ui.h"

namespace zr {

class RewardItemCar;
class RewardItemCarSkin;
class UICarUpgradePart;
class UICollectionCard;
class UICurrencyReward;
class UILootbox;
class UIResourcesIcon;

// One reward of a pack, on the card for its kind. A template may leave any of the cards out.
class DropItemPreview2 : public Component, public IBaseListUIItem<PossibleDropList::Item> {
 public:
  using Data = PossibleDropList::Item;

  SceneObject& ItemObject() override { return Object(); }
  void Setup(const Data& data, int index) override;

  static void Describe(FieldTable& table);

 private:
  Ref<UICurrencyReward> _currencyPart;
  Ref<UICarUpgradePart> _upgradePart;
  Ref<UIResourcesIcon> _materialPart;  // for upgrade parts that belong to no car
  Ref<UICollectionCard> _collectionPart;
  Ref<UILootbox> _lootboxPart;
  Ref<RewardItemCar> _carPart;
  Ref<RewardItemCarSkin> _carPartSkin;
};

class DropItemPreviewList2 : public BaseListUI<DropItemPreview2::Data> {};

}  // namespace zr
