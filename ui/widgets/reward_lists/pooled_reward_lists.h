#pragma once

#include "ui/widgets/reward_lists/base_reward_list.h"

namespace zr {

class UIDropRewardList : public BaseUIDropRewardList {
 protected:
  Ref<BaseUIReward> RepaintOneReward(const DropRewardItemData* record, int index) override;
};

// Numbers its cells as days, from 1.
class UIDailyDropRewardList : public BaseUIDropRewardList {
  Ref<BaseUIReward> RepaintOneReward(const DropRewardItemData* record, int index) override;
};

// The cards of the result screens.
class UIRewardsList : public BaseUIAnimationRewardList {
 public:
  // Shows the rewards as they were drawn, which then turn into what the server has converted them to.
  void RepaintRewardAndPlayReplacementAnimation(const ItemList& converted, const ItemList& unconverted);
  void RepaintRewardAndPlayReplacementAnimation(const std::vector<ItemList>& converted,
                                                const ItemList& unconverted);

 private:
  Ref<BaseUIReward> RepaintOneReward(const RewardItemData* record, int index) override;
};

}  // namespace zr
