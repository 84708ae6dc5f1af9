#pragma once

#include "ui/framework/widgets/widget_collection.h"

namespace zr {

// The bar along the top of the garage's screens, as a shared widget: it moves to each screen that wants it and fits
// itself to the display. WidgetsTopInfoController below it looks after its content.
class WidgetTopInfo : public SharedWidget {
 public:
  const IWidgetSettings& GetSettingsFor(const BaseScreen& screen) const override {
    return screen.GetWidgetsSetting().TopInfoSettings;
  }
  using SharedWidget::Setup;
  void Setup(Ref<BaseScreen> screen, bool force) override;
  float ScaleFor(float aspect) const;

  void OnFrame() override { Fit(); }
  static void Describe(FieldTable& table);

 private:
  std::vector<Part> Parts(const BaseScreen& screen) const override;
  void Fit();

  Ref<SceneObject> _topInfoHolder, _topInfoBackButton, _customPanel;
  Ref<SceneObject> _topInfoBackStub;  // stands in for the back button
  Vec2 _minMaxAspect{1.3334f, 1.7778f};
  Vec2 _minMaxScale{0.75f, 1};  // at those two aspect ratios

  Ref<BaseScreen> _screen;
};

}  // namespace zr
