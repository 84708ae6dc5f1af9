#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

// A plain grid of the player's cars and a row of tabs for it: the layout ui/garage/flat_car_list. No screen uses them.

namespace zr {

class Animator;
class Image;
class Label;
class OwnedCar;
class Toggle;
class UIStarsView;

class CarListItem : public Component {
 public:
  Notification<std::shared_ptr<OwnedCar>> onSelectCar;

  void Repaint(const std::string& carId);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _carName, _level;
  Ref<Toggle> _selectToggle, _favoriteToggle;
  Ref<Animator> _animator;
  Ref<SceneObject> _inTeamPanel;
  Ref<Image> _image;
  Ref<UIStarsView> _stars;

  std::shared_ptr<OwnedCar> _car;
  std::string _carId;
};

class CarList : public Component {
 public:
  Notification<std::shared_ptr<OwnedCar>> onSelectCar;

  void Repaint(const std::vector<std::string>& carsToDisplay);

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _grid;
  Ref<CarListItem> _itemPrototype;

  std::vector<Ref<CarListItem>> _instantiatedItems;
};

// A tab on the toggle of its object, which stands for a test of cars.
class CarListTabAbstract : public Component {
 public:
  using Filter = std::function<bool(const OwnedCar&)>;

  Notification<CarListTabAbstract&> onSelectTab;

  virtual Filter FilterDelegate() const;  // accepts none

  void OnStarted() override;
};

class CarListTabAllCars : public CarListTabAbstract {
 public:
  Filter FilterDelegate() const override;
};

class CarListTabCarClass : public CarListTabAbstract {
 public:
  Filter FilterDelegate() const override;
  static void Describe(FieldTable& table) {
    table.Field("carCollection", &CarListTabCarClass::_carCollection);
  }

 private:
  schema::CarCollection _carCollection = {};
};

class CarListTabDuplicate : public CarListTabAbstract {};

class CarListTabStars : public CarListTabAbstract {
 public:
  static void Describe(FieldTable& table) { table.Field("starsCount", &CarListTabStars::_starsCount); }

 private:
  int _starsCount = 0;
};

class CarListTabFavorite : public Component {
 public:
  Notification<bool> onSelectTab;

  void OnStarted() override;
};

// Remembers which of the tabs below it is chosen. It filters no list itself, so it never raises onFilterCars.
class CarListTabs : public Component {
 public:
  Notification<const std::vector<std::string>&> onFilterCars;
  bool isFavoriteOnly = false;

  const CarListTabAbstract::Filter& LastFilter() const { return _lastFilter; }
  void FilterCars(CarListTabAbstract::Filter filter) { _lastFilter = std::move(filter); }
  void ResetFilter();

  void OnCreated() override;

 private:
  CarListTabAbstract::Filter _lastFilter;
};

}  // namespace zr
