/*
 * Fits screen layouts to the shape of the display. The aspect helper goes through the canvas's
 * scaler if its object has one, and otherwise scales the content down itself. The safe-area fitter
 * turns the safe rectangle from pixels into canvas units and insets its own rectangle by them.
 */
#include "ui/framework/screens/canvas_helpers.h"

#include "platform/canvas/canvas.h"
#include "platform/drawing/camera.h"
#include "platform/input/input.h"

namespace zr {

template struct Registered<CanvasAspectHelper>;
template struct Registered<PlatformFilter>;
template struct Registered<SafeAreaFitter>;

void CanvasAspectHelper::Describe(FieldTable& table) {
  table.Field("content", &CanvasAspectHelper::_content);
}

void CanvasAspectHelper::UpdateCanvasAspect() {
  if (Ref<CanvasScaler> scaler = Get<CanvasScaler>())
    UpdateCanvasScaler(scaler);
  else
    UpdateCanvasContent(Get<Canvas>(), _content);
}

float CanvasAspectHelper::GetCanvasAspect(Ref<Canvas> canvas) {
  if (canvas->camera) return canvas->camera->Aspect();
  // A height of zero yields MinAspect, which later gives a scale of 1 instead of a division by
  // zero.
  return Screen::Height() > 0 ? static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height())
                              : MinAspect;
}

void CanvasAspectHelper::UpdateCanvasScaler(Ref<CanvasScaler> scaler) {
  if (scaler) scaler->leastWidth = 1;
}

void CanvasAspectHelper::UpdateCanvasContent(Ref<Canvas> canvas, Ref<SceneObject> content) {
  if (!canvas || !content) return;
  // Only narrower displays shrink the content: 4:3 gives 1.3333 / 1.7778 = 0.75, while wider ones
  // keep 1.
  float aspect = GetCanvasAspect(canvas), scale = aspect < MinAspect ? aspect / MinAspect : 1;
  content->SetLocalScale({scale, scale, scale});
}

void SafeAreaFitter::Fit() {
  Ref<Canvas> canvas = Object().GetInParents<Canvas>(true);
  const Rect safe = Screen::SafeArea();
  if (!canvas || safe.width <= 0) return;
  const float unit = 1 / canvas->PixelsPerUnit();
  // The last two insets count from the far edges: with a width of 2400 and a safe area from 100 to
  // 2300, each side loses 100 pixels.
  Get<AnchoredRect>()->Stretch(safe.x * unit, safe.y * unit,
                               (static_cast<float>(Screen::Width()) - safe.Right()) * unit,
                               (static_cast<float>(Screen::Height()) - safe.Top()) * unit);
}

void PlatformFilter::Describe(FieldTable& table) {
  table.Field("TvOS", &PlatformFilter::TvOS);
  table.Field("AndroidTv", &PlatformFilter::AndroidTv);
  table.Field("Android", &PlatformFilter::Android);
  table.Field("iOS", &PlatformFilter::iOS);
  table.Field("webGL", &PlatformFilter::webGL);
  table.Field("facebookGameroom", &PlatformFilter::facebookGameroom);
}

}  // namespace zr
