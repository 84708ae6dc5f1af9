#pragma once

#include <functional>
#include <vector>

#include "server/rules/currencies.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/widgets/reward_cells/universal_reward.h"

namespace zr {

class Button;

struct SeasonsRewardViewModel : ScreenViewModel {
  std::vector<UniversalRewardData::RewardState> commonRewards, premiumRewards;
  bool showPremiumRewards = false, showUpdateButton = false;
};

struct SeasonsRewardViewModelHelper {
  static void UpdateModel(SeasonsRewardViewModel& model, const ItemList& rewards);
};

class SeasonsRewardView : public Component {
 public:
  void Init(std::function<void()> onOk,
            std::function<void()> onUpgrade);  // only the first call after ResetView counts
  void ResetView();
  void Repaint(const SeasonsRewardViewModel& model);

  static void Describe(FieldTable& table);

 private:
  void ClearCells();

  Ref<UIUniversalReward> _rewardCommon, _rewardPrem;
  Ref<Button> _okBtn, _upgradeBtn;
  std::vector<UniversalRewardData> _common, _premium;
  bool _isInitialized = false;
};

// Shows what the season has just granted and, to a player without the pass, all that the pass would have added so far.
class SeasonsRewardPopup : public SimpleScreen<SeasonsRewardPopup> {
 public:
  static void Open(ItemList rewards);

  using SimpleScreen::OnShow;
  void OnShow() override;
  void OnHide() override { _view->ResetView(); }
  void OnEnabled() override;
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  static void Describe(FieldTable& table);

 private:
  Ref<SeasonsRewardView> _view;
  SeasonsRewardViewModel _viewModel;
  ItemList _rewards;
};

}  // namespace zr
