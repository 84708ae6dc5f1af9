/*
 * Small views that each paint one kind of reward: cars, car parts, currencies, boxes, plain counts
 * and tiers. The car views share ShowCar, which requests the icon and fills in the name and tier,
 * and they add their count or class around it. The others set an icon, an amount or both. Most
 * icons are loaded asynchronously into their image, while those of special tiers are fetched
 * directly.
 */
#include "ui/widgets/reward_views/reward_item_views.h"

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/rewards/lootbox_item_handler.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_data/car_tiers.h"

namespace zr {

// CarRewardView, on which other views build, and UIRewardItemCount have no line of their own here.
template struct Registered<RewardItemCar>;
template struct Registered<RewardItemCarSkin>;
template struct Registered<RewardItemCarParts>;
template struct Registered<UIRewardItemCar>;
template struct Registered<UIRewardItemCarParts>;
template struct Registered<RewardItemCurrency>;
template struct Registered<RewardItemUVP>;
template struct Registered<RewardItemLootbox>;
template struct Registered<UIRewardItemLootbox>;
template struct Registered<UIRewardItemVaziruru>;
template struct Registered<UIRewardItemGold>;
template struct Registered<UIRewardItemTickets>;
template struct Registered<UIRewardItemTier>;

void CarRewardView::ShowCar(schema::CarBaseId baseId) {
  // Requested before the lookup, so a car without data still gets its icon request. Its name and
  // tier, however, keep what they showed before.
  IconManager::GetCarIconAsync(ToText(baseId), IconInto(_carIcon));
  const CarInfo::DataPtr car = CarInfo::GetDataById(baseId);
  if (!car) return;
  SetTextSafe(_carNameLabel, car->title);
  SetTextSafe(_carTierLabel, TierText(car->tier));
  // A tier without a colour falls back to a default Color, not to the universal colour that
  // RewardItemUVP uses.
  SetColorSafe(_carTierBack, TierColor(car->tier).value_or(Color{}));
}

void CarRewardView::Describe(FieldTable& table) {
  table.Field("carNameLabel", &CarRewardView::_carNameLabel, "none");
  table.Field("carTierLabel", &CarRewardView::_carTierLabel, "none");
  table.Field("carIcon", &CarRewardView::_carIcon);
  table.Field("carTierBack", &CarRewardView::_carTierBack, "none");
}

void RewardItemCarParts::Repaint(const RewardItemCarData& parts) {
  ShowCar(parts.carBaseId);
  SetTextSafe(_classLabel, parts.ClassLetter());
  // _countText is a format from the view's own fields; the count takes the place of its {0}.
  SetTextSafe(_countLabel, Format(_countText, parts.CountText()));
}

void RewardItemCarParts::Describe(FieldTable& table) {
  CarRewardView::Describe(table);
  table.Field("classLabel", &RewardItemCarParts::_classLabel, "none");
  table.Field("countLabel", &RewardItemCarParts::_countLabel);
  table.Field("countText", &RewardItemCarParts::_countText);
}

void UIRewardItemCarParts::Repaint(schema::CarModel model, int count) {
  // Written before the skins are looked up, so the amount is right even for a model that has none.
  // In that case the car and class parts stay as they were.
  SetTextSafe(_countLabel, "x " + AmountText(count));
  const std::vector<schema::CarBaseId>& skins = CarInfo::GetBaseIdsByModel(model);
  if (skins.empty()) return;
  // A model has no picture of its own here, so the first of its skins stands for it, with that
  // skin's name and tier.
  ShowCar(skins.front());
  IconManager::GetCarClassIconAsync(ToText(CarInfo::GetDataById(skins.front())->carClass),
                                    IconInto(_carClass));
}

void UIRewardItemCarParts::Describe(FieldTable& table) {
  CarRewardView::Describe(table);
  table.Field("countLabel", &UIRewardItemCarParts::_countLabel);
  table.Field("carClass", &UIRewardItemCarParts::_carClass, "none");
}

void RewardItemCurrency::Repaint(const std::string& currency, int count) {
  IconManager::GetCurrencyIconAsync(currency, count, IconInto(_image));
  SetTextSafe(_countLabel, AmountText(count));
}

void RewardItemCurrency::Repaint(const RewardItemUVPData& parts) {
  // Special tier icons come back from the call itself, so they go to ShowIcon and need no
  // callback. The amount is a plain number, unlike that of a currency.
  ShowIcon(_image, IconManager::GetSpecialTierIcon(parts.id, false));
  SetTextSafe(_countLabel, std::to_string(parts.count));
}

void RewardItemCurrency::Describe(FieldTable& table) {
  table.Field("image", &RewardItemCurrency::_image);
  table.Field("countLabel", &RewardItemCurrency::_countLabel);
}

void RewardItemUVP::Repaint(const std::string& id, int count, schema::CarTier tier) {
  ShowIcon(_icon, IconManager::GetSpecialTierIcon(id, false));
  // Parts that fit no coloured tier get the universal colour on their frame.
  SetColorSafe(_frame, TierColor(tier).value_or(GameplaySettings::ColorSettings().universalTierColor));
  SetTextSafe(_countLabel, std::to_string(count));
}

void RewardItemUVP::Describe(FieldTable& table) {
  table.Field("icon", &RewardItemUVP::_icon);
  table.Field("frame", &RewardItemUVP::_frame, "none");
  table.Field("countLabel", &RewardItemUVP::_countLabel, "none");
}

void RewardItemLootbox::Repaint(const RewardItemLootboxData& box) {
  // Without box data the view keeps its last icon. The picture goes by the box's icon id here,
  // while UIRewardItemLootbox goes by the box id.
  if (box.lootbox) IconManager::GetLootboxIconAsync(*box.lootbox->iconId, IconInto(_lootboxIcon));
}

void RewardItemLootbox::Describe(FieldTable& table) {
  table.Field("lootboxIcon", &RewardItemLootbox::_lootboxIcon);
}

void UIRewardItemLootbox::Repaint(const schema::TLootbox& box) {
  IconManager::GetLootboxIconAsync(*box.boxId, IconInto(_boxIcon));
}

void UIRewardItemLootbox::Describe(FieldTable& table) {
  table.Field("boxIcon", &UIRewardItemLootbox::_boxIcon);
}

void UIRewardItemCount::Repaint(int count) { SetTextSafe(_countLabel, AmountText(count)); }

void UIRewardItemCount::Describe(FieldTable& table) {
  table.Field("countLabel", &UIRewardItemCount::_countLabel);
}

void UIRewardItemTier::Repaint(schema::CarTier tier) {
  // Painting also shows the object, so it can stay hidden until there is a tier to show.
  Object().SetActive(true);
  // A view without an icon part is only switched on, and nothing is loaded.
  if (_tierIcon) IconManager::GetCarTierIconAsync(ToText(tier), IconInto(_tierIcon));
}

void UIRewardItemTier::Describe(FieldTable& table) { table.Field("tierIcon", &UIRewardItemTier::_tierIcon); }

}  // namespace zr
