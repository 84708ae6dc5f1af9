/*
 * Adds three level screens to the list of examples, each with a coroutine that opens it, through a
 * constant whose initializer makes the call as the program starts.
 */
#include "server/upward/level_up_popup.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/levels/level_progression_screen.h"
#include "ui/screens/levels/level_up_screens.h"

namespace zr {
namespace {

const bool levelExamplesAdded = AddScreenExamples({
    {"LevelUpScreen_V2", "", []() -> Routine { co_return LevelUpScreenV2::Open()->Repaint(3, {}); }},
    {"LevelUpScreen", "", []() -> Routine { co_return Upward<LevelUpPopup>::Get().ShowLevelUp(); }},
    {"LevelProgressionScreen", "", []() -> Routine { co_return LevelProgressionScreen::Show(); }},
});

}  // namespace
}  // namespace zr
