#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/content/resources.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct TMinigameCarLaunchSettings;
struct TPlayerCar;
}  // namespace zr::schema

namespace zr {

class OwnedCar;

// The car catalogue, content/settings/car_info.json: what a base id is (a model in one skin), its class, tier, rarity
// and toy collection, and the template that drives it. The server's configuration decides which entries are playable
// base cars: of each model one skin, its base skin.
//
// Lookups that find nothing give None, null or an empty text.
class CarInfo : public Asset {
 public:
  struct Data {
    std::string title;
    schema::CarBaseId baseId = {};
    schema::CarCollection collection = {};
    schema::CarModel model = {};
    schema::CarClass carClass = {};
    // For simulation and bots; None: the class itself.
    schema::CarClass pseudoCarClass = schema::CarClass::None;
    schema::CarRarity rarity = {};
    schema::CarTier tier = {};
    bool common = false;                         // not only in lootboxes
    std::string prefab;                          // path of the controller's template
    int coinsForUnlock = 0, gearsForUnlock = 0;  // these four are only noted here; the server's prices hold
    int xpForUpgrade = 100, upgradePrice = 1000;
    bool isPlayable = true;

    std::shared_ptr<schema::TPlayerCar> GetNewThriftModel() const;
    static void Describe(FieldTable& table);
  };
  using DataPtr = std::shared_ptr<const Data>;
  using CarPtr = std::shared_ptr<OwnedCar>;

  static CarInfo& Instance();

  // Base cars, part costs and launch settings, anew from the configuration.
  void Load();

  // --- entries ---
  static DataPtr GetDataById(schema::CarBaseId id);
  static DataPtr GetDataById(std::string_view name);  // exactly as the id is called
  static bool IsCar(std::string_view name) { return GetDataById(name) != nullptr; }
  static schema::CarModel TryGetModelByBaseId(schema::CarBaseId id);
  // In catalogue order.
  static const std::vector<schema::CarBaseId>& GetBaseIdsByModel(schema::CarModel model);
  std::string GetTitleByCarModel(schema::CarModel model) const;

  // --- the templates that drive the cars, by path ---
  static std::string TryGetPrefabByCarBaseId(schema::CarBaseId id);
  static std::string GetPrefabById(std::string_view name);  // throws for a name that the catalogue lacks
  static std::string GetRandomPrefabByCarModel(schema::CarModel model);
  // The id 0 when there is none.
  static schema::CarBaseId TryGetNameByPrefabName(std::string_view prefabName);
  // Of the car that a controller drives. Controllers belong to a higher layer.
  static schema::CarBaseId TryGetNameByPrefab(const auto& controller) { return controller.carBaseId; }

  // --- base cars ---
  static const std::vector<CarPtr>& CarAllList() { return Instance()._carAllList; }  // in catalogue order
  static CarPtr GetCarByModel(schema::CarModel model);
  static DataPtr GetDataByModel(schema::CarModel model);
  static schema::CarBaseId GetCarBaseId(schema::CarModel model);
  static schema::CarClass GetClassByCarModel(schema::CarModel model);
  static schema::CarTier GetTierByCarModel(schema::CarModel model);
  static schema::CarTier GetTierByCarBaseId(schema::CarBaseId id);
  static schema::CarBaseId GetFirstCarBaseId(schema::CarClass carClass);
  static CarPtr GetBaseCarBySkin(schema::CarBaseId id);
  static CarPtr GetBaseCarBySkin(std::string_view name);
  static schema::CarBaseId GetBaseIdBySkin(schema::CarBaseId id);
  static bool IsBaseSkin(const OwnedCar& car);
  static bool IsBaseSkin(schema::CarBaseId id);
  static bool IsBaseSkin(std::string_view name);
  static bool IsNonBaseSkin(std::string_view name);  // also false when the model has no base car
  static std::string GetCarDescription(schema::CarBaseId id);
  static std::vector<schema::CarModel> GetSameClassAndTierCarModels(schema::CarModel model);
  static int GetBaseStars(schema::CarModel model);
  static int CostCarParts(schema::CarModel model);  // that unlock it
  static std::shared_ptr<schema::TMinigameCarLaunchSettings> MinigameCarLaunch(schema::CarModel model);

  static std::string_view GetClassName(schema::CarClass carClass);  // one letter

  int allCarsCountFake = 100;  // counts for display
  int allZoomrailsCarsCount = 40;

  void OnRestored() override;
  static void Describe(FieldTable& table);

 private:
  void LoadBaseCars();
  void LoadMinigameCarLaunchSettings();

  std::vector<Data> _carList;
  std::unordered_map<schema::CarBaseId, DataPtr> _dataByBaseId;
  std::unordered_map<std::string, schema::CarBaseId> _stringToCarBaseId;
  std::unordered_map<schema::CarModel, std::vector<schema::CarBaseId>> _baseIdsByCarModel;
  std::vector<CarPtr> _carAllList;
  std::unordered_map<schema::CarModel, CarPtr> _carModelToBaseSkinCar;
  std::unordered_map<schema::CarModel, int> _costCarParts;
  std::unordered_map<schema::CarModel, std::shared_ptr<schema::TMinigameCarLaunchSettings>>
      _minigameCarLaunch;
};

}  // namespace zr
