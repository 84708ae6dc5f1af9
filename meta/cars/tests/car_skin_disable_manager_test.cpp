/*
 * Checks which records HiddenCars takes, which of two for the same scope wins, and that records
 * added after the first question are ignored.
 */
#include "meta/cars/car_skin_disable_manager.h"

#include "platform/core/application.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using CarSkinDisableTest = WorldTest;

TEST_F(CarSkinDisableTest, ReadsTheRecordsOfAllVersionsAndOfThisOneOnce) {
  using enum schema::CarBaseId;
  auto prefabs = Copy(Resources::LoadTemplate<RemotePrefabsManager>("singletons/remote_prefabs"));
  prefabs->Init();
  prefabs->LateInit();
  CarInfo::Instance().Load();
  auto hide = [](std::string_view version, schema::CarBaseId car) {
    const_cast<schema::Prefabs&>(RemotePrefabsManager::Prefabs())
        .hideCars.Edit()
        .push_back(std::make_shared<schema::CarBaseIdDisable>(
            schema::CarBaseIdDisable{.clientVersion = std::string(version), .cars = {car}}));
  };
  hide("all", Boxbolter_V01);
  // Same scope despite the capitals, so it replaces the record above and Boxbolter_V01 stays
  // available.
  hide("ALL", Whiskdash_V01);
  hide(Application::version, Slugward_V01);
  // Meant for another version, so it hides nothing.
  hide("0.1.0", Gillrider_V01);

  for (schema::CarBaseId skin : {Whiskdash_V01, Whiskdash_V02, Slugward_V01})
    EXPECT_TRUE(CarSkinDisableManager::IsDisabledSkin(skin));
  // Comes too late: the loop above has already made the lists.
  hide("all", Slugward_V02);
  for (schema::CarBaseId skin : {Boxbolter_V01, Gillrider_V01, Slugward_V02})
    EXPECT_FALSE(CarSkinDisableManager::IsDisabledSkin(skin));
  EXPECT_TRUE(CarSkinDisableManager::IsDisabledCar(schema::CarModel::Whiskdash));
  // Slugward_V01 isn't its model's base skin, so hiding it leaves the model available.
  EXPECT_FALSE(CarSkinDisableManager::IsDisabledCar(schema::CarModel::Slugward));
}

}  // namespace
}  // namespace zr
