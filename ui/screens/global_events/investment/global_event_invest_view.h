#pragma once

#include "meta/global_events/investment/global_event_invest_controller.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/global_events/investment/invest_views.h"

namespace zr {

class Button;
class GlobalEventInvestDayView;
class GlobalEventInvestTaskView;
class ShopItemBox;

// Explains the investment.
class InvestPopup : public SimpleScreen<InvestPopup> {
 public:
  void OnShow() override;
  void OnHide() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<Button>> _closeButtons;
};

// The investment tab of a global event: the chain targets of both sizes, a strip with a card for each day, and the
// event's pack of Coin. Without a running event it shows nothing. Here `_snapDuration` is a speed: a snap takes its
// reciprocal in seconds.
class GlobalEventInvestView : public InvestStripView {
 public:
  using InvestTypes = IGlobalEventInvestController::InvestTypes;
  static constexpr float NewDayCheckDelay = 10;  // seconds

  void Repaint();
  void CheckAndRepaint();  // and then glides to the first day whose reward waits, or else to today
  void OnCollectDailyReward(InvestTypes type, int day, const std::vector<std::string>& rewards);
  void DelayedCenterOn(int day, bool smooth, float delaySeconds);
  void CenterOn(int day, bool smooth);

  void OnBeginDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintChain(GlobalEventInvestTaskView& view, InvestTypes type);
  void RepaintDays();
  void RepaintPack();
  void OnCollectChainReward(const schema::TGEInvestmentTask& row, schema::CarModel model);
  void CheckAfterClaim();
  int DayToShow() const;

  // --- settings ---
  Ref<GlobalEventInvestDayView> _dayViewProto;
  Ref<GlobalEventInvestTaskView> _taskSmall, _taskBig;
  Ref<Button> _infoPopupBtn;
  Ref<ShopItemBox> _shopItem;
  float _spaceWidth = 16;  // canvas units between two cards
  float _snapSpeed = 200;  // canvas units a second, below which a released strip snaps

  // --- state ---
  std::vector<Ref<GlobalEventInvestDayView>> _dayCardsCache;
  Ref<GlobalEventInvestController> _controller;
  bool _waitForSnap = false;
  float _itemWidth = 1;    // canvas units of a card with its gap
  float _updateTimer = 0;  // seconds since the last look at the date
};

}  // namespace zr
