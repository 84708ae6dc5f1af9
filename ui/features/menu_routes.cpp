/*
 * Carries out requests for screens that come in through the TaskScreens and ReminderScreens
 * interfaces, so that the code behind those needs no screen class. OnCreated offers this one
 * object for both, and each route then passes straight on to a screen or a feature handler.
 */
#include "ui/features/menu_routes.h"

#include "meta/features/features_locker.h"
#include "ui/features/feature_handlers.h"
#include "ui/screens/campaign/tiers/campaign_main_screen.h"
#include "ui/screens/challenges/hub/event_hub_screen.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/inbox/inbox_popup.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"
#include "ui/screens/race_pass/seasons_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/upward/lootbox_screens.h"

namespace zr {

// Generates the template's members for this class although no other line here uses them.
template struct Registered<MenuRoutes>;

// Both offers are needed, as each interface is looked up by its own type.
void MenuRoutes::OnCreated() {
  Upward<TaskScreens>::Offer(this);
  Upward<ReminderScreens>::Offer(this);
}

void MenuRoutes::OpenLootboxScreen(bool selectFilledSlot) {
  Upward<LootboxScreens>::Get().OpenScene(selectFilledSlot);
}

void MenuRoutes::OpenLeagueModeScreen() { LeagueModeScreen::Open(); }

// A null race is allowed and opens the campaign without a target.
void MenuRoutes::OpenCampaignScreen(const std::shared_ptr<ActiveCampaignRace>& race) {
  race ? CampaignMainScreen::Open(race) : CampaignMainScreen::Open();
}

// Goes through the handler, so a locked challenge logs an error and opens nothing.
void MenuRoutes::OpenActualDailyChallenge() { FeaturesManager::dailyChallenge.OpenActual(); }

// Takes the car that stands on the garage platform, not the one selected in the profile.
void MenuRoutes::OpenUpgradeScreenOfShownCar() {
  UpgradeScreen::Open(GarageMainPlatform::Current()->CurrentCar());
}

void MenuRoutes::OpenGarageScreen() { GarageScreen::Open(); }

void MenuRoutes::OpenDailyTasks() { SeasonsScreen::Open(SeasonsScreen::Tab::DailyTasks); }

void MenuRoutes::OpenShopOnDailyReward() { ShopScreenWithTabs::Open(ShopScreens::CenteredOn::DailyReward); }

// While events are locked this does nothing and logs nothing.
void MenuRoutes::ShowEventHub() {
  if (FeaturesLocker::IsUnlocked(Feature::Events)) EventHUBScreen::Open();
}

void MenuRoutes::ShowInboxMail() { InboxPopup::ShowMail(); }

// The number is cast without a check, so it has to be a value of SeasonsScreen::Tab.
void MenuRoutes::OpenSeasonsScreen(int tab) { SeasonsScreen::Open(SeasonsScreen::Tab(tab)); }

}  // namespace zr
