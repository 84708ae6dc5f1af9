/*
 * Sells the pass in three tiers: standard, VIP and the upgrade to VIP. Open stores the caller's
 * callback, OnShow binds the buttons and sets the prices, and the repaint chooses between the
 * default offer and the upgrade, depending on whether the player has a premium pass. Each buy
 * button passes its tier to Buy, which checks the cash and pays. The _isPaying flag spans the time
 * from the payment's start to its answer.
 */
#include "ui/screens/race_pass/popups/pass_offer_popup.h"

#include <utility>

#include "foundation/time/late_callback.h"
#include "meta/seasons/seasons_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/race_pass/popups/pass_info_popup.h"
#include "ui/widgets/controls/view_pager.h"
#include "ui/widgets/prices/cost_labels.h"

namespace zr {

template struct Registered<SeasonsPopupView>;
template struct Registered<SeasonsPopupScreen>;

namespace {

// Null when the configuration lacks it.
ShopItemPtr ShopItemOfPass(BuySeasonPass tier) {
  const SeasonsManager& seasons = *SeasonsManager::Instance();
  // Anything other than Standart and VIP ends at the upgrade item, so a new tier would need its
  // own case here.
  return tier == BuySeasonPass::Standart ? seasons.GetStandardPassShopItem()
         : tier == BuySeasonPass::VIP    ? seasons.GetVipPassShopItem()
                                         : seasons.GetUpgradeToVipPassShopItem();
}

}  // namespace

void SeasonsPopupHelper::UpdateModel(SeasonsPopupModel& model) {
  model.sprites = SeasonsManager::Instance()->GetSliderImages(false);
  // True once the player holds a premium pass; Repaint then swaps the default offer for the
  // upgrade.
  model.buyState = SeasonsManager::Instance()->Progress().HasPremiumPass();
}

void SeasonsPopupView::Init(const std::function<void(BuySeasonPass)>& onBuy, std::function<void()> onInfo,
                            const std::function<void()>& onClose) {
  using enum BuySeasonPass;
  // Each button gets its own copy of onBuy with the tier already filled in, so a press on
  // _buyUpVIP calls onBuy(UpgradeVip), even long after Init has returned.
  for (const auto& [button, tier] :
       {std::pair(_buyStandard, Standart), {_buyVIP, VIP}, {_buyUpVIP, UpgradeVip}})
    UIHelper::SetAction(button, this, std::bind_front(onBuy, tier));
  UIHelper::SetAction(_seasonPopupInfo, this, std::move(onInfo));
  UIHelper::SetAction(_close, this, onClose);

  _buyVIPCost2->DisableColor();
  // Four labels serve three tiers, because the VIP price appears twice. A label whose item is
  // missing from the configuration keeps its content.
  for (const auto& [cost, tier] : {std::pair(_buyStandart, Standart),
                                   {_buyVIPCost, VIP},
                                   {_buyVIPCost2, VIP},
                                   {_buyUpVIPCost, UpgradeVip}})
    if (const ShopItemPtr item = ShopItemOfPass(tier)) cost->Set(item);
}

void SeasonsPopupView::Repaint(const SeasonsPopupModel& model) {
  // The two parts are set to opposite states, so exactly one of them is active after a repaint.
  _buyStateDefault->SetActive(!model.buyState);
  _buyStateOnlyVIP->SetActive(model.buyState);
  _viewPager->SetSprites(SeasonsManager::GetSliderSprites(model.sprites));
}

void SeasonsPopupView::Describe(FieldTable& table) {
  using T = SeasonsPopupView;
  table.Field("close", &T::_close).Field("buyStandard", &T::_buyStandard).Field("buyVIP", &T::_buyVIP);
  table.Field("buyUpVIP", &T::_buyUpVIP).Field("seasonPopupInfo", &T::_seasonPopupInfo);
  table.Field("buyStateDefault", &T::_buyStateDefault).Field("buyStateOnlyVIP", &T::_buyStateOnlyVIP);
  table.Field("buyStandart", &T::_buyStandart).Field("buyVIPCost", &T::_buyVIPCost);
  table.Field("buyVIPCost2", &T::_buyVIPCost2).Field("buyUpVIPCost", &T::_buyUpVIPCost);
  table.Field("viewPager", &T::_viewPager);
}

void SeasonsPopupScreen::Open(std::function<void()> onBuy) {
  // Kept in the screen until the next Open replaces it, since the purchase ends long after this
  // call.
  ScreenController::Instance().GetScreen<SeasonsPopupScreen>()->_onBuy = std::move(onBuy);
  OpenAsync();
}

void SeasonsPopupScreen::OnShow() {
  _popupView->Init([this](BuySeasonPass tier) { Buy(tier); }, &SeasonsInfoPopUp::Open, &Hide);
  if (!IsRepaint()) StartRepaintAsync();
}

Routine SeasonsPopupScreen::RepaintAsync() {
  SeasonsPopupHelper::UpdateModel(_viewModel);
  _popupView->Repaint(_viewModel);
  co_return;
}

// With too little money the shop opens, because the server would refuse without a word to the player.
void SeasonsPopupScreen::Buy(BuySeasonPass tier) {
  // The flag is tested first, so a press during a payment neither pays again nor reaches
  // CloseIfOver, which could close the popup before the answer.
  if (_isPaying || CloseIfOver()) return;
  const ShopItemPtr item = ShopItemOfPass(tier);
  // The flag is cleared first, so that the screen can sell again when it is next opened. The
  // caller's callback runs before Close, while the popup is still open.
  const auto onBought = [this] {
    _isPaying = false;
    if (_onBuy) _onBuy();
    Close();
  };
  // The lambda refers to the locals item and onBought, so it has to be called before Buy returns.
  ShopItemPrice::CheckEnoughCashOrOpenShop(item, [&](bool isEnough) {
    if (!isEnough) return Close();
    // Set only after the cash check has passed, so the way out to the shop doesn't leave it on. A
    // failed payment clears it and keeps the popup open, so the player can try again.
    _isPaying = true;
    ShopItemCost(item, ShopSection::SeasonPass)
        .Pay(LateCallback<>(this, onBought), LateCallback<>(this, [this] { _isPaying = false; }));
  });
}

void SeasonsPopupScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("popupView", &SeasonsPopupScreen::_popupView);
}

}  // namespace zr
