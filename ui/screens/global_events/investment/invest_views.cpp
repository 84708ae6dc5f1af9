/*
 * Draws the shared pieces of an investment tab and moves its strip of day cards. Derived views
 * fill in a count, a day caption or a reward cell through protected calls, and reward cells pile
 * up until Clear removes them. A tap on a reward that is due ends in the caller's callback, for
 * universal parts by way of a car choice. The strip takes drags from its detector, hands them to
 * the scroll view and can slide the content to a given position.
 */
#include "ui/screens/global_events/investment/invest_views.h"

#include "foundation/time/coroutine_starter.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/canvas/canvas.h"
#include "platform/controls/scroll_view.h"
#include "platform/core/log.h"
#include "ui/screens/garage/car_views/car_select_screen.h"
#include "ui/widgets/controls/touch_controls.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_cells/reward_cells.h"

namespace zr {

// The mark and the dimming follow isTaken, the text only the numbers: 3 of 5 uses _countText, 5 of
// 5 uses _countCompletedText, even while the reward is still unclaimed.
void InvestCardView::ShowProgress(int bought, int required, bool isTaken) {
  _done->Set(isTaken);
  Get<CanvasGroup>()->alpha = isTaken ? _doneAlpha : 1;
  _countLabel->text = Format(bought < required ? _countText : _countCompletedText, bought, required);
}

void InvestCardView::Describe(FieldTable& table) {
  using T = InvestCardView;
  table.Field("countLabel", &T::_countLabel).Field("rewardsHolder", &T::_rewardsHolder);
  table.Field("done", &T::_done).Field("doneAlpha", &T::_doneAlpha);
  table.Field("countText", &T::_countText).Field("countCompletedText", &T::_countCompletedText);
}

void InvestDayView::ShowDay(int day, bool isToday) {
  // Days count from zero, so day 0 is shown as 1.
  _dayLabel->text = isToday ? Localize(_todayText) : Format(Localize(_dayText), day + 1);
}

void InvestDayView::Describe(FieldTable& table) {
  using T = InvestDayView;
  table.Field("dayLabel", &T::_dayLabel).Field("dayText", &T::_dayText).Field("todayText", &T::_todayText);
}

void InvestTaskView::Clear() { DestroyAndClear(_objectsCache); }

// Adds a cell without removing earlier ones, so a redraw needs Clear first. An unsupported drop
// type leaves the label set but adds no cell.
void InvestTaskView::ShowTarget(Label& label, Ref<SceneObject> holder, const Target& target,
                                OnCollect onCollect) {
  label.text = Format(Localize(_countText), target.reached, target.required, ToHexRGB(_color));
  const DropItem item = DropItemsInfo::GetOneDropItemInfo(target.reward).value_or(DropItem{});
  const bool isBox = item.type == DropType::Lootbox;
  if (!isBox && item.type != DropType::Currency && item.type != DropType::UniversalPart)
    return LogError("Invalid drop type ::{0}", item.type);

  const Ref<SceneObject> cell =
      Copy(Ref<SceneObject>(isBox ? _lootobxProto->Object() : _currencyProto->Object()), holder);
  cell->SetActive(true);
  _objectsCache.push_back(cell);
  // Fixed when the cell is drawn: 3 of 3 and not taken can be claimed, 2 of 3 cannot. Later
  // progress needs a redraw.
  const bool canCollect = !target.isTaken && target.reached >= target.required;
  if (canCollect) AnimateLater(cell);

  // Captures copies, because the target reference may be gone by the time of the tap.
  const auto onClick = [canCollect, item, onCollect] {
    if (!canCollect) return;
    // Currency and boxes are claimed at once with no car. Universal parts wait for the car screen,
    // and closing it without a choice claims nothing.
    if (item.type != DropType::UniversalPart) return onCollect(schema::CarModel::None);
    ConversionPopupController::BuyItemId() = item.reward;
    CarSelectScreen::Open(item.id, item.count, UvpConversionTypes::HalloweenInvest,
                          [onCollect](bool isChosen, schema::CarModel model) {
                            if (isChosen) onCollect(model);
                          });
  };
  if (isBox)
    cell->Get<UIRewardLootbox>()->Set(item.id, target.isTaken, onClick);
  else
    cell->Get<UIRewardCurrency>()->Set(item.id, item.count, target.isTaken, onClick);
}

void InvestTaskView::AnimateLater(Ref<SceneObject> cell) const {
  constexpr int frames = 10;
  CoroutineStarter::InvokeAfterFrames(cell.Get(), frames, [cell, trigger = _canCollectAnimTrigger] {
    if (const auto animator = cell->Get<Animator>()) animator->SetTrigger(trigger);
    if (const auto clip = cell->Get<ClipPlayer>()) clip->Play();
  });
}

void InvestTaskView::Describe(FieldTable& table) {
  using T = InvestTaskView;
  table.Field("currencyProto", &T::_currencyProto)
      .Field("lootobxProto", &T::_lootobxProto)
      .Field("color", &T::_color);
  table.Field("canCollectAnimTrigger", &T::_canCollectAnimTrigger).Field("countText", &T::_countText);
}

void InvestStripView::OnEnabled() {
  // OnEndDrag is virtual, so the member pointer reaches the override of a derived tab.
  _dropDetector->onEndDrag.Add(this, &InvestStripView::OnEndDrag);
  _dropDetector->onDrag.Add(this, &InvestStripView::OnDrag);
  _dropDetector->onBeginDrag.Add(this, &InvestStripView::OnBeginDrag);
  _scroll->SetEnabled(true);  // The tab may have been hidden while AfterLayout was waiting.
}

void InvestStripView::OnDisabled() {
  if (!_dropDetector) return;
  _dropDetector->onEndDrag.Remove(this, &InvestStripView::OnEndDrag);
  _dropDetector->onDrag.Remove(this, &InvestStripView::OnDrag);
  _dropDetector->onBeginDrag.Remove(this, &InvestStripView::OnBeginDrag);
}

void InvestStripView::OnBeginDrag(PointerEvent& event) {
  // Otherwise a running snap would keep moving the content against the finger.
  _snapTween.Kill();
  _scroll->OnBeginDrag(event);
}

void InvestStripView::OnDrag(PointerEvent& event) { _scroll->OnDrag(event); }

void InvestStripView::OnEndDrag(PointerEvent& event) { _scroll->OnEndDrag(event); }

// The action runs while the scroll view is still disabled, so a position it sets is in place
// before scrolling resumes.
Routine InvestStripView::AfterLayout(float delaySeconds, std::function<void()> action) {
  _scroll->SetEnabled(false);
  co_await Seconds(delaySeconds);
  action();
  _scroll->SetEnabled(true);
}

void InvestStripView::MoveTo(float contentX, float seconds) {
  // Each step starts from the current x, not from where the move began: from 0 to 100, shares of
  // 0.5, 0.75 and 1 give 50, 87.5 and 100. A share of 1 lands exactly on the target.
  const auto approach = [this, contentX](float share) {
    float& x = _scroll->content->anchoredPosition.x;
    x = Lerp(x, contentX, share);
  };
  // Needed for the instant jump too, or an older tween would pull the content away again.
  _snapTween.Kill();
  if (seconds > 0)
    _snapTween = Tween::Run(this, 0.0f, 1.0f, seconds, approach).SetEase(_snapEase);
  else
    approach(1);
}

void InvestStripView::Describe(FieldTable& table) {
  using T = InvestStripView;
  table.Field("scroll", &T::_scroll).Field("dropDetector", &T::_dropDetector);
  table.Field("snapDuration", &T::_snapDuration).Field("snapEase", &T::_snapEase);
}

}  // namespace zr
