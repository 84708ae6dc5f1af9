/*
 * Paints the reward cards of game events: what is won, and the goal or place that earns it. A
 * painting begins by hiding the reward widgets, then switches on those that suit the reward id,
 * and ends with the text. Progress comes from the event's active goal; a goal with nothing left to
 * win gets the finished icon and, outside the tutorial, a dimmed card. MarkAsNew and Dim adjust
 * the look afterwards, so they belong after the painting. A second, simpler card shows the parts
 * of one car.
 */
#include "ui/screens/events/common/event_reward_item.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/time/unbiased_time.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_event_goals.h"
#include "meta/events/game_events_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/core/log.h"
#include "schema/enumerations/cars.h"
#include "schema/rows.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/items/item_registry.h"
#include "server/rules/currencies.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/events/common/event_goals.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/reward_cells.h"
#include "ui/widgets/reward_views/upgrade_part_rewards.h"

namespace zr {

void EventRewardItem::Repaint(const std::string& rewardId, const GoalRecord* goal,
                              const ActiveGameEvent& event, int value, bool isPlace, bool isSpecific) {
  const bool unlocksEvent = DropItemsInfo::GetDropItemType(rewardId) == DropType::Event;
  HideRewards();
  // A Vaultbreak goal shows the coming soon panel when its reward is an event or is empty. This
  // has to follow HideRewards, which would switch that panel off again.
  if (goal && goal->type == schema::TRaceGoalType::Vaultbreak && (unlocksEvent || rewardId.empty()))
    return RepaintComingSoon();
  _background->SetActive(true);
  if (unlocksEvent)
    RepaintUnlockedEvent(rewardId, event);
  else
    RepaintReward(rewardId);

  // Without a goal there is no progress to read, so the text comes from the place or percentage
  // alone. This path leaves _finished and the alpha as they were; on a new card _finished is
  // false.
  if (!goal) {
    _goalLabel->text = RewardsManager::GetEventChampionshipGoalText(isPlace, isSpecific, value);
    return;
  }
  // Both outcomes write the alpha, so painting a card again can undo an earlier Dim.
  _finished = RepaintGoalText(*goal, event);
  if (_finished)
    Dim();
  else
    _canvasGroup->alpha = 1;
}

// Unlike Repaint, this can show a part and a currency from the same drop. The result of
// RepaintGoalText is dropped, so a complete goal neither dims the card nor changes _finished. The
// percentage counts just when there is no goal.
void EventRewardItem::RepaintTutorial(const std::string& rewardId, const GoalRecord* goal,
                                      const ActiveGameEvent& event, int percent, bool /*received*/) {
  HideRewards();
  if (const auto parts = RewardsManager::IsCarPartReward(rewardId)) {
    SetActiveSafe(_part, true);
    _part->RepaintReward(ToText(parts->model), parts->count);
  } else if (DropItemsInfo::GetDropItemType(rewardId) == DropType::UpgradePart) {
    RepaintUpgradePart(rewardId);
  }
  const Currencies cash = DropItemsInfo::GetCurrencyDrop({rewardId});
  if (cash.vaziruru > 0) ShowCurrency(schema::TCashType::Coin, cash.vaziruru);
  if (cash.glintgold > 0) ShowCurrency(schema::TCashType::Gear, cash.glintgold);
  if (goal)
    RepaintGoalText(*goal, event);
  else
    _goalLabel->text = Localize(_beInTheTopText) + LocalizeNumber(Format(" {0}%", percent));
}

void EventRewardItem::Dim() { _canvasGroup->alpha = 0.5f; }

// Call it after the painting, which writes the finished icon and the alpha of a goal card itself.
// It leaves _finished alone.
void EventRewardItem::MarkAsNew() {
  _finishedIcon->SetActive(true);
  _frame->SetActive(true);
  _canvasGroup->alpha = 1;
}

// The steps that follow just switch the chosen reward widgets on, so a widget missing from this
// list would stay visible from the previous painting. The background, the frame and the finished
// icon are not reset here.
void EventRewardItem::HideRewards() {
  SetActiveSafe(_currency, false);
  SetActiveSafe(_part, false);
  SetActiveSafe(std::vector{_classMaterial, _tierBlueprint, _tool}, false);
  SetActiveSafe(std::vector{_unlockEventPanel, _comingSoonPanel}, false);
}

void EventRewardItem::RepaintReward(const std::string& rewardId) {
  const DropType kind = DropItemsInfo::GetDropItemType(rewardId);
  if (kind == DropType::UpgradePart) return RepaintUpgradePart(rewardId);
  // Other kinds of drop leave the reward widgets hidden.
  if (kind != DropType::Currency && kind != DropType::CashPack) return;
  // The cell holds one type and one amount, so a drop that yields no single currency shows
  // nothing.
  if (const auto cash = DropItemsInfo::GetOneCurrencyDrop(rewardId).TryExtractSingleCurrency())
    ShowCurrency(cash->type, cash->amount);
}

void EventRewardItem::RepaintUpgradePart(const std::string& rewardId) {
  const UpgradePartDrop part = RewardsManager::TryGetRewardUpgradePart(rewardId);
  // The part's type picks one of the three material icons. When it picks none, the drop goes to
  // the _part widget below.
  if (const Ref<UIResourcesIcon> material =
          ByMaterialKind(part.type, _classMaterial, _tierBlueprint, _tool)) {
    SetActiveSafe(material, true);
    return material->Repaint(part.id, part.count);
  }
  SetActiveSafe(_part, true);
  _part->RepaintReward(part.id, part.count);
}

void EventRewardItem::ShowCurrency(schema::TCashType type, int amount) {
  SetActiveSafe(_currency, true);
  _currency->Set(ToText(type), amount, false);
}

void EventRewardItem::RepaintComingSoon() {
  _goalLabel->text.clear();
  // Repaint switches the background on again when the card gets another reward.
  _background->SetActive(false);
  _finishedIcon->SetActive(false);
  _comingSoonPanel->SetActive(true);
}

void EventRewardItem::RepaintUnlockedEvent(const std::string& eventId, const ActiveGameEvent& event) {
  // The picture arrives asynchronously, so the old one is cleared first. Otherwise it would stay
  // until the new one came, or for good when the id has no prefab.
  ShowIcon(_eventIcon, nullptr);
  if (const auto unlocked =
          FindRow(RemotePrefabsManager::Prefabs().gameEventPrefabs, &schema::TGameEventPrefab::id, eventId))
    GameEventsManager::Instance()->icons.GetEventBackSpriteAsync(unlocked->eventType, unlocked->mainGoal,
                                                                 IconInto(_eventIcon));
  SetActiveSafe(_tierPanel, EventGoals::PaintTier(event, *_tierPanel, *_tierLabel));
  _unlockEventPanel->SetActive(true);
}

bool EventRewardItem::RepaintGoalText(const GoalRecord& goal, const ActiveGameEvent& event) {
  const ActiveGameEventGoal* active = EventGoals::Active(event, goal);
  // A goal without an active counterpart counts as unfinished, and the label and icon keep what
  // they had.
  if (!active) {
    LogError("Active goal not found, id::{0}", *goal.id);
    return false;
  }
  _finishedIcon->SetActive(!active->HasRewardsLeft());
  // This assignment starts the text afresh; the car's title and the remaining count are appended
  // to it below.
  _goalLabel->text = active->raceGoal.ObjectiveText();
  if (goal.carLimitation == schema::TCarLimitation::CarModel)
    if (const CarInfo::DataPtr car = CarInfo::GetDataByModel(goal.allowedCarModel))
      _goalLabel->text += Format(" {0} {1}", Localize(_onText), car->title);
  // After the event's last race, the counts may be those from before it.
  const bool isOver = event.EndsAtSeconds() > 0 && event.EndsAtSeconds() < UnbiasedTime::ToUnixSeconds();
  // With a limit of 3 and 1 received, the line reads 2x. An end time of 0 doesn't count as over,
  // so such an event keeps its count.
  if (active->HasRewardsLeft() && !isOver)
    _goalLabel->text += Format("\n<color=#7CE23A>{0}", Format(Localize("Still to win: {0}x"),
                                                              active->rewardLimit - active->rewardReceived));
  return !active->HasRewardsLeft();
}

void EventRewardUpgradePart::Repaint(schema::CarModel model, int count,
                                     const schema::TGameEventRaceGoal& goal) {
  const CarInfo::DataPtr car = CarInfo::GetDataByModel(model);
  // The lookup comes before the first widget is written, so a model without data leaves the card
  // unchanged.
  if (!car) return;
  IconManager::GetCarIconAsync(ToText(car->baseId), IconInto(_carIcon));
  _countLabel->text = std::to_string(count);
  _goalLabel->text = ToText(*goal.type);
  _classIcon->Set(car->carClass);
  _tierBack->color = At(GameplaySettings::ColorSettings().tierColors, int(car->tier));
  // Tier values count from 0 and the label from 1: value 2 takes the colour at index 2 and reads
  // 3.
  _tierLabel->text = std::to_string(int(car->tier) + 1);
  _collectedLabel->text = "0/1";
}

// Binds the settings to their names in the data. _finished is run-time state and is left out.
void EventRewardItem::Describe(FieldTable& table) {
  using T = EventRewardItem;
  table.Field("currency", &T::_currency).Field("part", &T::_part).Field("classMaterial", &T::_classMaterial);
  table.Field("tierBlueprint", &T::_tierBlueprint).Field("tool", &T::_tool);
  table.Field("goalLabel", &T::_goalLabel).Field("tierLabel", &T::_tierLabel);
  table.Field("finishedIcon", &T::_finishedIcon).Field("frame", &T::_frame);
  table.Field("background", &T::_background).Field("unlockEventPanel", &T::_unlockEventPanel);
  table.Field("comingSoonPanel", &T::_comingSoonPanel).Field("canvasGroup", &T::_canvasGroup);
  table.Field("eventIcon", &T::_eventIcon).Field("tierPanel", &T::_tierPanel).Field("onText", &T::_onText);
  table.Field("beInTheTopText", &T::_beInTheTopText);
}
template struct Registered<EventRewardItem>;
void EventRewardUpgradePart::Describe(FieldTable& table) {
  using T = EventRewardUpgradePart;
  table.Field("carIcon", &T::_carIcon).Field("tierBack", &T::_tierBack).Field("classIcon", &T::_classIcon);
  table.Field("tierLabel", &T::_tierLabel).Field("countLabel", &T::_countLabel);
  table.Field("collectedLabel", &T::_collectedLabel).Field("goalLabel", &T::_goalLabel);
}
template struct Registered<EventRewardUpgradePart>;
template struct Registered<EventRewardCurrency>;

}  // namespace zr
