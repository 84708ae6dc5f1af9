/*
 * Paints the race pass tab: the timer, the offer to get or upgrade the pass, the next reward and
 * the strip of levels. Init has to come first, since new items of the strip take their actions
 * from it. Repaint is a coroutine that fills the strip over several frames and reuses its items as
 * long as the cells keep their places. Model cells, _places and _items share one order, so a
 * position in one is valid for the others once the strip is complete. The first repaint that
 * reaches its end also scrolls to the player's level.
 */
#include "ui/screens/race_pass/seasons_screen_battle_pass_view.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/canvas/layout.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/controls/view_pager.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/reward_cells/car_parts.h"
#include "ui/widgets/reward_cells/reward_cells.h"
#include "ui/widgets/reward_cells/universal_reward.h"

namespace zr {

template struct Registered<SeasonsScreenBattlePassView>;

void SeasonsScreenBattlePassView::Init(const Actions& actions) {
  _onTimeEnds = actions.timeEnds;
  _getLevel = actions.getLevel;
  _collect = actions.collect;
  // Copies are made from this object and AddCell switches each of them on, so the original itself
  // stays hidden.
  SetActiveSafe(_barItemPrefab, false);
  UIHelper::SetAction(std::vector{_sliderGetButton, _sliderUpgradeButton}, this, actions.getPass);
  // Both reward buttons read their member at the tap, so they follow a change of the next reward
  // without a new Init.
  UIHelper::SetAction(_rewardCarButton, this, [this, open = actions.carReward] { open(_rewardCarBaseId); });
  UIHelper::SetAction(_rewardSkinButton, this, [this, open = actions.skinReward] { open(_rewardSkinCar); });
}

// The model is taken by value because the coroutine goes on over several frames, during which the
// caller's own model may change.
Routine SeasonsScreenBattlePassView::Repaint(Model model) {
  using enum schema::TSeasonPassStatus;
  constexpr size_t cellsPerFrame = 4;

  _endsTimer->Init(model.endsTimestamp, {}, _onTimeEnds);
  // The basic pass gets one button and the standard pass the other. With the VIP pass both are
  // hidden, and so is the pager, whose sprites aren't fetched then.
  SetActiveSafe(_sliderGetButton, model.passStatus == SeasonPassBasic);
  SetActiveSafe(_sliderUpgradeButton, model.passStatus == SeasonPassStandard);
  SetActiveSafe(_viewPagerHolder, model.passStatus != SeasonPassVip);
  if (model.passStatus != SeasonPassVip)
    _viewPagerHolder->SetSprites(SeasonsManager::GetSliderSprites(model.viewPagerImages));
  RepaintNextReward(model.nextReward);

  DropCellsOfAnotherSeason(model);
  for (size_t position = 0; position < model.progress.size(); position++) {
    // Items are added just past the end of _items. If a repaint is stopped halfway, the next one
    // reuses what is there and goes on adding from that point.
    if (position == _items.size()) AddCell(model, position);
    _items.at(position)->Repaint(model.progress[position]);
    // Waits after positions 0, 4, 8 and so on: ten cells take three waits, with one cell before
    // the first and four between the others.
    if (position % cellsPerFrame == 0) co_await NextFrame();
  }
  // A repaint that was stopped doesn't get here, so the flag stays unset and the next full one
  // does the scrolling.
  if (!std::exchange(_autoScrollUsed, true)) ScrollToPlayer(model);
}

// At most one of the four holders is shown. A skin is a car item too, so it is tested before the
// plain car. A car item without data hides all four, and an empty item counts as Unknown and goes
// to the general holder.
void SeasonsScreenBattlePassView::RepaintNextReward(const std::string& item) {
  const DropType type = item.empty() ? DropType::Unknown : DropItemsInfo::GetDropItemType(item);
  const CarInfo::DataPtr car =
      type == DropType::Car ? CarInfo::GetDataById(DropItemsInfo::GetItemId(item)) : nullptr;
  const CarInfo::CarPtr baseCar = car ? CarInfo::GetCarByModel(car->model) : nullptr;
  const bool isSkin = car && RewardsManager::IsSkin(DropItemsInfo::GetItemId(item));

  SetActiveSafe(_skinHolder, isSkin);
  SetActiveSafe(_carHolder, baseCar && !isSkin);
  SetActiveSafe(_nextLootbox, type == DropType::Lootbox);
  SetActiveSafe(_nextRewardHolder, type != DropType::Car && type != DropType::Lootbox);
  if (isSkin) {
    _skinIcon->Set(car);
    // Made now and kept for the skin button, which passes it on at a tap.
    _rewardSkinCar = OwnedCar::CreateServerCar(Profile::Server(), car->baseId);
  } else if (baseCar) {
    _carIcon->Set(car);
    _carStartsView->Repaint(car->model);
    _rankView->Set(*baseCar);
    // This icon is optional, unlike the other parts of the car's holder.
    if (_carClassIcon) _carClassIcon->Set(car->carClass);
    _rewardCarBaseId = baseCar->BaseId();
  } else if (type == DropType::Lootbox) {
    _nextLootbox->Set(item, false);
  } else if (type != DropType::Car) {
    _nextReward->Set(item);
  }
}

// Spacers and lines depend on the levels, so a season with other levels gets a new strip.
void SeasonsScreenBattlePassView::DropCellsOfAnotherSeason(const Model& model) {
  std::vector<SeasonsScreenModel::RewardPlace> places;
  for (const auto& cell : model.progress) places.push_back(cell.Place());
  // Compares just level and reward index, so a cell that was collected or unlocked keeps its item.
  // The new places are stored in either case; on the first call the old list is empty and there is
  // nothing to drop.
  if (std::exchange(_places, places) == places) return;
  SetActiveSafe(_items, false);
  SetActiveSafe(_emptyAndLineItems, false);
  DestroyAndClear(_items);
  DestroyAndClear(_emptyAndLineItems);
}

void SeasonsScreenBattlePassView::AddCell(const Model& model, size_t position) {
  constexpr int firstLevelAfterLine = 51;
  const Ref<SceneObject> strip = _barContent->Object();
  const auto addGap = [&](Ref<SceneObject> prefab) {
    _emptyAndLineItems.emplace_back(Copy(prefab, strip))->SetActive(true);
  };

  // Copies go into the strip in the order they are made: the item, then its gap, then the line.
  // Cells therefore have to be added by rising position.
  const Ref<SeasonsScreenBarItem> item = _items.emplace_back(Copy(_barItemPrefab, strip));
  item->Init(_getLevel, _collect);
  SetActiveSafe(item, true);
  // The last cell has no neighbour, so nothing follows it and the read of position + 1 below stays
  // in range.
  if (position + 1 == model.progress.size()) return;

  const auto &cell = model.progress[position], &next = model.progress[position + 1];
  // With a count of 20, position 18 is the last that can get a gap.
  if (int(position) < model.rewardsCountBeforePlusLevels - 1 && !cell.hideLevel && !next.isSmall)
    addGap(_emptyItemPrefab);
  // Looks at the next cell, so a line stands between levels 50 and 51, and between 51 and 52 as
  // well.
  if (next.level >= firstLevelAfterLine) addGap(_lineItemPrefab);
}

// The strip never scrolls back, so the first levels stay at its left end.
void SeasonsScreenBattlePassView::ScrollToPlayer(const Model& model) {
  const int regularLevels = int(SeasonsManager::Instance()->LevelsInfo().Levels().size());
  // With 50 regular levels, level 49 is looked up as itself and level 50 as plusLevelIndex. Level
  // 1 stays level 1 however few regular levels there are.
  const int level =
      model.level == 1 || model.level < regularLevels ? model.level : SeasonsScreenModel::plusLevelIndex;
  // A level's first reward is its first item, but the last one on level 1.
  const auto target = std::ranges::find(_places, SeasonsScreenModel::RewardPlace(level, 0));
  // A level without such a cell leaves the strip where it is.
  if (target == _places.end()) return;

  // Cells that were just added get their positions from the layout, so it is rebuilt before the
  // target is measured.
  LayoutGroup::Rebuild(*_barContent);
  const Vec2 place = UIHelper::GetScrollCenterPosition(_items[target - _places.begin()]->Get<AnchoredRect>(),
                                                       _scroll, 0.5f, true, {_scrollShift, 0}, false);
  // From a strip at 0, a target of -500 moves it there, while one of 120 leaves it at 0.
  _barContent->anchoredPosition = {std::min(place.x, _barContent->anchoredPosition.x), place.y};
  // Stops a scroll that is still in motion, which would carry the strip away from the target.
  _scroll->velocity = {};
}

void SeasonsScreenBattlePassView::Describe(FieldTable& table) {
  using T = SeasonsScreenBattlePassView;
  table.Field("barItemPrefab", &T::_barItemPrefab).Field("emptyItemPrefab", &T::_emptyItemPrefab);
  table.Field("lineItemPrefab", &T::_lineItemPrefab).Field("barContent", &T::_barContent);
  table.Field("scroll", &T::_scroll)
      .Field("scrollShift", &T::_scrollShift)
      .Field("endsTimer", &T::_endsTimer);
  table.Field("rewardCarButton", &T::_rewardCarButton).Field("rewardSkinButton", &T::_rewardSkinButton);
  table.Field("nextRewardHolder", &T::_nextRewardHolder).Field("nextReward", &T::_nextReward);
  table.Field("nextLootbox", &T::_nextLootbox)
      .Field("skinHolder", &T::_skinHolder)
      .Field("skinIcon", &T::_skinIcon);
  table.Field("carHolder", &T::_carHolder)
      .Field("carIcon", &T::_carIcon)
      .Field("carStartsView", &T::_carStartsView);
  table.Field("rankView", &T::_rankView).Field("carClassIcon", &T::_carClassIcon, "none");
  table.Field("sliderGetButton", &T::_sliderGetButton).Field("sliderUpgradeButton", &T::_sliderUpgradeButton);
  table.Field("viewPagerHolder", &T::_viewPagerHolder);
}

}  // namespace zr
