/*
 * Passes requests for icons, sprite tags and coloured text on to IconManager, UIFontSprite and
 * UIColor. Offer presents this one object as both ItemIcons and TextTags, so that code which knows
 * only those two can reach the classes of the interface. IconManager owns it as a member and calls
 * Offer from its Init, for the instance in charge.
 */
#include "ui/framework/loading/meta_game_art.h"

#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"

namespace zr {

// Both offers pass a plain pointer to this object, which lives inside IconManager and goes when
// the manager goes.
void MetaGameArt::Offer() {
  Upward<ItemIcons>::Offer(this);
  Upward<TextTags>::Offer(this);
}

Icon MetaGameArt::GetShopIcon(std::string_view id) { return IconManager::GetShopIcon(id); }
Icon MetaGameArt::GetCarIcon(std::string_view id) { return IconManager::GetCarIcon(id); }
Icon MetaGameArt::GetCarClassIcon(std::string_view id) { return IconManager::GetCarClassIcon(id); }
Icon MetaGameArt::GetCashPackIcon(std::string_view id) { return IconManager::GetCashPackIcon(id); }
Icon MetaGameArt::GetLootboxIcon(std::string_view id) { return IconManager::GetLootboxIcon(id); }
// Despite its name, GetEventIconAsync called with an id alone picks the overload of IconFamily
// that answers at once.
Icon MetaGameArt::GetEventIcon(std::string_view id) { return IconManager::GetEventIconAsync(id); }
void MetaGameArt::GetEventIconAsync(std::string_view id, OnSprite onSprite) {
  // The braces build the OnIcon from this object and the function given.
  IconManager::GetEventIconAsync(id, {this, std::move(onSprite)});
}
void MetaGameArt::GetCarTierIconAsync(std::string_view id, OnSprite onSprite) {
  IconManager::GetCarTierIconAsync(id, {this, std::move(onSprite)});
}
Icon MetaGameArt::GetSeasonSlider(std::string_view id) { return IconManager::GetSeasonSlider(id); }
Icon MetaGameArt::GetSpecialTierIcon(std::string_view id, bool mini) {
  return IconManager::GetSpecialTierIcon(id, mini);
}

std::string MetaGameArt::GetSpriteTag(std::string_view name) const {
  return UIFontSprite::GetSpriteTag(name);
}

std::string MetaGameArt::GetCurrencySpriteTag(std::string_view currencyId) const {
  return UIFontSprite::GetCurrencySpriteTag(currencyId);
}

std::string MetaGameArt::GetResourceSpriteTag(std::string_view resourceId) const {
  return UIFontSprite::GetResourceSpriteTag(resourceId);
}

std::string MetaGameArt::GetWhiteString(std::string_view text, bool useOswaldBold) const {
  return UIColor::GetColoredString(text, UIColor::White, useOswaldBold);
}
std::string MetaGameArt::GetGESpriteTag(std::string_view eventCurrencyId) const {
  return UIFontSprite::GetGESpriteTag(eventCurrencyId);
}
// White for a price that can be paid, red for one that can't. GetColoredOswaldString takes the
// colour first, whereas GetColoredString takes the text first.
std::string MetaGameArt::GetPriceString(std::string_view text, bool isAffordable) const {
  return UIColor::GetColoredOswaldString(isAffordable ? UIColor::White : UIColor::Red, text);
}
std::string MetaGameArt::GetLightBlueString(std::string_view text) const {
  return UIColor::GetColoredString(text, UIColor::LightBlue);
}

}  // namespace zr
