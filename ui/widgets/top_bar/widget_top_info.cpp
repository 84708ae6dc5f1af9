/*
 * Moves the shared top bar to a screen, picks which parts that screen gets, and scales the bar to
 * the display's aspect ratio. Setup stores the screen that Fit reads later, and Fit runs again
 * every frame, so a resized display needs no new Setup.
 */
#include "ui/widgets/top_bar/widget_top_info.h"

#include "foundation/objects/object_extensions.h"
#include "platform/canvas/rectangle.h"
#include "platform/input/input.h"
#include "ui/widgets/top_bar/top_info_controller.h"

namespace zr {

template struct Registered<WidgetTopInfo>;

std::vector<SharedWidget::Part> WidgetTopInfo::Parts(const BaseScreen& screen) const {
  const TopInfoWidgetSettings& wants = screen.GetWidgetsSetting().TopInfoSettings;
  return {{wants.topInfo, _topInfoHolder},
          {wants.backButton, _topInfoBackButton},
          {wants.customPanel, _customPanel}};
}

void WidgetTopInfo::Setup(Ref<BaseScreen> screen, bool force) {
  // Read before the base Setup, which can change it; only a bar already visible gets
  // OnMovedToScreen below.
  const bool wasShown = Object().IsActiveInHierarchy();
  _screen = screen;
  SharedWidget::Setup(screen, force);
  if (!screen || !(force || Object().IsActive())) return;
  SetActiveSafe(_topInfoBackStub, !screen->GetWidgetsSetting().TopInfoSettings.backButton);
  Fit();
  if (const auto content = Object().GetInChildren<WidgetsTopInfoController>(); content && wasShown)
    content->OnMovedToScreen();
}

// With the default fields, 1.6 gives about 0.9. Below _minMaxAspect.x the result keeps falling, so
// Fit clamps its input first.
float WidgetTopInfo::ScaleFor(float aspect) const {
  if (aspect >= _minMaxAspect.y) return 1;
  return LerpUnclamped(_minMaxScale.x, _minMaxScale.y,
                       (aspect - _minMaxAspect.x) / (_minMaxAspect.y - _minMaxAspect.x));
}

// It shrinks towards the upper left corner, and is as much wider as it takes to still reach the right edge. On displays
// narrower than the table's, the whole canvas shrinks.
void WidgetTopInfo::Fit() {
  // Without a screen, or when the screen uses the canvas scaler, the bar stays at full size.
  const float scale =
      !_screen || _screen->IsUseCanvasScaler()
          ? 1
          : ScaleFor(std::max(float(Screen::Width()) / float(Screen::Height()), _minMaxAspect.x));
  if (Object().LocalScale().x != scale) Object().SetLocalScale(Vec3::One() * scale);
  AnchoredRect& rect = *Get<AnchoredRect>();
  rect.pivot = {0, 1};
  // At scale 0.75 the right anchor is 1.333, and 1.333 * 0.75 spans the parent's width exactly.
  rect.SetAnchors({0, 1 - 1 / scale}, {1 / scale, 1});
}

void WidgetTopInfo::Describe(FieldTable& table) {
  table.Field("topInfoHolder", &WidgetTopInfo::_topInfoHolder);
  table.Field("topInfoBackButton", &WidgetTopInfo::_topInfoBackButton);
  table.Field("customPanel", &WidgetTopInfo::_customPanel, "none");
  table.Field("topInfoBackStub", &WidgetTopInfo::_topInfoBackStub, "none");
  table.Field("minMaxAspect", &WidgetTopInfo::_minMaxAspect);
  table.Field("minMaxScale", &WidgetTopInfo::_minMaxScale);
}

}  // namespace zr
