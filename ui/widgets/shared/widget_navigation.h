#pragma once

#include "platform/controls/toggle.h"
#include "ui/framework/widgets/widget_collection.h"

namespace zr {

// The buttons along the bottom of the main screens, or of a race's results.
class WidgetNavigation : public SharedWidget {
 public:
  static Ref<WidgetNavigation> Instance() { return _instance; }  // the first that was set up
  const IWidgetSettings& GetSettingsFor(const BaseScreen& screen) const override {
    return screen.GetWidgetsSetting().navigationWidgetSetting;
  }
  void Setup(Ref<BaseScreen> screen) override;
  void SwitchToClans();
  static void Describe(FieldTable& table);

 private:
  std::vector<Part> Parts(const BaseScreen& screen) const override;

  Ref<SceneObject> _bottomNavigation, _resultRaceNavigation;
  Ref<Toggle> _shopButton;
  Ref<Selectable> _clansButton;

  static inline Ref<WidgetNavigation> _instance;
};

}  // namespace zr
