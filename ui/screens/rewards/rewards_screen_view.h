#pragma once

#include "ui/widgets/buttons/watch_ad_action_button.h"
#include "ui/widgets/reward_lists/base_reward_list.h"

namespace zr {

class RewardListView;
class UIClaimRewardListWithAds;
class UIIconCurrency;
struct RewardsScreenViewModel;

class RewardsScreenView : public Component {
 public:
  // Declining the ad collects the rewards, so the ad's cancel action is also the collect button's.
  void Init(std::function<void()> onProceed, WatchAdActionButton::Actions adActions);
  void ResetView();  // for another opening
  void Repaint(const RewardsScreenViewModel& model);
  const std::vector<UIRewardItemInfo>& ShownRewards() const;
  static void Describe(FieldTable& table);

 private:
  void RepaintButtons(const RewardsScreenViewModel& model);
  void RepaintAdditionalText(const RewardsScreenViewModel& model);
  void RepaintRewards(const RewardsScreenViewModel& model);
  Routine CountUpAfterX3(ItemList rewards, std::optional<ItemList> adRewards);

  Ref<Label> _titleLabel, _descriptionLabel, _additionalText, _additionalIconText;
  Ref<RewardListView> _rewardList;
  Ref<UIIconCurrency> _additionalIcon;
  Ref<Button> _collectBtn, _proceedBtn;
  Ref<SceneObject> _adsGo, _adsX2Go, _adsX3Go, _adsX3AnimationGo;
  Ref<UIClaimRewardListWithAds> _uIClaimRewardListWithAds;  // fills the same list
  Ref<ClipPlayer> _adsX3Animation;
  float _adsX3AnimationClipLengthMod = 1;
};

}  // namespace zr
