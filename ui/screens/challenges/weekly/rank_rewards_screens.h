#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "ui/framework/lists/ui_pool.h"
#include "ui/screens/challenges/weekly/weekly_challenge_view_model.h"

namespace zr {

struct RankRewardsInfoViewModel : ScreenViewModel {
  struct RankRewardsInfoItemViewModel {
    std::string title;
    std::vector<std::string> rewards;
    bool isPlayer = false;
  };

  std::vector<RankRewardsInfoItemViewModel> items;
};

// Lists all brackets of places, and then those of percentages from the player's own downwards.
class RankRewardsInfoViewModelHelper {
 public:
  void Init(std::shared_ptr<WeeklyChallengeScreenLocalization> localization) {
    _localization = std::move(localization);
  }
  void Update(RankRewardsInfoViewModel& model) const;
  // `place` is 0 for a player who isn't on the leader board.
  void SetRankRewardItemModels(const schema::TGameEventPrefab& race, int place, int leaderboardSize,
                               RankRewardsInfoViewModel& model) const;

 private:
  std::shared_ptr<WeeklyChallengeScreenLocalization> _localization;
};

class RankRewardsInfoItemView : public Component {
 public:
  void Repaint(const RankRewardsInfoViewModel::RankRewardsInfoItemViewModel& item);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _titleLabel;
  std::vector<Ref<FormatLabel>> _rewardsLabels;
  Ref<Image> _backImage;
  Color _defaultColor, _playerColor;
};

class RankRewardsInfoView : public Component {
 public:
  void Init(const std::function<void()>& onClose);
  void Repaint(const RankRewardsInfoViewModel& model);

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<Button>> _closeBtns;
  Ref<RankRewardsInfoItemView> _itemPrefab;
  UIPool<RankRewardsInfoItemView> _itemsPool;
};

// What each bracket of the weekly challenge's leader board earns at the end of the week.
class RankRewardsInfoScreen : public SimpleScreen<RankRewardsInfoScreen> {
 public:
  static void Open() { OpenAsync(); }

  using SimpleScreen::OnShow;
  void OnShow() override;
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  static void Describe(FieldTable& table);

 private:
  Ref<RankRewardsInfoView> _view;
  std::shared_ptr<WeeklyChallengeScreenLocalization> _localization;
  RankRewardsInfoViewModelHelper _viewModelHelper;
  RankRewardsInfoViewModel _viewModel;
};

class WeeklyChallengeRankRewardsPopupView : public Component {
 public:
  void Init(std::function<void()> onOk);  // only the first call after ResetView counts
  void ResetView() { _isInitialized = false; }
  void Repaint();

  static void Describe(FieldTable& table);

 private:
  Ref<Button> _btnOk;
  Ref<Label> _debugText;
  bool _isInitialized = false;
};

// A plain notice about the week's rewards. No menu opens it.
class WeeklyChallengeRankRewardsPopup : public SimpleScreen<WeeklyChallengeRankRewardsPopup> {
 public:
  static void Open() { OpenAsync(); }

  using SimpleScreen::OnShow;
  void OnShow() override;
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<WeeklyChallengeRankRewardsPopupView> _view;
  ScreenViewModel _viewModel;
};

}  // namespace zr
