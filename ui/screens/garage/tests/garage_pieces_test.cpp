/*
 * Checks garage components one by one, mostly by copying a component's template under the top
 * screen and repainting it with the current car. Other tests open the real screen or scene state
 * instead. Place supplies the copies, while Click and Find reach controls by their class and field
 * names. Each test starts the game itself, since Place needs a top screen to attach to.
 */
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "platform/content/resources.h"
#include "server/profile/owned_car.h"
#include "ui/screens/garage/buttons/chapter_stars.h"
#include "ui/screens/garage/car_cards/car_card_parts.h"
#include "ui/screens/garage/car_cards/car_list_card_view.h"
#include "ui/screens/garage/car_list/flat_car_list.h"
#include "ui/screens/garage/car_views/car_select_screen.h"
#include "ui/screens/garage/car_views/car_select_screen_card.h"
#include "ui/screens/garage/cards/collections_hub.h"
#include "ui/screens/garage/gestures/garage_camera.h"
#include "ui/screens/garage/menu/garage_screen_controller.h"
#include "ui/screens/garage/scene/race_garage_manager.h"
#include "ui/screens/garage/skins/car_skin_switch.h"
#include "ui/screens/garage/tests/garage_fixture.h"
#include "ui/screens/unpack/screen/unpack_car_widgets.h"
#include "ui/widgets/car_upgrade/upgrade_screen_widgets.h"

// The garage's components that lie off the main menu's paths, each in its own template.
namespace zr {
namespace {

class GaragePieces : public Garage {
 protected:
  template <class T>
  Ref<T> Place(const std::string& layout) {
    const Ref<SceneObject> piece = Copy(Resources::LoadTemplate(layout), Stack().Top()->Object());
    // Gives the copy two frames to come to life before the test uses it.
    Frames(2);
    return piece->Get<T>();
  }
  // Reads the first label found below the control, so it suits controls with a single text.
  static std::string TextOf(std::string_view control) { return Find(control)->GetInChildren<Label>()->text; }
};

TEST_F(GaragePieces, TheFlatListOffersTheCarsThatAreNotInTheTeam) {
  StartInMenu();
  const auto& cars = Profile::Instance()->CarList();
  const Profile::CarPtr other =
      *std::ranges::find_if(cars, [](const auto& car) { return car->id != CurrentCar()->id; });
  const Ref<CarList> list = Place<CarList>("ui/garage/flat_car_list");
  // Ids are appended, so a second call or a wrong car would spoil the comparison below.
  std::string selected;
  list->onSelectCar.Add(list.Get(), [&](const Profile::CarPtr& car) { selected += car->id; });
  list->Repaint({CurrentCar()->id, other->id});
  Frames(2);
  // The current car is the first in the list, and its select toggle must not be clickable.
  EXPECT_THROW(Click("CarListItem.selectToggle[0]"), std::runtime_error);
  Click("CarListItem.selectToggle[1]");
  EXPECT_EQ(selected, other->id);
  Click("CarListItem.favoriteToggle[1]");
  EXPECT_TRUE(Profile::GetCarById(other->id)->IsFavorite());
  // A shorter list has to remove the surplus item, not just leave it unfilled.
  list->Repaint({other->id});
  EXPECT_EQ(list->Object().GetAllInChildren<CarListItem>().size(), 1u);

  const Ref<CarListTabs> tabs = list->Object().GetInChildren<CarListTabs>();
  for (const char* tab : {"doubles", "favorites"})
    tabs->Object().Find(tab)->Get<Toggle>()->ChangeByPlayer(true);
  EXPECT_TRUE(tabs->isFavoriteOnly);
  // The other car was made a favourite above, so its refusal must come from something other than
  // the favourites tab.
  EXPECT_FALSE(tabs->LastFilter()(*other));
}

TEST_F(GaragePieces, TheSmallCardsShowTheirCar) {
  StartInMenu();
  Place<CarCardRankUpView>("ui/garage/rank_up_card")->Repaint(*CurrentCar(), 12);
  // The 12 passed to Repaint has to appear with a plus sign.
  EXPECT_NE(TextOf("CarCardRankUpView.rankView").find("+12"), std::string::npos);

  // The card's Repaint takes the select screen as an argument, so the real screen is opened first.
  CarSelectScreen::Open(schema::CarTier::Tier1, 10, UvpConversionTypes::Leagues);
  Await<CarSelectScreen>();
  Place<CarSelectScreenCard>("ui/garage/car_select_card")
      ->Repaint(Stack().GetScreen<CarSelectScreen>(), CurrentCar());
  EXPECT_EQ(TextOf("CarSelectScreenCard.nameLabel"), CurrentCar()->data->title);
  Click("CarSelectScreenCard.button");
  Await<ConversionPopup>();
}

TEST_F(GaragePieces, AnUnboxedCarIsNamedAndMeasured) {
  StartInMenu();
  const Ref<UnpackScreenCarHUD> plate = Place<UnpackScreenCarHUD>("ui/cars/unpacked_car");
  const Ref<CarParametersPanel> panel = plate->Object().GetInChildren<CarParametersPanel>();
  // Repainted twice on purpose: rows that were added instead of reused would double the count.
  // With 5 visible stats there would be 10.
  for (int time = 0; time < 2; time++) panel->Repaint(*CurrentCar(), true);
  Frames(2);
  const auto rows = panel->Object().GetAllInChildren<UpgradeScreenParameter>();
  ASSERT_EQ(rows.size(), size_t(std::ranges::count_if(GameplaySettings::CarUpgrade().data,
                                                      &CarUpgradeSettings::CarStatData::visible)));
  for (const auto& row : rows) EXPECT_GT(row->bar->fillAmount, 0) << row->parameterNameLabel->text;

  plate->Repaint(*CurrentCar(), false);
  EXPECT_EQ(TextOf("UnpackScreenCarHUD.carNameLabel"), CurrentCar()->data->title);
  EXPECT_TRUE(Find("UnpackScreenCarHUD.carClassHolder")->IsActive());
  // The class is shown, but the skin label stays hidden for this car.
  EXPECT_FALSE(Find("UnpackScreenCarHUD.carSkinLabelHolder")->IsActive());
}

TEST_F(GaragePieces, StarsThatAreSetWhileHiddenShowLater) {
  StartGame();
  const Ref<ChapterStars> stars = Place<ChapterStars>("ui/garage/chapter_stars");
  // The count is set while the object is inactive, and has to show once it is switched on again.
  stars->Object().SetActive(false);
  stars->SetStarsCount(2);
  stars->Object().SetActive(true);
  Pass(0.3f);
  // With a count of 2 the second star is lit and the third isn't.
  EXPECT_TRUE(stars->Object().Find("second/lit")->IsActive());
  EXPECT_FALSE(stars->Object().Find("third/lit")->IsActive());
}

TEST_F(GaragePieces, TheSkinPreviewGoesRoundTheSkinsThatTheModelHas) {
  StartInMenu();
  const std::vector<schema::CarBaseId> skins = CarInfo::GetBaseIdsByModel(CurrentCar()->ModelId());
  // The count has to lie below the switch's limit before the round is worth checking.
  ASSERT_LT(skins.size(), CarSkinSwitch::maxSkinsCount);
  CarSkinSwitch& preview = SceneObject::Create("preview").Add<CarSkinSwitch>();
  preview.SetCar(CarInfo::GetBaseCarBySkin(skins[0]));
  // The preview starts at the first skin, so the next one is expected first and the remainder
  // leads back to the start: with 3 skins the order is 1, 2, 0.
  for (size_t step = 1; step <= skins.size(); step++)
    ASSERT_TRUE(FramesUntil([&] { return Platform().Car()->BaseId() == skins[step % skins.size()]; }, 4));
  DestroyNow(preview.Object());
}

TEST_F(GaragePieces, TheOrbitCameraSettlesOnTheNearestSide) {
  StartInMenu();
  RaceGarageManager::Instance()->SetState(GarageState::Customize);
  const Ref<GarageCamera> camera =
      RaceGarageManager::Instance()->CustomizeInstance()->GetInChildren<GarageCamera>();
  Frames(2);
  // A drag of 500 pixels to the right has to end in slot 1, not somewhere between two slots.
  Drag({300, 300}, {800, 300});
  Pass(1);
  EXPECT_EQ(camera->GetCurrentSlotIndex(), 1);
  EXPECT_NEAR(camera->Object().Position().z, 0, 0.1f);
}

TEST_F(GaragePieces, TheEventsButtonDoesNotRestartItsHint) {
  StartInMenu();
  const Ref<GarageScreenController> menu = GarageScreenController::Open();
  Await<GarageScreenController>();
  // The menu is expected to open without a label for something new.
  EXPECT_FALSE(menu->Object().GetInChildren<GarageNewLabel>());
  const SceneObject& button = menu->Object().GetInChildren<GarageEventsPopupButton>()->Object();
  // The first tap shows the hint. The second one has to let it end, so it is hidden two seconds
  // later.
  for (const bool isShown : {true, false}) {
    Tap(button.Get<AnchoredRect>()->ScreenRect().Center());
    Pass(2);
    EXPECT_EQ(button.Parent()->Find("hint")->IsActive(), isShown);
  }
}

TEST_F(GaragePieces, TheHubFollowsTheTabThatIsSwitchedOn) {
  StartInMenu();
  CollectionsHub::Open();
  Await<CollectionsHub>();
  // Tab 1 comes first, so that the return to tab 0 is a real change.
  for (const int tab : {1, 0}) {
    Click(Format("CollectionsHub.collectionSelector[{0}]", tab));
    EXPECT_EQ(Find("CollectionsHub.allCollectionsScreen")->IsActive(), tab == 0);
  }
  // A toggle that goes off reports too. The hub must ignore that, or the collections just opened
  // would vanish.
  Stack().GetScreen<CollectionsHub>()->OnCollectionSelectorToggle(false, 1);
  EXPECT_TRUE(Find("CollectionsHub.allCollectionsScreen")->IsActive());
}

}  // namespace
}  // namespace zr
