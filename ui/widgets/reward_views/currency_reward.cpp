/*
 * Shows a currency either as a fixed amount, by RepaintReward, or as the range that a box may
 * give, by RepaintLootboxTemplate. Both write the value through SetCountText, as does each step of
 * AnimateCounter, so colouring happens in one place. The static helpers tell whether an item can
 * be drawn here and what it is called.
 */
#include "ui/widgets/reward_views/currency_reward.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/text/text.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/rewards/item_handlers.h"
#include "server/items/item_registry.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/popups/tooltips.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<UICurrencyReward>;

std::string MinMaxText(int min, int max) {
  return min == max ? std::to_string(min) : Format("{0}-{1}", min, max);
}

void UICurrencyReward::RepaintReward(const std::string& itemId, int count, bool adBonus) {
  IconManager::GetCurrencyIconAsync(itemId, count, IconInto(_icon));
  SetCountText(count);
  // The plain number, whereas the main value goes through AmountText.
  SetTextSafe(_adValueText, std::to_string(count));
  SetTextSafe(_nameText, LocalizedCurrencyName(itemId));
  // An id that CurrencyItemsHandler doesn't know gets the shared background, even if CanDraw
  // accepts it as a currency of an event. Nothing is loaded for a view without a background.
  if (_bkg)
    IconManager::GetRewardBackAsync(
        CurrencyItemsHandler::IsCurrency(itemId) ? ToLower(itemId) : _resourceIconId, IconInto(_bkg));
  SetActiveSafe(_adTooltipButton, adBonus);
  SetTooltipSafe(_resourceTooltip, itemId, count);
}

void UICurrencyReward::RepaintLootboxTemplate(const std::string& itemId, int min, int max) {
  // The icon is chosen for the middle of the range, rounded down: 5 to 8 gives 6. The name,
  // background, ad parts and tooltip are not touched and keep what they showed.
  IconManager::GetCurrencyIconAsync(itemId, (min + max) / 2, IconInto(_icon));
  SetCountText(MinMaxText(min, max));
}

void UICurrencyReward::SetCountText(int count, const std::string& hexColor) {
  SetCountText(AmountText(count), hexColor);
}

void UICurrencyReward::SetCountText(const std::string& text, const std::string& hexColor) {
  SetTextSafe(_valueText, ColoredIf(text, hexColor));
}

void UICurrencyReward::AnimateCounter(int from, int to, const std::string& hexColor) {
  // The colour is captured by value, so a step doesn't depend on the caller's string still being
  // there.
  AnimateCountLabel(_valueText, from, to, [this, hexColor](int count) { SetCountText(count, hexColor); });
}

std::string UICurrencyReward::LocalizedCurrencyName(std::string_view item) {
  using Currency = CurrencySettings::Item;
  // The settings are asked first, with the bare item id in lower case; the fallback gets the item
  // as it was passed in.
  const Currency* listed = FindEntry(GameplaySettings::CurrencySettings().list, &Currency::name,
                                     ToLower(ItemRegistry::GetItemId(item)));
  return listed ? Localize(listed->localizedName) : CurrencyItemsHandler::LocalizeCurrency(item);
}

bool UICurrencyReward::CanDraw(std::string_view itemId) {
  return CurrencyItemsHandler::IsCurrency(itemId) || GlobalEvents::IsCurrency(itemId);
}

bool UICurrencyReward::SameType(std::string_view currency, schema::TCashType type) {
  // Both sides are lowered, so case makes no difference.
  return ToLower(currency) == ToLower(ToText(type));
}

void UICurrencyReward::Describe(FieldTable& table) {
  table.Field("valueText", &UICurrencyReward::_valueText);
  table.Field("nameText", &UICurrencyReward::_nameText, "none");
  table.Field("icon", &UICurrencyReward::_icon);
  table.Field("bkg", &UICurrencyReward::_bkg, "none");
  table.Field("adTooltipButton", &UICurrencyReward::_adTooltipButton, "none");
  table.Field("adValueText", &UICurrencyReward::_adValueText, "none");
  table.Field("resourceIconId", &UICurrencyReward::_resourceIconId);
  table.Field("resourceTooltip", &UICurrencyReward::_resourceTooltip, "none");
}

}  // namespace zr
