/*
 * Paints prices into labels and keeps them current while the components are enabled. Setters store
 * the price and then repaint, which does nothing on a disabled component, so a price may be set
 * early and OnEnabled will paint it. Between OnEnabled and OnDisabled, changes of the balance and
 * of the pending purchase lead to the same repaint. UICost builds its text from currency, amount
 * and format, with extra parts for a discount, while UIItemCost asks its stored ShopItemCost for
 * the label and whether it can be paid.
 */
#include "ui/widgets/prices/cost_labels.h"

#include <cmath>

#include "meta/shop/pending_purchase.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<UICost>;
template struct Registered<UIItemCost>;

namespace {

std::string IconPrefix(const std::string& spriteName) {
  return spriteName.empty() ? "" : UIFontSprite::GetSpriteTag(spriteName) + " ";
}

}  // namespace

void UICost::Set(const schema::TFund& price) {
  _priceText.clear();
  if (price.values.empty())
    _count = 0;
  else
    Set(price.values.begin()->first, CapAmount(price.values.begin()->second));
}

// The currency has to be stored first, as the call below repaints with it. The empty text makes
// PriceText build the price from icon and amount.
void UICost::Set(schema::TCashType type, int count) {
  _type = type;
  Set(std::string(), count);
}

// Format and purchaseId are stored before the amount because the last call ends in Repaint, which
// reads both. The other overloads keep the values given here. The product is formed in 64 bits, so
// that a large multiplier can't overflow before CapAmount sees it.
void UICost::Set(const ShopItemCost& cost, int multiplier, PriceFormat format) {
  _format = format;
  purchaseId = cost.ProductId();
  Set(cost.CashType(), CapAmount(int64_t(multiplier) * cost.CostWithDiscount()));
}

void UICost::Set(const std::string& priceText, int count) {
  _count = count;
  _priceText = priceText;
  Repaint();
}

std::string UICost::GetIconName(schema::TCashType type) {
  std::string name = UIFontSprite::GetSpriteName(type);
  if (name.empty()) LogError("Unknown currency type");
  return name;
}

std::string UICost::PriceText() const {
  // A ready text is shown without icon, balance or the red colour.
  if (!_priceText.empty()) return UIColor::GetOswaldString(_priceText);
  const int balance = Profile::GetCashByType(_type);
  const std::string icon = IconPrefix(CashIcon());
  if (_format == PriceFormat::TwoValue)
    return icon + UIColor::GetColoredOswaldString(UIColor::White, balance) + "/" +
           UIColor::GetColoredOswaldString(UIColor::White, _count);
  // With a price of 80, a balance of 50 gives red and a balance of exactly 80 gives white. The
  // two-value format above would read 50/80, white on both sides.
  return icon + UIColor::GetColoredOswaldString(
                    _coloredCanSpend && balance < _count ? UIColor::Red : UIColor::White, _count);
}

void UICost::Repaint() {
  if (!IsEnabled() || !_text) return;
  // Without a spinner the price stays visible during the purchase, since nothing could stand in
  // its place.
  const bool isBeingBought = _spinner && PendingPurchase::IsOf(purchaseId);
  SetActiveSafe(_spinner, isBeingBought);
  _text->text = isBeingBought ? "" : PriceText();
  SetTextSafe(_textDiscount, _text->text);
  // Works back from the lowered amount to the old one: 75 at 25 percent off gives 75 * 100 / 75 =
  // 100. Fractions are dropped, so 10 at 33 percent gives 14. At 100 percent the divisor would be
  // 0, so the old text is then left alone.
  if (discountPercent < 100)
    SetTextSafe(_textOldCost, Format(_oldPriceText, int64_t(_count) * 100 / (100 - discountPercent)));
  // An amount of 0 uses the regular holder even when a discount is set.
  const bool isDiscounted = discountPercent >= 1 && _count > 0;
  SetActiveSafe(_regularPriceHolder, !isDiscounted);
  SetActiveSafe(_discountPriceHolder, isDiscounted);
  SetActiveSafe(_textOldCost, !isPurchased);
}

void UICost::OnEnabled() {
  Profile::onChangedCash.Add(this, &UICost::OnChangedCash);
  PendingPurchase::onChanged.Add(this, &UICost::Repaint);
  Repaint();
}

// Must remove the same pairs that OnEnabled added. Changes missed from here on are caught up by
// the repaint on the next enabling.
void UICost::OnDisabled() {
  Profile::onChangedCash.Remove(this, &UICost::OnChangedCash);
  PendingPurchase::onChanged.Remove(this, &UICost::Repaint);
}

void UICost::OnChangedCash(schema::TCashType type) {
  if (type == _type) Repaint();
}

void UICost::Describe(FieldTable& table) {
  table.Field("text", &UICost::_text);
  table.Field("textOldCost", &UICost::_textOldCost, "none");
  table.Field("textDiscount", &UICost::_textDiscount, "none");
  table.Field("regularPriceHolder", &UICost::_regularPriceHolder, "none");
  table.Field("discountPriceHolder", &UICost::_discountPriceHolder, "none");
  table.Field("spinner", &UICost::_spinner, "none");
  table.Field("oldPriceText", &UICost::_oldPriceText);
  table.Field("coloredCanSpend", &UICost::_coloredCanSpend);
}

void UIItemCost::Set(std::string_view shopItemId) {
  if (const ShopItemPtr item =
          FindRecord(RemotePrefabsManager::Prefabs().shopItems, &schema::ShopItem::id, shopItemId))
    Set(item);
}

void UIItemCost::Set(const ShopItemCost& cost) {
  _itemCost = cost;
  UpdateItem();
}

void UIItemCost::UpdateItem() {
  if (!IsEnabled()) return;
  const bool isBeingBought = _spinner && PendingPurchase::IsOf(_itemCost.ProductId());
  SetActiveSafe(_spinner, isBeingBought);
  if (isBeingBought) return SetTextSafe(_text, "");
  // After DisableColor the colour is empty and the balance isn't asked for at all.
  const std::string color = !_colored ? "" : _itemCost.CanSpend() ? UIColor::White : UIColor::Red;
  SetTextSafe(_text, IconPrefix(UIFontSprite::GetSpriteName(_itemCost.CashType())) +
                         UIColor::GetOswaldString(ColoredIf(_itemCost.PriceLabel(), color)));
}

void UIItemCost::OnEnabled() {
  UpdateItem();
  Profile::onChangedCash.Add(this, &UIItemCost::OnChangedCash);
  PendingPurchase::onChanged.Add(this, &UIItemCost::UpdateItem);
}

void UIItemCost::OnDisabled() {
  Profile::onChangedCash.Remove(this, &UIItemCost::OnChangedCash);
  PendingPurchase::onChanged.Remove(this, &UIItemCost::UpdateItem);
}

void UIItemCost::OnChangedCash(schema::TCashType type) {
  if (type == _itemCost.CashType()) UpdateItem();
}

void UIItemCost::Describe(FieldTable& table) {
  table.Field("text", &UIItemCost::_text).Field("spinner", &UIItemCost::_spinner, "none");
  table.Field("colored", &UIItemCost::_colored);
}

}  // namespace zr
