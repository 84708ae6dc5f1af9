#pragma once

#include "ui/framework/screens/base_screen.h"

namespace zr {

// A screen without content. The game has no use for it; ui/examples/sheet.h fills it for the gallery and the tests.
class EmptyScreen : public SimpleScreen<EmptyScreen> {};

}  // namespace zr
