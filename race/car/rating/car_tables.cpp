/*
 * Finds the upgrade row that applies to a car level and names the fields through which each asset
 * type is filled from its content file. The strings in the Describe functions are the keys used in
 * those files, so changing one breaks files that use the old key. The instantiations at the end
 * register the types that are loaded as assets of their own, while the nested records are reached
 * through the fields of their owners.
 */
#include "race/car/rating/car_tables.h"

#include "race/car/controller/car_controller.h"

namespace zr {

UpgradeCarTable::UpgradeCarData UpgradeCarTable::GetUpgradeDataByLevel(int level) const {
  // Walking down from the last row makes the first match the highest level that is not above the
  // asked one, which holds only while the rows are sorted. With rows at 1, 5 and 10, level 7 gives
  // the row of 5.
  for (size_t i = table.size(); i-- > 0;)
    if (table[i].level <= level) return table[i];
  // Reached for an empty table or a level below the first row.
  return {};
}

void CarModels::Describe(FieldTable& table) {
  table.Field("carModels", &CarModels::carModels).Field("carPrefabs", &CarModels::carPrefabs);
}
void CarsAsset::Describe(FieldTable& table) { table.Field("carModels", &CarsAsset::carModels); }
void CarDescriptions::CarDescription::Describe(FieldTable& table) {
  table.Field("carModel", &CarDescription::carModel).Field("history", &CarDescription::history);
}
void CarDescriptions::Describe(FieldTable& table) {
  table.Field("descriptions", &CarDescriptions::descriptions);
}
void UpgradeCarTable::UpgradeCarData::Describe(FieldTable& table) {
  table.Field("level", &UpgradeCarData::level);
}
void UpgradeCarTable::Describe(FieldTable& fields) { fields.Field("table", &UpgradeCarTable::table); }

void SteeringSettings::Describe(FieldTable& table) {
  table.Field("wheelsRoadFactor", &SteeringSettings::wheelsRoadFactor);
  table.Field("wheelsStrafeFactor", &SteeringSettings::wheelsStrafeFactor);
  table.Field("bodyStrafeFactor", &SteeringSettings::bodyStrafeFactor);
}
void RoadBoundingSettings::Describe(FieldTable& table) {
  using T = RoadBoundingSettings;
  table.Field("height", &T::height).Field("pitch", &T::pitch).Field("roll", &T::roll);
  table.Field("velocity", &T::velocity).Field("acceleration", &T::acceleration);
  table.Field("angularVelocity", &T::angularVelocity).Field("angularAcceleration", &T::angularAcceleration);
}

template struct Registered<CarsAsset>;
template struct Registered<CarDescriptions>;
template struct Registered<UpgradeCarTable>;
template struct Registered<SteeringSettings>;
template struct Registered<RoadBoundingSettings>;

}  // namespace zr
