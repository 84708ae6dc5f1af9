/*
 * Registers two examples that open the event hub: one with the profile as it stands, one after
 * clearing the WeeklyChallenges bit in its feature locks.
 */
#include "foundation/upward/features.h"
#include "server/profile/profile.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/challenges/hub/event_hub_screen.h"

namespace zr {
namespace {

const bool eventHubExamplesAdded = AddScreenExamples({
    {"EventHub_V3", "", []() -> Routine { co_return EventHUBScreen::Open(); }},
    {"EventHub_V3", "locked",
     []() -> Routine {
       Profile::Client().featureLocks.Edit() &= ~int32_t(Feature::WeeklyChallenges);
       co_return EventHUBScreen::Open();
     }},
});

}  // namespace
}  // namespace zr
