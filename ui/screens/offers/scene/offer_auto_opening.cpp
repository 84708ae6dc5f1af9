#include <algorithm>
#include <map>

#include "foundation/dev/automatic_popups.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/calendar.h"
#include "meta/offers/offers_helper.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/campaign/chapter/campaign_chapter_screen.h"
#include "ui/screens/garage/scene/state_controllers.h"
#include "ui/screens/offers/scene/offer_scene_screen.h"
#include "ui/screens/tasks/first_days_login_popup.h"
#include "ui/screens/unlock/unlock_content_manager.h"
#include "ui/screens/unpack/screen/unpack_screen.h"

// The part of OfferSceneScreen that decides when an offer may open by itself.
namespace zr {

namespace {

struct OfferOpenings : Living {
  std::map<std::string, int64_t> openedAt;  // by offer, in Unix seconds, since the start of the program
  bool isAutoOpenPending = false;           // an offer was shown, and no main section since
  Notification<>::Token stackListener = 0;
};

const std::vector<std::string> resetAutoOpenPendingScreens = {
    "CollectionsMainScreen", "CampaignMainScreen", "CarListScreen",   "EventsScreen",
    "LeagueModeScreen",      "ProfileScreen",      "CommunityScreen", "ShopScreenWithTabs"};

bool IsAnyOnTop(const std::vector<std::string>& classNames) {
  return std::ranges::any_of(classNames, ScreensByName::IsTop);
}

bool IsLoginRewardDue() {
  const auto presenter = FirstDaysLoginRewardsPopupPresenter::Instance();
  return presenter && !presenter->HasFinished() && presenter->CanFinish();
}

Routine WaitValidScreenToAutoOpen(OfferPtr offer) {
  while (!AutomaticPopups::AreOn() || WorldState<OfferOpenings>().isAutoOpenPending ||
         !IsAnyOnTop(offer->AutoOpenScreenTypes()))
    co_await NextFrame();
}

// The blurred background needs a frame in which the scene was drawn.
Routine WaitCameraRenderToAutoOpen() {
  co_await NextFrame();
  co_await NextFrame();
}

}  // namespace

bool OfferSceneScreen::IsAutoOpenedPerAppStart(const Offer* offer) {
  return offer && WorldState<OfferOpenings>().openedAt.contains(offer->Id());
}

bool OfferSceneScreen::WasOpenedToday(const Offer& offer) {
  const auto& openedAt = WorldState<OfferOpenings>().openedAt;
  const auto found = openedAt.find(offer.Id());
  // A super offer always counts as opened by itself today.
  return (found != openedAt.end() && IsNewDayTimestamp(found->second)) ||
         (offer.IsAutoOpenedPerDay() && !offer.IsSuperOffer());
}

void OfferSceneScreen::NoteOpened(const Offer& offer) {
  OfferOpenings& openings = WorldState<OfferOpenings>();
  openings.openedAt[offer.Id()] = UnbiasedTime::ToUnixSeconds();
  if (!std::exchange(openings.isAutoOpenPending, true))
    openings.stackListener =
        ScreenController::Instance().onScreenStackChanged.Add(&openings, [] { OnScreenStackChanged(); });
}

void OfferSceneScreen::OnScreenStackChanged() {
  if (IsAnyOnTop(resetAutoOpenPendingScreens)) ClearPendingFlag();
}

void OfferSceneScreen::ClearPendingFlag() {
  OfferOpenings& openings = WorldState<OfferOpenings>();
  if (std::exchange(openings.isAutoOpenPending, false))
    ScreenController::Instance().onScreenStackChanged.Remove(openings.stackListener);
}

Routine OfferSceneScreen::WaitConditionsToAutoOpen(OfferPtr offer, Ref<RGStateCtrlScene> controller) {
  while (controller && !controller->IsLoaded()) co_await NextFrame();
  while (UnpackScreen::HasUnpackingCars()) co_await NextFrame();
  // What the later conditions wait for may itself come on top, and the offer must not cover it.
  do {
    co_await WaitValidScreenToAutoOpen(offer);
    co_await WaitCameraRenderToAutoOpen();
    while (IsLoginRewardDue()) co_await NextFrame();
    while (CampaignChapterScreen::IsActiveAndShowingRewardSequence()) co_await NextFrame();
  } while (!IsAnyOnTop(offer->AutoOpenScreenTypes()) || LoadingSceneManager::IsLoading() ||
           UnlockContentManager::Instance()->IsAnyUnlockAvailable() ||
           !AutomaticPopups::TryTakeTurn(offer->Id()));
}

Routine OfferSceneScreen::TryAutoOpenCoroutine(OfferPtr offer, std::function<void(bool)> onEnd) {
  const auto report = [&onEnd](bool isOpened) {
    if (onEnd) onEnd(isOpened);
  };
  if (!offer) {
    LogError("Can`t auto open 'null' offer!");
    co_return report(false);
  }
  if (WasOpenedToday(*offer)) co_return report(false);
  const Ref<RGStateCtrlScene> controller = GetRaceGarageStateCtrlScene();
  if (!controller) {
    LogError("Can`t auto open - can't find '{0}' in '{1}'!", "RGStateCtrlScene", "RaceGarageManager");
    co_return report(false);
  }

  co_await WaitConditionsToAutoOpen(offer, controller);
  if (!OffersHelper::Instance()) {
    // It is no fault when the garage has been unloaded meanwhile, as it is for a new season's art.
    if (controller) LogError("Can`t auto open - '{0}' is 'null'!", "OffersHelper");
    co_return report(false);
  }

  // Every update of the offers has made a new object of it.
  const OfferPtr current = OffersHelper::FindOfferById(offer->Id());
  if (!current || current->IsExpired()) co_return;
  current->SetAutoOpenedPerDay(true);
  Open(current);
  report(IsAutoOpenedPerAppStart(current.get()));
}

}  // namespace zr
