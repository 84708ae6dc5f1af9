#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/content/resources.h"
#include "schema/types/enumerations.h"

namespace zr {

class CarController;

// Which template drives a model.
struct CarModels {
  std::vector<schema::CarModel> carModels;
  std::vector<Ref<CarController>> carPrefabs;  // in the same order
  static void Describe(FieldTable& table);
};
struct CarsAsset : Asset {
  CarModels carModels;
  static void Describe(FieldTable& table);
};

struct CarDescriptions : Asset {
  struct CarDescription {
    schema::CarModel carModel = schema::CarModel::None;
    std::string history;
    static void Describe(FieldTable& table);
  };
  std::vector<CarDescription> descriptions;
  static void Describe(FieldTable& table);
};

struct UpgradeCarTable : Asset {
  struct UpgradeCarData {
    int level = -1;  // from which the row holds; -1: it is none
    static void Describe(FieldTable& table);
  };
  std::vector<UpgradeCarData> table;  // by rising level

  UpgradeCarData GetUpgradeDataByLevel(int level) const;
  static void Describe(FieldTable& fields);
};

}  // namespace zr
