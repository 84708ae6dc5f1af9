#pragma once

#include <string>
#include <vector>

#include "ui/screens/offers/packs/base_shop_offer_pack.h"
#include "ui/screens/shop/boxes/drop_item_preview.h"

namespace zr {

class Animator;
class Button;
class CarRankView;
class Image;
class Label;
class UICost;

// The card of one offer, with its rewards and the time that is left. A tap takes the offer if it is free.
class ShopOfferPack : public BaseShopOfferPack {
 public:
  void Repaint() override;

  void OnCreated() override;
  void OnFrame() override { UpdateTimer(); }
  static void Describe(FieldTable& table);

 private:
  void OnClick();
  void OnPurchased(const std::shared_ptr<Offer>& offer, std::vector<std::string> inPlaceOfCars);
  void SetInteractable(bool isInteractable);
  void UpdateTimer();
  void RepaintRewards();
  void RepaintCarPicture();
  void RepaintLeaguePictures();
  void RepaintCarRank();

  // --- settings ---
  Ref<Label> _title, _subtitle, _description;
  Ref<Image> _image, _tier;  // of a car among the rewards
  Ref<Image> _offerIcon;     // shown in place of a car
  Ref<Label> _marketingLabel;
  Ref<UICost> _cost;
  Ref<Button> _button, _purchaseButton;
  Ref<Label> _purchaseTextButton;
  std::string _freeBuyTextButton;  // a text key
  Ref<SceneObject> _timerPanel;
  Ref<Label> _timeLeft;
  std::string _timerText = "{0}";  // a text key
  Ref<DropItemPreviewList2> _rewardsPreview;
  int _maxItems = 4;
  Ref<CarRankView> _carRankView;
  Ref<Image> _lootboxIcon, _leagueIcon;
  Ref<Animator> _animator;

  // --- state ---
  bool _waitForBuy = false;
  std::string _saveTitleStr, _saveSubTitleStr, _saveDescrStr;  // the template's texts
  std::vector<DropItemPreview2::Data> _items;
};

// Shows a pack of the offer scene screen in the shop.
class ShopNestedOfferPack : public BaseShopOfferPack {
 public:
  void Repaint() override;

  static void Describe(FieldTable& table);

 private:
  Ref<BaseOfferPack> _nestedOfferPack;
};

}  // namespace zr
