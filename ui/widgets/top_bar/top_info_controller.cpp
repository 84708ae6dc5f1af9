/*
 * Paints the player's name, trophies, badges and colours on the top bar and ties its buttons to
 * the screens they open. OnEnabled subscribes to profile, league and feature events, wires the
 * buttons and paints once. From then on the events repaint the bar, while OnFrame checks the
 * badges on a timer and passes on whether the parent screen accepts input. Repaint selects the
 * layout first and then fills in the default content, which has to wait for the profile's sync.
 */
#include "ui/widgets/top_bar/top_info_controller.h"

#include "foundation/dev/cheat_menu.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/collections/collections_manager.h"
#include "meta/inventory/inventory.h"
#include "meta/leagues/league_manager.h"
#include "meta/leagues/trophy_road.h"
#include "meta/modes/start_request.h"
#include "meta/offers/daily_vaziruru_offer.h"
#include "meta/offers/offers_helper.h"
#include "meta/registry/player_stats_service.h"
#include "meta/registry/services_manager.h"
#include "meta/upward/fuel_popup.h"
#include "meta/upward/shop_screens.h"
#include "platform/canvas/canvas.h"
#include "race/session/spawning/car_pool_temp.h"
#include "schema/types/leagues_calls.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "services/support/support_manager.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/upward/friend_news.h"
#include "ui/upward/garage_fog.h"
#include "ui/upward/trophy_road_screens.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/profile_values.h"
#include "ui/widgets/top_bar/top_bar_layouts.h"

namespace zr {

template struct Registered<WidgetsTopInfoController>;

namespace {

constexpr std::string_view shopScreen = "ShopScreenWithTabs";

// The screens that the bar opens replace each other instead of piling up.
// A screen that also lies further down goes from there first, so it takes a second try.
void CloseCurrentScreenIfClosable() {
  for (const std::string_view screen :
       {shopScreen, {"ProfileScreen"}, {"NetworkScreen"}, {"CollectionsMainScreen"}})
    if (ScreensByName::IsTop(screen)) {
      while (ScreensByName::IsTop(screen)) ScreensByName::RemoveFromStack(screen);
      // Only one kind of screen goes in a call. With the shop above the profile, the shop is
      // removed and the profile stays.
      return;
    }
}

std::function<void()> OpenShopAt(ShopScreens::CenteredOn tab) {
  return [tab] {
    // A shop that is already on top stays there and is only asked for the other tab.
    if (!ScreensByName::IsTop(shopScreen)) CloseCurrentScreenIfClosable();
    Upward<ShopScreens>::Get().Open(tab);
  };
}

}  // namespace

// --- painting ---

void WidgetsTopInfoController::OnMovedToScreen() {
  _parentBaseScreen = Object().GetInParents<BaseScreen>();
  if (!Profile::IsServerProfileExists()) return;
  // Before the sync only the name is painted. The badges and the trophy count are blanked, and a
  // later Repaint fills them in.
  if (ProfileSaveLoad::wasSync) return Repaint();
  ShowPlayerName();
  _shopNotify->HideAll();
  SetActiveSafe(std::vector{_friendNotify, _trophyNotify, _helpshiftNotification, _playerInfoNotification},
                false);
  _trophies->text.clear();
}

void WidgetsTopInfoController::Repaint() {
  // This stands outside the guard in RepaintDefaultLayout, so the layout follows the screens even
  // while the content is blocked or not yet synced.
  _layouts->SelectLayout(TopBarLayoutSwitch::LayoutForScreens());
  RepaintDefaultLayout();
}

void WidgetsTopInfoController::RepaintDefaultLayout() {
  // The block holds back this repaint only. The timer in OnFrame and OnLeagueStatus go on changing
  // badges and trophies.
  if (CommonScreensManager::Instance()->blockTopInfoUpdate || !ProfileSaveLoad::wasSync) return;
  ShowPlayerName();
  // CheckNotifications can only hide this badge, so its value must be set before that call. For
  // the same reason the timer never brings the badge back; a repaint does.
  SetActiveSafe(_trophyNotify, HaveNotCollectedRewards());
  CheckNotifications();  // which hides it from newcomers
  _trophies->text = std::to_string(LeagueManager::Cups());

  const bool isEvent = ScreensByName::IsTop("GlobalEventScreen");
  for (const Ref<Image>& frame : _frames)
    UIColor::SetColor(frame, isEvent ? _colorFrameSpecialEvent : _colorFrameNormal);
  if (_topBkg) UIColor::SetColor(_topBkg, isEvent ? _colorBkgSpecialEvent : _colorBkgNormal);

  // Unlocking or locking a feature leads here through OnFeatureChanged, so both buttons follow
  // without a restart of the bar.
  _btnPlayer->interactable = Features().IsUnlocked(Feature::Collections);
  _trophiesButton->interactable = Features().IsUnlocked(Feature::Leagues);
  if (_playerGrayScale) _playerGrayScale->SetGrayscale(false);
}

void WidgetsTopInfoController::ShowPlayerName() {
  // The name is escaped because the label reads markup: a name with a tag in it appears as typed.
  // Without the stats service the label keeps its old text.
  if (const auto stats = ServicesManager::GetPlayerStatsService())
    _playerName->text = EscapeRichText(stats->PlayerNameForUI());
}

// Called by repaints and by the timer in OnFrame, so it has to cope with being run at any moment,
// including before the inventory exists.
void WidgetsTopInfoController::CheckNotifications() {
  if (!Inventory::Instance()) return;
  const Ref<DailyVaziruruOffer> daily = OffersHelper::GetDailyVaziruruOffer();
  // A daily offer that can be claimed suppresses the mark for new things. With news in the shop
  // and a claimable offer, hasNew is false and only the flag for free items can still be set.
  const bool hasNew =
      CommonScreensManager::Instance()->AnyShopNitifications(false) && !(daily && daily->CanClaim());
  _shopNotify->Repaint(hasNew, CommonScreensManager::AnyFreeShopNitifications(), 0);

  const FriendNews& friends = Upward<FriendNews>::Get();
  SetActiveSafe(_friendNotify, friends.HaveUnreadInvites() || friends.HaveNewFriends());
  SetActiveSafe(_helpshiftNotification, SupportManager::HasUnreadMessages());
  // The same unlock makes _btnPlayer usable, so the badge doesn't point to a button that can't be
  // pressed.
  SetActiveSafe(_playerInfoNotification,
                Features().IsUnlocked(Feature::Collections) &&
                    CollectionsManager::Instance().NotificationInfo().HasNotifications());
  // Applies from the completion of Step3FirstCar until Step6TimerLootbox is complete, whatever
  // rewards are waiting.
  if (Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step6TimerLootbox) &&
      Tutorial().IsStepComplete(TutorialStepName::Step3FirstCar))
    SetActiveSafe(_trophyNotify, false);
}

bool WidgetsTopInfoController::HaveNotCollectedRewards() { return TrophyRoad::CanCollectAnyReward(); }

void WidgetsTopInfoController::OnLeagueStatus(const schema::TLeagueStatusResponse& status) {
  // The event brings the number itself, so the label is updated without a full repaint. The
  // response must have its trophies set.
  _trophies->text = std::to_string(*status.trophies);
}

// --- buttons ---

Ref<BaseUIProfileValue> WidgetsTopInfoController::VaziruruPanel() const {
  // The panel is a component on the button's own object, so it needs no field of its own.
  return _btnVaziruru->Get<BaseUIProfileValue>();
}

void WidgetsTopInfoController::WireButtons() {
  using enum ShopScreens::CenteredOn;
  const auto wire = [this](const std::vector<Ref<Button>>& buttons, const std::function<void()>& action) {
    UIHelper::SetAction(buttons, this, action);
  };
  // Unlike OpenShopAt, this also removes a shop that is already on top before opening it again,
  // and it names no tab.
  wire({_btnStore}, [] {
    CloseCurrentScreenIfClosable();
    Upward<ShopScreens>::Get().OpenFromTopInfo();
  });
  wire({_btnCommunity}, [] {
    CloseCurrentScreenIfClosable();
    ScreensByName::Push("CommunityScreen");
  });
  // Goes on top of the current screen, which is not closed.
  wire({_btnSettings}, [] { ScreensByName::Push("SettingsPopup"); });
  wire({_btnVehicleToken, _btnSupplyToken}, OpenShopAt(Tokens));
  wire({_btnGlintgold}, OpenShopAt(Gold));
  wire({_btnVaziruru}, OpenShopAt(Gears));
  wire({_btnAutoraceTickets}, OpenShopAt(Tickets));
  wire({_btnFuel}, [] { Upward<FuelPopupOpener>::Get().Open(false); });
  wire({_btnPlayer}, [this] { OpenProfile(); });
  wire({_btnBack}, [this] { Back(); });
  wire({_trophiesButton}, [this] { OpenTrophies(); });
}

void WidgetsTopInfoController::OpenProfile() {
  // Done before the early return, so the fog is cleared even if the collections are already open.
  Upward<GarageFog>::Get().ClearFogOfMainCamera();
  if (ScreenController::Instance().IsTop<CollectionsMainScreen>()) return;
  // The shop is removed only once the collections screen is there. The repaint has to come after
  // that, since LayoutForScreens answers Shop as long as the shop is anywhere in the stack. The
  // bar may be gone by then, so self is tested.
  CollectionsMainScreen::Open([self = Ref(this)](CollectionsMainScreen&) {
    ScreensByName::RemoveFromStack(shopScreen);
    if (self) self->Repaint();
  });
}

void WidgetsTopInfoController::OpenTrophies() {
  constexpr float restSeconds = 1;
  // Has to return before the button is switched off, because nothing would switch it on again
  // here.
  if (ScreensByName::IsTop("ProfileScreen")) return;
  // Further taps are shut out while the trophy road opens and for restSeconds after it reports
  // back. The callback holds the button and not the bar, and tests it in case it has gone.
  _trophiesButton->interactable = false;
  CloseCurrentScreenIfClosable();
  Upward<TrophyRoadScreens>::Get().OpenAndCenterOnTracker(
      TrophyRoadScreens::playersTracker, [button = _trophiesButton] {
        if (button)
          CoroutineStarter::InvokeAfterDelay(button.Get(), restSeconds,
                                             [button] { button->interactable = true; });
      });
}

void WidgetsTopInfoController::Back() {
  if (const auto pool = CarPoolTemp::Instance()) pool->UnloadInactiveIfNeeded();
  ScreenController& stack = ScreenController::Instance();
  // Popped first, so that everything below deals with the screen under the tutorial popup.
  if (ScreensByName::IsTop("DynamicTutorialPopup")) stack.PopScreen();
  // Leaving the wait popup also gives up the start request it is waiting for. The popup itself is
  // still handled as the top screen below.
  if (ScreensByName::IsTop("WaitPopupScreen")) StartRequest::Current().GiveUp();
  const Ref<BaseScreen> top = stack.Top();
  if (!top) return;
  // Stays off until the screen reports that it is done, so a second tap can't send another back.
  // With an empty stack the method has already returned and the button stays usable.
  _btnBack->interactable = false;
  top->HandleBackPressed([button = _btnBack] {
    if (button) button->interactable = true;
  });
}

// Both events are cleared on every call, so a second blocker replaces the first one's action
// instead of adding to it, and a call with false leaves neither handler behind.
void WidgetsTopInfoController::SetBlocker(bool block, const Living* owner, std::function<void()> onTap) {
  SetActiveSafe(_blocker, block);
  _blocker->onClick.RemoveAll();
  CommonScreensManager& common = *CommonScreensManager::Instance();
  common.ClearOnAndroidBackEvent();
  if (!block) return;
  // An empty onTap is allowed: the blocker then takes the tap and nothing happens.
  const auto run = [onTap] {
    if (onTap) onTap();
  };
  common.onAndroidBackPressed.Add(owner ? owner : this, run);
  _blocker->onClick.Add(owner ? owner : this, run);
}

void WidgetsTopInfoController::DisableInputWhenCheatMenu() {
  // OnFrame writes the same flag whenever there is a parent screen. This must therefore run after
  // it in a frame to have an effect, and OnFrame is also what gives the input back.
  if (CheatMenu::IsVisible()) _topInfoRaycaster->blocksRaycasts = false;
}

// --- life ---

void WidgetsTopInfoController::OnEnabled() {
  Profile::onProfileUpdate.Add(this, &WidgetsTopInfoController::Repaint);
  LeagueManager::onUpdateLeagueStatus.Add(this, &WidgetsTopInfoController::OnLeagueStatus);
  FeatureLock::onNewUnlock.Add(this, &WidgetsTopInfoController::OnFeatureChanged);
  FeatureLock::onLock.Add(this, &WidgetsTopInfoController::OnFeatureChanged);
  WireButtons();
  // Comes last and paints whatever changed while the bar was disabled and heard no events.
  OnMovedToScreen();
}

// Must mirror the subscriptions in OnEnabled. The parent screen is forgotten because the bar may
// be enabled next under another one, which OnMovedToScreen then looks up.
void WidgetsTopInfoController::OnDisabled() {
  Profile::onProfileUpdate.Remove(this, &WidgetsTopInfoController::Repaint);
  LeagueManager::onUpdateLeagueStatus.Remove(this, &WidgetsTopInfoController::OnLeagueStatus);
  FeatureLock::onNewUnlock.Remove(this, &WidgetsTopInfoController::OnFeatureChanged);
  FeatureLock::onLock.Remove(this, &WidgetsTopInfoController::OnFeatureChanged);
  _parentBaseScreen = {};
}

void WidgetsTopInfoController::OnFrame() {
  // Runs on real time, so a paused or slowed game doesn't hold the badges back. With a delay of 1
  // and a last check at 10.0, a frame at 11.0 does nothing and one at 11.02 checks again.
  if (Time::RealNow() - _timeLastCheckNotifications > _checkNotificationsDelay) {
    _timeLastCheckNotifications = Time::RealNow();
    CheckNotifications();
  }
  // Without a parent screen the flag keeps its last value.
  if (_parentBaseScreen) _topInfoRaycaster->blocksRaycasts = _parentBaseScreen->AcceptInput();
}

void WidgetsTopInfoController::Describe(FieldTable& table) {
  table.Field("btnStore", &WidgetsTopInfoController::_btnStore);
  table.Field("btnCommunity", &WidgetsTopInfoController::_btnCommunity);
  table.Field("btnSettings", &WidgetsTopInfoController::_btnSettings);
  table.Field("btnVehicleToken", &WidgetsTopInfoController::_btnVehicleToken);
  table.Field("btnSupplyToken", &WidgetsTopInfoController::_btnSupplyToken);
  table.Field("btnGlintgold", &WidgetsTopInfoController::_btnGlintgold);
  table.Field("btnVaziruru", &WidgetsTopInfoController::_btnVaziruru);
  table.Field("btnFuel", &WidgetsTopInfoController::_btnFuel);
  table.Field("btnAutoraceTickets", &WidgetsTopInfoController::_btnAutoraceTickets);
  table.Field("btnPlayer", &WidgetsTopInfoController::_btnPlayer);
  table.Field("btnBack", &WidgetsTopInfoController::_btnBack);
  table.Field("trophiesButton", &WidgetsTopInfoController::_trophiesButton);
  table.Field("blocker", &WidgetsTopInfoController::_blocker);
  table.Field("playerName", &WidgetsTopInfoController::_playerName);
  table.Field("trophies", &WidgetsTopInfoController::_trophies);
  table.Field("checkNotificationsDelay", &WidgetsTopInfoController::_checkNotificationsDelay);
  table.Field("shopNotify", &WidgetsTopInfoController::_shopNotify);
  table.Field("trophyNotify", &WidgetsTopInfoController::_trophyNotify);
  table.Field("friendNotify", &WidgetsTopInfoController::_friendNotify);
  table.Field("helpshiftNotification", &WidgetsTopInfoController::_helpshiftNotification);
  table.Field("playerInfoNotification", &WidgetsTopInfoController::_playerInfoNotification);
  // The fields given "none", this one and topBkg, are those that RepaintDefaultLayout tests before
  // use, so a bar can do without them.
  table.Field("playerGrayScale", &WidgetsTopInfoController::_playerGrayScale, "none");
  table.Field("glintgoldPanel", &WidgetsTopInfoController::_glintgoldPanel);
  table.Field("colorFrameNormal", &WidgetsTopInfoController::_colorFrameNormal);
  table.Field("colorFrameSpecialEvent", &WidgetsTopInfoController::_colorFrameSpecialEvent);
  table.Field("colorBkgNormal", &WidgetsTopInfoController::_colorBkgNormal);
  table.Field("colorBkgSpecialEvent", &WidgetsTopInfoController::_colorBkgSpecialEvent);
  table.Field("topBkg", &WidgetsTopInfoController::_topBkg, "none");
  table.Field("frames", &WidgetsTopInfoController::_frames);
  table.Field("topInfoRaycaster", &WidgetsTopInfoController::_topInfoRaycaster);
  table.Field("layouts", &WidgetsTopInfoController::_layouts);
}

}  // namespace zr
