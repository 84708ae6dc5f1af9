#pragma once

#include "foundation/localization/label_localizator.h"
#include "platform/controls/button.h"
#include "schema/enumerations/offers.h"
#include "ui/widgets/reward_cells/base_reward.h"

namespace zr {

// A day of a login calendar: a frame with the day's number around a cell.
class UIDailyDropReward : public BaseUIDropReward, public IDoable, public IClaimableReward {
 public:
  void Set(const DropRewardItemData& drop) override { Set(drop, 0); }
  void Set(const DropRewardItemData& drop, int day);
  void MarkDone(bool done) override;
  void MarkClaimState(UIRewardClaimState state) override;
  static void Describe(FieldTable& table);

 private:
  Ref<BaseUIDropReward> _uiDropReward;
  Ref<FormatLabel> _labelDay;
  Ref<Image> _imgBack, _imgLabelDayBack;
  std::shared_ptr<Sprite> _normalBackSprite, _claimReadyBackSprite;  // null: the background stays
  Color _normalLabelBackColor, _claimReadyLabelBackColor;
  Ref<SceneObject> _claimReadyFrame;
};

// The bonus of an offer around a cell. Until the offer is bought it is locked, and leads to the offer in the shop.
class UIBonusDropReward : public BaseUIDropReward {
 public:
  void Set(const DropRewardItemData& drop) override { Set(drop, schema::TOfferType::starter_pack, false, 0); }
  void Set(const DropRewardItemData& drop, schema::TOfferType offerType, bool isPurchased, int bonusesLeft);
  static void Describe(FieldTable& table);

 private:
  Ref<BaseUIDropReward> _uiDropReward;
  Ref<Button> _button;
  Ref<SceneObject> _resourceTooltipHolder;
  Ref<Graphic> _amountPanelGraphic;
  Color _amountPanelLockedColor, _amountPanelUnlockedColor;
  Ref<FormatLabel> _amountBonusLeftLabel;
  std::vector<Ref<SceneObject>> _allLockedStateGo;
};

}  // namespace zr
