/*
 * Builds two example sheets, one of car widgets and one of reward widgets, and adds them to the
 * screen examples. Each routine opens a sheet from a text layout, then fetches the widgets by type
 * with On and paints them. The car sheet reads the selected car and the Gears from Profile, while
 * the reward sheet uses fixed sample values. A widget that a routine paints has to stand in its
 * layout, since the lookup result is used without a check.
 */
#include "meta/lootboxes/lootbox_status.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/examples/screen_examples.h"
#include "ui/examples/sheet.h"
#include "ui/widgets/bank/bank_widgets.h"
#include "ui/widgets/car_upgrade/car_destroyer.h"
#include "ui/widgets/car_upgrade/car_parameter_views.h"
#include "ui/widgets/car_upgrade/upgrade_screen_widgets.h"
#include "ui/widgets/kit/car_badges.h"
#include "ui/widgets/reward_cells/card_holders.h"
#include "ui/widgets/reward_views/reward_item_views.h"
#include "ui/widgets/reward_views/upgrade_part_rewards.h"

// Widgets that stand on no screen of the game, filled with the account's own data.

namespace zr {
namespace {

// Looks the widget up by its type alone. One call returns one widget, so with two of the same type
// in a sheet the other would stay unpainted. T can't be deduced from the sheet and has to be
// given.
template <class T>
T& On(const Ref<BaseScreen>& sheet) {
  return *sheet->Object().GetInChildren<T>();
}

// The names after @ in the layout repeat the field names that the widgets list in Describe, such
// as levelLabel and xpLabel of UICarTechLevelProgress. Renaming a field there means changing it
// here too.
Routine ShowCarWidgets() {
  const Ref<BaseScreen> sheet = OpenSheet(R"(  backdrop screen
  row stretch=60 gap=60
    column panel size=760,760 pad=50,60 gap=30
      text tab wide +CarTitleLabel +FormatLabel format="Your {0}"
      row gap=10 +UICarStars
        image @stars icon=Icons/Interface/star_empty size=70 x5
      row gap=10 +UIStars
        image icon=Icons/Interface/star size=70 x3
      image icon=Icons/Symbols/steering size=120 +UICarWireframeIcon
      row gap=16 +UICarTechLevelProgress animator=. +Animator
        text "Level" small nowrap
        text @levelLabel number nowrap
        text "Experience" small nowrap
        text @xpLabel number nowrap
      column gap=0 +CarStatsTxtContainer
        ui/cars/stat_text @stats
        ui/cars/stat_text @stats +CarStatTxt statType=Acceleration
    column gap=40
      ui/cars/price_icon
      text "Drop the card on the scrapper" small size=500,50
      ui/cars/destroyer
      ui/widgets/cards/car_card +DragAndDropItem
)");
  const OwnedCar& car = *Profile::Instance()->GetPlayerSelectedCar();
  // With false the unlit stars stay visible in the dimmed colour: a car with 3 stars lights 3 and
  // dims the rest of the row.
  On<UICarStars>(sheet).Set(car.Stars(), false);
  // This call changes nothing, since the widget's Repaint is empty; the steering icon from the
  // layout stays.
  On<UICarWireframeIcon>(sheet).Repaint(car);
  On<UICarTechLevelProgress>(sheet).Repaint(car);
  On<CarStatsTxtContainer>(sheet).Repaint(car);
  // The second argument tells whether the Gears cover the price. Equal counts as enough: at a
  // price of 300, 300 Gears give true and 299 give false.
  On<UpgradePriceIcon>(sheet).Repaint(float(car.data->upgradePrice),
                                      Profile::Gears() >= car.data->upgradePrice);
  On<UICarDestroyer>(sheet).Repaint(car);
  On<UICarCardHolder>(sheet).Set(ToText(car.BaseId()));
  // Without this the function would be no coroutine and would have to return a Routine itself.
  co_return;
}

Routine ShowRewardWidgets() {
  const Ref<BaseScreen> sheet = OpenSheet(R"(  backdrop screen
  column stretch=60 gap=40
    row gap=24
      box card size=260,320 +UIRewardItemCar
        text @carNameLabel tab font=32 at=top move=0,-12 size=236,44 nowrap
        image @carIcon at=center size=240,150
        box @carTierBack plate at=bottomLeft move=14,18 size=60,40
          text @carTierLabel tab font=28 nowrap
      box card size=260,320 +UIRewardItemCarParts
        text @carNameLabel tab font=32 at=top move=0,-12 size=236,44 nowrap
        image @carIcon at=center size=240,150
        text @countLabel number at=bottom move=0,14 size=236,56 nowrap
      box card size=200,320 +UIRewardItemLootbox
        image @boxIcon stretch=16
      box card size=200,320 +UIRewardItemTier
        image @tierIcon stretch=30
      box card size=260,320 +UIRewardCard
        text @nameText tab font=32 at=top move=0,-12 size=236,44 nowrap
        image @carImage at=center size=240,150
        text @tierText tab at=bottomLeft move=14,18 size=60,40 nowrap
        image @classImage at=bottomRight move=-14,18 size=44
        text @countText number at=bottom move=0,14 size=120,56 nowrap
    row gap=24
      row card size=260,110 gap=12 +UIRewardItemVaziruru
        image icon=Icons/Vaziruru/icn_vaziruru_0 size=70
        text @countLabel number nowrap
      row card size=260,110 gap=12 +UIRewardItemGold
        image icon=Icons/GlintGold/icn_glintgold_0 size=70
        text @countLabel number nowrap
      row card size=260,110 gap=12 +UIRewardItemTickets
        image icon=Icons/Tickets/icn_tickets_0 size=70
        text @countLabel number nowrap
    row gap=24 +DropItemPreviewList childRoot=.
      box card size=200,200 +DropItemPreview
        image @image stretch=20,50,20,14
        text @countText number at=bottom move=0,10 size=180,44 nowrap
        image @receivedImage icon=Icons/Interface/check at=center size=90
)");
  On<UIRewardItemCar>(sheet).Repaint(schema::CarBaseId::Slugward_V02);
  On<UIRewardItemCarParts>(sheet).Repaint(schema::CarModel::Paceblade, 12);
  // The result is dereferenced at once, so the lootbox configuration has to contain this id.
  On<UIRewardItemLootbox>(sheet).Repaint(*LootboxStatus::ConfigFor("small_box_1"));
  On<UIRewardItemTier>(sheet).Repaint(schema::CarTier::Tier3);
  On<UIRewardCard>(sheet).RepaintReward({"Gear#50", "Whiskdash#8"});
  On<UIRewardItemVaziruru>(sheet).Repaint(12000);
  On<UIRewardItemGold>(sheet).Repaint(250);
  On<UIRewardItemTickets>(sheet).Repaint(3);
  using View = DropItemPreviewData::ViewType;
  On<DropItemPreviewList>(sheet).Setup({{"Gear", 500, View::WithCount, true},
                                        {"Coin", 20},
                                        {"Whiskdash", 4},
                                        {"small_box_1", 1, View::WithoutCoun}});
  co_return;
}

// Initialising this constant makes the call, so the sheets are added during static initialisation,
// without other code having to name them.
const bool widgetSheetsAdded = AddScreenExamples(
    {{"EmptyScreen", "cars", ShowCarWidgets}, {"EmptyScreen", "rewards", ShowRewardWidgets}});

}  // namespace
}  // namespace zr
