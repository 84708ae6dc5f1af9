#include "meta/upgrades/upgrade_manager.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "server/calls/developer_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "testing/local_race.h"
#include "ui/screens/garage/car_list/car_list_screen.h"
#include "ui/screens/garage/gestures/garage_platforms_mover.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/garage/scene/race_garage_manager.h"
#include "ui/screens/garage/skins/skin_select_screen.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/garage/ways_to_earn/ways_to_earn_popup.h"
#include "ui/tests/screen_driver.h"

namespace zr {
namespace {

class Garage : public ScreenTest {
 protected:
  static Profile::CarPtr CurrentCar() { return Profile::Instance()->Fleets().CurrentFleet().CurrentCar(); }
  static GarageCarPlatform& Platform() { return *GarageMainPlatform::Current()->CurrentCarPlatform(); }

  template <class TScreen>
  void Await() {
    ASSERT_TRUE(FramesUntil(
        [] { return Stack().IsTop<TScreen>() && !NetworkServiceManager::IsAwaitingServer(); }, 10))
        << Stack().Top()->Name();
    Pass(1.2f);
  }
  void StartInMenu() {
    StartMidGame();
    Stack().GetScreen<GarageScreen>()->StartRepaintAsync();
    Await<GarageScreen>();
  }
  void Drag(Vec2 from, Vec2 to) {
    constexpr int steps = 10;
    Input::PushTouch(0, Touch::Phase::Began, from);
    for (int i = 1; i <= steps; i++) {
      Frames(1);
      Input::PushTouch(0, i < steps ? Touch::Phase::Moved : Touch::Phase::Ended,
                       Lerp(from, to, float(i) / steps));
    }
    Frames(1);
  }
  void Choose(const std::string& dropdown, int option) {
    Click(dropdown);
    Frames(3);
    const SceneObject& list = *Find(dropdown)->Find("list");
    Tap(list.Find(Format("Item {0}", option))->Get<AnchoredRect>()->ScreenRect().Center());
    Pass(1);
  }
};

TEST_F(Garage, ADragTurnsTheCarAndATapOpensIt) {
  StartInMenu();
  ASSERT_EQ(Platform().Car()->BaseId(), CurrentCar()->BaseId());
  const Vec3 before = Platform().Object().Forward();
  Drag({600, 300}, {400, 300});
  EXPECT_GT(std::fabs(SignedAngle(before, Platform().Object().Forward(), Vec3::Up())), 20);
  EXPECT_TRUE(Stack().IsTop<GarageScreen>());
  Tap({500, 330});
  Await<UpgradeScreen>();
}

TEST_F(Garage, ACarIsChosenUpgradedDressedAndRaced) {
  StartInMenu();
  const schema::CarModel first = CurrentCar()->ModelId();
  Click("VehiclesButtonView.button");
  Await<CarListScreen>();
  Choose("CarListView.carLockFilterDropdown", 1);
  Click("CarListCardView.button[1]");
  Await<UpgradeScreen>();
  const Profile::CarPtr shown = Platform().Car();
  ASSERT_NE(shown->ModelId(), first);
  const auto owned = [&] { return OwnedCar::CreateServerCar(Profile::Server(), shown->BaseId()); };

  const int level = owned()->Level(), stars = owned()->Stars();
  for (const auto& entry : UpgradeManager::GetLevelUpPrice(shown->ModelId(), level))
    server::CheatAdd(entry.resourceIdCount);
  server::CheatAdd(ToText(shown->ModelId()) + "#50");
  Await<UpgradeScreen>();
  Stack().Top()->StartRepaintAsync();
  Pass(0.5f);
  const auto gears = Profile::Gears();
  Click("UpgradeScreenView.upgradeLevelBtn");
  Pass(0.5f);
  Click("UpgradeScreenView.confirmLevelupBtn");
  Await<UpgradeScreen>();
  EXPECT_EQ(owned()->Level(), level + 1);
  EXPECT_LT(Profile::Gears(), gears);

  Click("UpgradeScreenView.starUpBtn");
  Pass(0.5f);
  Click("StarUpPopupView.buttonUpgrade");
  Await<UpgradeScreen>();
  EXPECT_EQ(owned()->Stars(), stars + 1);

  Click("UpgradeScreenView.skinsBtn");
  Await<SkinSelectScreen>();
  Click(Format("SkinSelectItemView.toggle[{0}]", CarInfo::GetBaseIdsByModel(shown->ModelId()).size() - 1));
  Pass(0.5f);
  const schema::CarBaseId skin = Platform().Car()->BaseId();
  ASSERT_FALSE(Profile::HasCar(skin));
  Click("SkinSelectView.btnGain");
  ASSERT_TRUE(FramesUntil([&] { return Profile::HasCar(skin); }, 10)) << Stack().Top()->Name();
  Pass(4);
  Click("RewardsScreenView.collectBtn");
  Await<SkinSelectScreen>();
  Click("SkinSelectView.btnGain");
  Await<UpgradeScreen>();
  Click("UpgradeScreenView.selectBtn");
  Await<GarageScreen>();
  EXPECT_EQ(CurrentCar()->BaseId(), skin);

  StartLocalRace();
  ASSERT_TRUE(FramesUntil([] { return PlayerContext::Car() && RaceEndController::IsGameStarted(); }));
  EXPECT_EQ(PlayerContext::Car()->carBaseId, skin);

  LeaveRaceForGarage();  // The main menu reads the fleet from the stored profile again.
  Frames(5);
  Await<GarageScreen>();
  EXPECT_EQ(Platform().Car()->BaseId(), skin);
}

TEST_F(Garage, APriceLeadsToTheWaysToEarnIt) {
  StartInMenu();
  UpgradeScreen::Open(CurrentCar()->BaseId());
  Await<UpgradeScreen>();
  Click("UpgradeScreenView.starsUpgradePriceButton");
  Await<WaysToEarnResourcePopup>();
}

TEST_F(Garage, EveryStateHasItsController) {
  StartGame();
  using enum GarageState;
  for (const GarageState state :
       {Race, CarList, Unpacking, Customize, UI, Upgrade, Map, AR, Lootbox, OfferScene, Garage}) {
    RaceGarageManager::Instance()->SetState(state);
    Frames(2);
    EXPECT_EQ(bool(RaceGarageManager::Instance()->GetCarListSceneCarForUpgradeInstance()), state == Upgrade);
  }
}

TEST_F(Garage, TheCarouselBringsEachStandToTheFront) {
  StartGame();
  GaragePlatformsMover& carousel = *GaragePlatformsMover::Instance();
  for (const int index : {1, 2, 0}) {
    carousel.RotateToCar(index);
    Pass(1);
    EXPECT_EQ(carousel.Index(), index);
    EXPECT_EQ(std::fabs(Platform().Object().Position().x) < 0.1f, index == 0);
  }
}

}  // namespace
}  // namespace zr
