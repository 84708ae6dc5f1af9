/*
 * Two small reward pictures for the league screen: a milestone of the trophy road and a box that
 * can be won. The milestone picture hides its holders and then shows the one that fits a league or
 * the kind of the first reward. The box picture remembers its id when painted, so that a tap can
 * open the details of that box.
 */
#include "ui/screens/leagues/home/league_reward_widgets.h"

#include "foundation/objects/object_extensions.h"
#include "meta/rewards/item_handlers.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/core/log.h"
#include "schema/types/leagues.h"
#include "schema/types/lootboxes.h"
#include "schema/types/progress.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/upward/lootbox_screens.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/car_parts.h"

namespace zr {

template struct Registered<LeaguesScreenRoadReward>;
template struct Registered<LeagueScreenRewardItem>;

void LeaguesScreenRoadReward::Hide() {
  SetActiveSafe(std::vector{_currencyHolder, _lootboxHolder, _carHolder, _carPartsHolder, _leagueHolder},
                false);
  // A separate call because these are icons and not plain scene objects, and one vector can't hold
  // both types.
  SetActiveSafe(std::vector{_classMaterial, _tierBlueprint, _tool}, false);
}

void LeaguesScreenRoadReward::Repaint(const Roadmap::Milestone& milestone, bool, bool) {
  // Everything is hidden first, so a picture that is used again doesn't keep parts of the
  // milestone before.
  Hide();
  // A league comes before rewards: a milestone that has both shows only the league.
  if (milestone.leaguePrefab) {
    SetActiveSafe(_leagueHolder, true);
    IconManager::GetLeagueIconAsync(*milestone.leaguePrefab->id, _leagueIcon);
    return;
  }
  if (!milestone.milestonePrefab || milestone.milestonePrefab->awardItemIds.empty())
    return LogError("Milestone prefab or milestone prefab rewards is null");

  const ItemList& items = milestone.milestonePrefab->awardItemIds;
  // The first item decides on the kind. With a currency and then a car, only the currency is
  // shown.
  switch (DropItemsInfo::GetDropItemType(items.front())) {
    case DropType::Currency: return RepaintCurrency(items.front());
    case DropType::UpgradePart: return RepaintUpgradeParts(items.front());
    // Boxes get the whole list and not just the first item, because the search for a box goes
    // through all the ids.
    case DropType::Lootbox: return RepaintLootbox(items);
    case DropType::Car:
    case DropType::CarsPack: SetActiveSafe(_carHolder, true); return _skinSlot->Set(items.front());
    // Other kinds leave the picture empty, as Hide has already switched everything off.
    default: return;
  }
}

void LeaguesScreenRoadReward::RepaintCurrency(const std::string& item) {
  SetActiveSafe(_currencyHolder, true);
  if (const std::optional<CashAmount> cash =
          DropItemsInfo::GetOneCurrencyDrop(item).TryExtractSingleCurrency())
    _currency->Set(ToText(cash->type), cash->amount);
}

void LeaguesScreenRoadReward::RepaintLootbox(const ItemList& items) {
  const auto boxes = RewardsManager::TryGetRewardLootboxes(items);
  // The holder appears only if a box was found. The list is also checked before its first entry is
  // read, because an empty one has none.
  SetActiveSafe(_lootboxHolder, !boxes.empty());
  if (!boxes.empty()) IconManager::GetLootboxIconAsync(*boxes.front()->iconId, _lootboxIcon);
}

void LeaguesScreenRoadReward::RepaintUpgradeParts(const std::string& rewardId) {
  // This method can be called without Repaint, so it clears the part holders itself. It leaves the
  // other holders as they are.
  SetActiveSafe(_carPartsHolder, false);
  SetActiveSafe(std::vector{_classMaterial, _tierBlueprint, _tool}, false);

  const UpgradePartDrop part = RewardsManager::TryGetRewardUpgradePart(rewardId);
  // The part's type picks one of three material icons. Without a match the id is read as a car
  // model, whatever its case, and shown as parts of that car; an id that is no model either leaves
  // all of these hidden.
  if (const Ref<UIResourcesIcon> icon = ByMaterialKind(part.type, _classMaterial, _tierBlueprint, _tool)) {
    icon->Repaint(part.id, part.count);
    SetActiveSafe(icon, true);
  } else if (const auto model = TryParseIgnoreCase<schema::CarModel>(part.id)) {
    _carParts->Set(*model, part.count);
    SetActiveSafe(_carPartsHolder, true);
  }
}

void LeaguesScreenRoadReward::Describe(FieldTable& table) {
  using Self = LeaguesScreenRoadReward;
  table.Field("currencyHolder", &Self::_currencyHolder).Field("currency", &Self::_currency);
  table.Field("lootboxHolder", &Self::_lootboxHolder).Field("lootboxIcon", &Self::_lootboxIcon);
  table.Field("carHolder", &Self::_carHolder).Field("skinSlot", &Self::_skinSlot);
  table.Field("carPartsHolder", &Self::_carPartsHolder).Field("carParts", &Self::_carParts);
  table.Field("leagueHolder", &Self::_leagueHolder).Field("leagueIcon", &Self::_leagueIcon);
  table.Field("classMaterial", &Self::_classMaterial).Field("tierBlueprint", &Self::_tierBlueprint);
  table.Field("tool", &Self::_tool);
}

void LeagueScreenRewardItem::Repaint(const std::string& lootboxId) {
  // Kept for OpenInfoPopup, which runs on a later tap and has no other way to know the box.
  // Repaint therefore has to come before the first tap.
  _lootboxId = lootboxId;
  // The league screen hides all its places before it fills them, so a place that is painted has to
  // switch itself on again.
  Object().SetActive(true);
  // A box without an icon keeps the picture that is there instead of getting an empty one.
  if (Icon icon = DropItemsInfo::GetHandler(lootboxId).GetIcon(lootboxId)) _icon->sprite = std::move(icon);
}

void LeagueScreenRewardItem::OpenInfoPopup() {
  Upward<LootboxScreens>::Get().OpenInfo(_lootboxId, false, false);
}

void LeagueScreenRewardItem::OnEnabled() {
  _button->onClick.Add(this, &LeagueScreenRewardItem::OpenInfoPopup);
}

void LeagueScreenRewardItem::OnDisabled() {
  // This removes each listener of the button, including those added by other code.
  if (_button) _button->onClick.RemoveAll();
}

void LeagueScreenRewardItem::Describe(FieldTable& table) {
  table.Field("icon", &LeagueScreenRewardItem::_icon).Field("button", &LeagueScreenRewardItem::_button);
}

}  // namespace zr
