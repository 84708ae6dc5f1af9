/*
 * Paints a collection card: the car with its tier, the series, and the background of the rarity.
 * RepaintReward finds the card by its item id and converts it into the form that Repaint takes.
 * Texts and colours are set at once, while icons are requested asynchronously and arrive through
 * the callbacks from IconInto.
 */
#include "ui/widgets/reward_views/collection_card.h"

#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/rewards/item_handlers.h"
#include "schema/types/collections.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_data/car_tiers.h"

namespace zr {

template struct Registered<UICollectionCard>;

void UICollectionCard::RepaintReward(const std::string& itemId, int) {
  if (auto record = CollectionItemsHandler::GetCard(itemId))
    Repaint(CardCollectionManager::InitNewCard(std::move(record)));
}

void UICollectionCard::Repaint(const Card& card) {
  SetBackground(int(*card.baseCard->rarity));
  SetTextSafe(_carNameLabel, GetCarTitle(card.baseCard->carId));
  SetTextSafe(_carTierLabel, TierText(card.tier));
  SetColorSafe(_carTierBkg, TierColor(card.tier).value_or(Color{}));
  IconManager::GetCarIconAsync(ToText(*card.baseCard->carId), IconInto(_carIcon));
  SetTextSafe(_carSeriesName, Localize(card.seriesName));
  // Made before the test, so IconInto runs for a card without a series too; only the loading is
  // left out.
  const auto showSeries = IconInto(_carSeriesIcon);
  if (!card.seriesName.empty()) IconManager::GetCollectionIconAsync(card.seriesIconId, showSeries);
}

void UICollectionCard::SetBackground(int rarity) {
  // Clamps to the known rarities: with 4 colours, 7 becomes 3 and -1 becomes 0. An empty colour
  // list gives 0. The limit is the number of colours, so there should be a background for each, or
  // a high rarity would show none.
  const int shown =
      std::max(0, std::min(rarity, int(GameplaySettings::ColorSettings().cardRarityColors.size()) - 1));
  for (int i = 0; i < int(_rarityBackgrounds.size()); ++i)
    SetActiveSafe(_rarityBackgrounds[size_t(i)], i == shown);
}

std::string UICollectionCard::GetCarTitle(schema::CarBaseId baseId) {
  const CarInfo::DataPtr car = CarInfo::GetDataById(baseId);
  return car ? car->title : "";
}

void UICollectionCard::Describe(FieldTable& table) {
  table.Field("rarityBackgrounds", &UICollectionCard::_rarityBackgrounds);
  table.Field("carIcon", &UICollectionCard::_carIcon);
  table.Field("carNameLabel", &UICollectionCard::_carNameLabel);
  table.Field("carTierLabel", &UICollectionCard::_carTierLabel);
  table.Field("carTierBkg", &UICollectionCard::_carTierBkg);
  table.Field("carSeriesName", &UICollectionCard::_carSeriesName);
  table.Field("carSeriesIcon", &UICollectionCard::_carSeriesIcon, "none");
}

}  // namespace zr
