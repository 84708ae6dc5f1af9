#pragma once

#include <string>

#include "platform/canvas/text/label.h"
#include "server/cars/car_info.h"

namespace zr {

class CommonTooltipView;
class UICarClassIcon;
class UICarSlot;
class UIProgress;
struct DropRewardItemData;

// Any display of a number of car parts.
class UICarPartsUniversal : public Component {
 public:
  virtual void Set(const std::string& /*id*/, int /*count*/) {}
};

// The parts of one car model: the car, its class and how many. A colour is "#RRGGBB", or empty.
class UICarParts : public UICarPartsUniversal {
 public:
  void Set(const std::string& modelName, int count) override;
  void Set(schema::CarModel model, int count) { Set(CarInfo::GetDataByModel(model), count, false); }
  void Set(const CarInfo::DataPtr& car, int count, bool progress);
  void Set(const DropRewardItemData& drop);
  void SetCountText(int count, const std::string& hexColor = {});
  void SetCountText(const std::string& text, const std::string& hexColor = {});
  void AnimateCounter(int from, int to, const std::string& hexColor = {});
  static void Describe(FieldTable& table);

 private:
  Ref<UICarSlot> _carSlot;
  Ref<UICarClassIcon> _carClass;
  Ref<Label> _partsCountLabel, _partsLabel;  // the number, and the word below it
  Ref<UIProgress> _progress;
  std::string _countText = "x{0}";
  Ref<CommonTooltipView> _resourceTooltip;
};

// A skin: the car in it, the car's name and the skin's rarity. An unknown car changes nothing.
class UISkinSlot : public Component {
 public:
  void Set(const CarInfo::DataPtr& car);
  void Set(const std::string& carId) { Set(CarInfo::GetDataById(carId)); }
  void Set(schema::CarBaseId baseId) { Set(CarInfo::GetDataById(baseId)); }
  Ref<Label> Rarity() const { return _rarity; }
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _name, _rarity;
  Ref<Image> _carIcon;
};

}  // namespace zr
