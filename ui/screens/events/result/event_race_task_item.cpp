/*
 * Paints one line of the race statistics: a name, a scaled value with an optional unit, and the
 * colours of its highlighted or plain state. Repaint takes the raw count, has ValueText turn it
 * into digits, and only then localizes the number.
 */
#include "ui/screens/events/result/event_race_task_item.h"

#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/core/log.h"

namespace zr {

void EventRaceRewardTaskItem::Repaint(const std::string& name, int value, bool highlighted, float factor,
                                      const std::string& postfix) {
  const Palette& palette = highlighted ? _enabledPalette : _disabledPalette;
  _stick1->color = palette.stick1;
  _stick2->color = palette.stick2;
  _back->color = palette.back;
  _taskNameLabel->color = _taskRewardLabel->color = palette.text;
  _taskNameLabel->text = Localize(name);
  _taskRewardLabel->text =
      LocalizeNumber(ValueText(value, factor)) + (postfix.empty() ? "" : Localize(postfix));
}

// In whole hundredths: with floats, 5 times 0.01 would be cut to 0.04.
std::string EventRaceRewardTaskItem::ValueText(int value, float factor) {
  constexpr int64_t millionths = 1'000'000;
  // The float nearest to 0.01 lies slightly below it, and rounding to whole millionths restores
  // exactly 10000. A factor of 1 becomes 1000000, which the next line prints without decimals.
  const int64_t exactFactor = std::llround(double(factor) * millionths);
  if (value == 0 || exactFactor == millionths) return std::to_string(value);
  // The 64-bit factor keeps the product from overflowing an int. A value of 1234 at 0.01 gives
  // 1234 * 10000 * 100 / 1000000 = 1234 hundredths, shown as 12.34. Anything finer than a
  // hundredth is cut off.
  const int64_t hundredths = value * exactFactor * 100 / millionths;
  return Format("{0}.{1:D2}", hundredths / 100, hundredths % 100);
}

void EventRaceRewardTaskItem::Palette::Describe(FieldTable& table) {
  using T = EventRaceRewardTaskItem::Palette;
  table.Field("stick1", &T::stick1).Field("stick2", &T::stick2).Field("back", &T::back);
  table.Field("text", &T::text);
}
void EventRaceRewardTaskItem::Describe(FieldTable& table) {
  using T = EventRaceRewardTaskItem;
  table.Field("disabledPalette", &T::_disabledPalette).Field("enabledPalette", &T::_enabledPalette);
  table.Field("taskNameLabel", &T::_taskNameLabel).Field("taskRewardLabel", &T::_taskRewardLabel);
  table.Field("stick1", &T::_stick1).Field("stick2", &T::_stick2).Field("back", &T::_back);
}
template struct Registered<EventRaceRewardTaskItem>;

}  // namespace zr
