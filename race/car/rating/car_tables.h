#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/maths/filters.h"
#include "platform/content/resources.h"
#include "schema/enumerations/common.h"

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

// The physics have factors and limits of their own in place of these two.
struct SteeringSettings : Asset {
  float wheelsRoadFactor = 15, wheelsStrafeFactor = 30, bodyStrafeFactor = 25;
  static void Describe(FieldTable& table);
};

struct RoadBoundingSettings : Asset {
  SoftClamp height{-0.2f, 0.5f, -0.1f, 0.3f, true};                       // metres
  SoftClamp pitch{-35, 35, -20, 20, true}, roll{-45, 45, -20, 20, true};  // degrees
  Vec3 velocity{20, 20, 20}, acceleration{100, 50, 100};                  // m/s, m/s²
  Vec3 angularVelocity{200, 0, 200}, angularAcceleration{500, 0, 500};    // degrees/s, degrees/s²
  static void Describe(FieldTable& table);
};

}  // namespace zr
