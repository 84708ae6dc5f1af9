/*
 * Fills the tabs that list what an offer contains, from its reward list. Repaint writes the title
 * and then the rewards, and the special tabs vary that second step: the campaign bonus has its own
 * way to fill the currency labels, while the car and new-tier tabs run the plain reward step and
 * then add their own controls. A tab can be painted for one offer after another, so a control has
 * to be reset or hidden when the next offer lacks its item.
 */
#include "ui/screens/offers/info/offer_popup_tabs.h"

#include "meta/offers/offer.h"
#include "meta/rewards/drop_items_info.h"
#include "ui/screens/offers/packs/offer_pack.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/car_badges.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<OfferPopupTab>;
template struct Registered<OfferBonusCampaignPopupTab>;
template struct Registered<OfferCarPopupTab>;
template struct Registered<OfferNewTierCarPopupTab>;

// --- the plain tab ---

void OfferPopupTab::Repaint(const Offer* offer) {
  // Null leaves the tab as it was last painted.
  if (!offer) return;
  RepaintTitle(*offer);
  RepaintReward(*offer);
}

void OfferPopupTab::RepaintTitle(const Offer& offer) { FormatSafe(_titleLabel, Localize(offer.Name())); }

void OfferPopupTab::RepaintReward(const Offer& offer) {
  RepaintDropReward(offer);
  RepaintUpgradePartReward(offer);
  RepaintSubscriptionReward(offer);
}

void OfferPopupTab::SetLabel(Ref<FormatLabel> label, int value) {
  // Goes through the offer packs' own helper, so a count is treated here just as it is on a pack.
  OfferPack::DropLabels::SetValue(label, value);
}

void OfferPopupTab::RepaintDropRewardLabels(const DropLabelCollection& labels, const Offer& offer) {
  // The labels go in by position, so their order here has to follow that of DropLabels; a swap
  // would put one currency's amount on another's label.
  const OfferPack::DropLabels lists{{labels.tickesLabel},       {labels.glintGoldLabel},
                                    {labels.vaziruruLabel},     {labels.steelTokensLabel},
                                    {labels.tarnelTokensLabel}, {labels.uvpLabel}};
  lists.Repaint(offer.Rewards());
}

// Also for an offer without parts, or the labels would go on showing those of the offer before.
void OfferPopupTab::RepaintUpgradePartReward(const Offer& offer) {
  const auto counts = DropItemsInfo::GetResourcesDrop(offer.Rewards());
  SetLabel(_blueprintsLabel, counts[UpgradePartType::TierBlueprint]);
  SetLabel(_toolsLabel, counts[UpgradePartType::Tool]);
}

void OfferPopupTab::RepaintSubscriptionReward(const Offer& offer) {
  SetLabel(_subscriptionLabel, offer.SubscriptionDays());
}

void OfferPopupTab::DropLabelCollection::Describe(FieldTable& table) {
  using Self = DropLabelCollection;
  table.Field("tickesLabel", &Self::tickesLabel, "none")
      .Field("glintGoldLabel", &Self::glintGoldLabel, "none");
  table.Field("vaziruruLabel", &Self::vaziruruLabel, "none")
      .Field("steelTokensLabel", &Self::steelTokensLabel, "none");
  table.Field("tarnelTokensLabel", &Self::tarnelTokensLabel, "none")
      .Field("uvpLabel", &Self::uvpLabel, "none");
}

void OfferPopupTab::Describe(FieldTable& table) {
  using Self = OfferPopupTab;
  // OfferInfoScreen compares this type with the offer's to choose the tab.
  table.Field("type", &Self::_type).Field("titleLabel", &Self::_titleLabel, "none");
  table.Field("dropLabels", &Self::_dropLabels, "none")
      .Field("subscriptionLabel", &Self::_subscriptionLabel, "none");
  table.Field("blueprintsLabel", &Self::_blueprintsLabel, "none")
      .Field("toolsLabel", &Self::_toolsLabel, "none");
}

// --- the campaign bonus ---

void OfferBonusCampaignPopupTab::RepaintDropRewardLabels(const DropLabelCollection& labels,
                                                         const Offer& offer) {
  // The sums treat Rewards() as already holding the bonus coins received so far. With 1000 in the
  // rewards, 300 received and 500 remaining, the first text gets 1000, 700 and 300, the second
  // 500, 800 and 300, and the third 1500.
  const auto coinsIn = [](const ItemList& items) { return DropItemsInfo::GetCurrencyDrop(items).vaziruru; };
  const int instant = coinsIn(offer.Rewards());
  const int received = coinsIn(offer.Status().bonusRewardsReceived);
  const int remaining = coinsIn(offer.GetRemainBonusRewards());
  // Each text is localized and formatted by itself; the three results are then the arguments of
  // the label's own format.
  FormatSafe(labels.vaziruruLabel,
             Format(Localize(_instantRewardsText), instant, instant - received, received),
             Format(Localize(_bonusRewardsRemainingText), remaining, received + remaining, received),
             Format(Localize(_allRewardsText), instant + remaining));
}

void OfferBonusCampaignPopupTab::Describe(FieldTable& table) {
  using Self = OfferBonusCampaignPopupTab;
  // The base's fields are described too, or this tab would lose its type, title and labels.
  OfferPopupTab::Describe(table);
  table.Field("instantRewardsText", &Self::_instantRewardsText)
      .Field("allRewardsText", &Self::_allRewardsText);
  table.Field("bonusRewardsRemainingText", &Self::_bonusRewardsRemainingText);
}

// --- a car ---

OfferCarPopupTab::CarsData OfferCarPopupTab::GetCarsData(const Offer& offer) {
  CarsData cars;
  for (const DropItem& item : DropItemsInfo::SplitByDropType(offer.Rewards(), {DropType::Car})) {
    // An id that doesn't parse is skipped. A base skin stands for the car itself and brings the
    // level; another valid id counts as a skin. If several of one kind occur, the last one wins.
    const auto id = TryParseIgnoreCase<schema::CarBaseId>(item.id);
    if (id && CarInfo::IsBaseSkin(*id)) {
      cars.baseCar = id;
      cars.baseCarLevel = item.level;
    } else if (id) {
      cars.skin = id;
    }
  }
  return cars;
}

void OfferCarPopupTab::RepaintReward(const Offer& offer) {
  OfferPopupTab::RepaintReward(offer);
  const CarsData cars = GetCarsData(offer);

  if (_carNameLabel && cars.baseCar) {
    // The level comes from the reward itself, but title and tier come from the car's data, which
    // the lookup may not find.
    SetTextSafe(_carLevelLabel, std::to_string(cars.baseCarLevel));
    if (const CarInfo::DataPtr car = CarInfo::GetDataById(*cars.baseCar)) {
      _carNameLabel->SetText(car->title, cars.baseCarLevel);
      if (_carTierLabel) _carTierLabel->Set(car->tier);
    }
  }
  // Stands outside the block above so that the name is also hidden, for instance when an offer has
  // a skin but no car.
  SetActiveSafe(_carNameLabel, cars.baseCar.has_value());

  // The lookup runs only when there is a skin, because an empty optional must not be dereferenced.
  if (const CarInfo::DataPtr skin = cars.skin ? CarInfo::GetDataById(*cars.skin) : nullptr)
    FormatSafe(_skinNameLabel, skin->title);
  SetActiveSafe(_skinNameLabel, cars.skin.has_value());
  SetActiveSafe(_skinIcon, cars.skin.has_value());
  if (_skinIcon && cars.skin) _skinIcon->Repaint(*cars.skin);
}

void OfferCarPopupTab::Describe(FieldTable& table) {
  using Self = OfferCarPopupTab;
  OfferPopupTab::Describe(table);
  table.Field("carNameLabel", &Self::_carNameLabel, "none")
      .Field("carLevelLabel", &Self::_carLevelLabel, "none");
  table.Field("carTierLabel", &Self::_carTierLabel, "none")
      .Field("skinNameLabel", &Self::_skinNameLabel, "none");
  table.Field("skinIcon", &Self::_skinIcon, "none");
}

// --- a new tier ---

void OfferNewTierCarPopupTab::RepaintReward(const Offer& offer) {
  OfferPopupTab::RepaintReward(offer);
  // One list serves both calls below; the part type passed to each picks the entries for its
  // icons.
  const std::vector<UpgradePartDrop> parts = DropItemsInfo::GetResourcesDropList(offer.Rewards());
  FillResourceIcons(_materialIcons, parts, UpgradePartType::ClassMaterial);
  // This icon is optional, so the one-element list is built only when it exists.
  if (_blueprintsIcon) FillResourceIcons({_blueprintsIcon}, parts, UpgradePartType::TierBlueprint);
}

void OfferNewTierCarPopupTab::Describe(FieldTable& table) {
  OfferPopupTab::Describe(table);
  table.Field("materialIcons", &OfferNewTierCarPopupTab::_materialIcons, "none");
  table.Field("blueprintsIcon", &OfferNewTierCarPopupTab::_blueprintsIcon, "none");
}

}  // namespace zr
