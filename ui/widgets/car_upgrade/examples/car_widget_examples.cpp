/*
 * Adds the showcase screen to the screen examples while a namespace constant is being initialized.
 */
#include "ui/examples/screen_examples.h"
#include "ui/widgets/car_upgrade/car_widgets_showcase.h"

namespace zr {
namespace {

const bool carWidgetExamplesAdded = AddScreenExamples({
    {"CarWidgetsShowcase", "", []() -> Routine { co_return CarWidgetsShowcaseScreen::Show(); }},
});

}  // namespace
}  // namespace zr
