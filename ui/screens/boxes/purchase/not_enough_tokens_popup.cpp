/*
 * Works out how many tokens a price still lacks, finds the shop item that sells that currency one
 * at a time and charges its cost times the shortfall. Show stores just the currency, the total and
 * the callbacks; each repaint derives the rest from the profile through GetViewModel. OnBuy relies
 * on those derived values, so it compares the count with the profile before paying.
 */
#include "ui/screens/boxes/purchase/not_enough_tokens_popup.h"

#include "meta/rewards/drop_items_info.h"
#include "meta/shop/pending_purchase.h"
#include "server/profile/profile.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/widgets/prices/cost_labels.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/card_holders.h"

namespace zr {

template struct Registered<NotEnoughTokensPopupView>;
template struct Registered<NotEnoughTokensPopup>;

void NotEnoughTokensPopupView::Init(std::function<void()> onBuy) {
  UIHelper::SetAction(_button, this, std::move(onBuy));
}

void NotEnoughTokensPopupView::Repaint(const NotEnoughTokensPopupModel& model, const ShopItemCost& cost) {
  _icon->IconCurrency()->Set(ToText(model.needCash), model.needCount);
  _label->SetText(model.haveCount, model.totalCount, model.spriteId);
  _description->SetText(model.needCount);
  _cost->Set(cost, model.needCount);
}

void NotEnoughTokensPopupView::Describe(FieldTable& table) {
  using T = NotEnoughTokensPopupView;
  table.Field("icon", &T::_icon).Field("label", &T::_label).Field("description", &T::_description);
  table.Field("cost", &T::_cost).Field("button", &T::_button);
}

void NotEnoughTokensPopup::Show(schema::TCashType needCash, int totalCount, std::function<void()> onSuccess,
                                std::function<bool()> isGone) {
  // Checked before the popup is touched, because without an item for a single token there is no
  // unit price to multiply.
  if (GetTokenShopIdByRewardCash(needCash).empty()) return ShopScreenWithTabs::Open(needCash);
  const Ref<NotEnoughTokensPopup> popup = ScreenController::Instance().GetScreen<NotEnoughTokensPopup>();
  popup->_onSuccess = std::move(onSuccess);
  popup->_isGone = std::move(isGone);
  popup->_viewModel.needCash = needCash;
  popup->_viewModel.totalCount = totalCount;
  OpenAsync();
}

std::string NotEnoughTokensPopup::GetTokenShopIdByRewardCash(schema::TCashType cash) {
  for (const ShopItemPtr& item : ShopItems::GetTokenItems()) {
    const auto sold = DropItemsInfo::GetCurrencyDrop(*item->dropItemsIds).TryExtractSingleCurrency();
    // The amount has to be exactly 1, since the item is charged once per missing token: a pack of
    // 5 is passed over.
    if (sold && sold->type == cash && sold->amount == 1) return item->id;
  }
  return {};
}

IScreenEntityViewModel* NotEnoughTokensPopup::GetViewModel() {
  _viewModel.spriteId = UIFontSprite::GetCurrencySpriteTag(_viewModel.needCash);
  _viewModel.shopId = GetTokenShopIdByRewardCash(_viewModel.needCash);
  _viewModel.haveCount = Profile::GetCashByType(_viewModel.needCash);
  // With a total of 10 and 7 in hand, 3 are missing. With 12 in hand the difference is -2, and the
  // floor keeps the count and the price at one token.
  _viewModel.needCount = std::max(_viewModel.totalCount - _viewModel.haveCount, 1);
  return &_viewModel;
}

Routine NotEnoughTokensPopup::RepaintAsync() {
  // Has to come first: it fills in shopId, by which the cost is looked up, and the counts that the
  // view shows.
  GetViewModel();
  _itemCost.Set(ShopItems::GetItem(_viewModel.shopId), ShopSection::Boxes);
  _view->Init([this] { OnBuy(); });
  co_return _view->Repaint(_viewModel, _itemCost);
}

// The player may come back from the shop with the tokens.
void NotEnoughTokensPopup::OnBecameTopAfterPop() { HasEnough() ? Close() : StartRepaintAsync(); }

bool NotEnoughTokensPopup::HasEnough() const {
  return Profile::CanSpendCash(_viewModel.needCash, _viewModel.totalCount);
}

void NotEnoughTokensPopup::OnBuy() {
  if (PendingPurchase::Exists()) return;
  if (HasEnough() || (_isGone && _isGone())) return Close();
  // The player's count has moved since the last repaint, so the shown shortfall and price are
  // stale. The popup redraws and waits for another tap instead of charging an amount the player
  // hasn't seen.
  if (Profile::GetCashByType(_viewModel.needCash) != _viewModel.haveCount) return StartRepaintAsync();
  if (!_itemCost.CanSpend(_viewModel.needCount)) return ShopScreenWithTabs::Open(_itemCost.CashType());
  // The callback carries its own copy of _onSuccess, because a later Show overwrites the member.
  _itemCost.Pay(_viewModel.needCount, [onSuccess = _onSuccess] {
    Close();
    if (onSuccess) onSuccess();
  });
}

void NotEnoughTokensPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &NotEnoughTokensPopup::_view);
}

}  // namespace zr
