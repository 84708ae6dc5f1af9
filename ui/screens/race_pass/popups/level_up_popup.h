#pragma once

#include <functional>
#include <vector>

#include "server/rules/currencies.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class BaseUIRewardList;
class Button;
class RacePassLevelView;

struct SeasonsLevelUpViewModel : ScreenViewModel {
  int level = 0;
  bool isInstantRewards = false;  // they were granted at once, as those of the plus levels are
  ItemList rewards;
  std::vector<bool> lockedRewards, premiumRewards;  // one for each reward
};

struct SeasonsLevelUpViewModelHelper {
  static void UpdateModel(SeasonsLevelUpViewModel& model, const ItemList& instantRewards);
};

class SeasonsLevelUpView : public Component {
 public:
  void Init(std::function<void()> onOk);  // only the first call after ResetView counts
  void ResetView() { _isInitialized = false; }
  void Repaint(const SeasonsLevelUpViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<RacePassLevelView> _racePassLevelView;
  Ref<BaseUIRewardList> _uiRewardsList;
  Ref<Button> _btnOk;
  bool _isInitialized = false;
};

// Announces a new pass level with its rewards.
class SeasonsLevelUpPopup : public SimpleScreen<SeasonsLevelUpPopup> {
 public:
  static void Open(ItemList instantRewards);
  static void Open() { OpenAsync(); }

  using SimpleScreen::OnShow;
  void OnShow() override;
  void OnHide() override;
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SeasonsLevelUpView> _view;
  SeasonsLevelUpViewModel _viewModel;
  ItemList _instantRewards;
};

}  // namespace zr
