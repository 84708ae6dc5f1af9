/*
 * Works out which drawn rewards were converted and plays the change on a list. The constructors
 * turn the two sets of rewards into index ranges, Play paints the drawn ones, and a coroutine does
 * the rest if there is any conversion. Both repaints are unstacked, because merged cells would no
 * longer match those indexes.
 */
#include "ui/widgets/reward_lists/reward_replace_animator.h"

namespace zr {

UIRewardReplaceAnimator::UIRewardReplaceAnimator(ItemList converted, ItemList unconverted)
    : _unconvertedRewards(std::move(unconverted)), _convertedRewards(std::move(converted)) {
  for (size_t i = 0; i < std::min(_convertedRewards.size(), _unconvertedRewards.size()); ++i)
    if (_convertedRewards[i] != _unconvertedRewards[i]) _conversions.push_back({int(i), int(i), int(i)});
}

UIRewardReplaceAnimator::UIRewardReplaceAnimator(const std::vector<ItemList>& converted, ItemList unconverted)
    : _unconvertedRewards(std::move(unconverted)) {
  // Drawn A, B, C with converted {}, {X, Y}, {} give the credited list A, X, Y, C and one
  // conversion {1, 1, 2}. There must be an entry for each drawn reward, since those past the
  // shorter length don't reach the credited list.
  for (size_t i = 0; i < std::min(converted.size(), _unconvertedRewards.size()); ++i) {
    if (converted[i].empty()) {
      _convertedRewards.push_back(_unconvertedRewards[i]);
      continue;
    }
    const int start = int(_convertedRewards.size());
    _convertedRewards.insert(_convertedRewards.end(), converted[i].begin(), converted[i].end());
    _conversions.push_back({int(i), start, int(_convertedRewards.size()) - 1});
  }
}

void UIRewardReplaceAnimator::Play(BaseUIAnimationRewardList& list) const {
  list.RepaintReward(_unconvertedRewards, false, true);
  if (IsValid()) CoroutineStarter::StartCoroutine(PlayInternal(*this, list));
}

// Both parameters are taken by value, because they must live in the coroutine's frame after Play
// has returned.
Routine UIRewardReplaceAnimator::PlayInternal(UIRewardReplaceAnimator run,
                                              Ref<BaseUIAnimationRewardList> list) {
  const auto cellAt = [&](int index) {
    return dynamic_cast<UIRewardAnimation*>(list->GetUIReward(index).Get());
  };
  // Held as references and tested again after the wait, as a cell may be gone by then.
  std::vector<Ref<UIRewardAnimation>> changing;
  float delay = 0, duration = 0;
  for (const ConvertedRewardData& conversion : run._conversions) {
    UIRewardAnimation* cell = cellAt(conversion.initialIdx);
    if (!cell) continue;
    changing.push_back(cell);
    delay = std::max(delay, cell->ReplacementAnimationDelay());
    duration = std::max(duration, cell->GetReplacementStartAnimationTime());
  }

  co_await Seconds(delay);
  for (const Ref<UIRewardAnimation>& cell : changing)
    if (cell) cell->AnimateReplacementStart();
  co_await Seconds(duration);
  if (!list) co_return;

  // From here on, indexes mean credited rewards, so the cells are looked up anew.
  list->RepaintReward(run._convertedRewards, false, true);
  for (const ConvertedRewardData& conversion : run._conversions)
    for (int i = conversion.convertedStartIdx; i <= conversion.convertedEndIdx; ++i)
      if (UIRewardAnimation* cell = cellAt(i)) cell->AnimateReplacementFinish();
}

}  // namespace zr
