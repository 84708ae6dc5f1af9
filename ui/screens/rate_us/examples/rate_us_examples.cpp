/*
 * Registers an example during static initialisation that opens the rate-us screen with the race
 * reason.
 */
#include "ui/examples/screen_examples.h"
#include "ui/screens/rate_us/rate_us_screen.h"

namespace zr {
namespace {

const bool rateUsExamplesAdded = AddScreenExamples({
    {"RateUsScreen", "",
     []() -> Routine { co_return RateUsScreen::Open(AnalyticEventRate::ShowReason::Race); }},
});

}  // namespace
}  // namespace zr
