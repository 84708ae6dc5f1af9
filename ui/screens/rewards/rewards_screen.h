#pragma once

#include <deque>
#include <optional>

#include "server/upward/reward_screens.h"
#include "services/ads/ads_manager.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class RewardsScreenView;

struct RewardsScreenViewModel : ScreenViewModel {
  using RewardType = RewardScreens::RewardType;

  RewardType rewardType = RewardType::Congrats;
  ItemList rewards;
  std::string title, description;
  bool showOpeningState = false;  // only the reward at the index, with its goal
  int rewardIndex = 0;
  std::vector<std::string> descriptionByGoalIdx;
  bool isAdSuccessShown = false;
  std::optional<ItemList> adRewards;  // the totals after the ad
  std::string additionalText, additionalCurrencyReward;

  bool IsRewardTypeAdsX2() const { return rewardType == RewardType::AdsX2; }
  bool IsRewardTypeAdsX3() const { return rewardType == RewardType::AdsX3; }
  bool IsRewardTypeAds() const { return IsRewardTypeAdsX2() || IsRewardTypeAdsX3(); }
};

// Shows what the game server has just granted, and calls back when the player collects it. It can show the rewards one
// by one first, and can offer an ad that multiplies them. Openings wait for their turn, so every caller hears back.
class RewardsScreen : public SimpleScreen<RewardsScreen> {
 public:
  using Request = RewardScreens::Request;
  using RewardType = RewardScreens::RewardType;

  // It calls back at once and gives null when there is nothing to show, and when a toast is enough: for a few rewards of
  // money and parts.
  static Ref<RewardsScreen> Open(Request request);
  // Lets some money and parts fly into the top bar, with a toast. False when the rewards deserve a page.
  static bool ShowInPassing(const Request& request);

  void OnShow() override { _isShown = true; }
  void OnHide() override;
  void HandleBackPressed(OnComplete onComplete) override;  // stays open
  IScreenEntityViewModel* GetViewModel() override;
  Routine RepaintAsync() override;
  static void Describe(FieldTable& table);

 private:
  void ShowNext();
  void Collect();
  void Proceed();
  void OnAdSuccessShown(AdsManager::Done done);

  // --- settings ---
  Ref<RewardsScreenView> _view;
  std::string _titleCongratulationsText = "Congratulations!", _titleYouReceiveText = "You receive";
  std::string _descriptionText = "Here are your rewards";

  // --- state ---
  std::deque<Request> _requests;  // the first is shown
  int _rewardIndex = 0;
  std::optional<ItemList> _adRewards;
  int _opening = 0;  // counts them, so that a late reply can't change a later one
  bool _isShown = false;
  RewardsScreenViewModel _model;
};

}  // namespace zr
