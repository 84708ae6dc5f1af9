/*
 * Writes a count and its maximum to a bar and a label, then lets SetProgressColor choose between
 * the running and the finished look.
 */
#include "ui/widgets/display/ui_progress.h"

#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<UIProgress>;

void UIProgress::Set(int count, int maximum) {
  // 3 of 4 fills 0.75, and 7 of 5 stays at 1 although the label gets both numbers. The test for
  // the maximum also prevents a division by zero.
  if (_commonProgress) _commonProgress->fillAmount = maximum > 0 ? Clamp01(float(count) / float(maximum)) : 1;
  FormatSafe(_label, count, maximum);
  SetProgressColor(count >= maximum);
}

void UIProgress::SetProgressColor(bool complete) {
  SetActiveSafe(_commonProgress, !complete);
  SetActiveSafe(_doneProgress, complete);
  if (_label) SetColorSafe(_label->TextLabel(), complete ? _txtColorDone : _txtColorRegular);
}

void UIProgress::Describe(FieldTable& table) {
  table.Field("commonProgress", &UIProgress::_commonProgress);
  table.Field("doneProgress", &UIProgress::_doneProgress);
  table.Field("label", &UIProgress::_label);
  table.Field("txtColorDone", &UIProgress::_txtColorDone);
  table.Field("txtColorRegular", &UIProgress::_txtColorRegular);
}

}  // namespace zr
