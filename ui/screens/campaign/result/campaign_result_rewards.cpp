/*
 * Shows what a campaign race has paid, as reward lists, a line describing them and an offer of the
 * bonus pack. RewardsList draws with one of two prototype sets, chosen by the repaint method that
 * was called. RewardsListDescView sets an icon and a text, and GetGrowInvestView joins its buttons
 * to the callbacks from Init, which has to come before Repaint for the offer button to lead
 * anywhere.
 */
#include "ui/screens/campaign/result/campaign_result_rewards.h"

#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<UICampaignResult::RewardsList>;
template struct Registered<UICampaignResult::RewardsListDescView>;
template struct Registered<UICampaignResult::GetGrowInvestView>;

namespace UICampaignResult {

void RewardsList::Init() {
  UIRewardsList::Init();
  _uiBonusOfferRewardListProtos.Init();
}

// The flag read here is set by the last repaint call and stays until the next one, so both repaint
// methods set it explicitly.
const BaseUIRewardListProtos& RewardsList::GetCurrentUiRewardListProtos() const {
  return _isBonusOfferReward ? _uiBonusOfferRewardListProtos : UIRewardsList::GetCurrentUiRewardListProtos();
}

void RewardsList::RepaintReward(const ItemList& rewards, bool doStack, bool ensureSibling) {
  _isBonusOfferReward = false;
  UIRewardsList::RepaintReward(rewards, doStack, ensureSibling);
}

void RewardsList::RepaintBonusOfferReward(const ItemList& rewards, bool doStack, bool ensureSibling) {
  // Has to precede the base repaint, which would otherwise draw with the set chosen by the
  // previous call.
  _isBonusOfferReward = true;
  UIRewardsList::RepaintReward(rewards, doStack, ensureSibling);
}

void RewardsList::Describe(FieldTable& table) {
  UIRewardsList::Describe(table);
  table.Field("uiBonusOfferRewardListProtos", &RewardsList::_uiBonusOfferRewardListProtos);
}

void RewardsListDescView::RepaintExtraGoal(const std::string& iconId, const std::string& description) {
  // The icon is requested asynchronously and the text doesn't wait for it, so the two may appear
  // at different moments.
  IconManager::GetCampaignGoalIconAsync(iconId, IconInto(_icon));
  RepaintDescription(description);
}

void RewardsListDescView::RepaintBonusOffer(const std::string& iconId, const std::string& description) {
  IconManager::GetOfferBonusIconAsync(iconId, IconInto(_icon));
  RepaintDescription(description);
}

// Called by itself, this changes the text and leaves the icon as it was.
void RewardsListDescView::RepaintDescription(const std::string& description) { _label->text = description; }

void RewardsListDescView::Describe(FieldTable& table) {
  table.Field("icon", &RewardsListDescView::_icon).Field("label", &RewardsListDescView::_label);
}

void GetGrowInvestView::Init(std::function<void(schema::TOfferType)> onOfferShop,
                             std::function<void()> onClickNext) {
  // Kept for later because the offer type it needs is known only in Repaint; the cancel button
  // needs no such value and is joined at once.
  _onOfferShop = std::move(onOfferShop);
  UIHelper::SetAction(_buttonCancel, this, std::move(onClickNext));
}

void GetGrowInvestView::Repaint(const CampaignResultScreenViewModel::GetGrowInvestModel& model) {
  // The type is copied into the action, so a tap uses the offer of this repaint even if the model
  // changes afterwards.
  UIHelper::SetAction(_buttonGet, this, [this, type = model.offerType] {
    if (_onOfferShop) _onOfferShop(type);
  });
  _labelTitle->text = Localize(model.title);

  // Hidden first and shown again only when a coin reward turns up, so a cell from an earlier
  // repaint can't linger.
  SetActiveSafe(_uiRewardVaziruru, false);
  for (const RewardItemData::Ptr& reward : RewardItemData::GetRewardItemsData(model.rewards, true)) {
    // Other rewards are passed over. If several coin entries came, the last would be the one on
    // show, as they share a single cell.
    if (CurrencyNameToType::GetTypeByName(reward->id) != schema::TCashType::Coin) continue;
    SetActiveSafe(_uiRewardVaziruru, true);
    _uiRewardVaziruru->SetReward(*reward);
  }
}

void GetGrowInvestView::Describe(FieldTable& table) {
  using Self = GetGrowInvestView;
  table.Field("labelTitle", &Self::_labelTitle).Field("uiRewardVaziruru", &Self::_uiRewardVaziruru);
  table.Field("buttonGet", &Self::_buttonGet).Field("buttonCancel", &Self::_buttonCancel);
}

}  // namespace UICampaignResult
}  // namespace zr
