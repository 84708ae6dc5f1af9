/*
 * Puts a frame around another drop cell and passes the drop on to it, so the inner cell draws the
 * reward and the frame adds the day or the state of the offer. In the daily frame, Set fills in
 * the content and MarkClaimState chooses the look. The bonus frame does both in one Set, where
 * isPurchased picks between the locked and the unlocked look.
 */
#include "ui/widgets/reward_cells/framed_rewards.h"

#include "meta/upward/shop_screens.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

// The explicit instantiation emits the members of Registered for this type, even though nothing
// else in the file uses them.
template struct Registered<UIDailyDropReward>;
template struct Registered<UIBonusDropReward>;

void UIDailyDropReward::Set(const DropRewardItemData& drop, int day) {
  if (_uiDropReward) _uiDropReward->Set(drop);
  FormatSafe(_labelDay, day);
}

// The frame has no done mark of its own; the inner cell shows it.
void UIDailyDropReward::MarkDone(bool done) {
  if (_uiDropReward) _uiDropReward->SetDone(done);
}

// Claimed gives the done mark on the normal background. ClaimReady gives the ready background,
// label color and frame without the mark, and any other state the normal look without the mark.
void UIDailyDropReward::MarkClaimState(UIRewardClaimState state) {
  MarkDone(state == UIRewardClaimState::Claimed);
  const bool isReady = state == UIRewardClaimState::ClaimReady;
  if (const auto& back = isReady ? _claimReadyBackSprite : _normalBackSprite) ShowIcon(_imgBack, back);
  SetColorSafe(_imgLabelDayBack, isReady ? _claimReadyLabelBackColor : _normalLabelBackColor);
  SetActiveSafe(_claimReadyFrame, isReady);
}

void UIDailyDropReward::Describe(FieldTable& table) {
  BaseUIDropReward::Describe(table);
  table.Field("uiDropReward", &UIDailyDropReward::_uiDropReward);
  table.Field("labelDay", &UIDailyDropReward::_labelDay);
  table.Field("imgBack", &UIDailyDropReward::_imgBack, "none");
  table.Field("imgLabelDayBack", &UIDailyDropReward::_imgLabelDayBack);
  table.Field("normalBackSprite", &UIDailyDropReward::_normalBackSprite);
  table.Field("normalLabelBackColor", &UIDailyDropReward::_normalLabelBackColor);
  table.Field("claimReadyBackSprite", &UIDailyDropReward::_claimReadyBackSprite);
  table.Field("claimReadyLabelBackColor", &UIDailyDropReward::_claimReadyLabelBackColor);
  table.Field("claimReadyFrame", &UIDailyDropReward::_claimReadyFrame);
}

void UIBonusDropReward::Set(const DropRewardItemData& drop, schema::TOfferType offerType, bool isPurchased,
                            int bonusesLeft) {
  if (_uiDropReward) _uiDropReward->Set(drop);
  // offerType is captured by value because the action runs on a later tap, when the parameter is
  // gone.
  if (_button && !isPurchased)
    UIHelper::SetAction(_button, this, [offerType] { Upward<ShopScreens>::Get().OpenAtOffer(offerType); });
  SetActiveSafe(_resourceTooltipHolder, isPurchased);
  SetColorSafe(_amountPanelGraphic, isPurchased ? _amountPanelUnlockedColor : _amountPanelLockedColor);
  SetActiveSafe(_amountBonusLeftLabel, isPurchased);
  // The label is hidden until the purchase, so its text is written just for the purchased state.
  if (isPurchased) FormatSafe(_amountBonusLeftLabel, bonusesLeft);
  SetActiveSafe(_allLockedStateGo, !isPurchased);
}

void UIBonusDropReward::Describe(FieldTable& table) {
  BaseUIDropReward::Describe(table);
  table.Field("uiDropReward", &UIBonusDropReward::_uiDropReward);
  table.Field("button", &UIBonusDropReward::_button);
  table.Field("resourceTooltipHolder", &UIBonusDropReward::_resourceTooltipHolder, "none");
  table.Field("amountPanelGraphic", &UIBonusDropReward::_amountPanelGraphic);
  table.Field("amountPanelLockedColor", &UIBonusDropReward::_amountPanelLockedColor);
  table.Field("amountPanelUnlockedColor", &UIBonusDropReward::_amountPanelUnlockedColor);
  table.Field("amountBonusLeftLabel", &UIBonusDropReward::_amountBonusLeftLabel);
  table.Field("allLockedStateGo", &UIBonusDropReward::_allLockedStateGo);
}

}  // namespace zr
