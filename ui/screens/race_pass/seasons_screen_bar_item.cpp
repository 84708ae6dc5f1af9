/*
 * Draws one reward of the race pass with its piece of the level line, and reports taps on it. Init
 * binds the buttons; Repaint stores the cell's level, index and collectable state before it sets
 * up the visible parts. The collect button reads these members at the moment of the tap, so an
 * item that is repainted for another cell reports the new one without another Init.
 */
#include "ui/screens/race_pass/seasons_screen_bar_item.h"

#include "foundation/objects/object_extensions.h"
#include "platform/canvas/layout.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/reward_cells/universal_reward.h"

namespace zr {

template struct Registered<SeasonsScreenBarItem>;

void SeasonsScreenBarItem::Init(std::function<void()> onGetLevel, OnCollect onCollect) {
  UIHelper::SetAction(_buttonGet, this, std::move(onGetLevel));
  UIHelper::SetAction(_buttonCollect, this,
                      [this, onCollect] { onCollect(_level, _rewardIndex, _canCollect); });
}

void SeasonsScreenBarItem::Repaint(const SeasonsScreenModel::ProgressItemModel& cell) {
  _selected = cell.selected;
  _rewardIndex = cell.rewardIndex;
  _level = cell.level;
  // A reached cell that is still locked gives false, so a tap on it selects it.
  _canCollect = !cell.collected && cell.isReached && !cell.locked;

  TakePlace(cell);
  SetActiveSafe(_buttonGet, cell.isCanGet);
  // hideLevel matters for big cells only; a small one keeps its level holder.
  SetActiveSafe(_levelHolder, cell.isSmall || !cell.hideLevel);
  // The next cell decides which line is drawn: a big cell before a small one keeps its big holder,
  // but swaps the big progress for the small holder.
  SetActiveSafe(_bigProgress, !cell.isNextSmall && !cell.hideProgress);
  SetActiveSafe(_smallHolder, (cell.isSmall || cell.isNextSmall) && !cell.hideProgress);
  SetActiveSafe(_bigHolder, !cell.isSmall);
  SetActiveSafe(_collectMark, _canCollect);

  _levelLabel->text = cell.levelLabel;
  for (const Ref<Image>& bar : _progressBars) bar->fillAmount = cell.progress;
  _bigIcon->color = _smallIcon->color = _smallProgress->color = cell.isReached ? Color() : _notReachedColor;

  SetActiveSafe(RewardHolder(), !cell.rewardId.empty());
  // A cell without a reward leaves the old content in the hidden holder.
  if (cell.rewardId.empty()) return;
  _reward->Set(cell.rewardId, cell.collected, cell.locked, cell.selected, cell.premium);
  _reward->Item().ActivateVfx(_canCollect, cell.exclusive && !cell.collected);
}

// An item without a width lies on the edge of its level's column: the left one on the first level, whose further
// rewards come first in the row, and the right one on all others.
void SeasonsScreenBarItem::TakePlace(const SeasonsScreenModel::ProgressItemModel& cell) {
  const float width = _column->sizeDelta.x;
  Get<LayoutElement>()->preferred.x = cell.sharesColumn ? 0 : width;
  // With a width of 200, a shared item sits at 100 on level 1 and at -100 on the others. The
  // offset of 190 puts free rewards at 190 and those of the pass at -190.
  _column->anchoredPosition.x = !cell.sharesColumn ? 0 : cell.level == 1 ? width / 2 : -width / 2;
  _card->anchoredPosition.y = cell.isOnPassTrack ? -_trackOffset : _trackOffset;
}

Ref<SceneObject> SeasonsScreenBarItem::RewardHolder() const { return _reward->RewardHolder(); }
void SeasonsScreenBarItem::SetGrayTint(bool locked) { _reward->SetGrayTint(locked); }
void SeasonsScreenBarItem::ResetGrayTint() { _reward->ResetGrayTint(); }

void SeasonsScreenBarItem::Describe(FieldTable& table) {
  using T = SeasonsScreenBarItem;
  table.Field("reward", &T::_reward)
      .Field("levelHolder", &T::_levelHolder)
      .Field("bigHolder", &T::_bigHolder);
  table.Field("smallHolder", &T::_smallHolder).Field("bigProgress", &T::_bigProgress);
  table.Field("buttonGet", &T::_buttonGet).Field("buttonCollect", &T::_buttonCollect);
  table.Field("levelLabel", &T::_levelLabel).Field("progressBars", &T::_progressBars);
  table.Field("bigIcon", &T::_bigIcon)
      .Field("smallIcon", &T::_smallIcon)
      .Field("smallProgress", &T::_smallProgress);
  table.Field("notReachedColor", &T::_notReachedColor).Field("column", &T::_column).Field("card", &T::_card);
  table.Field("collectMark", &T::_collectMark).Field("trackOffset", &T::_trackOffset);
}

}  // namespace zr
