/*
 * Tests the car widgets on their real templates from ui/cars/, placed on a canvas of their own
 * after a mid-game start. Most checks read label texts by object name or look at whether a child
 * object is active. Touches are simulated and followed by a few frames, so that the widgets can
 * react before the next check.
 */
#include "meta/upgrades/upgrade_display.h"
#include "meta/upgrades/upgrade_manager.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/controls/button.h"
#include "schema/types/cars.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/lists/drag_and_drop.h"
#include "ui/tests/screen_driver.h"
#include "ui/widgets/car_upgrade/car_destroyer.h"
#include "ui/widgets/car_upgrade/car_parameter_views.h"
#include "ui/widgets/car_upgrade/complex_price_view.h"
#include "ui/widgets/car_upgrade/upgrade_screen_widgets.h"

namespace zr {
namespace {

struct CarWidgets : ScreenTest {
  void SetUp() override {
    // A fatal failure inside a helper returns from that helper alone; the wrapper makes SetUp stop
    // too.
    ASSERT_NO_FATAL_FAILURE(StartMidGame());
    canvas = SceneObject::Create("canvas");
    canvas->Add<AnchoredRect>();
    canvas->Add<Canvas>().sortingOrder = 50;
    canvas->Add<Raycaster>();
  }
  template <class T>
  T& Show(const std::string& piece) {
    return *Copy(Resources::LoadTemplate<T>("ui/cars/" + piece), canvas);
  }
  // Returns the text of the first label with that name. The marker tells a label that was not
  // found, for instance because it is hidden, from one whose text is empty.
  static std::string TextOf(const Component& widget, std::string_view name) {
    for (const Ref<Label>& label : widget.Object().GetAllInChildren<Label>())
      if (label->Name() == name) return label->text;
    return "not shown";
  }

  Ref<SceneObject> canvas;
};

TEST_F(CarWidgets, ShowWhatAnUpgradeAddsOnlyWhereThereIsOne) {
  auto& row = Show<UICarParameterView>("parameter_row");
  // The expected texts fit a conversion from km/h to mph: 120.26 * 0.6214 is 74.7. The gain is the
  // difference of the rounded values: 122.26 gives 76.0, and 76.0 - 74.7 is 1.3, whereas 2 *
  // 0.6214 alone would round to 1.2.
  ParameterViewModel speed{.name = "Speed",
                           .value = 120.26f,
                           .addValue = 2,
                           .progress = 0.5f,
                           .addProgress = 0.6f,
                           .showUpgradeDelta = true};
  row.Repaint(speed);
  EXPECT_EQ(TextOf(row, "valueLabel"), "74.7 mph");
  EXPECT_EQ(TextOf(row, "valueUpgradeLabel"), "+1.3");
  speed.showUpgradeDelta = false;
  row.Repaint(speed);
  EXPECT_EQ(TextOf(row, "valueUpgradeLabel"), "not shown");

  const schema::CarBaseId id = schema::CarBaseId::Slugward_V02;
  const int gainingLevel =
      UpgradeManager::GetCarUpgrageParameter(schema::CarModel::Slugward, schema::UpgradeParameter::MaxSpeed)
          .back();
  auto& stat = Show<CarStatTxt>("stat_text");
  stat.Repaint(*OwnedCar::CreateClientCar(id, gainingLevel, 1));
  EXPECT_TRUE(TextOf(stat, "statNext").starts_with("+"));
  // There is no level after the highest, so the gain must be an empty text, not a "+0.0".
  stat.Repaint(*OwnedCar::CreateClientCar(id, UpgradeManager::MaxCarLevel(), 1));
  EXPECT_EQ(TextOf(stat, "statNext"), "");
}

TEST_F(CarWidgets, CountThePartsThatUnlockACarNotOwned) {
  auto& counter = Show<UpgradeScreenCarElements>("parts_counter");
  counter.Repaint(*CarInfo::GetCarByModel(schema::CarModel::AnteluxGT));
  // Only the needed amount is compared, so the count does not depend on how many parts the profile
  // holds. The bar check below does: it needs fewer parts held than the car costs.
  EXPECT_TRUE(TextOf(counter, "elementsCountLabel")
                  .ends_with(Format("/{0}", CarInfo::CostCarParts(schema::CarModel::AnteluxGT))));
  EXPECT_FALSE(counter.Object().Find("barFilled")->IsActive());
}

TEST_F(CarWidgets, CountAnOwnedCarsPartsTowardsItsNextStarUnlessALevelCostsSome) {
  auto& counter = Show<UpgradeScreenCarElements>("parts_counter");
  const OwnedCar& car = *Profile::Instance()->GetPlayerSelectedCar();
  const int forStar = UpgradeManager::GetPartsForNextStar(car.Stars());
  // The selected car must still have a star to gain, or the count below would not show where its
  // number comes from.
  ASSERT_GT(forStar, 0);
  counter.Repaint(car);
  EXPECT_TRUE(TextOf(counter, "elementsCountLabel").ends_with(Format("/{0}", forStar)));

  // This writes through the returned pointer into the upgrade data, so the next Repaint finds a
  // level that costs 7 parts, and that cost must win over the star's.
  UpgradeManager::GetCostCarUpgradeByLevel(car.ModelId(), car.data->tier, car.Level())->levelUpCarParts = 7;
  counter.Repaint(car);
  EXPECT_TRUE(TextOf(counter, "elementsCountLabel").ends_with("/7"));
}

TEST_F(CarWidgets, ColourEachPartOfAPriceByWhetherItIsHeld) {
  auto& view = Show<UIComplexPriceView>("complex_price");
  std::string asked;
  // The first entry sits on the boundary, 50 of 50, and the second is one short. The colour markup
  // surrounds the held amount only.
  view.Repaint({{"Gear#50", {}, "Gear", 50, 50}, {"SportBasic#4", {}, "SportBasic", 3, 4}},
               [&](const std::string& item) { asked = item; });
  const std::vector<Ref<Button>> icons = view.Object().GetAllInChildren<Button>();
  ASSERT_EQ(icons.size(), 2u);
  EXPECT_EQ(TextOf(*icons[0], "label"), "<color=#7CE23A>50</color>/50");
  EXPECT_EQ(TextOf(*icons[1], "label"), "<color=#FF5A5A>3</color>/4");
  icons[1]->Click();
  EXPECT_EQ(asked, "SportBasic#4");

  // Repainting with an empty price must also take away the two icons left from the call before.
  view.Repaint({}, {});
  EXPECT_TRUE(view.Object().GetAllInChildren<Button>().empty());
}

TEST_F(CarWidgets, APricesTooltipStaysUntilTheNextTouch) {
  auto& price = Show<UpgradePriceIcon>("price_icon");
  price.Repaint(250, true);
  // The icon's object is both the target and the tooltip's parent here, so TextOf can find the
  // tooltip's labels below the icon.
  price.Object().Add<UpgradePartInfoTooltip>().PopupTooltip(price.Object());
  Frames(2);
  EXPECT_EQ(TextOf(price, "NeededForUpgradeCount"), "250");
  EXPECT_EQ(TextOf(price, "HavePartCount"), std::to_string(Profile::Gears()));
  // The tap lands near the screen's corner because a touch anywhere should close the tooltip.
  Tap({5, 5});
  EXPECT_EQ(TextOf(price, "HavePartCount"), "not shown");
}

TEST_F(CarWidgets, TheDestroyerGlowsUnderACardAndPlaysItsCopyAway) {
  auto& destroyer = Show<UICarDestroyer>("destroyer");
  SceneObject& card = SceneObject::Create("card", canvas);
  // The card starts 400 units to the left, so the drag has to carry it onto the destroyer.
  card.Add<AnchoredRect>().anchoredPosition = {-400, 0};
  card.Add<Image>();
  card.Add<Animator>();
  card.Add<DragAndDropItem>();
  // This reference turns false once its object is destroyed, which is how the end of the copy is
  // noticed below.
  Ref<SceneObject> dropped;
  destroyer.onDropCar.Add(&destroyer, [&](DragAndDropItem& copy) { dropped = copy.Object(); });
  Frames(2);

  const Vec2 target = destroyer.Get<AnchoredRect>()->ScreenRect().Center();
  Input::PushTouch(0, Touch::Phase::Began, card.Get<AnchoredRect>()->ScreenRect().Center());
  Frames(1);
  Input::PushTouch(0, Touch::Phase::Moved, target);
  Frames(2);
  EXPECT_TRUE(destroyer.Object().Find("glowGO")->IsActive());
  Input::PushTouch(0, Touch::Phase::Ended, target);
  Frames(2);
  ASSERT_TRUE(dropped);
  EXPECT_EQ(dropped->name, "card");
  Pass(1.5f);
  EXPECT_FALSE(dropped);
  EXPECT_FALSE(destroyer.Object().Find("glowGO")->IsActive());
  EXPECT_FALSE(destroyer.Object().Find("onDestroyGO")->IsActive());
}

}  // namespace
}  // namespace zr
