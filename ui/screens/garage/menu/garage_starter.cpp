/*
 * Brings the player's state up to date when the garage is created, and decides which automatic
 * screen may open over the main menu. OnCreateGarage keeps the screen that OnFeatureChanged later
 * repaints, so it has to run before a feature changes in an active garage.
 * TryAutoOpenScreenOrPopup puts off its look by a frame; that look tries promo rewards, then news,
 * then an instant box, and stops at the first that opens. What was shown is noted in the profile
 * or the local saves, which is how one visit knows of another. OnFrame polls for a new season, and
 * GarageTutorial redirects a beginner once.
 */
#include "ui/screens/garage/menu/garage_starter.h"

#include <algorithm>

#include "foundation/dev/automatic_popups.h"
#include "foundation/saves/local_saves.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/calendar.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/achievements/achievement_controller.h"
#include "meta/features/features_locker.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "meta/leagues/league_manager.h"
#include "meta/mail/inbox_manager.h"
#include "meta/offers/offers_helper.h"
#include "meta/registry/player_stats_service.h"
#include "meta/registry/services_manager.h"
#include "meta/seasons/seasons_manager.h"
#include "meta/tutorial/tutorial_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/core/world_state.h"
#include "platform/scene/world.h"
#include "schema/types/analytics.h"
#include "schema/types/cars.h"
#include "schema/types/global_events.h"
#include "schema/types/seasonal_event.h"
#include "schema/types/seasonal_event_calls.h"
#include "schema/types/shop_calls.h"
#include "server/calls/car_calls.h"
#include "server/calls/event_calls.h"
#include "server/calls/shop_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "services/notifications/local_notifications_manager.h"
#include "services/support/support_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/matchmaking/network_game.h"
#include "ui/screens/events/list/small_event_screens.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/global_events/hub/global_event_screen.h"
#include "ui/screens/global_events/seasonal/halloween_screen.h"
#include "ui/screens/inbox/inbox_popup.h"
#include "ui/screens/inbox/mailing_screen.h"
#include "ui/screens/inbox/news/news_frame.h"
#include "ui/screens/offers/notifications/auto_open_offer_popup.h"
#include "ui/screens/offers/notifications/offer_notification_widget.h"
#include "ui/screens/social/friends/friend_list.h"
#include "ui/screens/unpack/screen/unpack_screen.h"
#include "ui/tutorial/steps/tutorial_helper.h"
#include "ui/upward/lootbox_screens.h"

namespace zr {

template struct Registered<GarageStarter>;
template struct Registered<GarageTutorial>;

namespace {

// Kept in the world state and not in the component, so that the static IsFirstLoaded can answer
// without a GarageStarter at hand.
struct GarageStartState {
  bool isFirstLoaded = false;
};

}  // namespace

bool GarageStarter::IsFirstLoaded() { return WorldState<GarageStartState>().isFirstLoaded; }

void GarageStarter::OnCreateGarage(GarageScreen& screen) {
  _garageScreen = screen;
  server::UpdateDailyItems({});
  FriendList::Update();
  WorldState<GarageStartState>().isFirstLoaded = true;
  // The flag is read from the server's copy of the profile, so the conversion is asked for again
  // at each creation of the garage until that copy has it set.
  if (!Profile::Server().carPartsConverted) {
    LogInfo("Convert car parts for new version after (1.4.2)!");
    server::ConvertCarParts();
  }
  // OnEnabled takes the main platform's car from these fleets.
  Profile::Instance()->Fleets().LoadFromProfile(Profile::Client());
  ServicesManager::GetPlayerStatsService()->isRaceRestarted = false;
  LeagueManager::Instance()->UpdateStatus();
  // Goes before TryShowGlobalEventScreen, which reads the active events.
  GlobalEventManager::Update();
  TryShowGlobalEventScreen();
  GlobalEventManager::GlobalEvents().AutoConvertCurrency();
  TryConvertSeasonalCurrency();
  SupportManager::ReloginIfNeeded();
  AchievementController::Instance()->CheckPlatformAchievements();
  // Not once the menu starts, because another page, such as that of the party, may cover it before it ever does.
  if (LostRace& lostRace = NetworkGame::Instance().lostRace; lostRace.IsAwaited())
    lostRace.LookForReport();
  else
    InboxManager::Utils::ValidateOnlineRaceReward([] {});
}

// Once a day, and not on the first: the daily rewards open on the second. The profile keeps the earliest time of the
// next opening. A beginner's lessons are not interrupted.
void GarageStarter::TryShowGlobalEventScreen() {
  if (!AutomaticPopups::AreOn()) return;
  const std::vector<GlobalEventRow> rows = GlobalEventManager::ActiveEventsData();
  // An empty list has to end here, because front() is taken below without another test.
  if (rows.empty() || !FeaturesLocker::IsUnlocked(Feature::Events) ||
      !FeaturesLocker::IsUnlocked(Feature::DailyRewards) || TutorialManager::IsRunning())
    return;
  // The first active event alone is considered; a second one gets no screen here.
  const schema::GlobalEvent event = rows.front()->eventId;
  auto& nextTimes = Profile::Client().GELastTimeWasOpened;
  const DateTime now = UnbiasedTime::Now();
  // The entry is the start of the day after the last opening. Opened on Monday at 15:00, it holds
  // Tuesday 00:00: on Monday at 20:00 that is still ahead and the method returns, on Tuesday at
  // 09:00 it has passed and the screen may open. An event without an entry goes straight on.
  if (nextTimes->contains(event) && nextTimes[event] >= ToCalendarTicks(now)) return;
  // The turn is asked for last, so an event that is shop-only, or was turned away above, does not
  // use it up.
  if (GlobalEventManager::EventIsShopOnly(rows.front()) || !AutomaticPopups::TryTakeTurn("Event")) return;
  // The main menu is still being made, and has to lie below the event's screen.
  CoroutineStarter::InvokeAfterFrames(
      1, GlobalEventManager::IsSeasonal(rows.front()) ? HalloweenScreen::Show : GlobalEventScreen::Show);
  // The day is added before rounding down, which gives the coming midnight and not the last one.
  // It is written when the screen is scheduled, so a second garage made in the same frame finds
  // the day taken.
  nextTimes.Edit()[event] = ToCalendarTicks(StartOfDay(now + std::chrono::days(1)));
  Profile::Instance()->SaveProfileOnlyLocal();
}

void GarageStarter::TryConvertSeasonalCurrency() {
  // While the shop is open the flag stays false, so a later creation of the garage tries again.
  // Once set, it is not cleared when the request fails: this component tries once.
  if (_halloweenShown || HalloweenEvent::IsActiveShop()) return;
  _halloweenShown = true;
  int64_t held = 0;
  // Amounts of all currencies are added up only to see whether there is anything to convert: 30 of
  // one and 12 of another make 42, and the request goes out.
  for (const auto& [currency, amount] : Profile::Server().halloweenInfo->cash) held += amount;
  if (held == 0) return;
  AnalyticEventContentUnlock::BeforeSpecialEventEnds();
  // Both callbacks hold this popup, so either a reply or an error closes it.
  const auto wait = WaitPopupScreen::TimeoutAware([](auto) {}, 0);
  server::RequestHalloweenCashConvert({})
      .OnResult([wait](const schema::TConvertCashResponse& reply) {
        // Comes before the early returns, so that a refused conversion does not leave the popup
        // standing.
        wait->Done();
        if (reply.result != schema::TConvertCashCode::success || !reply.serverProfile) return;
        Profile::Instance()->SetServerProfileFromServer(reply.serverProfile);
        // The new profile has been taken over by now; a conversion that yields nothing skips just
        // the reward screen.
        if (reply.softReceived < 1) return;
        EventEndingRewardScreen::Show("Gear", CapAmount(reply.softReceived));
        AnalyticEventContentUnlock::PickUpSpacialEventEndReward();
      })
      .OnError([wait] { wait->Done(); });
}

// The way back to the menu repaints it twice in one frame. Two looks would open two popups.
void GarageStarter::TryAutoOpenScreenOrPopup() {
  // Runs at once on each call, while the look for popups waits a frame.
  LocalNotificationsManager::TryOpenScreen();
  // Stopping the pending look leaves one: two repaints in frame 10 both aim at frame 11, and the
  // second alone gets there.
  _popupLook.Stop();
  _popupLook = CoroutineStarter::InvokeAfterFrames(this, 1, &GarageStarter::OpenFirstDuePopup);
}

void GarageStarter::OpenFirstDuePopup() {
  // Nothing is put off here. A look that is given up comes again with the next call of
  // TryAutoOpenScreenOrPopup.
  if (ScreensByName::InStack("CollectionsMainScreen") || WaitPopupScreen::InStack()) return;
  if (TryShowPromoRewards()) return;
  // Asked in this order, the turn for news is not taken on a day without news. If the turn is
  // refused, the instant box still gets its chance.
  if (IsNewsDue() && AutomaticPopups::TryTakeTurn("News")) return ShowNews();
  Upward<LootboxScreens>::Get().OpenIfHaveInstantBox(false);
}

bool GarageStarter::TryShowPromoRewards() {
  auto& unseen = Profile::Client().playerNotSeeYet;
  // During a tutorial the ids stay in the profile, so the rewards are shown at a later look.
  if (Tutorial().EnableTutorial() || TutorialManager::IsRunning() ||
      unseen->shopItemsForActivatedPromoCodes.empty())
    return false;
  ItemList rewards;
  for (const std::string& id : unseen->shopItemsForActivatedPromoCodes) {
    // An id without a shop item is logged and passed over, so it does not hold back the rewards of
    // the others.
    if (const ShopItemPtr item = ShopItems::GetItem(id))
      rewards.insert(rewards.end(), item->dropItemsIds.begin(), item->dropItemsIds.end());
    else
      LogError("Shop item remote prefab not found for id::{0}", id);
  }
  AnalyticEventContentUnlock::BeforePickPreRegistration();
  // Cleared and saved before the screen opens, so the same rewards are not presented again if the
  // program ends while it is up.
  unseen.Edit().shopItemsForActivatedPromoCodes.Edit().clear();
  Profile::Instance()->SaveProfile();
  AnalyticEventContentUnlock::PickPreRegistration();
  MailingScreen::OpenAndroidPreRegistrationPromo(rewards);
  return true;
}

// News comes at most once a day through the time that ShowNews stamps. Stamped on Monday at 18:00,
// it is not earlier than the start of Monday, so the test fails for the rest of that day and
// passes from Tuesday on.
bool GarageStarter::IsNewsDue() {
  return AutomaticPopups::AreOn() && FeaturesLocker::IsUnlocked(Feature::NewsPopup) &&
         Profile::Client().analyticsData->sessionNumber >=
             RemotePrefabsManager::GetCustomSettingInt(sessionToUnlockNewsKeySetting) &&
         !TutorialProcessor::JustFinishTutorial() &&
         FromUnixTimeStampSeconds(LocalSaves::Saves().lastSessionTimestamp) <
             StartOfDay(UnbiasedTime::Now()) &&
         NewsFrame::IsTimeOfNews();
}

void GarageStarter::ShowNews() {
  // With the inbox already in the stack nothing new opens, but the day is stamped all the same.
  if (!InboxPopup::InStack()) InboxPopup::ShowNews();
  LocalSaves::Saves().lastSessionTimestamp = UnbiasedTime::ToUnixSeconds();
  LocalSaves::Save();
}

// The season's super offers stay among the current ones after they were taken, but don't open any more.
bool GarageStarter::HasAutoOpenOffers() const {
  // An offer counts if it is not purchased and at least one of the two widgets lists its type.
  return std::ranges::any_of(OffersHelper::CurrentOffers(), [&](const OfferPtr& offer) {
    return !offer->IsPurchased() && (_autoOpenOfferPopup->ContainsOfferType(offer->Type()) ||
                                     _offerNotificationWidget->ContainsOfferType(offer->Type()));
  });
}

void GarageStarter::AutolaunchLocalNetworkRace() {
  // A second call while the first is still waiting or loading does nothing.
  if (WaitPopupScreen::IsActive() || LoadingSceneManager::loadingRace) return;
  constexpr float longestWait = 30;  // seconds
  const auto wait = WaitPopupScreen::TimeoutAware([](auto) {}, 0);
  LoadingSceneManager::StartGame(LoadingSceneManager::TypeHandle::Client, SceneName::NY_BIG, "localhost");
  // Serves for both endings, so the popup closes when the race starts loading and also when 30
  // seconds pass without that.
  const auto done = [wait] { wait->Done(); };
  CoroutineStarter::WaitForCondition([] { return LoadingSceneManager::loadingRace; }, done, longestWait,
                                     done);
}

void GarageStarter::OnStarted() {
  // The routine belongs to the platforms manager and, being static, uses no member of this
  // component. A run that draws nothing needs no icons.
  if (World::Current().GetSettings().drawing)
    CoroutineStarter::StartOn(GaragePlatformsManager::Instance(), WarmIcons());
}

// Icons are painted on the processor, so they are asked for one at a time, once the menu has slid in. A screen that opens
// meanwhile needs the time for its own.
Routine GarageStarter::WarmIcons() {
  constexpr float startDelay = 1, pause = 0.1f;  // seconds
  // Does nothing with the icon; the request itself is what counts.
  const OnIcon keep([](const Icon&) {});
  // Filled before the first wait, with the season's pictures ahead of the cars. The closures copy
  // the picture's name and the car's id, because they run long after the loops have ended.
  std::vector<std::function<void()>> requests;
  if (SeasonsManager::IsSeasonActiveAndUnlocked())
    for (const std::string& picture : SeasonsManager::Instance()->GetSliderImages(true))
      requests.emplace_back([=] { IconManager::GetSeasonSlider(picture, keep); });
  for (const CarInfo::CarPtr& car : CarInfo::CarAllList())
    requests.emplace_back([=, id = car->id] { IconManager::GetCarIconAsync(id, keep, false); });

  co_await Seconds(startDelay);
  // With 40 requests the first goes out after 1 second and the last no sooner than 1 + 39 × 0.1 =
  // 4.9 seconds. An unsettled top screen holds the queue but drops nothing from it.
  for (const std::function<void()>& request : requests) {
    while (!DynamicTutorialHelper::IsTopSettled()) co_await NextFrame();
    request();
    co_await Seconds(pause);
  }
}

void GarageStarter::OnEnabled() {
  // OnDisabled removes the same two handlers, so a disabled component gets no calls and enabling
  // it again does not add them twice.
  FeaturesLocker::onNewUnlock.Add(this, &GarageStarter::OnFeatureChanged);
  FeaturesLocker::onLock.Add(this, &GarageStarter::OnFeatureChanged);
  // With another screen on top, the platform's car is left as it is.
  if (ScreenController::Instance().IsTop<GarageScreen>())
    GarageMainPlatform::Current()->SetCar(Profile::Instance()->Fleets().CurrentFleet().CurrentCar());
}

void GarageStarter::OnDisabled() {
  FeaturesLocker::onNewUnlock.Remove(this, &GarageStarter::OnFeatureChanged);
  FeaturesLocker::onLock.Remove(this, &GarageStarter::OnFeatureChanged);
}

void GarageStarter::OnFeatureChanged(Feature) {
  if (GarageScreen::IsActive()) _garageScreen->RepaintWidgetsActivity();
}

void GarageStarter::OnFrame() {
  // With a delay of 5, a check at 100.0 lets the next one through just after 105.0; exactly 5
  // seconds still waits.
  if (Time::RealNow() - _lastCheckTimestamp <= _checkDelay) return;
  // Stamped even if the conditions below fail, so a check that was held back is tried one delay
  // later and not in the next frame.
  _lastCheckTimestamp = Time::RealNow();
  // The check announces a new season only once, so it waits until the announcement may open. That reloads the menu when it
  // closes, which would take away the notice of a lost race and the reward that follows it.
  if (ScreenController::Instance().IsTop<GarageScreen>() && AutomaticPopups::MayTakeTurn("RacePass"))
    SeasonsManager::Instance()->CheckForNewSeason();
}

void GarageStarter::Describe(FieldTable& table) {
  table.Field("checkDelay", &GarageStarter::_checkDelay);
  table.Field("autoOpenOfferPopup", &GarageStarter::_autoOpenOfferPopup);
  table.Field("offerNotificationWidget", &GarageStarter::_offerNotificationWidget);
}

// A player who left before the first car was shown gets to unpack it at the next visit.
GarageTutorial::HandleResult GarageTutorial::TryHandle() {
  // The exchange stands last, so the flag is set only when both steps allow the redirect. From
  // then on it is true and the method returns the empty result.
  if (!Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step2Unpacking) ||
      !Tutorial().IsStepComplete(TutorialStepName::Step2ReachFinish) || std::exchange(_hasRedirected, true))
    return {};
  FeaturesLocker::Unlock(Feature::UnpackFirstCar);
  UnpackScreen::OpenTutorialUnpack();
  return {.isHandling = true, .isRedirected = true};
}

}  // namespace zr
