#pragma once

#include <string>
#include <vector>

#include "server/cars/car_info.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

namespace schema {
struct LootboxWithUnifiedDrop;
struct TVehicleBoxConfig;
}  // namespace schema

// The list of a supply box: one row for each thing that it can drop.
struct DropRateScreenViewModel : ScreenViewModel {
  struct DropItemViewModel {
    std::string icon, desc;  // a sprite tag, and a name
    int count = 0;
    std::string percent;
    int maxCount = 0;  // above `count` where the amount varies
  };

  std::vector<DropItemViewModel> dropItems;
  std::string title;

  // A box of the slots has a template in place of a weighted list. Its rows are drawn apart from each other, so they
  // add up to more than 100 percent.
  static std::vector<DropItemViewModel> ItemsOf(const std::string& lootboxId);
};

// The page of a vehicle box. Rates are percentages with one decimal, and lists go by tier unless they say otherwise.
struct DropRateVehicleViewModel : ScreenViewModel {
  struct CarsByTier {
    int tier = -1;
    std::vector<std::string> cars;
    std::string text;
  };

  std::string title, promoCars;
  std::vector<std::string> vehiclePartsByDuplicate;  // from the highest tier down
  std::vector<std::string> dropRateByTier;
  std::string dropRateForPromo;
  std::vector<std::string> newCarByTier;  // that this player's next box has a car that is new to him
  std::vector<std::string> boxCountByTier;
  // The tiers of the car that ten boxes guarantee: all but the top one, the highest, and a line for each with its rate.
  std::vector<std::string> dropRateByBox10;
  std::vector<CarsByTier> allCars;
};

struct DropRateVehicleViewModelHelper {
  // False, with only the title filled, when the configuration lacks the box.
  static bool UpdateModel(DropRateVehicleViewModel& model, const std::string& lootboxId,
                          const std::string& title);
  static void FillNewCarByTier(DropRateVehicleViewModel& model, const schema::LootboxWithUnifiedDrop& box);
  static void FillDropRateBox10(DropRateVehicleViewModel& model, const schema::TVehicleBoxConfig& config);
  static void CollectAllCars(DropRateVehicleViewModel& model, const std::vector<CarInfo::DataPtr>& cars);
  static std::string TMPTierTag(int tier);
};

}  // namespace zr
