/*
 * Shows one purchase offer in a popup and picks the content part that is to present it. The
 * overloads of Approve lead to the one that stores the item and the buy action in the popup. The
 * repaint then hands both to the chosen part, which takes over from there. An offer made while
 * another purchase is pending is dropped, and its buy action is not kept.
 */
#include "ui/screens/purchase/shop_approve_popup.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/shop/pending_purchase.h"
#include "ui/screens/purchase/shop_approve_content.h"

namespace zr {

template struct Registered<ShopApprovePopUp>;

void ShopApprovePopUp::Approve(ShopApproveItem item, std::function<void()> onBuy) {
  if (PendingPurchase::Exists()) return;
  // A popup that is already in the stack is reused, so a new offer replaces the item and the
  // action of the old one.
  const Ref<ShopApprovePopUp> popup =
      InStack() ? ScreenController::Instance().GetScreen<ShopApprovePopUp>() : OpenAsync();
  popup->_item = std::move(item);
  popup->_onBuy = std::move(onBuy);
  if (!popup->IsRepaint()) popup->StartRepaintAsync();
}

void ShopApprovePopUp::Approve(const std::string& reward, const schema::TFund& price,
                               std::function<void()> onBuy) {
  const auto texts = GameplaySettings::AdditionalLocalized().GetDropItemNameWithDescription(reward).value_or(
      AdditionalLocalizedIds::NameAndDescription{});
  Approve(ShopApproveItem(reward, price, texts.name, texts.description), std::move(onBuy));
}

Routine ShopApprovePopUp::RepaintAsync() {
  // The item is read after this wait, so one stored right after OpenAsync still reaches the
  // content.
  co_await NextFrame();
  for (const ContentPart& part : _parts) SetActiveSafe(part.frame, false);
  // A type's own part must also agree to show this item. Otherwise the first part does, so the
  // list must not be empty.
  const auto own = std::ranges::find(_parts, _item.shopType, &ContentPart::type);
  const Ref<ShopApproveContent> frame =
      own != _parts.end() && own->frame->CanShow(_item) ? own->frame : _parts.front().frame;
  SetActiveSafe(frame, true);
  frame->Setup(_item, _onBuy);
}

void ShopApprovePopUp::ContentPart::Describe(FieldTable& table) {
  table.Field("type", &ContentPart::type);
  table.Field("frame", &ContentPart::frame);
}

void ShopApprovePopUp::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("parts", &ShopApprovePopUp::_parts);
}

}  // namespace zr
