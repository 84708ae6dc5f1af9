#pragma once

#include <functional>

#include "foundation/startup/singletons.h"
#include "foundation/time/unbiased_time.h"
#include "server/rules/currencies.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class BaseUIRewardList;
class Button;
class UIDailyDropReward;
class UITimer;
enum class UIRewardClaimState;

struct FirstDaysLoginRewardsViewModel : ScreenViewModel {
  bool needShowTimer = false;
  TimeSpan timeSpanLeft{};
  bool isRewardAvailable = false;
  ItemList rewards;
  int claimDayRewardIdx = 0;  // today's cell, or the last claimed one while there is nothing to claim

  UIRewardClaimState ClaimState(int index) const;
};

struct FirstDaysLoginRewardsViewModelHelper {
  static void UpdateModel(FirstDaysLoginRewardsViewModel& model);
  static void UpdateTime(FirstDaysLoginRewardsViewModel& model);
  static void UpdateRewards(FirstDaysLoginRewardsViewModel& model);
};

class FirstDaysLoginRewardsView : public Component {
 public:
  void Init(std::function<void()> onClickClaim, std::function<void()> onClickClose);
  void Repaint(const FirstDaysLoginRewardsViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<UITimer> _uiTimer;
  Ref<Button> _btnClaim, _btnClose;
  Ref<BaseUIRewardList> _uiDailyOrdinalRewardList;
  Ref<UIDailyDropReward> _uiDailyLastReward;
  int _ordinalRewardsCount = 6;
  ItemList _ordinalRewards;
};

// The rewards of a player's first days as a calendar, from which today's is claimed.
class FirstDaysLoginRewardsPopup : public SimpleScreen<FirstDaysLoginRewardsPopup> {
 public:
  static Ref<FirstDaysLoginRewardsPopup> Open() { return OpenAsync(); }
  static Ref<FirstDaysLoginRewardsPopup> Show() { return Open(); }

  using SimpleScreen::OnShow;
  void OnShow() override;
  void OnEnabled() override;
  void OnFrame() override;  // midnight brings the next reward
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  static void Describe(FieldTable& table);

 private:
  void OnClickClaim();
  void OnRewardsScreenCollected();

  Ref<FirstDaysLoginRewardsView> _view;
  FirstDaysLoginRewardsViewModel _viewModel;
  bool _isClaiming = false;
};

// Opens that popup if a reward waits, at the first quiet moment with the main menu on top. It acts once each time it is
// enabled. Offers that open by themselves wait for it.
class FirstDaysLoginRewardsPopupPresenter
    : public SingletonDestructible<FirstDaysLoginRewardsPopupPresenter> {
 public:
  bool HasFinished() const { return _hasFinished; }
  bool CanFinish() const;  // the main menu is on top, and not because the popup has closed

  void OnEnabled() override;
  void OnDisabled() override { _observer.Disable(); }

 private:
  static constexpr float quietSeconds = 0.3f;

  void TryToShowRewardsPopup();

  ScreenStackObserver _observer{[this] { TryToShowRewardsPopup(); }, quietSeconds};
  bool _hasFinished = false;
};

}  // namespace zr
