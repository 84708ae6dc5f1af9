/*
 * Declares the dialog that carries the reason for its appearance from Open to Answer, where it is
 * logged together with the player's choice.
 */
#pragma once

#include "services/events/menus/menu_events.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;

// Asks for a rating in the store. RateUsManager decides when.
class RateUsScreen : public SimpleScreen<RateUsScreen> {
 public:
  static void Open(AnalyticEventRate::ShowReason showReason);

  void OnCreated() override;
  // A popped screen keeps no reason from its last showing.
  void OnPop() override { _showReason = AnalyticEventRate::ShowReason::None; }
  void HandleBackPressed(OnComplete onComplete) override;
  static void Describe(FieldTable& table);

 private:
  void Answer(AnalyticEventRate::ShowResult result, OnComplete onComplete = {});

  Ref<Button> _notNowBtn, _rateBtn, _closeBtn, _areaCloseBtn;

  AnalyticEventRate::ShowReason _showReason = AnalyticEventRate::ShowReason::None;
};

}  // namespace zr
