/*
 * Declares the one object through which the meta-game asks for sprites and for marked-up text. The
 * overrides are private, so callers reach them through ItemIcons and TextTags, and Offer is the
 * one call open on the class itself.
 */
#pragma once

#include "meta/upward/item_icons.h"
#include "meta/upward/text_tags.h"

namespace zr {

// Lends the interface's icons and rich-text tags to the meta-game, for as long as it lives.
class MetaGameArt : public Living, public ItemIcons, public TextTags {
 public:
  void Offer();

 private:
  // Every icon getter takes its id as a view, so an id that is needed after the call has to be
  // copied.
  std::shared_ptr<Sprite> GetShopIcon(std::string_view id) override;
  std::shared_ptr<Sprite> GetCarIcon(std::string_view id) override;
  std::shared_ptr<Sprite> GetCarClassIcon(std::string_view id) override;
  std::shared_ptr<Sprite> GetCashPackIcon(std::string_view id) override;
  std::shared_ptr<Sprite> GetLootboxIcon(std::string_view id) override;
  std::shared_ptr<Sprite> GetEventIcon(std::string_view id) override;
  // The two async getters return nothing and hand their sprite to onSprite instead.
  void GetEventIconAsync(std::string_view id, OnSprite onSprite) override;
  void GetCarTierIconAsync(std::string_view id, OnSprite onSprite) override;
  std::shared_ptr<Sprite> GetSeasonSlider(std::string_view id) override;
  std::shared_ptr<Sprite> GetSpecialTierIcon(std::string_view id, bool mini) override;

  // The text methods are const and return new strings.
  std::string GetSpriteTag(std::string_view name) const override;
  std::string GetCurrencySpriteTag(std::string_view currencyId) const override;
  std::string GetResourceSpriteTag(std::string_view resourceId) const override;
  std::string GetWhiteString(std::string_view text, bool useOswaldBold) const override;
  std::string GetLightBlueString(std::string_view text) const override;
  std::string GetGESpriteTag(std::string_view eventCurrencyId) const override;
  std::string GetPriceString(std::string_view text, bool isAffordable) const override;
};

}  // namespace zr
