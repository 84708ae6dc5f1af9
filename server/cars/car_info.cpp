/*
 * Keeps the car catalogue and answers lookups by base id, name, model or template. Work goes in
 * two stages: OnRestored indexes the listed entries, then Load combines them with the server's
 * configuration into base cars, part costs and launch settings. Until Load has run, lookups that
 * go through a base car find nothing. Skins lead to their base car by way of the model, and the
 * static lookups share the one catalogue that Instance holds.
 */
#include "server/cars/car_info.h"

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/items/item_registry.h"
#include "server/profile/owned_car.h"

namespace zr {

using schema::CarBaseId;
using schema::CarClass;
using schema::CarModel;
using schema::CarTier;

template struct Registered<CarInfo>;

namespace {

// A missing key gives the mapped type's empty value: null in the tables of pointers, 0 in the
// table of part costs. Unlike operator[], it adds no entry to the table.
template <class Table, class Key>
auto Find(const Table& table, const Key& key) {
  auto found = table.find(key);
  return found == table.end() ? typename Table::mapped_type() : found->second;
}

}  // namespace

// Only the base id is filled in; the other fields stay as a new TPlayerCar has them.
std::shared_ptr<schema::TPlayerCar> CarInfo::Data::GetNewThriftModel() const {
  auto car = std::make_shared<schema::TPlayerCar>();
  car->baseId = baseId;
  return car;
}

void CarInfo::Data::Describe(FieldTable& table) {
  table.Field("title", &Data::title)
      .Field("baseId", &Data::baseId)
      .Field("collection", &Data::collection)
      .Field("model", &Data::model)
      .Field("carClass", &Data::carClass)
      .Field("pseudoCarClass", &Data::pseudoCarClass)
      .Field("rarity", &Data::rarity)
      .Field("tier", &Data::tier)
      .Field("common", &Data::common)
      .Field("prefab", &Data::prefab)
      .Field("coinsForUnlock", &Data::coinsForUnlock)
      .Field("gearsForUnlock", &Data::gearsForUnlock)
      .Field("xpForUpgrade", &Data::xpForUpgrade)
      .Field("upgradePrice", &Data::upgradePrice)
      .Field("isPlayable", &Data::isPlayable);
}

void CarInfo::Describe(FieldTable& table) {
  table.Field("allCarsCountFake", &CarInfo::allCarsCountFake)
      .Field("allZoomrailsCarsCount", &CarInfo::allZoomrailsCarsCount)
      .Field("carList", &CarInfo::_carList);
}

// The catalogue is loaded at first use and then kept in the world's state. A missing file throws,
// so callers needn't check the result.
CarInfo& CarInfo::Instance() {
  auto& instance = WorldState<std::shared_ptr<CarInfo>>();
  if (!instance) instance = Resources::Load<CarInfo>("settings/car_info");
  if (!instance) throw std::runtime_error("content/settings/car_info.json is missing");
  return *instance;
}

// Rebuilds the indexes from the list. Of entries with the same base id the first one counts: if
// positions 3 and 7 share an id, the error names 7 and then 3, and entry 7 stays in the list but
// gets into no index.
void CarInfo::OnRestored() {
  _dataByBaseId.clear();
  _baseIdsByCarModel.clear();
  for (size_t i = 0; i < _carList.size(); i++) {
    Data& entry = _carList[i];
    // Must come before the entry is copied into the index below, or the indexed copy would keep
    // None.
    if (entry.pseudoCarClass == CarClass::None) entry.pseudoCarClass = entry.carClass;
    std::string name = ToText(entry.baseId);
    if (_dataByBaseId.contains(entry.baseId)) {
      auto first = std::ranges::find(_carList, entry.baseId, &Data::baseId);
      LogError(
          "Duplicate carBaseId in CarInfo (cars prefab), position car list {0}, id: {1}, already added in "
          "position: {2}",
          i, name, first - _carList.begin());
      continue;
    }
    _dataByBaseId[entry.baseId] = std::make_shared<Data>(entry);
    _stringToCarBaseId[name] = entry.baseId;

    // Reached once for each base id, so a model's ids are free of duplicates and stand in
    // catalogue order.
    _baseIdsByCarModel[entry.model].push_back(entry.baseId);
  }
}

// Reads the remote configuration, so that must be there first. It can run again: the base car
// tables are cleared before they are filled.
void CarInfo::Load() {
  for (const Data& entry : _carList) ItemRegistry::RegisterItem(ToText(entry.baseId), DropType::Car);
  LoadBaseCars();
  LoadMinigameCarLaunchSettings();
}

void CarInfo::LoadBaseCars() {
  _carAllList.clear();
  _carModelToBaseSkinCar.clear();
  _costCarParts.clear();
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  for (const Data& listed : _carList) {
    auto defaultCar = std::ranges::find_if(*prefabs.carsDefault,
                                           [&](const auto& car) { return car->carBaseId == listed.baseId; });
    // Both sides must agree: the configuration names the car as a default and the catalogue calls
    // it playable.
    bool isDefault = defaultCar != prefabs.carsDefault->end() && listed.isPlayable;
    // The tutorial's car passes even if it is no default car. It then gets only into the table by
    // model, not into CarAllList or the part costs.
    if (!isDefault && listed.baseId != Tutorial().CarModelParams()) continue;

    DataPtr entry = Find(_dataByBaseId, listed.baseId);
    auto car = std::make_shared<OwnedCar>(entry->GetNewThriftModel(), entry);
    std::string names = Format("{0}::baseId::{1}", entry->model, entry->baseId);
    if (isDefault) {
      _carAllList.push_back(car);
      // try_emplace leaves an existing cost alone, so the first default car of a model sets it and
      // a later one is only reported.
      if (!_costCarParts.try_emplace(entry->model, (*defaultCar)->carParts).second)
        LogError("CostCarParts already has model::{0}", names);
    }
    // The first car in catalogue order stays the model's base car. A clash is an error for a
    // default car but just a warning for one let in for the tutorial.
    if (_carModelToBaseSkinCar.try_emplace(entry->model, car).second) continue;
    LogText(isDefault ? LogLevel::Error : LogLevel::Warning,
            "CarModelToBaseSkinCar already has model::" + names);
  }
}

// As with base cars, the first settings for a model win and later ones are logged.
void CarInfo::LoadMinigameCarLaunchSettings() {
  _minigameCarLaunch.clear();
  for (const auto& settings : RemotePrefabsManager::Prefabs().minigameCarLaunchSettingsByCarModel)
    if (!_minigameCarLaunch.try_emplace(settings->carModel, settings).second)
      LogWarning("MinigameCarLaunchByCarModel already has model::{0}", *settings->carModel);
}

CarInfo::DataPtr CarInfo::GetDataById(CarBaseId id) { return Find(Instance()._dataByBaseId, id); }

CarInfo::DataPtr CarInfo::GetDataById(std::string_view name) {
  const auto& ids = Instance()._stringToCarBaseId;
  auto found = ids.find(std::string(name));
  return found == ids.end() ? nullptr : GetDataById(found->second);
}

CarModel CarInfo::TryGetModelByBaseId(CarBaseId id) {
  DataPtr entry = GetDataById(id);
  return entry ? entry->model : CarModel::None;
}

// Returns a reference, hence the static empty list for an unknown model. Don't keep the reference
// across OnRestored, which clears the table.
const std::vector<CarBaseId>& CarInfo::GetBaseIdsByModel(CarModel model) {
  static const std::vector<CarBaseId> none;
  const auto& table = Instance()._baseIdsByCarModel;
  auto found = table.find(model);
  return found == table.end() ? none : found->second;
}

std::string CarInfo::GetTitleByCarModel(CarModel model) const {
  const std::vector<CarBaseId>& ids = GetBaseIdsByModel(model);
  // The title comes from the model's first catalogue entry, whether or not that is its base skin.
  // The lookup can't give null here, as OnRestored fills both tables together.
  if (!ids.empty()) return GetDataById(ids.front())->title;
  LogError("Can't find base ids for model {0}", model);
  return {};
}

std::string CarInfo::TryGetPrefabByCarBaseId(CarBaseId id) {
  DataPtr entry = GetDataById(id);
  return entry ? entry->prefab : std::string();
}

std::string CarInfo::GetPrefabById(std::string_view name) {
  DataPtr entry = GetDataById(name);
  if (!entry) throw std::invalid_argument(Format("The catalogue has no car {0}", name));
  return entry->prefab;
}

std::string CarInfo::GetRandomPrefabByCarModel(CarModel model) {
  const std::vector<CarBaseId>& ids = GetBaseIdsByModel(model);
  // The choice is among all indexed skins of the model, including those that aren't playable.
  if (!ids.empty()) return TryGetPrefabByCarBaseId(AtRandom(ids));
  LogError("Can't find base ids for model {0}", model);
  return {};
}

CarBaseId CarInfo::TryGetNameByPrefabName(std::string_view prefabName) {
  for (const Data& entry : Instance()._carList)
    if (Split(entry.prefab, "/").back() == prefabName) return entry.baseId;
  return {};
}

CarInfo::CarPtr CarInfo::GetCarByModel(CarModel model) {
  return Find(Instance()._carModelToBaseSkinCar, model);
}

// Knows only models with a base car. A model that is merely listed in the catalogue gives null
// here, and so None for its class, tier and base id in the methods below.
CarInfo::DataPtr CarInfo::GetDataByModel(CarModel model) {
  CarPtr car = GetCarByModel(model);
  return car ? car->data : nullptr;
}

CarBaseId CarInfo::GetCarBaseId(CarModel model) {
  DataPtr entry = GetDataByModel(model);
  return entry ? entry->baseId : CarBaseId::None;
}

CarClass CarInfo::GetClassByCarModel(CarModel model) {
  DataPtr entry = GetDataByModel(model);
  return entry ? entry->carClass : CarClass::None;
}

CarTier CarInfo::GetTierByCarModel(CarModel model) {
  DataPtr entry = GetDataByModel(model);
  return entry ? entry->tier : CarTier::None;
}

// This is the tier of the model's base car, not the one noted in the skin's own entry.
CarTier CarInfo::GetTierByCarBaseId(CarBaseId id) { return GetTierByCarModel(TryGetModelByBaseId(id)); }

CarBaseId CarInfo::GetFirstCarBaseId(CarClass carClass) {
  for (const CarPtr& car : CarAllList())
    if (car->data->isPlayable && car->data->carClass == carClass) return car->data->baseId;
  return CarBaseId::None;
}

CarInfo::CarPtr CarInfo::GetBaseCarBySkin(CarBaseId id) { return GetCarByModel(TryGetModelByBaseId(id)); }

CarBaseId CarInfo::GetBaseIdBySkin(CarBaseId id) { return GetCarBaseId(TryGetModelByBaseId(id)); }

bool CarInfo::IsBaseSkin(const OwnedCar& car) { return IsBaseSkin(car.BaseId()); }

// The check for None is needed: GetBaseIdBySkin(None) can itself give None, and the comparison
// alone would then call None a base skin.
bool CarInfo::IsBaseSkin(CarBaseId id) { return id != CarBaseId::None && GetBaseIdBySkin(id) == id; }

CarInfo::CarPtr CarInfo::GetBaseCarBySkin(std::string_view name) {
  DataPtr entry = GetDataById(name);
  return entry ? GetCarByModel(entry->model) : nullptr;
}

bool CarInfo::IsBaseSkin(std::string_view name) {
  CarPtr base = GetBaseCarBySkin(name);
  return base && base->id == name;
}

bool CarInfo::IsNonBaseSkin(std::string_view name) {
  CarPtr base = GetBaseCarBySkin(name);
  return base && base->id != name;
}

std::string CarInfo::GetCarDescription(CarBaseId id) {
  // Without the default cars there is nothing to search, so the text is empty. Skins share the
  // description of their base car.
  if (!RemotePrefabsManager::Prefabs().carsDefault.IsSet()) return {};
  auto car = RemotePrefabsManager::Prefabs().GetDefaultCarById(ToText(GetBaseIdBySkin(id)));
  return car ? *car->carDescription : std::string();
}

std::vector<CarModel> CarInfo::GetSameClassAndTierCarModels(CarModel model) {
  std::vector<CarModel> models;
  // The model itself is among the results if its base car is in CarAllList. An unknown model gives
  // an empty list.
  if (DataPtr wanted = GetDataByModel(model))
    for (const CarPtr& car : CarAllList())
      if (car->data->carClass == wanted->carClass && car->data->tier == wanted->tier)
        models.push_back(car->data->model);
  return models;
}

int CarInfo::GetBaseStars(CarModel model) {
  for (const CarPtr& car : CarAllList())
    if (car->data->model == model) return car->BaseStars();
  // Models outside CarAllList count as having one star, even if the table by model holds a car for
  // them.
  return 1;
}

int CarInfo::CostCarParts(CarModel model) { return Find(Instance()._costCarParts, model); }

std::shared_ptr<schema::TMinigameCarLaunchSettings> CarInfo::MinigameCarLaunch(CarModel model) {
  return Find(Instance()._minigameCarLaunch, model);
}

std::string_view CarInfo::GetClassName(CarClass carClass) {
  // The order must follow the values of CarClass, which serve as the index: value 2 gives "M".
  // Values past the end, such as 6, give "0".
  constexpr std::string_view letters[] = {"R", "S", "M", "E", "0", "T"};
  size_t index = size_t(carClass);
  return index < std::size(letters) ? letters[index] : "0";
}

}  // namespace zr
