#pragma once

#include <memory>

#include "schema/enumerations/offers.h"
#include "ui/screens/offers/packs/base_offer_pack.h"
#include "ui/screens/shop/items/shop_pack.h"

namespace zr {

class ShopScreenWithTabs;

// The section for one type of offer, in the shop or in the offers popup.
class BaseShopOfferPack : public Component, public IShopPack {
 public:
  schema::TOfferType Type() const { return _type; }
  const std::shared_ptr<Offer>& GetOffer() const { return _offer; }

  void Init(std::shared_ptr<Offer> offer);  // also shows it
  void SetShow(bool show);
  void OnViewed();  // it has come fully into view

  bool NeedNotificationsUpdate() const override { return _needNotificationsUpdate; }
  void RepaintAvailability() override {}
  std::vector<ShopItemPtr> GetItems() const override { return {}; }

  void OnCreated() override;
  static void Describe(FieldTable& table);

 protected:
  std::shared_ptr<Offer> _offer;

 private:
  schema::TOfferType _type = {};

  bool _needNotificationsUpdate = false;
  Ref<ShopScreenWithTabs> _shop;  // null in the offers popup
};

// Presents a section of the shop on the offer scene screen.
class OfferNestedShopPack : public BaseOfferPack {
 public:
  void Init(std::shared_ptr<Offer> offer) override;
  void OnShow() override {}  // the section reports its own views
  void Repaint() override;

  static void Describe(FieldTable& table);

 private:
  Ref<BaseShopOfferPack> _nestedShopOfferPack;
};

}  // namespace zr
