#pragma once

#include <memory>
#include <vector>

#include "foundation/localization/label_localizator.h"
#include "ui/framework/widgets/widget_collection.h"

namespace zr {

class CarRankView;
class OwnedCar;
class TooltipRankView;
class UICarClassIcon;
class UpgradeScreenCarElements;
class UpgradeScreenParameter;

class WidgetCarParameters : public SharedWidget {
 public:
  const IWidgetSettings& GetSettingsFor(const BaseScreen& screen) const override {
    return screen.GetWidgetsSetting().CarParametersSettings;
  }
  static void Describe(FieldTable& table);

 private:
  std::vector<Part> Parts(const BaseScreen& screen) const override {
    return {{GetSettingsFor(screen).IsVisible(), _parametersPanelHolder}};
  }

  Ref<SceneObject> _parametersPanelHolder;
};

// The panel of one car: its name, level and rank, its parts, and a bar for each parameter. With `showDelta` they also
// tell what the next level adds.
class WidgetCarParamController : public Component {
 public:
  struct Title {
    Ref<Label> carNameLabel, carLevelLabel;
    Ref<FormatLabel> carTierLabel;
    Ref<Image> carTierBack, rarity;
    Ref<UICarClassIcon> carClassView;
    static void Describe(FieldTable& table);
  };

  void Repaint(std::shared_ptr<OwnedCar> car, bool showDelta);
  void RepaintTitle(bool showDelta);
  void LevelUp();
  void ClearParameters();
  void SetupParameter(int statIndex, const OwnedCar& car, bool showDelta);
  static void Describe(FieldTable& table);

 private:
  void RepaintRank(bool showDelta);

  Title _title;
  Ref<UpgradeScreenCarElements> _carElements;
  Ref<SceneObject> _maxLevelHolder;
  Ref<CarRankView> _carRankView;
  Ref<TooltipRankView> _tooltipRankView;
  Ref<UpgradeScreenParameter> _upgradeScreenParameter;  // the template of a row

  std::vector<Ref<UpgradeScreenParameter>> _parameters;
  std::shared_ptr<OwnedCar> _car;
};

}  // namespace zr
