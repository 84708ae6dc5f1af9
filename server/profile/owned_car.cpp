/*
 * Joins a car's catalogue data with the level and stars of its model and answers what the upgrade
 * tables say about them. CreateServerCar shares the upgrade record of the server half when the
 * model has one, so skins of one model show the same level, and SetLevel or SetStars writes into
 * the profile. Otherwise the car has a record of its own. A level or star count that isn't set
 * falls back to the lowest level or the base stars.
 */
#include "server/profile/owned_car.h"

#include <algorithm>

#include "schema/types/campaign.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"
#include "server/cars/rating_manager.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

OwnedCar::OwnedCar(std::shared_ptr<schema::TPlayerCar> car, CarInfo::DataPtr data)
    : OwnedCar(car, data, std::make_shared<schema::TPlayerModelUpgradeInfo>()) {
  _model->carModel = this->data->model;
}

// The id is read from data before data is moved into its member, which holds because id is
// declared first. With the two declarations exchanged, id would read an emptied pointer.
OwnedCar::OwnedCar(std::shared_ptr<schema::TPlayerCar> car, CarInfo::DataPtr data,
                   std::shared_ptr<schema::TPlayerModelUpgradeInfo> model)
    : car(std::move(car)), id(ToText(data->baseId)), data(std::move(data)), _model(std::move(model)) {}

std::shared_ptr<OwnedCar> OwnedCar::CreateServerCar(const schema::ServerProfile& profile,
                                                    schema::CarBaseId baseId) {
  CarInfo::DataPtr data = CarInfo::GetDataById(baseId);
  if (!data) return nullptr;
  for (const auto& model : profile.modelUpgrades)
    if (model->carModel == data->model)
      return std::make_shared<OwnedCar>(data->GetNewThriftModel(), data, model);
  return std::make_shared<OwnedCar>(data->GetNewThriftModel(), data);
}

std::shared_ptr<OwnedCar> OwnedCar::CreateClientCar(schema::CarBaseId baseId, int level, int stars) {
  CarInfo::DataPtr data = CarInfo::GetDataById(baseId);
  if (!data) return nullptr;
  auto model = std::make_shared<schema::TPlayerModelUpgradeInfo>(
      schema::TPlayerModelUpgradeInfo{.carModel = data->model, .level = level, .stars = stars});
  return std::make_shared<OwnedCar>(data->GetNewThriftModel(), data, model);
}

bool OwnedCar::IsAlive() const { return car->isAlive; }
void OwnedCar::SetAlive(bool alive) { car->isAlive = alive; }
bool OwnedCar::IsFavorite() const { return car->isFavorite; }
void OwnedCar::SetFavorite(bool favorite) { car->isFavorite = favorite; }

CarKind OwnedCar::Kind() const {
  // The rarity comes from the model's base car, so a skin of another rarity still uses the tables
  // of its model. The car's own rarity serves when the base car isn't found.
  CarInfo::DataPtr base = CarInfo::GetDataByModel(data->model);
  return {data->model, base ? base->rarity : data->rarity, data->tier};
}

int OwnedCar::Level() const {
  return _model->level != 0 ? int(_model->level)
                            : GetCarLevelsRange(RemotePrefabsManager::Prefabs(), Kind()).min;
}

void OwnedCar::SetLevel(int level) {
  LevelsRange range = GetCarLevelsRange(RemotePrefabsManager::Prefabs(), Kind());
  // In a range of 5 to 20, level 3 becomes 5 and level 30 becomes 20.
  _model->level = std::max(range.min, std::min(level, range.max));
}

int OwnedCar::Stars() const { return _model->stars < 1 ? BaseStars() : int(_model->stars); }
void OwnedCar::SetStars(int stars) { _model->stars = stars; }

int OwnedCar::BaseStars() const {
  // 0 doubles as the mark for not looked up, so a tier without an entry is searched for again on
  // each call.
  if (_baseStars == 0) _baseStars = GetBaseStars(data->tier);
  return _baseStars;
}

int OwnedCar::GetBaseStars(schema::CarTier tier) {
  for (const auto& entry : RemotePrefabsManager::Prefabs().baseStars)
    if (entry->tier == tier) return entry->baseStars;
  return 0;
}

int OwnedCar::Rank() const {
  if (_rank == -1) _rank = RatingManager::GetRating(*this);
  return _rank;
}

float OwnedCar::GetParameter(schema::UpgradeParameter parameter) const {
  return GetCarParameter(RemotePrefabsManager::Prefabs(), Kind(), parameter, Level(), Stars());
}

int OwnedCar::GetCountUpgradeParameter(schema::UpgradeParameter parameter) const {
  // An upgrade counts once the car is above its level: with a plan of 2, 5 and 9, a car at level 5
  // has 1 of them.
  return int(std::ranges::count_if(GetUpgradePlan(RemotePrefabsManager::Prefabs(), data->model, parameter),
                                   [&](int32_t level) { return level < Level(); }));
}

}  // namespace zr
