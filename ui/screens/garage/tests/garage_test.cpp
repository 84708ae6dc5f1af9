/*
 * Plays through the garage as a player would, from the main menu to the car list, upgrades, skins
 * and a race, and compares the screens with the profile. Resources come from server cheats, so
 * each test can set up exactly what it has or lacks. Most steps are a click followed by Await,
 * which also waits for the server's answer. Tests that check what is saved use Relaunch, which
 * starts a new world on the same data folder.
 */
#include "foundation/containers/lists.h"
#include "foundation/saves/local_saves.h"
#include "meta/features/features_locker.h"
#include "meta/upgrades/upgrade_manager.h"
#include "platform/canvas/graphic.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/cars_calls.h"
#include "schema/types/cheats.h"
#include "schema/types/sync.h"
#include "server/calls/car_calls.h"
#include "server/calls/developer_calls.h"
#include "server/profile/owned_car.h"
#include "sound/tests/sound_fixture.h"
#include "testing/event_calendar.h"
#include "testing/local_race.h"
#include "testing/sent_events.h"
#include "ui/framework/common/lent_car.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/campaign/race_info/campaign_race_info_popup.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/garage/car_cards/car_list_card_view.h"
#include "ui/screens/garage/car_list/car_list_screen.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/garage/car_views/car_select_screen.h"
#include "ui/screens/garage/gestures/garage_platforms_mover.h"
#include "ui/screens/garage/scene/race_garage_manager.h"
#include "ui/screens/garage/skins/skin_select_screen.h"
#include "ui/screens/garage/tests/garage_fixture.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/garage/ways_to_earn/ways_to_earn_popup.h"
#include "ui/screens/profile/profile_info_panel.h"
#include "ui/tests/unboxing.h"

namespace zr {
namespace {

TEST_F(Garage, ADragTurnsTheCarAndATapOpensIt) {
  StartInMenu();
  ASSERT_EQ(Platform().Car()->BaseId(), CurrentCar()->BaseId());
  const Vec3 before = Platform().Object().Forward();
  Drag({600, 300}, {400, 300});
  // The absolute value leaves the direction open; only a turn of more than 20 degrees counts.
  EXPECT_GT(std::fabs(SignedAngle(before, Platform().Object().Forward(), Vec3::Up())), 20);
  // The end of a drag must not be taken for a tap, which would open the upgrade screen.
  EXPECT_TRUE(Stack().IsTop<GarageScreen>());
  Tap({500, 330});
  Await<UpgradeScreen>();
}

TEST_F(Garage, AGameThatEndedInALessonComesBackWithThePlayersOwnCar) {
  constexpr auto own = schema::CarBaseId::Gillrider_V01;
  Relaunch();
  StartInMenu();
  Profile::Instance()->Fleets().CurrentFleet().SelectCurrentCar(own);
  // The lent car takes the place of the current one, and the game is then ended without giving it
  // back.
  LentCar::Lend(schema::CarBaseId::Slugward_V02);
  EXPECT_NE(CurrentCar()->BaseId(), own);
  Pass(1);
  Relaunch();
  StartGame();
  Await<GarageScreen>();
  // The player's choice has to survive the lesson, both in the profile and on the menu's label.
  EXPECT_EQ(CurrentCar()->BaseId(), own);
  EXPECT_EQ(Find("SelectedVehicleView.nameLabel")->Get<Label>()->text, CurrentCar()->data->title);
}

TEST_F(Garage, ACarIsChosenUpgradedDressedAndRaced) {
  Relaunch();
  StartInMenu();
  const schema::CarModel first = schema::CarModel::Whiskdash;
  // Starts from a known model, so that the car picked from the list is certain to be a different
  // one.
  ASSERT_TRUE(Profile::Instance()->Fleets().CurrentFleet().SelectCurrentModel(first));
  Click("VehiclesButtonView.button");
  Await<CarListScreen>();
  // Option 1 is the Unlocked filter, which the last line of this test expects to find again after
  // a relaunch.
  Choose("CarListView.carLockFilterDropdown", 1);
  Click("CarListCardView.button[2]");  // the Slugward, which has skins for sale
  Await<UpgradeScreen>();
  const Profile::CarPtr shown = Platform().Car();
  ASSERT_NE(shown->ModelId(), first);
  // Builds the car from the server's profile on each call, so the checks don't rely on the
  // client's copy.
  const auto owned = [&] { return OwnedCar::CreateServerCar(Profile::Server(), shown->BaseId()); };

  const int level = owned()->Level(), stars = owned()->Stars();
  // Pays for two level-ups in advance, the one from the present level and the one after it.
  for (const int next : {level, level + 1})
    for (const auto& entry : UpgradeManager::GetLevelUpPrice(shown->ModelId(), next))
      server::CheatAdd(entry.resourceIdCount);
  // Parts for the stars bought below.
  server::CheatAdd(ToText(shown->ModelId()) + "#200");
  Await<UpgradeScreen>();
  Stack().Top()->StartRepaintAsync();
  Pass(0.5f);
  const auto gears = Profile::Gears();
  const auto rankShown = [] { return Find("UpgradeScreenView.rankView")->GetInChildren<Label>()->text; };
  const std::string rank = rankShown();
  // The point is taken once and reused, because the confirm button appears at the same place.
  const Vec2 levelUp = NamedControls::TapPoint("UpgradeScreenView.upgradeLevelBtn");
  for (const int next : {level + 1, level + 2}) {
    Tap(levelUp);
    Pass(0.1f);
    Tap(levelUp);  // "Confirm" has come in its place, and whoever knows the way needn't wait
    // Both have to hold: the server has raised the level, and no other screen has covered this
    // one.
    EXPECT_TRUE(FramesUntil([&] { return owned()->Level() == next && Stack().IsTop<UpgradeScreen>(); }, 5));
    Pass(0.1f);
  }
  EXPECT_TRUE(FramesUntil([] { return Heard("menu_car_improve").has_value(); }, 5));
  Await<UpgradeScreen>();
  EXPECT_LT(Profile::Gears(), gears);
  EXPECT_NE(rankShown(), rank);

  const Vec2 starUp = NamedControls::TapPoint("UpgradeScreenView.starUpBtn");
  for (int click = 0; click < 2; click++) {  // the second one doesn't close the window again
    Tap(starUp);
    Pass(0.2f);
  }
  Pass(0.3f);
  Click("StarUpPopupView.buttonUpgrade");
  Await<UpgradeScreen>();
  EXPECT_EQ(owned()->Stars(), stars + 1);
  // The event has to name the price of the star just bought, so the count from before the upgrade
  // is used.
  EXPECT_EQ(Pick(SentEvents("car_upgrade").back(), {"type", "cost"}),
            Format(R"(["star_up","{0}"])", UpgradeManager::GetPartsForNextStar(stars)));
  // After the star the car has to stand at its upgrade angle again, to within one degree.
  EXPECT_LT(Angle(Platform().Object().Rotation(), Quat::Euler(0, Platform().upgradeAngle, 0)), 1);

  // Whoever leaves while a star is on its way, and comes back, doesn't pay for another one.
  const Ref<UpgradeScreen> screen = Stack().GetScreen<UpgradeScreen>();
  // The star is requested, the screen is repainted and the popup is asked for, all before a frame
  // passes. No upgrade button may appear, and the total rises by one star, not two.
  screen->UpgradeStars();
  screen->StartRepaintAsync();
  screen->OpenStarUpPopup();
  EXPECT_FALSE(Find("StarUpPopupView.buttonUpgrade"));
  Await<UpgradeScreen>();
  EXPECT_EQ(owned()->Stars(), stars + 2);

  Click("UpgradeScreenView.skinsBtn");
  Await<SkinSelectScreen>();
  // Indices start at 0, so a model with 3 skins gives toggle 2, the last in the list.
  Click(Format("SkinSelectItemView.toggle[{0}]", CarInfo::GetBaseIdsByModel(shown->ModelId()).size() - 1));
  Pass(0.5f);
  // A tap on a skin puts it on the platform before it is owned, so its id can be read from there.
  const schema::CarBaseId skin = Platform().Car()->BaseId();
  ASSERT_FALSE(Profile::HasCar(skin));
  Click("SkinSelectView.btnGain");
  Pass(0.6f);
  // The gain button just opens the approval window; nothing is bought until that is confirmed.
  EXPECT_FALSE(Profile::HasCar(skin));
  Click("ShopApproveContentCommon.buyBtn");
  ASSERT_TRUE(FramesUntil([&] { return Profile::HasCar(skin); }, 10)) << Stack().Top()->Name();
  Pass(0.5f);
  FinishUnboxing(world);
  Await<SkinSelectScreen>();
  EXPECT_FALSE(Find("SkinSelectView.btnGain")->IsActive());  // it is worn
  ScreenController::BackScreen();
  Await<UpgradeScreen>();
  Click("UpgradeScreenView.starUpBtn");
  Pass(0.5f);
  // The parts icon has to follow the skin now worn, not the model's base skin.
  EXPECT_EQ(Find("StarUpPopupView.carParts")->GetInChildren<Image>()->sprite,
            IconManager::GetCarIcon(ToText(skin)));
  ScreenController::BackScreen();
  Pass(0.5f);
  Click("UpgradeScreenView.selectBtn");
  Await<GarageScreen>();
  EXPECT_EQ(CurrentCar()->BaseId(), skin);
  // The description is asked for through the base car, and still has to count as selected while
  // another skin is worn.
  EXPECT_TRUE(CarListService::Instance().GetCarDescription(*CarInfo::GetBaseCarBySkin(skin)).isSelected);

  StartLocalRace();
  ASSERT_TRUE(FramesUntil([] { return PlayerContext::Car() && RaceEndController::IsGameStarted(); }));
  EXPECT_EQ(PlayerContext::Car()->carBaseId, skin);
  EXPECT_EQ(ProfileInfoPanel::FavouriteCar()->BaseId(), skin);
  // After a race has begun, the garage is expected to open the race screen by itself.
  EXPECT_TRUE(RaceGarageManager::Instance()->AutoStartRaceScreen());

  LeaveRaceForGarage();  // The main menu reads the fleet from the stored profile again.
  Frames(5);
  Await<GarageScreen>();
  EXPECT_EQ(Platform().Car()->BaseId(), skin);

  Relaunch();
  StartGame();
  Await<GarageScreen>();
  EXPECT_EQ(Platform().Car()->BaseId(), skin);
  // Two levels and two stars were bought above, and all of them have to be read back from storage.
  EXPECT_EQ(Platform().Car()->Level(), level + 2);
  EXPECT_EQ(Platform().Car()->Stars(), stars + 2);
  EXPECT_EQ(CarListService::Instance().FilterData().carLockFilter, CarListFilter::Unlocked);
}

TEST_F(Garage, ADragWithoutTimeOrDensityLeavesTheCarUpright) {
  StartInMenu();
  // A density of 0 would make any distance divided by it infinite or not a number.
  Screen::Set(1280, 720, 0);
  Input::PushTouch(0, Touch::Phase::Began, {600, 300});
  Frames(1);
  // The move and the release come with no frame between them, so the gesture has no duration to
  // divide by either.
  Input::PushTouch(0, Touch::Phase::Moved, {300, 300});
  Input::PushTouch(0, Touch::Phase::Ended, {300, 300});
  Pass(0.5f);
  // A value that isn't a number fails this comparison too, so a broken rotation can't slip
  // through.
  EXPECT_NEAR(Platform().Object().Up().y, 1, 0.001f);
}

TEST_F(Garage, TheListIsFilteredByClassAndSortedAndALookChangesNoCar) {
  StartInMenu();
  const schema::CarBaseId current = CurrentCar()->BaseId();
  Click("VehiclesButtonView.button");
  Await<CarListScreen>();
  // Option 4 is the Truck class, as the check of the cards shows.
  Choose("CarListView.carClassFilterDropdown", 4);
  Click("CarListView.tierToggleByIntTier[0]");
  Pass(1);
  const auto cards = Stack().Top()->Object().GetAllInChildren<CarListCardView>();
  // An empty list would pass the loop below without checking anything.
  ASSERT_FALSE(cards.empty());
  for (const Ref<CarListCardView>& card : cards)
    EXPECT_EQ(CarInfo::GetClassByCarModel(card->GetCarModel()), schema::CarClass::Truck);
  for (const CarListGroupDesc& tier :
       CarListService::Instance().GetCarListDesc(CarListFilter::All, schema::CarClass::None))
    EXPECT_TRUE(std::ranges::is_sorted(tier.cars, std::greater<>(), [](const CarListCardDesc& car) {
      return std::pair(car.haveCar, car.rank - car.rankCollectorBonus);
    }));

  Click("CarListCardView.button");
  Await<UpgradeScreen>();
  // Looking at a car puts it on the platform, but going back has to restore the current one.
  EXPECT_NE(Platform().Car()->BaseId(), current);
  Stack().Top()->HandleBackPressed({});
  Await<CarListScreen>();
  Stack().Top()->HandleBackPressed({});
  Await<GarageScreen>();
  EXPECT_EQ(Platform().Car()->BaseId(), current);
}

TEST_F(Garage, AListThatJumpsToItsCarComesToRest) {
  StartInMenu();
  // Opened for one particular car, so the list has to scroll to it.
  CarListScreen::OpenCommon(CarInfo::GetCarBaseId(schema::CarModel::Thrustling), false, true);
  Await<CarListScreen>();
  // A list that keeps repainting while it jumps would still be busy here.
  EXPECT_FALSE(Stack().Top()->IsRepaint());
  EXPECT_TRUE(std::ranges::any_of(
      Stack().Top()->Object().GetAllInChildren<CarListCardView>(),
      [](const Ref<CarListCardView>& card) { return card->GetCarModel() == schema::CarModel::Thrustling; }));
}

TEST_F(Garage, ATapOnACardsRankExplainsItAndStaysInTheList) {
  StartInMenu();
  CarListScreen::OpenCommon();
  Await<CarListScreen>();
  Click("CarListCardView.tooltipRankHandlerGo");
  Pass(1);
  // The rank lies on the card, whose own button would lead to the upgrade screen.
  EXPECT_TRUE(Stack().IsTop<CarListScreen>());
  EXPECT_TRUE(Find("CarListCardView.tooltipRankView")->IsActive());
}

TEST_F(Garage, ALockedUpgradeScreenTrapsNeitherTheListNorTheWaysToEarn) {
  StartInMenu();
  // Clears the upgrade screen's bit and leaves the other features as they were.
  Profile::Client().featureLocks.Edit() &= ~int32_t(Feature::CarUpgradeScreen);
  WaysToEarnResourcePopup::Open(WaysToEarnResourcePurpose::LevelUp, {"Gear#500"});
  Pass(1);
  // The ways to earn belong to a level-up, so they must not open while its screen is locked.
  ASSERT_TRUE(Stack().IsTop<GarageScreen>());

  CarListScreen::OpenCommon();
  Await<CarListScreen>();
  Click("CarListView.tierToggleByIntTier[0]");
  Pass(1);
  Click("CarListCardView.button");
  // The click has to leave the list usable, since the same card is clicked again after the
  // unlocking.
  Await<CarListScreen>();
  FeaturesLocker::UnlockNonPersistent(Feature::CarUpgradeScreen);
  Click("CarListCardView.button");
  Await<UpgradeScreen>();
}

TEST_F(Garage, ALockedCarTellsWhereItComesFrom) {
  using enum schema::CarBaseId;
  // The reasons depend on the running event, so the calendar is set before the game starts.
  const EventCalendar calendar{EventCalendar::seasonalStarts};
  StartInMenu();
  const struct {
    schema::CarBaseId car, skin;
    const char* reason;
  } cases[] = {{Thrustling_V01, Thrustling_V01, "You can find it in vehicle boxes"},
               {Brawnstreak_V01, Brawnstreak_V02, "Win it in the current event: Halloween"},
               {Swiftena_V01, Swiftena_V02, "From a special event: Winter Fest"}};
  for (const auto& [car, skin, reason] : cases) {
    // The screen is opened with the base car, and the saved skin decides which reason appears.
    LocalSaves::Saves().SetSelectedSkin(car, skin);
    UpgradeScreen::Open(car);
    Await<UpgradeScreen>();
    EXPECT_EQ(Find("UpgradeScreenView.lockReasonLabel")->Get<Label>()->text, reason);
    // Closed again, so that the next case opens the screen anew for its own car.
    UpgradeScreen::Hide();
    Await<GarageScreen>();
  }
}

TEST_F(Garage, TheListPromisesACarOnlyWhereTheCarItselfCanBeWon) {
  using enum schema::CarModel;
  const EventCalendar calendar{EventCalendar::seasonalStarts};
  StartInMenu();
  const struct {
    schema::CarModel car;
    int trophies;
    schema::UniqueEvent event;
  } cases[] = {{Thrustling, 10000, schema::UniqueEvent::None},  // whose parts come later on the road
               {Finsnap, -1,
                schema::UniqueEvent::Halloween2019},  // the road has another skin, the event's bazaar the car
               {Grimjaw, -1, schema::UniqueEvent::None}};  // the event's race pays parts
  for (const auto& [car, trophies, event] : cases) {
    const CarListCardDesc card = CarListService::Instance().GetCarDescription(*CarInfo::GetCarByModel(car));
    EXPECT_FALSE(card.haveCar) << card.name;
    // A count of -1 means that the trophy road doesn't promise the car.
    EXPECT_EQ(card.trophyRoadDesc.milestoneTrophyCount, trophies) << card.name;
    EXPECT_EQ(card.uniqueEventDesc.uniqueEvent, event) << card.name;
  }
}

TEST_F(Garage, ARefusedLevelLeavesTheScreenUsableAndTheWaysToEarnLeadToARace) {
  StartInMenu();
  const int level = CurrentCar()->Level();
  UpgradeScreen::Open(CurrentCar()->BaseId());
  Await<UpgradeScreen>();
  // The money goes behind the game's back.
  NetworkServiceManager::Send<schema::TRpcMethod::cheat_add>(
      {.itemId = Format("Gear#-{0}", Profile::Gears())});
  Click("UpgradeScreenView.upgradeLevelBtn");
  Await<UpgradeScreen>();
  Click("UpgradeScreenView.confirmLevelupBtn");
  Await<UpgradeScreen>();
  // Exactly one refusal: a second would mean that the level-up was sent again.
  EXPECT_EQ(log.Count("response::not_enough_money"), 1);
  EXPECT_EQ(UpgradeScreen::Car()->Level(), level);

  Click("UpgradeScreenView.wayToEarnBtn");
  Await<WaysToEarnResourcePopup>();
  Click("EarnResourceCampaignView.buttonGo");
  Await<CampaignRaceInfoPopUp>();
}

TEST_F(Garage, TheWaysToEarnComeBackOverTheirCarAndOnlyWhileSomethingIsMissing) {
  StartInMenu();
  const Profile::CarPtr car = CurrentCar();
  // Takes away all the gears, so that the level-up is certain to lack something.
  server::CheatAdd(Format("Gear#-{0}", Profile::Gears()));
  Await<GarageScreen>();
  for (const bool isMissing : {true, false}) {
    UpgradeScreen::Open(car->BaseId());
    Await<UpgradeScreen>();
    Click("UpgradeScreenView.wayToEarnBtn");
    Await<WaysToEarnResourcePopup>();
    Click("EarnResourceCampaignView.buttonGo");
    Await<CampaignRaceInfoPopUp>();
    // Opens the upgrade screen for another car on top, which changes the car that the screen
    // refers to.
    UpgradeScreen::Open(CarInfo::GetCarBaseId(schema::CarModel::Thrustling));
    Await<UpgradeScreen>();
    // In the second round the price is paid while the popup lies buried, so there is nothing left
    // to earn on return.
    if (!isMissing)
      for (const auto& entry : UpgradeManager::GetLevelUpPrice(car->ModelId(), car->Level()))
        server::CheatAdd(entry.resourceIdCount);
    Pass(1);
    Stack().PopScreenTo<WaysToEarnResourcePopup>();
    Pass(1);
    // The popup comes back while something is missing; otherwise it gives way to the upgrade
    // screen.
    isMissing ? Await<WaysToEarnResourcePopup>() : Await<UpgradeScreen>();
    // In either case the first car has to be back, not the Thrustling opened in between.
    EXPECT_EQ(UpgradeScreen::Car()->ModelId(), car->ModelId());
  }
}

// Another device has bought the star that the popup offers.
TEST_F(Garage, AStarsPriceIsThatOfTheNextOneAfterASynchronisation) {
  StartInMenu();
  const Profile::CarPtr car = CurrentCar();
  const int stars = car->Stars(), parts = UpgradeManager::GetPartsForNextStar(stars);
  // Just enough parts for one star, which the direct call below spends.
  server::CheatAdd(Format("{0}#{1}", car->ModelId(), parts));
  Await<GarageScreen>();
  UpgradeScreen::Open(car->BaseId());
  Await<UpgradeScreen>();
  Click("UpgradeScreenView.starUpBtn");
  Pass(0.5f);
  // Sent past the popup, which learns of the star through the synchronisation alone.
  NetworkServiceManager::Send<schema::TRpcMethod::star_up_car>({.carId = car->BaseId()});
  NetworkServiceManager::Instance()->Sync();
  Await<UpgradeScreen>();
  // With 2 stars at the start, the label has to change from the price of the third star to that of
  // the fourth. Just the end is compared, as the label may hold more than the price.
  EXPECT_TRUE(Find("StarUpPopupView.starsUpgradePriceLabel")
                  ->Get<Label>()
                  ->PlainText()
                  .ends_with(std::to_string(UpgradeManager::GetPartsForNextStar(stars + 1))));
}

TEST_F(Garage, ACarIsOfferedUniversalPartsUntilItHasThoseOfAllItsStars) {
  StartInMenu();
  const int missing = UpgradeManager::GetMaxUpgradePartsCount(*CurrentCar());
  // The parts add up: with 50 missing, the first round gives 49 and the car is still offered, then
  // 1 more completes it.
  for (const auto& [parts, isOffered] : {std::pair(missing - 1, true), {1, false}}) {
    server::CheatAdd(Format("{0}#{1}", CurrentCar()->ModelId(), parts));
    Await<GarageScreen>();
    EXPECT_EQ(Contains(CarSelectScreenCtrl().GetCars(), CurrentCar()), isOffered);
  }
}

// The collections describe all cars, for no race.
TEST_F(Garage, TheListForARaceShowsCarsThatCanDriveItAlsoAfterALookAtTheCollections) {
  StartInMenu();
  const schema::CarClass needed = CurrentCar()->data->carClass;
  // The player's filter is set to Locked, which would hide the current car. The list for a race
  // has to show it all the same.
  CarListService::Instance().SwitchToFilter(CarListFilter::Locked);
  CarListScreen::OpenForEvents(schema::CarClass::None, -1, RankDeltaSettings::RaceType::None, needed, {}, {});
  // The second round goes through the collections, which must not leave their own filter behind.
  for (const bool hasLookedAround : {false, true}) {
    if (hasLookedAround) {
      CollectionsMainScreen::Open(CollectorScreenTabs::ZR, {});
      Await<CollectionsMainScreen>();
      Stack().Top()->HandleBackPressed({});
    }
    Await<CarListScreen>();
    const auto cards = Stack().Top()->Object().GetAllInChildren<CarListCardView>();
    // This holds for an empty list as well, so the next check makes sure that the current car is
    // there.
    EXPECT_TRUE(std::ranges::all_of(cards, [&](const Ref<CarListCardView>& card) {
      return CarInfo::GetClassByCarModel(card->GetCarModel()) == needed;
    }));
    EXPECT_TRUE(std::ranges::any_of(cards, [](const Ref<CarListCardView>& card) {
      return card->GetCarModel() == CurrentCar()->ModelId();
    }));
  }
}

TEST_F(Garage, ACarAtItsLastLevelCanStillGetAStar) {
  StartInMenu();
  const schema::CarModel model = CurrentCar()->ModelId();
  // Starts at the present level and stops at the highest one, paying the price of each step just
  // before it is taken.
  for (int level = CurrentCar()->Level(); level < UpgradeManager::MaxCarLevel(); level++) {
    for (const auto& entry : UpgradeManager::GetLevelUpPrice(model, level))
      server::CheatAdd(entry.resourceIdCount);
    server::LevelUpCar({.carId = CarInfo::GetCarBaseId(model)});
  }
  Await<GarageScreen>();
  UpgradeScreen::Open(CurrentCar()->BaseId());
  Await<UpgradeScreen>();
  ASSERT_TRUE(Find("UpgradeScreenView.fullyImprovedHolder")->IsActiveInHierarchy());
  Click("UpgradeScreenView.starUpBtn");
  Pass(0.5f);
  // Without the parts for a star, the price button leads to the ways to earn and the popup can be
  // closed again.
  Click("StarUpPopupView.starsUpgradePriceButton");
  Await<WaysToEarnResourcePopup>();
  Click("WaysToEarnResourcePopupView.buttonClose");
  Await<UpgradeScreen>();
}

TEST_F(Garage, EveryStateHasItsController) {
  StartGame();
  using enum GarageState;
  // Goes through the states in one run, so whatever a state sets up has to be gone in the next
  // one.
  for (const GarageState state :
       {Race, CarList, Unpacking, Customize, UI, Upgrade, Map, AR, Lootbox, OfferScene, Garage}) {
    RaceGarageManager::Instance()->SetState(state);
    Frames(2);
    // Each of these instances may exist in its own state and in no other.
    EXPECT_EQ(bool(RaceGarageManager::Instance()->GetCarListSceneCarForUpgradeInstance()), state == Upgrade);
    EXPECT_EQ(bool(RaceGarageManager::Instance()->UnpackingInstance()), state == Unpacking);
    EXPECT_EQ(world.FindScene("OfferTunnel")->Roots().at(0)->IsActive(), state == OfferScene);
  }
}

TEST_F(Garage, TheCarouselBringsEachStandToTheFront) {
  StartGame();
  GaragePlatformsMover& carousel = *GaragePlatformsMover::Instance();
  // Ends with the carousel disabled, and the turns below have to work even so.
  for (const bool isEnabled : {true, false}) {
    carousel.SetIsEnabled(isEnabled);
    EXPECT_EQ(carousel.GetIsEnabled(), isEnabled);
  }
  for (const int index : {1, 2, 0}) {
    carousel.RotateToCar(index);
    Pass(1);
    EXPECT_EQ(carousel.Index(), index);
    // The current car's stand is the one at index 0, so it is in the middle just when that index
    // is in front.
    EXPECT_EQ(std::fabs(Platform().Object().Position().x) < 0.1f, index == 0);
  }
}

}  // namespace
}  // namespace zr
