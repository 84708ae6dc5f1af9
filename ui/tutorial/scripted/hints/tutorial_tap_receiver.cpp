/*
 * Registers the tap receiver, whose behaviour is all inline in its header.
 */
#include "ui/tutorial/scripted/hints/tutorial_tap_receiver.h"

namespace zr {

template struct Registered<TutorialUITapReceiver>;

}  // namespace zr
