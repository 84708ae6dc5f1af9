/*
 * Fills the layouts of the purchase approval popup and acts on the buy button. Setup stores the
 * item and the action and then calls the virtual Repaint, where each layout first lets the base
 * fill the title and price and then adds its own parts. The common layout switches on the pictures
 * that serve the item's shop type; the box layout describes the contents of a loot box. A tap on
 * the button closes the popup and then either pays or opens the shop for the currency that is
 * lacking.
 */
#include "ui/screens/purchase/shop_approve_content.h"

#include "meta/rewards/rewards_manager.h"
#include "schema/find_record.h"
#include "schema/types/cars.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/prices/cost_labels.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_views/currency_reward.h"
#include "ui/widgets/reward_views/upgrade_part_rewards.h"

namespace zr {

template struct Registered<ShopApproveContentCommon>;
template struct Registered<ShopApproveContentLootbox>;

namespace {

// A maximum below 1 adds nothing, so a line lists only what can really drop. Two spaces part an
// entry from the one before it.
void AppendAmount(std::string& line, std::string_view sprite, int min, int max) {
  if (max >= 1)
    line += (line.empty() ? "" : "  ") + UIFontSprite::GetSpriteTag(sprite) + " " +
            UIColor::GetOswaldString(MinMaxText(min, max));
}

}  // namespace

void ShopApproveContent::Setup(ShopApproveItem item, std::function<void()> onOK) {
  _item = std::move(item);
  _onOK = std::move(onOK);
  // Runs last, since the layouts read the item that was just stored.
  Repaint();
}

void ShopApproveContent::Repaint() {
  SetTextSafe(_title, Localize(_item.name));
  // Money is shown by its ready text, while other currencies are shown by their type and amount.
  if (_price && _item.cashType == schema::TCashType::Money)
    _price->Set(_item.priceLabel, _item.cashAmount);
  else if (_price)
    _price->Set(_item.cashType, _item.cashAmount);
  // BuyClick leaves the button disabled, so a layout that is set up again must enable it here.
  _buyBtn->interactable = true;
}

void ShopApproveContent::BuyClick() {
  _buyBtn->interactable = false;  // a double tap pays once
  // Copies, because whoever hears of the closing may ask for the next approval.
  const ShopApproveItem item = _item;
  const std::function<void()> onOK = _onOK;
  // The popup leaves the stack before anything is paid, so whatever the payment or the shop opens
  // isn't the screen that gets popped.
  ScreenController::Instance().PopScreen();
  if (item.CanSpend())
    item.Pay(onOK);
  else
    ShopScreenWithTabs::Open(item.cashType);
}

void ShopApproveContent::Describe(FieldTable& table) {
  // Title and price are marked "none", and Repaint copes when either is missing; the button is
  // used without a check.
  table.Field("title", &ShopApproveContent::_title, "none");
  table.Field("buyBtn", &ShopApproveContent::_buyBtn);
  table.Field("price", &ShopApproveContent::_price, "none");
}

void ShopApproveContentCommon::Repaint() {
  ShopApproveContent::Repaint();
  SetTextSafe(_description, Localize(_item.description));
  SetActiveSafe(_description, !_item.description.empty());
  const std::string id = ItemRegistry::GetItemId(_item.item);
  for (const IconRecord& record : _icons) {
    // A record can serve several types, and several records can serve the same one. Those that
    // don't match are switched off as well, so that a picture from the previous item doesn't
    // remain.
    const bool serves = std::ranges::count(record.dropTypes, _item.shopType) > 0;
    SetActiveSafe(record.obj, serves);
    if (!serves) continue;
    // The item's own count is shown, which its constructor may have set apart from the count in
    // the id.
    SetTextSafe(record.countLabel, std::to_string(_item.count));
    if (record.icon) IconManager::GetShopItemIconAsyn(_item.imageId, IconInto(record.icon));
    if (record.carParts) record.carParts->RepaintReward(id, _item.count, false);
    if (record.resourceIcon) record.resourceIcon->Repaint(id, _item.count);
  }
}

void ShopApproveContentCommon::IconRecord::Describe(FieldTable& table) {
  table.Field("dropTypes", &IconRecord::dropTypes);
  table.Field("obj", &IconRecord::obj);
  table.Field("icon", &IconRecord::icon, "none");
  table.Field("countLabel", &IconRecord::countLabel, "none");
  table.Field("carParts", &IconRecord::carParts, "none");
  table.Field("resourceIcon", &IconRecord::resourceIcon, "none");
}

void ShopApproveContentCommon::Describe(FieldTable& table) {
  ShopApproveContent::Describe(table);
  table.Field("description", &ShopApproveContentCommon::_description, "none");
  table.Field("icons", &ShopApproveContentCommon::_icons);
}

// Repaint takes the first box found with at(0), which throws on an empty list, so this test must
// pass before the layout is set up.
bool ShopApproveContentLootbox::CanShow(const ShopApproveItem& item) const {
  return !RewardsManager::TryGetRewardLootboxes({item.item}).empty();
}

void ShopApproveContentLootbox::Repaint() {
  ShopApproveContent::Repaint();
  const auto box = RewardsManager::TryGetRewardLootboxes({_item.item}).at(0);
  // Replaces the title that the base has just set with the box's own name.
  SetTextSafe(_title, Localize(*box->boxName));
  IconManager::GetLootboxIconAsync(*box->iconId, IconInto(_lootboxIcon));
  _reward->text = RewardLine(*box);
  _chanceOf->text = PartsByTierLine(*box);
  _totalPartsLabel->text = Format(Localize(_totalPartsText), box->totalModelParts);
  // Reuses the text of _chanceOf, which must therefore be filled first.
  _byTierPartsLabel->text = Format(Localize(_byTierText), _chanceOf->text);
  const std::string exclusive = ExclusiveCars();
  _nextPartsLabel->text = Format(Localize(_nextPartsText), exclusive);
  // With no exclusive cars left to name, the whole label goes, not just its list.
  SetActiveSafe(_nextPartsLabel, !exclusive.empty());
}

std::string ShopApproveContentLootbox::RewardLine(const schema::TLootbox& box) {
  std::string line;
  AppendAmount(line, UIFontSprite::GoldCurrency, box.minHard, box.maxHard);
  AppendAmount(line, UIFontSprite::VaziruruCurrency, box.minSoft, box.maxSoft);
  AppendAmount(line, UIFontSprite::Tickets, box.minTickets, box.maxTickets);
  // Parts have one fixed total, so it serves as both minimum and maximum.
  AppendAmount(line, UIFontSprite::TierRandom, box.totalModelParts, box.totalModelParts);
  return line;
}

std::string ShopApproveContentLootbox::PartsByTierLine(const schema::TLootbox& box) {
  // The first tier has no field of its own here and gets what the others leave. With 20 parts in
  // all, 5 of tier 2 and 3 of tier 3, it is 12. If the others add up to the total or more, the
  // result is below 1 and the tier isn't listed.
  const int firstTier =
      box.totalModelParts - box.maxPartsTier2 - box.maxPartsTier3 - box.maxPartsTier4 - box.maxPartsTier5;
  std::string line;
  int tier = 0;
  for (const int parts :
       {firstTier, *box.maxPartsTier2, *box.maxPartsTier3, *box.maxPartsTier4, *box.maxPartsTier5})
    AppendAmount(line, Format("icon_tier_{0}", ++tier), parts, parts);
  return line;
}

std::string ShopApproveContentLootbox::ExclusiveCars() {
  std::string titles;
  // A car is named if it isn't common, the player doesn't own it, and the default cars have a
  // record of its model. The titles are joined with commas; an empty result makes Repaint hide the
  // label.
  for (const Profile::CarPtr& car : CarInfo::CarAllList())
    if (!car->data->common && !Profile::HasCar(car->BaseId()) &&
        FindRecord(RemotePrefabsManager::Prefabs().carsDefault, &schema::TDefaultCar::carModel,
                   car->ModelId()))
      titles += (titles.empty() ? "" : ", ") + car->data->title;
  return titles;
}

void ShopApproveContentLootbox::SwapInfo() {
  // Both parts are set from the state of the short one, so after a tap exactly one is shown, even
  // if both were on before.
  const bool wasShort = _infoCommon->IsActive();
  _infoCommon->SetActive(!wasShort);
  _infoDetailed->SetActive(wasShort);
}

void ShopApproveContentLootbox::Describe(FieldTable& table) {
  ShopApproveContent::Describe(table);
  table.Field("lootboxIcon", &ShopApproveContentLootbox::_lootboxIcon);
  table.Field("reward", &ShopApproveContentLootbox::_reward);
  table.Field("chanceOf", &ShopApproveContentLootbox::_chanceOf);
  table.Field("totalPartsLabel", &ShopApproveContentLootbox::_totalPartsLabel);
  table.Field("byTierPartsLabel", &ShopApproveContentLootbox::_byTierPartsLabel);
  table.Field("nextPartsLabel", &ShopApproveContentLootbox::_nextPartsLabel);
  table.Field("infoBtn", &ShopApproveContentLootbox::_infoBtn);
  table.Field("infoCommon", &ShopApproveContentLootbox::_infoCommon);
  table.Field("infoDetailed", &ShopApproveContentLootbox::_infoDetailed);
  table.Field("totalPartsText", &ShopApproveContentLootbox::_totalPartsText);
  table.Field("byTierText", &ShopApproveContentLootbox::_byTierText);
  table.Field("nextPartsText", &ShopApproveContentLootbox::_nextPartsText);
}

}  // namespace zr
