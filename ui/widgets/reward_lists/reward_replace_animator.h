#pragma once

#include "ui/widgets/reward_lists/base_reward_list.h"

namespace zr {

// Shows rewards as they were drawn, and then turns each that the server has converted into what it became:
//
// 1. The converted cells wait for the longest of their delays.
// 2. They play their change, for as long as the longest of those clips.
// 3. The list is repainted with the rewards as they were credited.
// 4. All cells that came of a conversion play their arrival.
class UIRewardReplaceAnimator {
 public:
  // One credited reward for each drawn one; an equal string was not converted.
  UIRewardReplaceAnimator(ItemList converted, ItemList unconverted);
  // Any number for each drawn one; an empty list means that it stayed as it was.
  UIRewardReplaceAnimator(const std::vector<ItemList>& converted, ItemList unconverted);

  bool IsValid() const { return !_conversions.empty(); }
  void Play(BaseUIAnimationRewardList& list) const;

 private:
  struct ConvertedRewardData {
    int initialIdx = 0;                              // among the drawn rewards
    int convertedStartIdx = 0, convertedEndIdx = 0;  // the first and the last among the credited ones
  };

  static Routine PlayInternal(UIRewardReplaceAnimator run, Ref<BaseUIAnimationRewardList> list);

  ItemList _unconvertedRewards, _convertedRewards;
  std::vector<ConvertedRewardData> _conversions;
};

}  // namespace zr
