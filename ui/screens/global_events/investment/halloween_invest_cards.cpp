/*
 * Shows the seasonal investment's daily cards and its two chain targets, and sends their claims. A
 * day view looks up what was bought on its day and passes it to a big and a small card. Both kinds
 * of claim go to the seasonal controller with the same follow-up: open the rewards screen, then on
 * collecting apply the profile and check again. That check lets the tab repaint, so the views
 * don't refresh themselves after a claim.
 */
#include "ui/screens/global_events/investment/halloween_invest_cards.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/investment/halloween_invest_controller.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "meta/rewards/rewards_manager.h"
#include "server/profile/late_server_half.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/card_holders.h"

namespace zr {

template struct Registered<HalloweenInvestCardView>;
template struct Registered<HalloweenInvestDayView>;
template struct Registered<HalloweenInvestTaskView>;

namespace {

IHalloweenInvestController& SeasonalInvestment() { return GlobalEventManager::Halloween().Invest(); }

// What follows a claim: the rewards are shown, and only then does the profile change.
IHalloweenInvestController::OnRewarded ShowThenApply(ItemList rewards) {
  // The rewards are captured by copy, since the reply comes after this function has returned.
  return [rewards](std::shared_ptr<schema::ServerProfile> profile) {
    const auto onCollect = [applyProfile = SetServerHalfLater(std::move(profile))] {
      applyProfile();
      // Runs after the profile is applied, so the check starts from the state with the claim in
      // it.
      SeasonalInvestment().Check();
    };
    RewardsScreen::Open(
        {.rewards = rewards, .rewardType = RewardsScreen::RewardType::Events, .onCollect = onCollect});
  };
}

}  // namespace

void HalloweenInvestCardView::Repaint(std::string day, schema::THalloweenDailyTaskType type, ItemList rewards,
                                      const std::shared_ptr<schema::THalloweenDailyTaskState>& state,
                                      int bought, int required, bool isToday) {
  // Collect uses this pointer and the values stored below, so a card must be repainted before its
  // button can work.
  _controller = &SeasonalInvestment();
  _day = std::move(day);
  _taskType = type;
  _rewards = std::move(rewards);
  // A missing state counts as not rewarded, and the null test must come first.
  ShowProgress(bought, required, state && state->rewarded);
  // The amount plays no part here: a full progress bar shows no button until the state says
  // completed.
  SetActiveSafe(_btnCollect, state && state->completed && !state->rewarded);
  // The way to buy more is offered just where it still helps: today with 200 of 500 bought, but
  // not at 500 and not on another day.
  _plusHolder->SetActive(isToday && bought < required);

  SetActiveSafe(_objectsCache, false);
  // Holders are made anew at each repaint, so the old ones must go or the rewards would pile up in
  // the holder.
  DestroyAndClear(_objectsCache);
  for (const DropItem& item : DropItemsInfo::SplitByDropType(_rewards, {})) {
    const bool isCurrency = item.type == DropType::Currency;
    const Ref<RewardCardHolder> card = _objectsCache.emplace_back(
        Copy(isCurrency ? _currencyRewardProto : _lootobxRewardProto, _rewardsHolder));
    SetActiveSafe(card, true);
    if (isCurrency) card->currency->Set(item.id, item.count);
    if (item.type == DropType::Lootbox) card->lootbox->Set(item.id);
  }
}

void HalloweenInvestCardView::Collect() {
  // Daily rewards need no car model, unlike the chain rewards, which are converted for one.
  _controller->RewardUpTask(_day, _taskType, schema::CarModel::None, ShowThenApply(_rewards));
}

void HalloweenInvestCardView::OnEnabled() {
  UIHelper::SetAction(_btnCollect, this, [this] { Collect(); });
  UIHelper::SetAction(_btnAdd, this, [] { ShopScreenWithTabs::Open(ShopScreens::CenteredOn::Gold); });
}

void HalloweenInvestCardView::OnDisabled() {
  // Either button may already be gone during teardown.
  for (const Ref<Button>& button : {_btnCollect, _btnAdd})
    if (button) button->onClick.RemoveAll();
}

void HalloweenInvestCardView::Describe(FieldTable& table) {
  using T = HalloweenInvestCardView;
  InvestCardView::Describe(table);
  table.Field("btnCollect", &T::_btnCollect)
      .Field("btnAdd", &T::_btnAdd)
      .Field("plusHolder", &T::_plusHolder);
  table.Field("currencyRewardProto", &T::_currencyRewardProto)
      .Field("lootobxRewardProto", &T::_lootobxRewardProto);
}

void HalloweenInvestDayView::Repaint(int day, bool isToday,
                                     std::shared_ptr<schema::THalloweenTaskReward> row) {
  ShowDay(day, isToday);
  // The row is kept because the tab passes it once, when it builds the card, and leaves it out of
  // later repaints.
  if (row) _taskReward = std::move(row);
  // With no row given now or before, only the day's heading is updated.
  if (!_taskReward) return;

  const IHalloweenInvestController& controller = SeasonalInvestment();
  const auto investment = controller.GetVaziruruInvestment(day);
  const auto repaint = [&](HalloweenInvestCardView& card, schema::THalloweenDailyTaskType type,
                           const ItemList& rewards) {
    // A day with no investment on record is painted with no state and 0 bought, so its cards show
    // no collect button.
    card.Repaint(controller.GetDayByNum(day), type, rewards, investment ? investment->tasks[type] : nullptr,
                 investment ? *investment->vaziruruBought : 0, controller.GetVaziruruRequired(type), isToday);
  };
  repaint(*_cardBig, schema::THalloweenDailyTaskType::big, _taskReward->big);
  repaint(*_cardSmall, schema::THalloweenDailyTaskType::small, _taskReward->small);
}

void HalloweenInvestDayView::Describe(FieldTable& table) {
  InvestDayView::Describe(table);
  table.Field("cardBig", &HalloweenInvestDayView::_cardBig)
      .Field("cardSmall", &HalloweenInvestDayView::_cardSmall);
}

ItemList HalloweenInvestTaskView::ConvertRevards(const ItemList& rewards, schema::CarModel model) {
  return RewardsManager::ConvertRevardsWithUVP(rewards, model);
}

void HalloweenInvestTaskView::Repaint(schema::THalloweenDailyTaskType type) {
  IHalloweenInvestController::Chain rows = SeasonalInvestment().GetInvestmentTask(type);
  // Puts the lower target on the left whatever order the rows come in: counts of 1500 and 500 are
  // shown as 500, then 1500. The sort works on a local copy.
  std::ranges::stable_sort(rows, {}, [](const auto& row) { return *row->count; });
  const int reached = SeasonalInvestment().GetDepositCurrentCount(type);
  const auto show = [&](const std::shared_ptr<schema::THalloweenInvestmentTask>& row, Label& label,
                        Ref<SceneObject> holder) {
    // An absent target leaves its place as Clear left it.
    if (!row) return;
    ShowTarget(label, holder,
               {At(*row->rewards, 0), reached, row->count, SeasonalInvestment().IsTaskRewarded(row->id)},
               [row](schema::CarModel model) {
                 // The row is captured as a shared pointer, so it stays alive until the player
                 // claims, even if the configuration is replaced meanwhile. The conversion waits
                 // for the model picked then.
                 SeasonalInvestment().RewardDownTask(row->id, model,
                                                     ShowThenApply(ConvertRevards(row->rewards, model)));
               });
  };
  // Both places are emptied first, because a missing row would otherwise leave the earlier target
  // on display.
  Clear();
  // Just the two lowest targets have a place, and further rows are not shown.
  show(At(rows, 0), *_firstTaskCount, _rewardsHolderLeft);
  show(At(rows, 1), *_secondTaskCount, _rewardsHolderRight);
}

void HalloweenInvestTaskView::Describe(FieldTable& table) {
  using T = HalloweenInvestTaskView;
  InvestTaskView::Describe(table);
  table.Field("firstTaskCount", &T::_firstTaskCount).Field("secondTaskCount", &T::_secondTaskCount);
  table.Field("rewardsHolderLeft", &T::_rewardsHolderLeft)
      .Field("rewardsHolderRight", &T::_rewardsHolderRight);
}

}  // namespace zr
