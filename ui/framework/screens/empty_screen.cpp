/*
 * Instantiates the registration of a screen that adds nothing itself.
 */
#include "ui/framework/screens/empty_screen.h"

namespace zr {

template struct Registered<EmptyScreen>;

}  // namespace zr
