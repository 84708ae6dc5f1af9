#pragma once

#include "foundation/localization/label_localizator.h"
#include "platform/canvas/graphic.h"

namespace zr {

// A bar with a label that shows a count of a maximum, and looks different once it is complete.
class UIProgress : public Component {
 public:
  void Set(int count, int maximum);  // a maximum of 0 is complete
  void SetProgressColor(bool complete);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _commonProgress;
  Ref<SceneObject> _doneProgress;
  Ref<FormatLabel> _label;  // {0} is the count, {1} the maximum
  Color _txtColorDone, _txtColorRegular;
};

}  // namespace zr
