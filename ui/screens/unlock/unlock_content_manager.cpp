/*
 * Looks for newly available content and lets the first observer that has some announce it. Profile
 * updates and changes of the screen stack lead to CheckContentUnlock, while screens may ask
 * through TryUnlockContent. Both drop the routine that was waiting and may start a new one, which
 * ends in UpdateAfterDelay. There the pending callback goes to the observer, and the manager looks
 * again for the next piece. A successful synchronisation only resets the observers' baselines.
 */
#include "ui/screens/unlock/unlock_content_manager.h"

#include <utility>

#include "foundation/dev/automatic_popups.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/upward/game_server_link.h"
#include "foundation/upward/screen_stack.h"
#include "race/session/scene/race.h"
#include "server/profile/profile.h"
#include "ui/screens/campaign/chapter/campaign_chapter_screen.h"
#include "ui/screens/campaign/race_info/campaign_race_info_popup.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/offers/scene/offer_scene_screen.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/screens/unlock/content_observers.h"
#include "ui/screens/unlock/features_observer.h"
#include "ui/screens/unpack/screen/unpack_screen.h"

namespace zr {

template struct Registered<UnlockContentManager>;

namespace {

template <class... Observers>
void AddObservers(std::vector<std::unique_ptr<IUnlockContentObserver>>& list) {
  (list.push_back(std::make_unique<Observers>()), ...);
}

}  // namespace

// Defined here because the header merely declares IUnlockContentObserver, and destroying the list
// of unique_ptr needs the complete type.
UnlockContentManager::UnlockContentManager() = default;
UnlockContentManager::~UnlockContentManager() = default;

// The subscriptions end with the manager.
void UnlockContentManager::LateInit() {
  namespace features = FeaturesObserver;
  // LateInit can run more than once; without this each observer would be in the list twice.
  _unlockObservers.clear();
  // The order decides what is announced first when several things are new at once.
  AddObservers<UnlockLeagueSlotObserver, UnlockCampaignChapterObserver, UnlockCampaignBlockObserver,
               UnlockSeasonPassPopupObserver, features::UnlockDailyLogin7, features::UnlockDailyRewards,
               features::UnlockNewUserTasks, features::UnlockSeasonPass, features::UnlockCollections,
               features::UnlockLeagues, features::UnlockLeagueBox, features::UnlockChallenges,
               features::UnlockWeeklyChallenges, features::UnlockSkinSelectScreen>(_unlockObservers);
  for (Feature feature : {Feature::Offers, Feature::ShopDailyDeals, Feature::AdsButton, Feature::ShopSkins,
                          Feature::InboxButton, Feature::NewsPopup})
    _unlockObservers.push_back(std::make_unique<features::UnlockByTutorialStepInSettings>(feature));

  const auto listen = [this](Notification<>& event, void (UnlockContentManager::*handler)()) {
    // Removing first keeps a repeated LateInit from subscribing the same handler twice.
    event.Remove(this, handler);
    event.Add(this, handler);
  };
  listen(Profile::onProfileUpdate, &UnlockContentManager::CheckContentUnlock);
  listen(ScreenController::Instance().onScreenStackChanged, &UnlockContentManager::CheckContentUnlock);
  listen(GameServerLink::onSyncSuccess, &UnlockContentManager::ResetUnlockObservers);
}

void UnlockContentManager::ResetUnlockObservers() {
  for (const auto& observer : _unlockObservers) observer->Init();
}

// An observer whose turn is refused is passed over, and the search goes on behind it. One with an
// empty turn shows nothing and needs no permission.
IUnlockContentObserver* UnlockContentManager::GetNewContentunlocked() {
  for (const auto& observer : _unlockObservers)
    if (observer->IsNewContentUnlocked() &&
        (observer->Turn().empty() || AutomaticPopups::MayTakeTurn(observer->Turn())))
      return observer.get();
  return nullptr;
}

// A party's page may cover an announcement, which then waits below it. A player who improves his car for a race is left
// to his way there.
bool UnlockContentManager::IsNotAllowedScreensInTheStack() {
  return UnlockScreen::InStack() || Upward<ScreenStack>::Get().IsPopupOnTop() || UnpackScreen::InStack() ||
         RewardsScreen::InStack() || OfferSceneScreen::InStack() || CampaignRaceInfoPopUp::InStack();
}

// An announcement that opened just before a scene is replaced would go with it, and leave its feature locked.
bool UnlockContentManager::CanNotShowPopup() {
  return IsNotAllowedScreensInTheStack() || CampaignChapterScreen::IsActiveAndShowingSequence() ||
         UnpackScreen::HasUnpackingCars() || Race::Instance() || LoadingSceneManager::IsLoading();
}

void UnlockContentManager::StopWaiting() {
  StopAllRoutines();
  // The callback is taken out before it runs, so if it leads back here it is not called a second
  // time.
  if (const auto onComplete = std::exchange(_onComplete, {})) onComplete();
}

void UnlockContentManager::CheckContentUnlock() {
  StopWaiting();
  // These obstacles end the look instead of delaying it: closing such a screen changes the stack
  // and brings a new look. A race, a loading scene or cars being unpacked are waited for in
  // TryLater.
  if (!GarageScreen::InStack() || IsNotAllowedScreensInTheStack() ||
      CampaignChapterScreen::IsActiveAndShowingSequence() || !GetNewContentunlocked())
    return;
  StartRoutine(CanNotShowPopup() ? TryLater() : UpdateAfterDelay());
}

void UnlockContentManager::TryUnlockContent(std::function<void()> onComplete) {
  StopWaiting();
  _onComplete = std::move(onComplete);
  // The caller is not kept waiting for an obstacle: its callback runs at once.
  if (CanNotShowPopup())
    StopWaiting();
  else
    StartRoutine(UpdateAfterDelay());
}

Routine UnlockContentManager::TryLater() {
  constexpr float secondsBetweenLooks = 1;
  while (CanNotShowPopup()) co_await Seconds(secondsBetweenLooks);
  co_await UpdateAfterDelay();
}

Routine UnlockContentManager::WaitUntilCanShowPopup() {
  constexpr float secondsBetweenLooks = 0.5f;
  while (CanNotShowPopup()) co_await Seconds(secondsBetweenLooks);
}

Routine UnlockContentManager::UpdateAfterDelay() {
  // Each new event restarts the routine, so several changes within one frame end in a single look.
  co_await NextFrame();
  co_await WaitUntilCanShowPopup();

  // Asked again, because the news may have gone during the wait.
  if (IUnlockContentObserver* observer = GetNewContentunlocked()) {
    if (const std::string turn = observer->Turn(); !turn.empty()) AutomaticPopups::TakeTurn(turn);
    // Handing the callback over empties the member; otherwise the check below would run it while
    // the announcement is still open.
    observer->ShowNotification(std::exchange(_onComplete, {}));
  }
  // Goes on to the next piece after a silent unlock, or runs the callback if nothing was new. It
  // stays last because it stops the manager's routines, this one included.
  CheckContentUnlock();
}

}  // namespace zr
