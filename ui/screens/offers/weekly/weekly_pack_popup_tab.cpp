/*
 * Paints the weekly pack's tab in the offer popup. RepaintReward works on its own copy of the
 * rewards: the car, if there is one, is shown in its slot and taken out, and what remains becomes
 * a list of placeholders with icons and descriptions. The list is rebuilt from scratch at each
 * repaint.
 */
#include "ui/screens/offers/weekly/weekly_pack_popup_tab.h"

#include "foundation/text/enum_parsing.h"
#include "foundation/text/reward_strings.h"
#include "meta/offers/offer.h"
#include "platform/core/log.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<OfferWeeklyPackPopupTab>;

// The try block spans the whole function, so an exception from the base class is logged here as
// well. Whatever was painted before it stays as it is.
void OfferWeeklyPackPopupTab::RepaintReward(const Offer& offer) try {
  OfferPopupTab::RepaintReward(offer);
  ItemList rewards = offer.Rewards();
  const bool isCarState = HasWeeklyPackCar(rewards);

  SetRewardListHeight(isCarState);
  SetTextSafe(_title, Localize(isCarState ? _carStateTitle : _supplyStateTitle));
  SetActiveSafe(_carStateCarItem, isCarState);
  // Has to run before the list is painted, because it removes the car from the rewards that the
  // list then goes through.
  if (isCarState) RepaintCarState(rewards);
  RepaintSupplyState(rewards);
} catch (const std::exception& error) {
  LogError("{0}", error.what());
}

void OfferWeeklyPackPopupTab::SetRewardListHeight(bool isCarState) {
  // Without an AnchoredRect on the holder the height simply stays as it was.
  if (const Ref<AnchoredRect> list = _resourcesStateHolder->Get<AnchoredRect>())
    list->SetSize(Axis::Vertical, float(isCarState ? _heightCarState : _heightSupplyState));
}

void OfferWeeklyPackPopupTab::RepaintCarState(ItemList& rewards) {
  const auto found = TryFindEnumValue<schema::CarBaseId>(rewards);
  if (!found) return LogError("Car not found");
  _carStateCarItem->Set(found->first);
  // The second value found is the car's index in the list, so only that one entry goes.
  rewards.erase(rewards.begin() + found->second);
}

void OfferWeeklyPackPopupTab::RepaintSupplyState(const ItemList& rewards) {
  _icons.Clear();
  for (const std::string& item : rewards) {
    if (!WeeklyRewardIcons::CanShow(item)) continue;
    OfferRewardPlaceholder& holder = *Copy(_rewardPlaceholder, _supplyRewardsGrid);
    // The placeholder is a copy too, so it is adopted like its icon. Otherwise Clear would remove
    // the icon and leave an empty place in the grid.
    _icons.Adopt(holder.Object());
    // The labels are left alone here, since this tab writes count and name together into the
    // description.
    _icons.Add(item, holder, false);
    if (const std::optional<RewardItem> read = TryToParseIdCountString(item))
      SetItemDescription(read->id, holder, read->count);
  }
}

void OfferWeeklyPackPopupTab::SetItemDescription(const std::string& id, OfferRewardPlaceholder& holder,
                                                 int count) {
  // The name is asked for as if for one piece, because the real count is written separately.
  // Without a name the label keeps its text.
  if (const std::string name = WeeklyRewardIcons::NameOf(id, 1); !name.empty())
    holder.descLabel->SetText(count, name);
}

void OfferWeeklyPackPopupTab::Describe(FieldTable& table) {
  using Self = OfferWeeklyPackPopupTab;
  OfferPopupTab::Describe(table);
  table.Field("title", &Self::_title).Field("carStateHolder", &Self::_carStateHolder, "none");
  table.Field("resourcesStateHolder", &Self::_resourcesStateHolder).Field("icons", &Self::_icons);
  table.Field("carStateTitle", &Self::_carStateTitle).Field("supplyStateTitle", &Self::_supplyStateTitle);
  table.Field("heightCarState", &Self::_heightCarState).Field("heightSupplyState", &Self::_heightSupplyState);
  table.Field("carStateCarItem", &Self::_carStateCarItem)
      .Field("supplyRewardsGrid", &Self::_supplyRewardsGrid);
  table.Field("rewardPlaceholder", &Self::_rewardPlaceholder);
}

}  // namespace zr
