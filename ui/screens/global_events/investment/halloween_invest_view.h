#pragma once

#include "ui/screens/global_events/investment/invest_views.h"

namespace zr {

class HalloweenInvestController;
class HalloweenInvestDayView;
class HalloweenInvestTaskView;

// The investment tab of the seasonal event. Today has a large card, on which the strip is centred; a day without a
// reached target has a narrow one.
class HalloweenInvestView : public InvestStripView {
 public:
  void Repaint();

  void OnEndDrag(PointerEvent& event) override;  // snaps back when today is still near the middle
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void LogInvestments() const;
  void RebuildDays(int today);
  float CenteredContentX() const;
  void CenterOnTarget(bool smooth);

  // --- settings ---
  Ref<HalloweenInvestDayView> _otherDayProto, _otherDayShortProto, _todayProto;
  Ref<HalloweenInvestTaskView> _taskBig, _taskSmall;
  float _snapDistance = 150;  // canvas units

  // --- state ---
  Ref<HalloweenInvestController> _controller;
  std::vector<Ref<HalloweenInvestDayView>> _objectsCache;
  Ref<HalloweenInvestDayView> _target;  // today's card
};

}  // namespace zr
