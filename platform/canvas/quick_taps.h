#pragma once

#include "platform/maths/maths.h"
#include "platform/scene/object.h"

namespace zr {

// Several taps at one place, with neither a pause nor a tap elsewhere between them. All of them count while the control stays
// that the first one has pressed. Once that is covered, or gone with its page, the rest press nothing else there, unless the
// new picture could be seen for a second and the taps are slower than a double click's. They go on where a page swaps its
// buttons, as for the next card.
class QuickTaps {
 public:
  // For a click handler whose control stays, but would pay once more or answer another question: the rest press nothing.
  static void End();
  // For one that puts its next step in its own place, as "Confirm" after "Level up": the rest press that.
  static void GoOn();

  // For the interface, with every press and release. Tells whether a press may click the control that it has hit.
  static bool MayClick(Vec2 place, Ref<SceneObject> control);
  static void Release(Vec2 place);
};

}  // namespace zr
