#pragma once

#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "ui/screens/purchase/shop_approve_item.h"

namespace zr {

namespace schema {
struct TLootbox;
}
class UICarUpgradePart;
class UICost;
class UIResourcesIcon;

// One layout of ShopApprovePopUp: the title and the price button.
class ShopApproveContent : public Component {
 public:
  virtual bool CanShow(const ShopApproveItem&) const { return true; }
  void Setup(ShopApproveItem item, std::function<void()> onOK);
  void BuyClick();

  void OnCreated() override { _buyBtn->onClick.Add(this, &ShopApproveContent::BuyClick); }
  static void Describe(FieldTable& table);

 protected:
  virtual void Repaint();

  Ref<Label> _title;
  ShopApproveItem _item;

 private:
  Ref<Button> _buyBtn;
  Ref<UICost> _price;
  std::function<void()> _onOK;
};

// A picture with a count, and a description.
class ShopApproveContentCommon : public ShopApproveContent {
 public:
  struct IconRecord {
    std::vector<ShopApproveItem::ShopType> dropTypes;  // that it serves
    Ref<SceneObject> obj;
    Ref<Image> icon;
    Ref<Label> countLabel;
    Ref<UICarUpgradePart> carParts;
    Ref<UIResourcesIcon> resourceIcon;
    static void Describe(FieldTable& table);
  };

  static void Describe(FieldTable& table);

 private:
  void Repaint() override;

  Ref<Label> _description;
  std::vector<IconRecord> _icons;
};

// A box and what it can hold, in short or in detail.
class ShopApproveContentLootbox : public ShopApproveContent {
 public:
  bool CanShow(const ShopApproveItem& item) const override;  // the configuration has the box's template
  static std::string RewardLine(const schema::TLootbox& box);
  static std::string PartsByTierLine(const schema::TLootbox& box);
  static std::string ExclusiveCars();  // that only boxes give and the player lacks

  void OnEnabled() override { _infoBtn->onClick.Add(this, &ShopApproveContentLootbox::SwapInfo); }
  void OnDisabled() override { _infoBtn->onClick.RemoveAll(); }
  static void Describe(FieldTable& table);

 private:
  void Repaint() override;
  void SwapInfo();

  Ref<Image> _lootboxIcon;
  Ref<Label> _reward, _chanceOf, _totalPartsLabel, _byTierPartsLabel, _nextPartsLabel;
  Ref<Button> _infoBtn;
  Ref<SceneObject> _infoCommon, _infoDetailed;
  // Text keys.
  std::string _totalPartsText = "Car parts in all: {0}", _byTierText = "By tier: {0}",
              _nextPartsText = "Only found in boxes: {0}";
};

}  // namespace zr
