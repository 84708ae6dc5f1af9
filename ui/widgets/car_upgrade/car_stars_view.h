#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/canvas/text/label.h"
#include "schema/enumerations/common.h"

namespace zr {

class CommonTooltipView;
class UIStarsView;

// What the tooltip of a car's class says about it.
class CarClassTooltipData : public Asset {
 public:
  std::string GetClassDescription(schema::CarClass carClass) const;  // a text key; empty when there is none
  static void Describe(FieldTable& table) { table.Field("classInfo", &CarClassTooltipData::_classInfo); }

 private:
  struct ClassInfo {
    schema::CarClass carClass = {};
    std::string description;
    static void Describe(FieldTable& table);
  };
  std::vector<ClassInfo> _classInfo;
};

// The heading of the screens about one car: its class, its name and its stars.
class UICarStarsView : public Component {
 public:
  void Repaint(const std::string& carName, schema::CarClass carClass, int starsCount, bool glow = false,
               bool blinkFX = false, bool getFX = false);
  static void Describe(FieldTable& table);

 private:
  Ref<UIStarsView> _starsView;
  Ref<Image> _carClass;
  Ref<Label> _carNameLabel;
  Ref<CommonTooltipView> _tooltipView;
  std::shared_ptr<CarClassTooltipData> _tooltipLocalization;
};

}  // namespace zr
