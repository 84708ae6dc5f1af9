/*
 * Checks which cars CarUtils lists when an availability rule hides one and when the player owns
 * one. The configuration and the profile are first brought up in a World, then a car is hidden,
 * then the player gets a server profile with a single car. Later checks build on the earlier
 * steps, so their order matters.
 */
#include "server/cars/car_utils.h"

#include <gtest/gtest.h>

#include "platform/content/resources.h"
#include "platform/scene/world.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/upward/car_availability.h"

namespace zr {
namespace {

using schema::CarBaseId;
using schema::CarModel;
using schema::CarTier;

std::vector<CarBaseId> Ids(const std::vector<CarUtils::CarPtr>& cars) {
  std::vector<CarBaseId> ids;
  for (const auto& car : cars) ids.push_back(car->BaseId());
  return ids;
}

struct WithoutBoxbolter : Living, CarAvailability {
  bool IsDisabledSkin(CarBaseId id) const override { return id == CarBaseId::Boxbolter_V01; }
};

// With the catalogue and the configuration that the game ships.
TEST(CarUtilsTest, ListsWhatCanBeHadAndPrefersThePlayersCars) {
  World world;
  auto prefabs = Copy(Resources::LoadTemplate<RemotePrefabsManager>("singletons/remote_prefabs"));
  auto player = Copy(Resources::LoadTemplate<Profile>("singletons/profile"));
  prefabs->Init();
  player->Init();
  prefabs->LateInit();
  player->LateInit();
  std::vector<CarBaseId> all = Ids(CarUtils::GetAllAvailableDefaultCars());
  // Stops here if hardly anything was loaded, as two empty lists would compare equal further down.
  ASSERT_GT(all.size(), 3u);

  WithoutBoxbolter season;
  Upward<CarAvailability>::Offer(&season);
  std::erase(all, CarBaseId::Boxbolter_V01);
  EXPECT_EQ(Ids(CarUtils::GetAllAvailableDefaultCars()), all);
  EXPECT_EQ(
      Ids(CarUtils::Select(CarUtils::GetAllAvailableDefaultCars(), &CarInfo::Data::tier, CarTier::Tier1)),
      (std::vector{CarBaseId::Slugward_V02, CarBaseId::Whiskdash_V01, CarBaseId::Cloudpip_V01,
                   CarBaseId::Dunerattler_V01}));

  auto profile = std::make_shared<schema::ServerProfile>();
  auto owned = std::make_shared<schema::TPlayerCar>();
  owned->baseId = CarBaseId::Whiskdash_V01;
  profile->cars.Edit().push_back(owned);
  auto upgrade = std::make_shared<schema::TPlayerModelUpgradeInfo>();
  upgrade->carModel = CarModel::Whiskdash;
  upgrade->level = 7;
  profile->modelUpgrades.Edit().push_back(upgrade);
  player->SetServerProfileFromServer(profile);
  std::vector<CarUtils::CarPtr> cars = CarUtils::GetAvailableProfileCarList();
  EXPECT_EQ(Ids(cars), all);
  // The owned car takes the place that the default had in the list, as the same object that the
  // profile holds and not a copy.
  EXPECT_EQ(cars[1], player->CarList()[0]);
  // The level comes from the model's entry in modelUpgrades, not from the car; a model that the
  // player lacks gives -1.
  EXPECT_EQ(CarUtils::GetPlayerCarLevel(CarModel::Whiskdash), 7);
  EXPECT_EQ(CarUtils::GetPlayerCarLevel(CarModel::Slugward), -1);
  EXPECT_EQ(CarUtils::GetDefaultBaseId(CarBaseId::Whiskdash_V02), CarBaseId::Whiskdash_V01);
}

}  // namespace
}  // namespace zr
