/*
 * Draws the two kinds of daily deal cards from models that the section hands over. A Repaint keeps
 * what a later tap will need, turns on one reward part and lets SetState set colours, labels and
 * buttons together, so that a card reused for another deal keeps nothing of the old look. A tap on
 * a deal goes through an ad or a price approval and then to the buy action set from outside; the
 * special deal only opens the choice of a car. Nothing here changes the profile, so a card shows a
 * purchase only once it is repainted.
 */
#include "ui/screens/shop/daily/shop_daily_items.h"

#include "meta/leagues/league_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/core/log.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/car_views/car_select_screen.h"
#include "ui/screens/purchase/shop_approve_popup.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/prices/cost_labels.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_views/currency_reward.h"
#include "ui/widgets/reward_views/ui_lootbox.h"
#include "ui/widgets/reward_views/upgrade_part_rewards.h"

namespace zr {

template struct Registered<ShopDailyItem>;
template struct Registered<ShopDailySpecialItem>;

// --- a deal ---

void ShopDailyItem::OnCreated() { _button->onClick.Add(this, &ShopDailyItem::OnClick); }

// Keeps a copy of the deal for OnClick, then shows its reward, state and price. All reward parts
// are hidden first, as the card may still show another deal's reward. A reward that can't be shown
// leaves the card locked, and its price label is then not touched.
void ShopDailyItem::Repaint(const Deal& deal) {
  _viewModel = deal;
  _upgradePart->SetForceSimpleProgressText(deal.purchased);
  HideRewards();
  if (!ShowReward(deal.rewardId)) return SetState(State::Locked);

  // Purchased is tested before free, so a free deal that has been taken shows as claimed and
  // doesn't offer its ad again.
  SetState(deal.purchased ? State::Claimed : deal.isFree ? State::Free : State::Normal);
  // Only a paid deal counts as purchased for the cost widget. A free one that was taken differs by
  // its text too: claimed, not bought.
  _cost->isPurchased = deal.purchased && !deal.isFree;
  // The same id that ShopDailyPack::OnBuy gives to PendingPurchase, such as "daily_deal_3" for
  // index 3. The two must stay equal for the label and the running purchase to refer to one deal.
  _cost->purchaseId = deal.PurchaseId();
  if (deal.purchased)
    _cost->Set(Localize(deal.isFree ? _claimedText : _purchasedText), deal.cost);
  else
    _cost->Set(deal.price);
}

// For a card without a deal to show. The last deal stays in _viewModel, so it is the disabled
// button that holds taps off until the next Repaint.
void ShopDailyItem::SetStateLocked() {
  HideRewards();
  SetState(State::Locked);
}

void ShopDailyItem::HideRewards() {
  // The parts have different types, so the list is spelled out as components to let one call hide
  // them all.
  SetActiveSafe(std::vector<Ref<Component>>{_upgradePart, _currencyPart, _lootboxPart, _blueprintPart,
                                            _toolPart, _materialPart},
                false);
}

// Expects HideRewards to have run, since it only turns a part on and never turns another one off.
// It returns false before any part is shown, which Repaint takes as the sign to lock the card.
bool ShopDailyItem::ShowReward(const std::string& rewardId) {
  const std::optional<DropItem> drop = DropItemsInfo::GetOneDropItemInfo(rewardId);
  if (!drop) {
    LogError("Get drop error::{0}", rewardId);
    return false;
  }
  const std::string id = ItemRegistry::GetItemId(rewardId);
  switch (drop->type) {
    case DropType::Lootbox:
      SetActiveSafe(_lootboxPart, true);
      // A lootbox is shown as a single one; the drop's count isn't used here, unlike in the cases
      // below.
      _lootboxPart->RepaintReward(id, true, 1);
      return true;
    case DropType::Currency:
      SetActiveSafe(_currencyPart, true);
      _currencyPart->RepaintReward(id, drop->count, false);
      return true;
    case DropType::UpgradePart: return ShowUpgradePart(id, drop->count);
    default: LogError("Unsupported drop type::{0}", rewardId); return false;
  }
}

// Parts of a car model have a card of their own. Blueprints, tools and materials share one widget
// type, so ByMaterialKind picks which of the three icons to fill, and null means that the kind
// belongs to none of them.
bool ShopDailyItem::ShowUpgradePart(const std::string& id, int count) {
  const UpgradePartType kind = GetItemTypeByName(id);
  if (kind == UpgradePartType::CarModel) {
    SetActiveSafe(_upgradePart, true);
    _upgradePart->RepaintReward(id, count, false);
    return true;
  }
  const Ref<UIResourcesIcon> icon = ByMaterialKind(kind, _materialPart, _blueprintPart, _toolPart);
  if (!icon) {
    LogError("Unsupported upgrade part type::{0}", kind);
    return false;
  }
  SetActiveSafe(icon, true);
  icon->Repaint(id, count);
  return true;
}

// The one place that turns a state into looks. Each call sets every colour, label and flag anew,
// so states can follow one another in any order.
void ShopDailyItem::SetState(State state) {
  constexpr float claimedGrayscale = 0.95f;
  // Starts from the normal colours, and at most one of the lines below replaces them. Locked and
  // claimed recolour both frame and price panel, while free changes the frame alone and keeps the
  // normal panel.
  Color frame = _normalFrameColor, panel = _normalPanelColor;
  if (state == State::Locked) frame = panel = _lockedFrameColor;
  if (state == State::Claimed) frame = panel = _claimedFrameColor;
  if (state == State::Free) frame = _freeFrameColor;
  SetColorSafe(_cardFrame, frame);
  SetColorSafe(_costLabel, panel);
  SetColorSafe(_costLabelSale, panel);

  // The 0 matters as much as the 0.95: it takes the grey off a card that showed a claimed deal
  // before.
  _grayscale->SetGrayscale(state == State::Claimed ? claimedGrayscale : 0.0f);
  SetActiveSafe(_lockedSample, state == State::Locked);
  // The price label stays on for a claimed deal because it then carries the claimed or bought
  // text. A free deal shows the ad label in its place.
  SetActiveSafe(_cost, state == State::Normal || state == State::Claimed);
  SetActiveSafe(_adLabel, state == State::Free);
  SetButtonEnabled(state == State::Normal || state == State::Free);
}

bool ShopDailyItem::ButtonEnabled() const { return _button && _button->IsEnabled(); }

void ShopDailyItem::SetButtonEnabled(bool isEnabled) {
  if (_button) _button->SetEnabled(isEnabled);
}

// ShopDailyPack::OnBuy calls this on any reply of the server, before it looks at the result code.
void ShopDailyItem::RunAnimation() {
  _animator->SetEnabled(true);
  _animator->SetTrigger("Start");
}

void ShopDailyItem::OnClick() {
  using Placement = AdsManager::Placement;
  // Nothing happens without a buy action, before the first Repaint, or for a deal already taken.
  if (!_onBuy || !_viewModel || _viewModel->purchased) return;
  // The ad or the popup may outlast both the card and the deal on it. So the deal is copied, which
  // keeps a Repaint in between from changing what is bought, and the card is checked when the
  // answer comes. If it has gone, the ad's callback is still called, with no error, so that the ad
  // isn't left waiting.
  const auto buy = [self = Ref(this), deal = *_viewModel](AdsManager::Done onComplete) {
    if (self)
      self->_onBuy(*self, deal, onComplete, deal.isFree,
                   deal.isFree ? Placement::DailyDeals : Placement::None);
    else if (onComplete)
      onComplete(nullptr);
  };
  // An ad hands its own completion callback to buy. The approved price passes an empty one, which
  // is why the receivers test onComplete before they call it.
  if (_viewModel->isFree)
    AdsManager::PlayAd(Placement::DailyDeals, {}, buy);
  else
    ShopApprovePopUp::Approve(_viewModel->rewardId, _viewModel->price, [buy] { buy({}); });
}

void ShopDailyItem::Describe(FieldTable& table) {
  using Self = ShopDailyItem;
  // Lists the settings only; _onBuy and _viewModel are set at run time and stay out.
  table.Field("grayscale", &Self::_grayscale).Field("animator", &Self::_animator);
  table.Field("adLabel", &Self::_adLabel).Field("upgradePart", &Self::_upgradePart);
  table.Field("currencyPart", &Self::_currencyPart).Field("lootboxPart", &Self::_lootboxPart);
  table.Field("blueprintPart", &Self::_blueprintPart).Field("toolPart", &Self::_toolPart);
  table.Field("materialPart", &Self::_materialPart).Field("cost", &Self::_cost);
  table.Field("lockedSample", &Self::_lockedSample).Field("button", &Self::_button);
  table.Field("costLabel", &Self::_costLabel).Field("costLabelSale", &Self::_costLabelSale, "none");
  table.Field("cardFrame", &Self::_cardFrame);
  table.Field("normalFrameColor", &Self::_normalFrameColor)
      .Field("normalPanelColor", &Self::_normalPanelColor);
  table.Field("freeFrameColor", &Self::_freeFrameColor).Field("claimedFrameColor", &Self::_claimedFrameColor);
  table.Field("lockedFrameColor", &Self::_lockedFrameColor);
  table.Field("claimedText", &Self::_claimedText).Field("purchasedText", &Self::_purchasedText);
}

// --- the special deal ---

void ShopDailySpecialItem::Repaint(const ShopDailyPackModel::SpecialItem& deal) {
  // Must come before SetState, which picks the icon by this tier. OnCollect reads it later, when
  // the button is pressed.
  _carTier = deal.carTier;
  UIHelper::SetAction(_buttonCollect, this, [this] { OnCollect(); });
  _tooltipTitle->text = Format(Localize(_titleTooltipText), deal.textTier);
  _tooltipText->text = Format(Localize(_textTooltipText), deal.countParts);

  if (deal.purchased)
    SetState("", Localize(_claimedText), false, true);
  else if (deal.readyToCollect)
    SetState(UIColor::GetColoredString(Localize(_readyCollectText), _readyColor), Localize(_collectText),
             true, false);
  else
    SetState(Format(Localize(_infoCollectText), deal.maxCountItems),
             Format(Localize(_progressText), deal.countPurchesedItems, deal.maxCountItems), false, false);
}

void ShopDailySpecialItem::SetState(const std::string& title, const std::string& progress, bool isReady,
                                    bool isGray) {
  // The callers never pass isReady and isGray together. A claimed deal is fully grey and loses its
  // info button, a ready one can be collected, and one still in progress keeps the info button
  // while the collect button doesn't react.
  _grayscale->SetGrayscale(isGray ? 1.0f : 0.0f);
  SetActiveSafe(_buttonInfo, !isGray);
  _buttonCollect->interactable = isReady;
  UIColor::SetColor(_imgPanel, isGray ? _claimedPanelColor : isReady ? _readyColor : _normalPanelColor);
  SetActiveSafe(_imgBgNormal, !isReady);
  SetActiveSafe(_imgBgReady, isReady);
  SetActiveSafe(_imgFrameReady, isReady);
  _labelTitle->text = title;
  _labelProgress->text = progress;

  // Between leagues the count and the icon keep what they showed last.
  if (const LeaguePtr league = LeagueManager::CurrentLeague()) {
    _labelCount->text = std::to_string(*league->specialDailyDealParts);
    ShowIcon(_imgCarPartIcon, IconManager::GetSpecialTierIcon(_carTier));
  }
}

// Asks for the league again at the tap, since it may have changed after the last Repaint. The
// parts aren't granted here: the screen gets the tier, their number and the daily deal as the
// reason.
void ShopDailySpecialItem::OnCollect() {
  if (const LeaguePtr league = LeagueManager::CurrentLeague())
    CarSelectScreen::Open(_carTier, league->specialDailyDealParts, UvpConversionTypes::DailyDeals);
}

void ShopDailySpecialItem::Describe(FieldTable& table) {
  using Self = ShopDailySpecialItem;
  table.Field("grayscale", &Self::_grayscale).Field("labelCount", &Self::_labelCount);
  table.Field("labelProgress", &Self::_labelProgress).Field("labelTitle", &Self::_labelTitle);
  table.Field("imgCarPartIcon", &Self::_imgCarPartIcon).Field("imgPanel", &Self::_imgPanel);
  table.Field("imgBgNormal", &Self::_imgBgNormal).Field("imgBgReady", &Self::_imgBgReady);
  table.Field("imgFrameReady", &Self::_imgFrameReady);
  table.Field("buttonCollect", &Self::_buttonCollect).Field("buttonInfo", &Self::_buttonInfo);
  table.Field("tooltipTitle", &Self::_tooltipTitle).Field("tooltipText", &Self::_tooltipText);
  table.Field("claimedText", &Self::_claimedText).Field("progressText", &Self::_progressText);
  table.Field("collectText", &Self::_collectText).Field("readyCollectText", &Self::_readyCollectText);
  table.Field("infoCollectText", &Self::_infoCollectText);
  table.Field("titleTooltipText", &Self::_titleTooltipText).Field("textTooltipText", &Self::_textTooltipText);
  table.Field("readyColor", &Self::_readyColor).Field("claimedPanelColor", &Self::_claimedPanelColor);
  table.Field("normalPanelColor", &Self::_normalPanelColor);
}

}  // namespace zr
