/*
 * Offers the short break as a screen example: it requests a ticket ad without callbacks and
 * finishes once the break is active.
 */
#include "services/ads/ads_manager.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/ads/short_break_screen.h"

namespace zr {

namespace {

Routine PlayExampleVideo() {
  AdsManager::PlayAd(AdsManager::Placement::Tickets, {}, {});
  while (!ShortBreakScreen::IsActive()) co_await NextFrame();
}

const bool adExamplesAdded = AddScreenExamples({{"ShortBreak", "", &PlayExampleVideo}});

}  // namespace

}  // namespace zr
