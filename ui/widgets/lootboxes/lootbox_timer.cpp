/*
 * Shows the time left for a box and reports when it has run out. Init starts or stops the count
 * from a status, and OnFrame lowers the time and writes it to whichever labels are set. The end is
 * told through onFinish, which all timers share and which does not say whose time it was.
 */
#include "ui/widgets/lootboxes/lootbox_timer.h"

#include "foundation/localization/localization.h"
#include "foundation/text/text.h"
#include "foundation/time/calendar.h"
#include "platform/canvas/text/label.h"
#include "platform/core/time.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<LootboxTimer>;

void LootboxTimer::Describe(FieldTable& table) {
  table.Field("timerLabel", &LootboxTimer::timerLabel);
  table.Field("timerUILabel", &LootboxTimer::timerUILabel);
  table.Field("timerTemplate", &LootboxTimer::timerTemplate);
}

std::string LootboxTimer::ShortTimer(const LootboxStatus::Status& status) {
  return CommonScreensManager::GetShortTimerText(status.timeLeft);
}

void LootboxTimer::Init(const LootboxStatus::Status& status) {
  _status = status;
  // Called for its side effect: a jump before this moment must not count against the new status.
  _clockJump.SinceLastCall();
  Activate(status.state == LootboxStatus::State::InProgress);
}

void LootboxTimer::Activate(bool isActive) {
  _isActive = isActive;
  if (!isActive) SetText({});
}

void LootboxTimer::SetText(const std::string& text) {
  const bool hasTemplate = !timerTemplate.empty() && !text.empty();
  for (const Ref<Label>& label : {timerUILabel, timerLabel})
    if (label)
      label->text = hasTemplate ? ReplaceAll(UITimer::LocalizeTemplate(timerTemplate), "{0}", text) : text;
}

void LootboxTimer::OnFrame() {
  if (!_isActive) return;
  // After a jump the timer stays active with its old time until an Init brings a new one.
  if (_clockJump.SinceLastCall() > TimeSpan()) return onFinish.SafetyInvoke();
  _status.timeLeft -= FromSeconds(Time::Delta());
  if (_status.timeLeft > LootboxStatus::readyEarlyBy)
    return SetText(
        UIColor::GetColoredString(UITimer::GetFormatForTimer(_status.timeLeft, true), UIColor::LightBlue));
  // It stops before telling, because a listener may call Init at once, and stopping afterwards
  // would end the new count.
  Activate(false);
  onFinish.SafetyInvoke();
}

}  // namespace zr
