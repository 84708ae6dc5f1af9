/*
 * Counts down a time span in steps of one second and writes it to a label. Init sets the span, the
 * template and the action; OnFrame gathers frame time in _dt, corrects for jumps of the clock,
 * repaints after each step and runs the action on reaching zero. For a child's profile the text
 * gives the moment of the end instead of the time left, so the format, the template and the word
 * before a date all depend on the profile.
 */
#include "ui/widgets/display/ui_timer.h"

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/text/text.h"
#include "foundation/time/calendar.h"
#include "platform/core/time.h"
#include "server/profile/profile.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<UITimer>;

namespace {

constexpr std::chrono::hours oneDay(24);

std::string LocalTimeText(DateTime time, std::string_view pattern) {
  const std::tm local = ToLocalTime(time);
  // The fields of tm count years from 1900 and months from 0, so 125 and 0 become 2025 and 01.
  return ComposeStringWithVariables(pattern, {{"yyyy", std::to_string(local.tm_year + 1900)},
                                              {"MM", Get2Digits(local.tm_mon + 1)},
                                              {"dd", Get2Digits(local.tm_mday)},
                                              {"HH", Get2Digits(local.tm_hour)},
                                              {"mm", Get2Digits(local.tm_min)},
                                              {"ss", Get2Digits(local.tm_sec)}});
}

}  // namespace

void UITimer::Init(TimeSpan span, const std::string& timeTemplate, std::function<void()> onComplete) {
  // An end that has passed shows as zero. OnFrame stands still at zero, so the action is not run
  // for such a span.
  _timeRemains = std::max(span, TimeSpan::zero());
  // Throws away any jump from before this call, which would otherwise be taken off the new span.
  _clockJump.SinceLastCall();
  // An empty template keeps the one that the timer already has.
  if (!timeTemplate.empty()) _timerTemplate = timeTemplate;
  Repaint();
  _onComplete = std::move(onComplete);
}

void UITimer::Init(int64_t endUnixSeconds, const std::string& timeTemplate,
                   std::function<void()> onComplete) {
  Init(FromUnixTimeStampSeconds(endUnixSeconds) - UnbiasedTime::Now(), timeTemplate, std::move(onComplete));
}

// For a child, isShort has no effect: a day or more gives a date, less gives a time of day. The
// zone's offset is added to the date's seconds, so an end at 23:30 UTC falls on the next day where
// the offset is two hours.
std::string UITimer::GetFormatForTimer(TimeSpan span, bool isShort) {
  if (Profile::IsChild()) {
    // To the nearest minute, since what ends at midnight would now and then end at 23:59.
    const DateTime end = std::chrono::round<std::chrono::minutes>(std::chrono::system_clock::now() + span);
    // Both texts are no longer than a countdown, for which the screens have room.
    return span >= oneDay
               ? CommonScreensManager::Instance()->GetShortDateText(ToUnixTimestampMilliseconds(end) / 1000 +
                                                                    ToLocalTime(end).tm_gmtoff)
               : LocalTimeText(end, Localize(GameplaySettings::AdditionalLocalized().childFormatTimer));
  }
  return isShort || span >= oneDay ? CommonScreensManager::GetShortTimerText(span) : GetLongTimerText(span);
}

std::string UITimer::LocalizeTemplate(const std::string& timerTemplate) {
  const std::string text = Localize(timerTemplate);
  // The replacement works on the localized text, and it needs a {0} of its own for the time to
  // appear.
  return Profile::IsChild()
             ? ReplaceAll(text, "in {0}", GameplaySettings::AdditionalLocalized().childTextTimer)
             : text;
}

std::string UITimer::GetText(const std::string& timerTemplate, TimeSpan span, bool isShort) {
  const std::string time = GetFormatForTimer(span, isShort);
  if (timerTemplate.empty()) return time;
  // Must match the case in which GetFormatForTimer returns a date, or "on" would stand before a
  // time of day.
  const bool isDate = Profile::IsChild() && span >= oneDay;
  return Format(LocalizeTemplate(timerTemplate), isDate ? Format(Localize("on {0}"), time) : time);
}

void UITimer::Repaint() { SetTextSafe(_timerLabel, GetText(_timerTemplate, _timeRemains, _shortTimeFormat)); }

void UITimer::ShowHeader(bool main) {
  SetActiveSafe(_mainHeader, main);
  SetActiveSafe(_alternativeHeader, !main);
}

void UITimer::OnFrame() {
  constexpr std::chrono::seconds tick(1);
  if (_timeRemains == TimeSpan::zero()) return;
  if (const TimeSpan jump = _clockJump.SinceLastCall(); jump > TimeSpan()) {
    // The extra second is taken off again by the step below, which _dt = 1 forces in this same
    // frame. With 100 seconds left, a jump of 30 gives 71 and then 70.
    _timeRemains = std::max(_timeRemains - jump, TimeSpan::zero()) + tick;
    _dt = 1;
  }
  _dt += Time::Delta();
  if (_dt < 1) return;
  // The rest is kept, so 1.2 seconds of frames make one step and leave 0.2. After a long frame,
  // the frames that follow catch up one step at a time.
  _dt -= 1;
  _timeRemains -= tick;
  // Drops a last fraction, so that a span of 5.4 seconds ends after five steps at exactly zero,
  // which the tests for the action and for standing still rely on.
  if (_timeRemains < tick) _timeRemains = {};
  Repaint();
  // The action is copied, because it often starts the timer again with another one.
  if (const auto onComplete = _onComplete; onComplete && _timeRemains == TimeSpan::zero()) onComplete();
}

void UITimer::Describe(FieldTable& table) {
  table.Field("timerLabel", &UITimer::_timerLabel);
  table.Field("mainHeader", &UITimer::_mainHeader, "none");
  table.Field("alternativeHeader", &UITimer::_alternativeHeader, "none");
  table.Field("shortTimeFormat", &UITimer::_shortTimeFormat);
  table.Field("timerTemplate", &UITimer::_timerTemplate);
}

}  // namespace zr
