/*
 * Adds shop screens in chosen states to the table of screen examples, each with a routine that
 * brings the state about. The tab or offer is a template argument, so every instance is a plain
 * function that fits in a row of the table. The earlier screens are built from their templates
 * instead of being opened.
 */
#include "meta/offers/offers_helper.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/content/resources.h"
#include "platform/core/format.h"
#include "server/calls/developer_calls.h"
#include "server/facade/network_service_manager.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/garage/ways_to_earn/ways_to_earn_popup.h"
#include "ui/screens/shop/daily/shop_daily_pack.h"
#include "ui/screens/shop/earlier/bank_screens.h"
#include "ui/screens/shop/earlier/earlier_shop_screens.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {
namespace {

using ShopTab = ShopScreenWithTabs::CenteredOn;

template <ShopTab tab>
Routine OpenShopTab() {
  ShopScreenWithTabs::Open(tab);
  co_await Seconds(1);  // the top bar changes its counters
}

// The account first reaches the levels at which the later offers appear.
template <schema::TOfferType type>
Routine OpenShopOffer() {
  // The experience must arrive before the shop opens, since the offers depend on the level. The
  // result handler updates the offers, and the loop lets frames pass until no server call is
  // awaited.
  server::CheatAdd("Exp#60000").OnResult(OffersHelper::TryUpdateOffers);
  while (NetworkServiceManager::IsAwaitingServer()) co_await NextFrame();
  ShopScreenWithTabs::Open(type);
  co_await Seconds(1);
}

// A deal's card also stands among the ways to earn what it gives.
Routine OpenWaysToEarnADeal() {
  // The first deal that gives an upgrade part ends the routine with its popup; if there is none,
  // no popup opens. The cast to void drops what Open returns, as the routine has no result.
  for (const DailyDeal& deal : ShopDailyPack::GetDailyPacks())
    if (DropItemsInfo::GetDropItemType(*deal.item->item) == DropType::UpgradePart)
      co_return void(WaysToEarnResourcePopup::Open(WaysToEarnResourcePurpose::LevelUp, {*deal.item->item}));
}

template <class TScreen>
Routine OpenEarlierScreen() {
  // The template is found by the name of the type, so a class and its template must be renamed
  // together.
  ScreenController& screens = ScreenController::Instance();
  screens.PushScreen(
      screens.CreateScreen(Resources::LoadTemplate(Format("ui/shop/earlier/{0}", TypeOf<TScreen>().name))));
  // Nothing is awaited here, so this statement is what makes the function a coroutine.
  co_return;
}

// The constant exists for its initializer, which adds the rows while the program sets up its
// static objects.
const bool shopExamplesAdded = AddScreenExamples({
    {"ShopScreen_V4", "", OpenShopTab<ShopTab::Offers>},
    {"ShopScreen_V4", "deals", OpenShopTab<ShopTab::DailyReward>},
    {"ShopScreen_V4", "materials", OpenShopTab<ShopTab::MaterialLootbox>},
    {"ShopScreen_V4", "cars", OpenShopTab<ShopTab::VehicleLootbox>},
    {"ShopScreen_V4", "skins", OpenShopTab<ShopTab::Skins>},
    {"ShopScreen_V4", "boosters", OpenShopTab<ShopTab::Booster>},
    {"ShopScreen_V4", "coins", OpenShopTab<ShopTab::Gold>},
    {"ShopScreen_V4", "tickets", OpenShopTab<ShopTab::Tickets>},
    {"ShopScreen_V4", "promotion", OpenShopOffer<schema::TOfferType::league_promotion>},
    {"WaysToEarnPopUp", "deal", OpenWaysToEarnADeal},
    {"ShopScreen", "", OpenEarlierScreen<ShopScreen>},
    {"ShopScreenV2", "", OpenEarlierScreen<ShopScreenV2>},
    {"BankScreen", "", OpenEarlierScreen<BankScreen>},
    {"NoResourcesScreen", "", OpenEarlierScreen<NoResourcesScreen>},
});

}  // namespace
}  // namespace zr
