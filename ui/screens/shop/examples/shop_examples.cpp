#include "platform/content/resources.h"
#include "platform/core/format.h"
#include "ui/examples/screen_examples.h"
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

template <class TScreen>
Routine OpenEarlierScreen() {
  ScreenController& screens = ScreenController::Instance();
  screens.PushScreen(
      screens.CreateScreen(Resources::LoadTemplate(Format("ui/shop/earlier/{0}", TypeOf<TScreen>().name))));
  co_return;
}

const bool shopExamplesAdded = AddScreenExamples({
    {"ShopScreen_V4", "", OpenShopTab<ShopTab::Offers>},
    {"ShopScreen_V4", "deals", OpenShopTab<ShopTab::DailyReward>},
    {"ShopScreen_V4", "materials", OpenShopTab<ShopTab::MaterialLootbox>},
    {"ShopScreen_V4", "cars", OpenShopTab<ShopTab::VehicleLootbox>},
    {"ShopScreen_V4", "skins", OpenShopTab<ShopTab::Skins>},
    {"ShopScreen_V4", "boosters", OpenShopTab<ShopTab::Booster>},
    {"ShopScreen_V4", "coins", OpenShopTab<ShopTab::Gold>},
    {"ShopScreen_V4", "tickets", OpenShopTab<ShopTab::Tickets>},
    {"ShopScreen_V4", "partners", OpenShopTab<ShopTab::OfferWall>},
    {"ShopScreen", "", OpenEarlierScreen<ShopScreen>},
    {"ShopScreenV2", "", OpenEarlierScreen<ShopScreenV2>},
    {"BankScreen", "", OpenEarlierScreen<BankScreen>},
    {"NoResourcesScreen", "", OpenEarlierScreen<NoResourcesScreen>},
});

}  // namespace
}  // namespace zr
