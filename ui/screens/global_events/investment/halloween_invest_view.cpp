/*
 * Runs the seasonal investment tab: a strip with one card for each configured day, centred on
 * today, and the chain targets of both sizes. Enabling the tab subscribes to the controller,
 * paints the known state and asks for a check, and later updates come back through Repaint. Cards
 * are rebuilt when there are none or the date test calls for it, and otherwise repainted in place.
 * Releasing a drag near the target card pulls the strip back to it.
 */
#include "ui/screens/global_events/investment/halloween_invest_view.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/calendar.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/investment/halloween_invest_controller.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "platform/controls/scroll_view.h"
#include "platform/core/log.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "ui/screens/global_events/investment/halloween_invest_cards.h"

namespace zr {

template struct Registered<HalloweenInvestView>;

namespace {

// Gives a default state when the day or its task is missing, so callers can read the flags without
// null tests.
schema::THalloweenDailyTaskState DepositState(const std::shared_ptr<schema::THalloweenInvestment>& day,
                                              schema::THalloweenDailyTaskType type) {
  const auto state = day ? day->tasks[type] : nullptr;
  return state ? *state : schema::THalloweenDailyTaskState{};
}

}  // namespace

void HalloweenInvestView::OnEnabled() {
  InvestStripView::OnEnabled();
  _controller = GlobalEventManager::Halloween().Invest();
  // Subscribed before the check below, so an update that it raises is not missed.
  _controller->onUpdate.Add(this, &HalloweenInvestView::Repaint);
  LogInvestments();
  Repaint();
  _controller->Check();
}

void HalloweenInvestView::OnDisabled() {
  InvestStripView::OnDisabled();
  if (_controller) _controller->onUpdate.Remove(this, &HalloweenInvestView::Repaint);
  if (_scroll) _scroll->onValueChanged.RemoveAll();
}

void HalloweenInvestView::LogInvestments() const {
  int64_t bought = 0;
  for (const auto& [date, day] : Profile::Server().halloweenInfo->investments) {
    const auto big = DepositState(day, schema::THalloweenDailyTaskType::big);
    const auto small = DepositState(day, schema::THalloweenDailyTaskType::small);
    // After the date come completed and rewarded for the big target, then the same pair for the
    // small one.
    LogInfo("Invest::{0}::{1}::{2}::{3}::{4}", date, big.completed, big.rewarded, small.completed,
            small.rewarded);
    bought += day->vaziruruBought;
  }
  LogInfo("Vaziruru bought::{0}", bought);
}

void HalloweenInvestView::Repaint() {
  const int today = _controller->CurrentDayNum();
  // Which prototype a card is copied from depends on today, so a change of date needs new cards,
  // not just a repaint.
  if (_objectsCache.empty() || !IsNewDayTimestamp(_rebuildTimeStamp)) {
    RebuildDays(today);
  } else {
    for (int day = 0; day < std::ssize(_objectsCache); ++day)
      _objectsCache[size_t(day)]->Repaint(day, day == today);
  }
  const int days = int(_objectsCache.size());
  // Once today lies past the last card, a released strip is no longer pulled back.
  _skipSnap = today >= days;
  // Keeps the index in range: with 7 cards, day 9 becomes 6 and day -1 becomes 0. With no cards it
  // asks for index 0 of an empty list, hence the test for a target before moving.
  _target = At(_objectsCache, std::max(std::min(today, days - 1), 0));
  CenterOnTarget(false);
  _taskBig->Repaint(schema::THalloweenDailyTaskType::big);
  _taskSmall->Repaint(schema::THalloweenDailyTaskType::small);
}

void HalloweenInvestView::RebuildDays(int today) {
  SetActiveSafe(_objectsCache, false);
  DestroyAndClear(_objectsCache);
  _rebuildTimeStamp = UnbiasedTime::ToUnixSeconds();
  for (const auto& row : RemotePrefabsManager::Prefabs().halloweenTaskRewards) {
    // The size before the card is added serves as its day number, so rows must stay in day order,
    // starting at 0.
    const int day = int(_objectsCache.size());
    const auto investment = _controller->GetVaziruruInvestment(day);
    const bool isReached = DepositState(investment, schema::THalloweenDailyTaskType::small).completed ||
                           DepositState(investment, schema::THalloweenDailyTaskType::big).completed;
    // Today has its own card. Another day gets the full card if either target was completed, and
    // the short one if neither was.
    const auto prototype = day == today ? _todayProto : isReached ? _otherDayProto : _otherDayShortProto;
    const auto card = _objectsCache.emplace_back(Copy(prototype, prototype->Object().Parent()));
    SetActiveSafe(card, true);
    card->Repaint(day, day == today, row);
  }
}

float HalloweenInvestView::CenteredContentX() const {
  const Matrix toView = _scroll->Object().WorldToLocal();
  // Content at -300 and the target at 200 in view space give -500, the content position that
  // brings the target to 0.
  return toView.Point(_scroll->content->Object().Position()).x - toView.Point(_target->Object().Position()).x;
}

void HalloweenInvestView::CenterOnTarget(bool smooth) {
  constexpr float delay = 0.1f;  // seconds
  if (!IsActiveAndEnabled()) return;
  // Waits for layout, because fresh cards have no final position yet.
  StartRoutine(AfterLayout(delay, [this, smooth] {
    // Here _snapDuration is passed on as it is, while GlobalEventInvestView passes its reciprocal.
    if (_target) MoveTo(CenteredContentX(), smooth ? _snapDuration : 0);
  }));
}

void HalloweenInvestView::OnEndDrag(PointerEvent& event) {
  InvestStripView::OnEndDrag(event);
  // The target is tested first, since CenteredContentX reads it. With a _snapDistance of 50 and
  // the target at -500, a release at -470 snaps back and one at -400 stays.
  if (_target && !_skipSnap &&
      std::abs(_scroll->content->anchoredPosition.x - CenteredContentX()) <= _snapDistance)
    CenterOnTarget(true);
}

void HalloweenInvestView::Describe(FieldTable& table) {
  using T = HalloweenInvestView;
  InvestStripView::Describe(table);
  table.Field("otherDayProto", &T::_otherDayProto).Field("otherDayShortProto", &T::_otherDayShortProto);
  table.Field("todayProto", &T::_todayProto)
      .Field("taskBig", &T::_taskBig)
      .Field("taskSmall", &T::_taskSmall);
  table.Field("snapDistance", &T::_snapDistance);
}

}  // namespace zr
