#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "server/upward/car_list_updates.h"
#include "ui/screens/garage/car_list/car_list_descriptions.h"

namespace zr {

class OwnedCar;

// The one source of car cards: every car that the player can see, owned or not, filtered, grouped by tier, sorted and
// described. A screen sets its condition first, because the last one stays. ServicesManager starts it after each login.
class CarListService : public Living, public CarListUpdates {
 public:
  using CarPtr = std::shared_ptr<OwnedCar>;
  using Groups = std::vector<CarListGroupDesc>;  // one for each tier, also without cars

  static CarListService& Instance();

  void Init() override;  // reads the saved filter
  void Update();
  void UpdateCars() override { _updateCars = true; }  // after a car has changed; the next Update rebuilds

  // --- filter and condition ---
  const CarListFilterData& FilterData() const { return _filterData; }
  void SwitchToFilter(CarListFilter lock) { SwitchToFilter(lock, _filterData.carClassFilter); }
  void SwitchToFilter(schema::CarClass carClass) { SwitchToFilter(_filterData.carLockFilter, carClass); }
  void SwitchToFilter(CarListFilter lock, schema::CarClass carClass);  // and saves it
  const CarListConditionDesc& ConditionData() const { return _conditionDesc; }
  void SetCondition(CarListConditionDesc condition) { _conditionDesc = std::move(condition); }
  bool InstantScroll() const { return _conditionDesc.instantScroll; }

  // --- cards ---
  Groups GetCarListDescFiltered() const {
    return GetCarListDesc(_filterData.carLockFilter, _filterData.carClassFilter);
  }
  Groups GetCarListDesc(CarListFilter lock, schema::CarClass carClass) const;
  CarListCardDesc GetCarDescription(const OwnedCar& car) const;
  CarPtr GetCarByBaseId(schema::CarBaseId baseId) const;  // of a base car; may be null
  static bool IsHaveCar(schema::CarBaseId baseId);
  // The car to which the list should scroll, or None. A new car that it answers is no longer new.
  schema::CarBaseId FocusCar() const;

  // --- skins ---
  static CarSkinDesc GetCarSkinDesc(schema::CarBaseId baseId);
  static schema::UniqueEvent GetUniqueEventOfSkin(schema::CarBaseId baseId);
  static std::string GetUniqueEventLabelIconId(schema::UniqueEvent event);
  // Each callback may be empty. With too few coins it opens the shop.
  static void BuyCarSkin(schema::CarBaseId baseId, std::function<void()> onSuccessUnpackScreenPassed,
                         std::function<void()> onSuccess, std::function<void()> onError);

 private:
  using CarsByTier = std::map<schema::CarTier, std::vector<CarPtr>>;

  void TryRebuildCarsData(bool force);
  CarsByTier GetCarGroupsByTier(const CarListFilterData& filter) const;
  bool IsAvailableForRace(const OwnedCar& car) const;

  size_t _carsCount = 0;  // owned at the last rebuild
  bool _updateCars = true;
  std::vector<CarPtr> _allCars;
  CarsByTier _carsByTiers;  // of the current filter
  std::map<int, int> _intCarModelRewardToMilestoneTrophy;
  std::map<schema::CarModel, std::pair<schema::UniqueEvent, int>> _intCarModelRewardToUniqueEventData;
  CarListConditionDesc _conditionDesc;
  CarListFilterData _filterData;
};

}  // namespace zr
