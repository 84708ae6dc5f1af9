/*
 * Components that each draw one reward from a data record or from loose values such as an id and a
 * count. The views of cars share the labels and images of CarRewardView and fill them through its
 * ShowCar, while the others hold references of their own. Describe lists the fields of a view for
 * the field table, and a view that adds no fields inherits it.
 */
#pragma once

#include "platform/canvas/text/label.h"
#include "schema/enumerations/common.h"
#include "ui/widgets/reward_cells/base_reward.h"
#include "ui/widgets/reward_data/reward_item_data.h"

namespace zr {

// Plain views of one reward each, for screens that lay their rewards out themselves. Every part is optional.

// What the views of cars, skins and car parts share.
class CarRewardView : public Component {
 public:
  static void Describe(FieldTable& table);

 protected:
  // The labels and images below are private, so a derived view can change them only through this
  // call.
  void ShowCar(schema::CarBaseId baseId);

 private:
  Ref<Label> _carNameLabel, _carTierLabel;
  Ref<Image> _carIcon, _carTierBack;
};

class RewardItemCar : public CarRewardView {
 public:
  void Repaint(const RewardItemCarData& car) { ShowCar(car.carBaseId); }
};

// The same in a template without the tier.
class RewardItemCarSkin : public RewardItemCar {};

class RewardItemCarParts : public CarRewardView {
 public:
  void Repaint(const RewardItemCarData& parts);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _classLabel, _countLabel;
  std::string _countText = "x{0}";
};

// Takes the bare base id, where RewardItemCar gets a whole record and reads the id out of it.
class UIRewardItemCar : public CarRewardView {
 public:
  void Repaint(schema::CarBaseId baseId) { ShowCar(baseId); }
};

class UIRewardItemCarParts : public CarRewardView {
 public:
  void Repaint(schema::CarModel model, int count);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _countLabel;
  Ref<Image> _carClass;
};

class RewardItemCurrency : public Component {
 public:
  // Unpacks the record for the overload below, so both ways in draw the same.
  void Repaint(const RewardItemCurrencyData& currency) { Repaint(currency.id, currency.count); }
  void Repaint(const std::string& currency, int count);
  void Repaint(const RewardItemUVPData& parts);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _image;
  Ref<Label> _countLabel;
};

class RewardItemUVP : public Component {
 public:
  // Unpacks the record for the overload below, tier included.
  void Repaint(const RewardItemUVPData& parts) { Repaint(parts.id, parts.count, parts.tier); }
  void Repaint(const std::string& id, int count, schema::CarTier tier);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _icon, _frame;
  Ref<Label> _countLabel;
};

class RewardItemLootbox : public BaseUIReward {
 public:
  void Repaint(const RewardItemLootboxData& box);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _lootboxIcon;
};

class UIRewardItemLootbox : public Component {
 public:
  void Repaint(const schema::TLootbox& box);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _boxIcon;
};

// A count beside a picture that the template has.
class UIRewardItemCount : public Component {
 public:
  void Repaint(int count);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _countLabel;
};
// These types add no members: Repaint and Describe are the inherited ones, and only the template's
// picture tells them apart.
class UIRewardItemVaziruru : public UIRewardItemCount {};
class UIRewardItemGold : public UIRewardItemCount {};
class UIRewardItemTickets : public UIRewardItemCount {};

class UIRewardItemTier : public Component {
 public:
  void Repaint(schema::CarTier tier);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _tierIcon;
};

}  // namespace zr
