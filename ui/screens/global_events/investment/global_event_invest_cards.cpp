/*
 * Paints the daily cards and chain targets of a global event's investment from values that the tab
 * passes in. A day view hands the same bought amount to its small and its big card, and each card
 * compares it with its own target. Claims go back through callbacks, so nothing here talks to the
 * controller. Reward icons come from pools, which OnCreated sets up before a repaint can draw on
 * them.
 */
#include "ui/screens/global_events/investment/global_event_invest_cards.h"

#include "meta/rewards/drop_items_info.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/card_holders.h"

namespace zr {

template struct Registered<GlobalEventInvestCardView>;
template struct Registered<GlobalEventInvestDayView>;
template struct Registered<GlobalEventInvestTaskView>;

void GlobalEventInvestCardView::Repaint(int bought, const Target& target) {
  _onCollect = target.onCollect;
  ShowProgress(bought, target.required, target.isTaken);
  SetActiveSafe(_collectBtn, !target.isTaken);
  // A target that is not yet taken keeps its button visible but dead until it is reached: with 500
  // required, 499 leaves it disabled and 500 enables it.
  _collectBtn->interactable = bought >= target.required;

  // Icons of the previous target go back first, or the new ones would be added beside them.
  ReleaseIcons();
  // Drops other than lootboxes and currencies get no icon on this card.
  for (const DropItem& item : DropItemsInfo::SplitByDropType(target.rewards, {})) {
    if (item.type == DropType::Lootbox)
      _lootboxRewardsPool.GetItem(_lootboxRewardProto, _rewardsHolder)->IconLootbox()->Set(item.id);
    else if (item.type == DropType::Currency)
      _currencyRewardsPool.GetItem(_currencyRewardProto, _rewardsHolder)
          ->IconCurrency()
          ->Set(item.id, item.count);
  }
}

void GlobalEventInvestCardView::ReleaseIcons() {
  _currencyRewardsPool.ReleaseAll();
  _lootboxRewardsPool.ReleaseAll();
}

void GlobalEventInvestCardView::OnCreated() {
  _currencyRewardsPool.Init(_currencyRewardProto, _rewardsHolder);
  _lootboxRewardsPool.Init(_lootboxRewardProto, _rewardsHolder);
}

void GlobalEventInvestCardView::OnEnabled() {
  // The callback is read at the click, so a repaint can swap the target without binding the button
  // again.
  UIHelper::SetAction(_collectBtn, this, [this] { _onCollect(); });
}

void GlobalEventInvestCardView::OnDisabled() {
  // The button may already be gone when the card is torn down.
  if (_collectBtn) _collectBtn->onClick.RemoveAll();
  ReleaseIcons();
}

void GlobalEventInvestCardView::Describe(FieldTable& table) {
  using T = GlobalEventInvestCardView;
  InvestCardView::Describe(table);
  table.Field("collectBtn", &T::_collectBtn).Field("currencyRewardProto", &T::_currencyRewardProto);
  table.Field("lootboxRewardProto", &T::_lootboxRewardProto);
}

void GlobalEventInvestDayView::Repaint(int day, bool isToday, int bought, const Target& small,
                                       const Target& big) {
  ShowDay(day, isToday);
  // With 300 bought, a small target of 200 can be claimed while a big one of 500 still waits.
  _cardSmall->Repaint(bought, small);
  _cardBig->Repaint(bought, big);
}

void GlobalEventInvestDayView::Describe(FieldTable& table) {
  InvestDayView::Describe(table);
  table.Field("cardBig", &GlobalEventInvestDayView::_cardBig)
      .Field("cardSmall", &GlobalEventInvestDayView::_cardSmall);
}

void GlobalEventInvestTaskView::SetReward(size_t index, const std::string& reward, int reached, int required,
                                          bool isTaken, OnCollect onCollect) {
  // An index beyond the places set up in _rewardsData throws std::out_of_range, so the caller must
  // limit its rows.
  const TaskRewardData& place = _rewardsData.at(index);
  ShowTarget(*place.countLabel, place.rewardHolder, {reward, reached, required, isTaken},
             std::move(onCollect));
}

void GlobalEventInvestTaskView::TaskRewardData::Describe(FieldTable& table) {
  table.Field("countLabel", &TaskRewardData::countLabel).Field("rewardHolder", &TaskRewardData::rewardHolder);
}

void GlobalEventInvestTaskView::Describe(FieldTable& table) {
  InvestTaskView::Describe(table);
  table.Field("rewardsData", &GlobalEventInvestTaskView::_rewardsData);
}

}  // namespace zr
