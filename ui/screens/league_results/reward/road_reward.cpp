/*
 * Shows one reward of a milestone, with separate parts for the different kinds of reward. Repaint
 * hides these parts and then switches on the one that fits: the league icon, or the part that
 * RepaintReward picks from the type of the first award item. The done flag is worked out once in
 * Repaint and passed down to the award's part. Hiding first matters, because the methods for the
 * single kinds only switch parts on.
 */
#include "ui/screens/league_results/reward/road_reward.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/canvas/canvas.h"
#include "platform/core/log.h"
#include "schema/types/leagues.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/car_parts.h"
#include "ui/widgets/reward_cells/card_holders.h"
#include "ui/widgets/reward_cells/reward_cells.h"

namespace zr {

template struct Registered<LeaguesRewardScreenRoadReward>;

void LeaguesRewardScreenRoadReward::Hide() {
  _leagueHolder->SetActive(false);
  SetActiveSafe(std::vector<Ref<Component>>{_lootbox, _carSkin, _carParts, _classMaterial, _tierBlueprint,
                                            _tool, _currency},
                false);
}

void LeaguesRewardScreenRoadReward::Repaint(const Roadmap::Milestone& milestone, bool reached,
                                            bool playEffect) {
  Hide();
  // The flag is applied after the delay even when it is false, so an effect left on by an earlier
  // repaint goes off too.
  if (_effectHolder)
    CoroutineStarter::InvokeAfterDelay(this, _effectDelay,
                                       [this, playEffect] { _effectHolder->SetActive(playEffect); });
  // Being reached does not dim the reward by itself; it must be collected as well. Otherwise the
  // alpha goes back to 1, since the view may have been dimmed by an earlier repaint.
  const bool done = reached && Roadmap::IsMilestoneRewardCollected(milestone);
  Get<CanvasGroup>()->alpha = done ? _doneAlpha : 1;

  // A league takes precedence over award items, and of several items only the first is shown.
  if (milestone.leaguePrefab) {
    _leagueHolder->SetActive(true);
    IconManager::GetLeagueIconAsync(milestone.leaguePrefab->id, IconInto(_leagueIcon));
  } else if (milestone.milestonePrefab && !milestone.milestonePrefab->awardItemIds.empty()) {
    RepaintReward(milestone.milestonePrefab->awardItemIds->front(), done);
  } else {
    LogError("Milestone prefab or milestone prefab rewards is null");
  }
}

// Leaves the other parts alone, so a caller other than Repaint has to call Hide first. An item of
// a type not listed draws nothing.
void LeaguesRewardScreenRoadReward::RepaintReward(const std::string& item, bool done) {
  switch (DropItemsInfo::GetDropItemType(item)) {
    case DropType::Currency: return RepaintCurrency(item, done);
    case DropType::UpgradePart: return RepaintUpgradeParts(item, done);
    case DropType::Car:
    case DropType::CarsPack: return RepaintCar(item, done);
    case DropType::Lootbox: return RepaintLootbox(item, done);
    default: return;
  }
}

void LeaguesRewardScreenRoadReward::RepaintCurrency(const std::string& item, bool done) {
  // If no single currency can be extracted, the part stays hidden.
  const std::optional<CashAmount> cash = DropItemsInfo::GetOneCurrencyDrop(item).TryExtractSingleCurrency();
  if (!cash) return;
  SetActiveSafe(_currency, true);
  _currency->Set(ToText(cash->type), cash->amount, done);
}

void LeaguesRewardScreenRoadReward::RepaintUpgradeParts(const std::string& item, bool done) {
  const UpgradePartDrop part = RewardsManager::TryGetRewardUpgradePart(item);
  // Some kinds of material have a holder of their own. When ByMaterialKind yields none, the item
  // is shown as a car part, which takes the whole item id instead of the part's id and count.
  if (const Ref<UIResourcesHolder> holder =
          ByMaterialKind(part.type, _classMaterial, _tierBlueprint, _tool)) {
    SetActiveSafe(holder, true);
    holder->Set(part.id, part.count, done);
  } else {
    SetActiveSafe(_carParts, true);
    _carParts->Set(item, done);
  }
}

void LeaguesRewardScreenRoadReward::RepaintCar(const std::string& item, bool done) {
  SetActiveSafe(_carSkin, true);
  // The slot takes the car's base id instead of the award item, so the done mark is set on the
  // holder separately.
  _carSkin->SkinSlot()->Set(RewardsManager::GetRewardCarBaseId(item));
  _carSkin->MarkDone(done);
}

void LeaguesRewardScreenRoadReward::RepaintLootbox(const std::string& item, bool done) {
  SetActiveSafe(_lootbox, true);
  _lootbox->Set(item, done);
}

void LeaguesRewardScreenRoadReward::Describe(FieldTable& table) {
  table.Field("leagueHolder", &LeaguesRewardScreenRoadReward::_leagueHolder);
  table.Field("leagueIcon", &LeaguesRewardScreenRoadReward::_leagueIcon);
  table.Field("lootbox", &LeaguesRewardScreenRoadReward::_lootbox);
  table.Field("carSkin", &LeaguesRewardScreenRoadReward::_carSkin);
  table.Field("carParts", &LeaguesRewardScreenRoadReward::_carParts);
  table.Field("classMaterial", &LeaguesRewardScreenRoadReward::_classMaterial);
  table.Field("tierBlueprint", &LeaguesRewardScreenRoadReward::_tierBlueprint);
  table.Field("tool", &LeaguesRewardScreenRoadReward::_tool);
  table.Field("currency", &LeaguesRewardScreenRoadReward::_currency);
  table.Field("doneAlpha", &LeaguesRewardScreenRoadReward::_doneAlpha);
  table.Field("effectHolder", &LeaguesRewardScreenRoadReward::_effectHolder, "none");
  table.Field("effectDelay", &LeaguesRewardScreenRoadReward::_effectDelay);
}

}  // namespace zr
