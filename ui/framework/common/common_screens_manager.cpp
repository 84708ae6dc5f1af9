/*
 * Handles the back key each frame and supplies screens with timer texts, shop badges, scroll
 * positions and the way back to the garage. The key passes through a fixed order: tutorials block
 * it, an open menu takes it, then the age gate, the listeners or the screen stack. The session's
 * length needs one answer from the server, which is asked for after the clock is set; until then
 * only the time of this run is counted. Most of the badge checks are static and read the profile,
 * the saves and the offers afresh at each call.
 */
#include "ui/framework/common/common_screens_manager.h"

#include "foundation/localization/localization.h"
#include "foundation/saves/local_saves.h"
#include "foundation/scenes/deep_link_manager.h"
#include "foundation/text/text.h"
#include "foundation/time/calendar.h"
#include "foundation/upward.h"
#include "foundation/upward/features.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/offers/daily_vaziruru_offer.h"
#include "meta/offers/offer.h"
#include "meta/offers/offers_helper.h"
#include "meta/registry/services_manager.h"
#include "meta/shop/daily_deals.h"
#include "meta/tutorial/tutorial_manager.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "platform/controls/dropdown.h"
#include "platform/controls/scroll_view.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "platform/scene/world.h"
#include "race/net/u_network.h"
#include "race/session/scoring/race_stats.h"
#include "race/upward/network/race_network.h"
#include "rendering/quality/quality_profile.h"
#include "schema/types/sync.h"
#include "server/calls/account_calls.h"
#include "server/profile/profile.h"
#include "sound/sound_event.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/popups/context_menu.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/framework/upward/league_lootbox_mark.h"
#include "ui/framework/upward/shop_offer_filter.h"

namespace zr {
namespace {

// A list that has folded out, or a context menu.
bool CloseOpenMenu() {
  // One press closes one thing: the context menu is looked for only if no dropdown was open.
  if (Dropdown::CloseOpenOne()) return true;
  const Ref<UIContextMenu> menu = World::Current().FindAny<UIContextMenu>();
  if (!menu) return false;
  menu->Hide();
  return true;
}

}  // namespace

template struct Registered<CommonScreensManagerLocalizationAsset>;
template struct Registered<CommonScreensManager>;

void CommonScreensManager::Init() {
  SingletonDontdestroy::Init();
  Upward<SessionClock>::Offer(this);
}

void CommonScreensManager::LateInit() {
  // Listeners belong to the screens of the old scene. If they stayed, the key would go on calling
  // them instead of reaching the stack.
  World::Current().onActiveSceneChanged.Add(this, [this](Scene&) { ClearOnAndroidBackEvent(); });
  StartRoutine([](CommonScreensManager* self) -> Routine {
    co_await While([] { return !UnbiasedTime::IsInitialized(); });  // the server answers only after the login
    server::GetSessionLength().OnResult(self, [self](const schema::TSessionLengthResponse& reply) {
      constexpr int startUpSeconds = 5;
      // The time this run has lasted is taken off here, because SessionLength adds it again at
      // each call. With 605 seconds played and an answer after 20, 605 - 5 - 20 = 580 is stored;
      // 50 seconds into the run the result is 630.
      self->_sessionLength = *reply.playedSeconds - startUpSeconds - RoundToInt(float(Time::RealNow()));
    });
  }(this));
}

void CommonScreensManager::OnFrame() {
  // The scripted tutorial, which begins after the age gate, takes the key until the first car is unpacked, and after
  // that each lesson while it runs.
  const bool isAgeGate = ScreensByName::InStack("CoppaScreenV4");
  const bool isScripted =
      !isAgeGate && Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step2Unpacking);
  if (!Input::WentDown(Key::Back) || isScripted || TutorialManager::IsRunning()) return;
  // The press ends here, so closing a menu doesn't also leave the screen beneath it.
  if (CloseOpenMenu()) return SoundEvent("ui_back").Play();

  // The key sounds like the button that does the same, and a screen that ignores it stays silent.
  const ScreenController& screens = ScreenController::Instance();
  const Ref<BaseScreen> top = screens.Top();
  // The depth, the top screen and its readiness for input are noted before the key is handled,
  // because the sound is chosen by comparing them with the state afterwards.
  const int depth = screens.ActiveScreenCount();
  const bool tookInput = top && top->AcceptInput();
  if (isAgeGate)  // Its scene has no top bar, which passes the key on elsewhere.
    top->HandleBackPressed({});
  else if (onAndroidBackPressed.IsEmpty())
    ScreenController::BackScreen();
  else
    onAndroidBackPressed.SafetyInvoke();
  // A screen may stay in the stack while it closes. That it took input before and no longer does
  // shows that the key had an effect, though the depth is still the same.
  const bool isBeingLeft = tookInput && !(top && top->AcceptInput());
  // A stack that has become shorter gets the back sound. A new top screen, or one that has just
  // stopped taking input, gets the click.
  if (screens.ActiveScreenCount() < depth)
    SoundEvent("ui_back").Play();
  else if (isBeingLeft || screens.Top() != top)
    SoundEvent("ui_click_default").Play();
}

// --- time ---

int CommonScreensManager::SessionLength() const {
  return _sessionLength + RoundToInt(float(Time::RealNow()));
}

// Shows at most two units. Above one day these are days and hours, so 1 day, 5 hours and 59
// minutes give "1d 5h".
std::string CommonScreensManager::GetShortTimerText(TimeSpan span) {
  constexpr int lastMinuteWithSeconds = 4;
  const int total = ToInteger<int>(TotalSeconds(span));
  const int hours = total / 3600, minutes = total / 60 % 60, seconds = total % 60;
  std::string text;
  const auto add = [&text](const std::string& number, std::string_view unit) {
    text += (text.empty() ? "" : " ") + number + Localize(unit);
  };
  // Exactly one day isn't above the limit and is shown as 24 hours.
  if (span > std::chrono::days(1)) {
    add(std::to_string(hours / 24), "d");
    if (hours % 24 > 0) add(std::to_string(hours % 24), "h");
    return text;
  }
  if (hours > 0) add(GetDigits(hours), "h");
  if (minutes > 0) add(GetDigits(minutes), "m");
  // Seconds appear only below five minutes: 4:30 shows both units, 5:30 just "5m". A span of zero
  // still gets its seconds, so the text isn't empty.
  if (hours < 1 && minutes <= lastMinuteWithSeconds) add(GetDigits(seconds), "s");
  return text;
}

std::string CommonScreensManager::GetShortTimerText(double seconds) {
  return GetShortTimerText(FromSeconds(seconds));
}

std::string CommonScreensManager::GetShortTimerTextEx(double seconds) {
  return UIFontSprite::GetSpriteTag(UIFontSprite::Timer) + " " + GetShortTimerText(seconds);
}

std::string CommonScreensManager::GetShortDateText(int64_t unixSeconds) const {
  // Rounding down to whole days drops the time of day without using the device's time zone.
  const std::chrono::year_month_day date(
      std::chrono::floor<std::chrono::days>(FromUnixTimeStampSeconds(unixSeconds)));
  // The month's number can be cast directly, because ShortMonth starts at 1 as the calendar does.
  return Format(Localize("ShortDate"), unsigned(date.day()),
                localization->shortMonthLocalization.GetLocalize(ShortMonth(unsigned(date.month()))));
}

DateTime CommonScreensManager::GetMidnightTime() {
  // At midnight itself this gives the following midnight, a whole day ahead.
  return StartOfDay(UnbiasedTime::Now()) + std::chrono::days(1);
}

bool CommonScreensManager::IsNewDaySinceDailyReward() {
  const DateTime now = UnbiasedTime::Now();
  // The current time less the running time is the moment of the start. Started at 23:50 and asked
  // at 00:10, it finds 23:50 before today's 00:00 and returns true.
  return now - FromSeconds(Time::RealNow()) < StartOfDay(now);
}

// --- the shop's badges ---

bool CommonScreensManager::ShopOffersNotification() const {
  // Once ResetShopOfferBotification has cleared the flag, nothing in this class sets it again, so
  // the badge stays off for the object's lifetime. The filter matters too: an offer that the shop
  // wouldn't show raises no badge.
  return _hasShopOffersNotification &&
         std::ranges::any_of(OffersHelper::CurrentOffers(), [](const OfferPtr& offer) {
           return Upward<ShopOfferFilter>::Get().CanShowShopOffer(*offer);
         });
}

bool CommonScreensManager::WeeklyPackNotification() {
  // The last viewing must lie more than 48 hours back, so a pack seen on Saturday noon raises no
  // badge on Sunday.
  return IsWeekend() && TimeSecondsNow() - 2 * secondsPerDay > LocalSaves::Saves().weeklyPackViewedTimestamp;
}

bool CommonScreensManager::DailyDealsNotification() {
  // A locked feature hides the badge whatever else holds. Otherwise one reason is enough: a free
  // item, a special deal that waits, or deals not yet viewed today.
  return Features().IsUnlocked(Feature::ShopDailyDeals) &&
         (Profile::HasFreeDaily() || IsSpecialDealWaiting(*Profile::Server().dailyItems) ||
          !IsNewDayTimestamp(LocalSaves::Saves().dailyDelasViewedTimestamp));
}

bool CommonScreensManager::AnyFreeShopNitifications() {
  const Ref<DailyVaziruruOffer> daily = OffersHelper::GetDailyVaziruruOffer();
  return (daily && daily->CanClaim()) || DailyDealsNotification() ||
         LootboxService::HasMaterialBoxNotification();
}

bool CommonScreensManager::AnyShopNitifications(bool freeInclude) const {
  const Ref<LootboxService> boxes = ServicesManager::GetLootboxService();
  // The service may be absent, in which case its boxes count as nothing new.
  return ShopOffersNotification() || WeeklyPackNotification() ||
         (boxes && boxes->HasVehicleBoxNotification()) || (freeInclude && AnyFreeShopNitifications());
}

// --- controls ---

Vec2 CommonScreensManager::GetCenterPos(const AnchoredRect& target, const ScrollView& scroll,
                                        const AnchoredRect& content, float shiftX, float /*shiftY*/) {
  // Both positions are brought into the view's space, so the scale of the canvas doesn't distort
  // the distance between them.
  const Matrix toView = scroll.Object().WorldToLocal();
  const float width = scroll.Get<AnchoredRect>()->Size().x;
  const float offset =
      toView.Point(content.Object().Position()).x - toView.Point(target.Object().Position()).x;
  // With a view 1000 wide, content 3000 wide and a target 1200 to the right of the content's
  // position, x becomes -1200 + 500 = -700. The limits -2000 and 0 keep the content's ends from
  // coming inside the view: a target at 200 would give 300 and gets 0. The height stays as it is.
  return {Clamp(offset + width / 2 + shiftX, width - content.Size().x, 0), content.anchoredPosition.y};
}

Routine CommonScreensManager::CenterOn(Ref<ScrollView> scroll, Ref<AnchoredRect> content,
                                       Ref<AnchoredRect> target, int framesDelay, float shiftX,
                                       float shiftY) {
  // The positions are read only after the wait, so a layout that settles during these frames is
  // taken into account.
  for (int i = 0; i < framesDelay; ++i) co_await NextFrame();
  content->anchoredPosition = GetCenterPos(*target, *scroll, *content, shiftX, shiftY);
}

void CommonScreensManager::SetCarRarity(Ref<Image> image, schema::CarRarity rarity) {
  if (!image) return;
  // Cars without a rarity and common ones show no mark; their image is hidden and keeps its old
  // sprite.
  const bool isRare = rarity != schema::CarRarity::None && rarity != schema::CarRarity::Common;
  image->Object().SetActive(isRare);
  if (isRare) image->sprite = IconManager::GetRarityIcon(ToText(rarity));
}

// --- back to the garage ---

void CommonScreensManager::GotoGarage(std::string screen, std::any context) {
  StartRoutine(GotoGarageRoutine(std::move(screen), std::move(context)));
}

Routine CommonScreensManager::LeaveTopScreen() {
  if (auto* animated = dynamic_cast<IScreenWithAnimation*>(ScreenController::Instance().Top().Get()))
    co_await animated->AnimationBeforeHide();
  // The statistics last until the animation is over, so the closing screen can still show them.
  RaceStats::ResetStatsForAllParticipants();
}

Routine CommonScreensManager::GotoGarageRoutine(std::string screen, std::any context) {
  co_await LeaveTopScreen();
  // After the first league race of the tutorial the requested screen and its context are ignored,
  // and the mark for a new lootbox is taken away.
  if (Tutorial().EnableTutorial() && Tutorial().IsFirstLeagueRace()) {
    DeepLinkManager::OpenScreenAndScene("GarageScreen");
    Upward<LeagueLootboxMark>::Get().SetHasNewLootbox(false);
    co_return;
  }
  if (!FindType(screen)) screen = "GarageScreen";  // the game lacks that screen
  // The context is passed on even when the garage has replaced the screen that was asked for.
  DeepLinkManager::OpenScreenAndScene(screen, std::move(context));
  if (UNetwork::IsConnected() && UNetwork::IsClient()) Upward<RaceNetwork>::Get().Shutdown();
}

void CommonScreensManagerLocalizationAsset::Describe(FieldTable& table) {
  table.Field("shortMonthLocalization", &CommonScreensManagerLocalizationAsset::shortMonthLocalization);
}

void CommonScreensManager::Describe(FieldTable& table) {
  table.Field("localization", &CommonScreensManager::localization);
}

}  // namespace zr
