/*
 * Fills the cells of three lists, one record at a time. Each RepaintOneReward asks
 * InstantiateUIReward for a cell of the type it needs, sets it from the record and returns it; a
 * null cell is returned as it is. The replacement of converted rewards is left to
 * UIRewardReplaceAnimator.
 */
#include "ui/widgets/reward_lists/pooled_reward_lists.h"

#include "ui/widgets/reward_cells/framed_rewards.h"
#include "ui/widgets/reward_lists/reward_replace_animator.h"

namespace zr {

template struct Registered<UIDropRewardList>;
template struct Registered<UIDailyDropRewardList>;
template struct Registered<UIRewardsList>;

Ref<BaseUIReward> UIDropRewardList::RepaintOneReward(const DropRewardItemData* record, int) {
  const Ref<BaseUIDropReward> cell = InstantiateUIReward<BaseUIDropReward>(record);
  if (cell) cell->Set(*record);
  return cell;
}

Ref<BaseUIReward> UIDailyDropRewardList::RepaintOneReward(const DropRewardItemData* record, int index) {
  const Ref<UIDailyDropReward> cell = InstantiateUIReward<UIDailyDropReward>(record);
  // The index counts from 0, so the first record becomes day 1.
  if (cell) cell->Set(*record, index + 1);
  return cell;
}

Ref<BaseUIReward> UIRewardsList::RepaintOneReward(const RewardItemData* record, int) {
  const Ref<UIRewardAnimation> cell = InstantiateUIReward<UIRewardAnimation>(record);
  if (cell) cell->SetReward(*record);
  return cell;
}

void UIRewardsList::RepaintRewardAndPlayReplacementAnimation(const ItemList& converted,
                                                             const ItemList& unconverted) {
  // The animator is a temporary that ends with this statement; Play can outlast it because the
  // coroutine gets a copy.
  UIRewardReplaceAnimator(converted, unconverted).Play(*this);
}

void UIRewardsList::RepaintRewardAndPlayReplacementAnimation(const std::vector<ItemList>& converted,
                                                             const ItemList& unconverted) {
  UIRewardReplaceAnimator(converted, unconverted).Play(*this);
}

}  // namespace zr
