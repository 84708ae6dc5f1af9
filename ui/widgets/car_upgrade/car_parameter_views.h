#pragma once

#include <string>
#include <vector>

#include "platform/canvas/text/label.h"
#include "schema/enumerations/cars.h"

namespace zr {

class OwnedCar;
struct ParameterViewModel;

// One row of the upgrade screen: a parameter's name, value and bar, and what the next upgrade adds to them.
class UICarParameterView : public Component {
 public:
  void Repaint(const ParameterViewModel& row);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _nameLabel, _valueLabel, _valueUpgradeLabel;
  Ref<Image> _progressBar, _upgradeBar;
};

// One parameter of a car as two texts: its value, and its gain at the next level.
class CarStatTxt : public Component {
 public:
  void Repaint(const OwnedCar& car);
  static void Describe(FieldTable& table);

 private:
  schema::UpgradeParameter _statType = schema::UpgradeParameter::MaxSpeed;
  Ref<Label> _statCurrent, _statNext;
  std::string _statCurrentFormat = "{0:F1}", _statNextFormat = "+{0:F1}";
};

class CarStatsTxtContainer : public Component {
 public:
  void Repaint(const OwnedCar& car);
  static void Describe(FieldTable& table) { table.Field("stats", &CarStatsTxtContainer::_stats); }

 private:
  std::vector<Ref<CarStatTxt>> _stats;
};

}  // namespace zr
