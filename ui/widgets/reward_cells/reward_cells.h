/*
 * Declares reward cells that share a done mark, a button and a tooltip through the RewardCell
 * template. A subclass fills in its own picture and then calls SetState for the shared part. The
 * car, car part and currency cells derive from BaseUIDropReward and take drop records; the lootbox
 * cell derives from UIRewardAnimation and takes plain reward records.
 */
#pragma once

#include "platform/controls/button.h"
#include "ui/framework/popups/tooltips.h"
#include "ui/widgets/reward_cells/base_reward.h"

namespace zr {

class CarRankView;
class UICarClassIcon;
class UICarParts;
class UICarSlot;
class UIIconCurrency;
class UIIconLootbox;
class UIStarsView;

// A reward in a list or on a road: it can be marked as collected, and tapped.
template <class Base>
class RewardCell : public Base, public IDoable {
 public:
  void MarkDone(bool done) override { SetMarkSafe(_done, done); }

  static void Describe(FieldTable& table) {
    Base::Describe(table);
    table.Field("done", &RewardCell::_done, "none").Field("button", &RewardCell::_button, "none");
    table.Field("resourceTooltip", &RewardCell::_resourceTooltip, "none");
  }

 protected:
  static constexpr float collectedAlpha = 0.5f;  // of the picture

  // A cell may lack the tooltip or the button, which are then skipped. An empty onClick leaves the
  // button's listeners in place, so passing nothing doesn't clear an earlier action.
  void SetState(const std::string& tooltipItem, bool collected, std::function<void()> onClick) {
    MarkDone(collected);
    if (_resourceTooltip) _resourceTooltip->SetResourceInfo(tooltipItem);
    if (!_button || !onClick) return;
    // A cell can be set again and again: without the removal, three calls with a callback would
    // leave three callbacks to run on one tap.
    _button->onClick.RemoveAll();
    _button->onClick.Add(this, std::move(onClick));
  }

  Ref<UIDoneMark> _done;
  Ref<Button> _button;
  Ref<CommonTooltipView> _resourceTooltip;
};

class UIRewardCar : public RewardCell<BaseUIDropReward>, public IAnimationCollectingReward {
 public:
  void Set(const DropRewardItemData& drop) override;
  void Set(const std::string& item, bool collected, std::function<void()> onClick = {}) override;
  static void Describe(FieldTable& table);

 private:
  Ref<UICarSlot> _carSlot;
  Ref<UIStarsView> _starsView;
  Ref<UICarClassIcon> _carClassIcon;
  Ref<CarRankView> _carRankView;
};

class UIRewardCarPart : public RewardCell<BaseUIDropReward>, public IAnimationCollectingReward {
 public:
  void Set(const DropRewardItemData& drop) override;
  void Set(const std::string& item, bool collected, std::function<void()> onClick = {}) override;
  // Takes the model name and the count apart instead of one item string; the name also goes to the
  // tooltip.
  void Set(const std::string& modelName, int count, bool collected, std::function<void()> onClick = {});
  void AnimateCounter(int from, int to, const std::string& hexColor = {}) override;
  static void Describe(FieldTable& table);

 private:
  Ref<UICarParts> _uiCarParts;
};

class UIRewardCurrency : public RewardCell<BaseUIDropReward>, public IAnimationCollectingReward {
 public:
  void Set(const DropRewardItemData& drop) override;  // a preview: not collected, and without an action
  void Set(const std::string& item, bool collected, std::function<void()> onClick = {}) override;
  void Set(const std::string& currency, int count, bool collected, std::function<void()> onClick = {});
  void AnimateCounter(int from, int to, const std::string& hexColor = {}) override;
  static void Describe(FieldTable& table);

 private:
  Ref<UIIconCurrency> _icon;
  // Settings of the currency cell alone, with RewardCell's constant as the starting value; the
  // lootbox cell uses that constant directly.
  float _collectedAlpha = collectedAlpha, _defaultAlpha = 1;
};

class UIRewardLootbox : public RewardCell<UIRewardAnimation>, public IUIPlainReward {
 public:
  void Set(const RewardItemData& reward) override;
  void Set(const std::string& boxId, bool collected, std::function<void()> onClick = {});
  static void Describe(FieldTable& table);

 private:
  Ref<UIIconLootbox> _icon;
};

}  // namespace zr
