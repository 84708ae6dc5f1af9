#include "services/ads/ads_manager.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/ads/placeholder_video_screen.h"

namespace zr {

namespace {

Routine PlayExampleVideo() {
  AdsManager::PlayAd(AdsManager::Placement::Tickets, {}, {});
  while (!PlaceholderVideoScreen::IsActive()) co_await NextFrame();
}

const bool adExamplesAdded = AddScreenExamples({{"PlaceholderVideo", "", &PlayExampleVideo}});

}  // namespace

}  // namespace zr
