#pragma once

#include <memory>
#include <string>

#include "server/cars/car_info.h"
#include "server/rules/car_upgrades.h"

namespace zr::schema {
struct TPlayerModelUpgradeInfo;
struct ServerProfile;
}  // namespace zr::schema

namespace zr {

// A car as the game sees it: one that the player owns, or a representative of its model. Made anew with every change
// that the server makes to the profile. Level and stars belong to the model and stand in the profile's server half.
class OwnedCar {
 public:
  // Without upgrades: a model's base car.
  OwnedCar(std::shared_ptr<schema::TPlayerCar> car, CarInfo::DataPtr data);
  OwnedCar(std::shared_ptr<schema::TPlayerCar> car, CarInfo::DataPtr data,
           std::shared_ptr<schema::TPlayerModelUpgradeInfo> model);

  // None for a base id that the catalogue lacks.
  static std::shared_ptr<OwnedCar> CreateServerCar(const schema::ServerProfile& profile,
                                                   schema::CarBaseId baseId);
  // In no profile.
  static std::shared_ptr<OwnedCar> CreateClientCar(schema::CarBaseId baseId, int level, int stars);

  // Made from the catalogue for this object, not the record in the server half: what is changed here is never stored.
  const std::shared_ptr<schema::TPlayerCar> car;
  const std::string id;  // the base id's name: how fleets and screens know it
  const CarInfo::DataPtr data;

  schema::CarBaseId BaseId() const { return data->baseId; }
  schema::CarModel ModelId() const { return data->model; }
  schema::CarRarity Rarity() const { return data->rarity; }
  bool IsAlive() const;
  void SetAlive(bool alive);
  bool IsFavorite() const;
  void SetFavorite(bool favorite);

  CarKind Kind() const;  // by which the upgrade tables know it
  int Level() const;
  void SetLevel(int level);  // held within the levels of its model and tier
  int Stars() const;
  void SetStars(int stars);
  int BaseStars() const;
  int Rank() const;  // its rating
  float GetParameter(schema::UpgradeParameter parameter) const;
  int GetCountUpgradeParameter(schema::UpgradeParameter parameter) const;

  static int GetBaseStars(schema::CarTier tier);

 private:
  std::shared_ptr<schema::TPlayerModelUpgradeInfo> _model;
  mutable int _baseStars = 0;  // 0 and -1: not looked up yet
  mutable int _rank = -1;
};

}  // namespace zr
