/*
 * Declares the cards that show one reward each: a template keeps the marks, and the card classes
 * add the displays and the Set overloads. RewardCard covers the five capabilities that
 * UniversalRewardData looks up on a card (IDoable, ILockable, IReward, ISelectable and IPremium),
 * and the constructor there throws when one is missing. Data comes in through Set as an item
 * string or a reward record, while the Mark methods change only the look. RewardCardHolder stands
 * apart, with neither marks nor Set.
 */
#pragma once

#include "foundation/localization/label_localizator.h"
#include "foundation/objects/object_extensions.h"
#include "ui/widgets/reward_cells/base_reward.h"

namespace zr {

// Forward declarations suffice for the Ref members and pointer parameters here; code that calls
// into these types has to include their headers.
class CommonTooltipView;
class UICarClassIcon;
class UICarParts;
class UICarSlot;
class UIIconCurrency;
class UIIconLootbox;
class UIResourcesIcon;
class UISkinSlot;
class UIStarsView;
struct IRewardItemData;
struct RewardItemCarData;

// A reward on a card that can be marked as collected, locked, selected and premium. There is one class of card for each
// kind of reward, and their templates share the frame content/ui/widgets/cards/card.layout.
template <class Base>
class RewardCard : public Base,
                   public IUIPlainReward,
                   public IReward,
                   public IDoable,
                   public ILockable,
                   public ISelectable,
                   public IPremium {
 public:
  Ref<UIDoneMark> DoneMark() const { return _doneMark; }
  // The done and lock marks are UIDoneMark objects and go through SetMarkSafe, while the selected
  // frame and the premium mark are plain scene objects that are switched on or off. The four are
  // independent, so a card can be locked and premium at once.
  void MarkDone(bool done) override { SetMarkSafe(_doneMark, done); }
  void MarkLocked(bool locked) override { SetMarkSafe(_lockMark, locked); }
  void MarkSelected(bool selected) override { SetActiveSafe(_selectedFrame, selected); }
  void MarkPremium(bool premium) override { SetActiveSafe(_premiumMark, premium); }

  // Static, so a card's own Describe hides this one and has to call it, or the four mark fields
  // stay out of its table.
  static void Describe(FieldTable& table) {
    Base::Describe(table);
    table.Field("doneMark", &RewardCard::_doneMark).Field("lockMark", &RewardCard::_lockMark);
    table.Field("selectedFrame", &RewardCard::_selectedFrame).Field("premiumMark", &RewardCard::_premiumMark);
  }

 private:
  Ref<UIDoneMark> _doneMark, _lockMark;
  Ref<SceneObject> _selectedFrame, _premiumMark;
};

class UICarCardHolder : public RewardCard<UIRewardAnimation> {
 public:
  void Set(const std::string& item) override;
  void Set(const RewardItemData& reward) override;
  // Without a car only the done mark changes. `hideStars` is about those in the car's slot.
  void Set(const RewardItemCarData* car, bool doneMark, bool hideStars = false);
  static void Describe(FieldTable& table);

 private:
  Ref<UICarSlot> _carSlot;
  Ref<UICarClassIcon> _carClassIcon;
  Ref<UIStarsView> _carStarsView;
  Ref<FormatLabel> _carStarsText;
  Ref<SceneObject> _carNew;
  Ref<CommonTooltipView> _resourceTooltip;
};

class UICarPartsHolder : public RewardCard<UIRewardAnimation> {
 public:
  Ref<UICarParts> CarParts() const { return _carParts; }
  void Set(const std::string& item) override;
  void Set(const RewardItemData& reward) override;
  // A default argument follows the static type of the caller's expression, so `{}` has to stay the
  // same in each override of this virtual method.
  void AnimateCounter(int from, int to, const std::string& hexColor = {}) override;
  static void Describe(FieldTable& table);

 private:
  Ref<UICarParts> _carParts;
};

class UICarSkinHolder : public RewardCard<UIRewardAnimation> {
 public:
  Ref<UISkinSlot> SkinSlot() const { return _skinSlot; }
  void Set(const std::string& item) override;
  void Set(const RewardItemData& reward) override;
  static void Describe(FieldTable& table);

 private:
  Ref<UISkinSlot> _skinSlot;
};

// Also shows universal parts.
class UICurrencyCardHolder : public RewardCard<UIRewardAnimation> {
 public:
  Ref<UIIconCurrency> IconCurrency() const { return _iconCurrency; }
  void Set(const std::string& item) override;
  void Set(const RewardItemData& reward) override;
  void AnimateCounter(int from, int to, const std::string& hexColor = {}) override;
  static void Describe(FieldTable& table);

 private:
  Ref<UIIconCurrency> _iconCurrency;
};

class UILootboxCardHolder : public RewardCard<UIRewardAnimation> {
 public:
  Ref<UIIconLootbox> IconLootbox() const { return _iconLootbox; }
  void Set(const std::string& boxId) override;
  void Set(const RewardItemData& reward) override;
  static void Describe(FieldTable& table);

 private:
  Ref<UIIconLootbox> _iconLootbox;
};

// The card of a material, a blueprint or a tool.
class UIResourcesHolder : public RewardCard<BaseUIDropReward> {
 public:
  void Set(const std::string& partId, int count, std::optional<bool> done = {});
  void Set(const std::string& item) override;
  void Set(const RewardItemData& reward) override;
  // This card derives from BaseUIDropReward, where the other cards here use UIRewardAnimation, so
  // it can also be the inner cell of a UIDailyDropReward or a UIBonusDropReward.
  void Set(const DropRewardItemData& drop) override;
  void AnimateCounter(int from, int to, const std::string& hexColor = {}) override;
  static void Describe(FieldTable& table);

 private:
  bool ShowIf(bool isValid, const IRewardItemData& record);

  Ref<UIResourcesIcon> _icon;
  Ref<CommonTooltipView> _resourceTooltip;
};

// For screens that fill a card themselves.
class RewardCardHolder : public Component {
 public:
  // Public because the class has no Set: a screen writes to these displays directly.
  Ref<UIIconCurrency> currency;
  Ref<UIIconLootbox> lootbox;

  static void Describe(FieldTable& table);
};

}  // namespace zr
