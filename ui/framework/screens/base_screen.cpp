/*
 * Holds what screens have in common: template settings, canvas and input switches, repainting and
 * access to shared widgets. OnCreate prepares the canvas and the platform filters, and
 * StartRepaintAsync later runs whatever RepaintAsync the derived screen supplies. Most state lives
 * in the components on the same object, so the getters read it from there instead of keeping
 * copies.
 */
#include "ui/framework/screens/base_screen.h"

#include "platform/canvas/canvas.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "ui/framework/screens/canvas_helpers.h"
#include "ui/framework/widgets/widget_collection.h"

namespace zr {

// The keys are separate texts, so renaming a member doesn't rename its key.
void BaseScreen::Describe(FieldTable& table) {
  table.Field("isPermanent", &BaseScreen::_isPermanent);
  table.Field("destroyOnClosed", &BaseScreen::_destroyOnClosed);
  table.Field("isPopUp", &BaseScreen::_isPopUp);
  table.Field("useCanvasScaler", &BaseScreen::_useCanvasScaler);
  table.Field("isVisibleScene3D", &BaseScreen::isVisibleScene3D);
  table.Field("widgetsSetting", &BaseScreen::widgetsSetting);
  table.Field("onShowSfxType", &BaseScreen::onShowSfxType);
  table.Field("changeBackground", &BaseScreen::changeBackground);
  table.Field("background", &BaseScreen::background);
}

namespace {
struct DeepLinkContext {
  std::any object;
};
}  // namespace

// Refers to the slot itself: the next SetContextObject replaces what the reference shows, so copy
// the value to keep it. A reader has to cast to the exact type stored.
const std::any& BaseScreen::ContextObject() { return WorldState<DeepLinkContext>().object; }
void BaseScreen::SetContextObject(std::any context) {
  WorldState<DeepLinkContext>().object = std::move(context);
}

// These four need a Canvas on the object, whereas the input switches and OnCreate manage without
// their component.
int BaseScreen::SortingOrder() const { return Get<Canvas>()->sortingOrder; }
void BaseScreen::SetSortingOrder(int order) { Get<Canvas>()->sortingOrder = order; }
bool BaseScreen::EnableCanvas() const { return !Get<Canvas>()->isHidden; }
void BaseScreen::SetEnableCanvas(bool on) { Get<Canvas>()->isHidden = !on; }

bool BaseScreen::AcceptInput() const {
  Ref<Raycaster> raycaster = Get<Raycaster>();
  return raycaster && raycaster->IsEnabled();
}

void BaseScreen::SetAcceptInput(bool accept) {
  if (Ref<Raycaster> raycaster = Get<Raycaster>()) raycaster->SetEnabled(accept);
}

// An override has to call this version too, or the cached name stays empty and the canvas gets no
// camera.
void BaseScreen::OnCreate() {
  _cachedName = Name();
  if (Ref<Canvas> canvas = Get<Canvas>()) canvas->camera = ScreenController::UICamera();
  UpdateCanvasScaler();
  for (const Ref<PlatformFilter>& filter : Object().GetAllInChildren<PlatformFilter>(true))
    filter->UpdateState();
}

void BaseScreen::UpdateCanvasScaler(bool force) {
  if (_useCanvasScaler || force) CanvasAspectHelper::UpdateCanvasScaler(Get<CanvasScaler>());
}

// The co_return makes this a coroutine that ends at once, for screens with nothing to repaint.
Routine BaseScreen::RepaintAsync() { co_return; }

void BaseScreen::StartRepaintAsync() {
  // Stops all routines of this component, not just the repaint, and must come before the new
  // start. Work that has to survive a refresh belongs on another component.
  StopAllRoutines();
  StartRoutine(RepaintAsync());
}

Ref<AnchoredRect> BaseScreen::WidgetParent() const { return Get<AnchoredRect>(); }

void BaseScreen::DeactivateWidgets() {
  if (_widgetCollection) _widgetCollection->Hide();
}

std::vector<Ref<SceneObject>> BaseScreen::SharedWidgets() const {
  std::vector<Ref<SceneObject>> objects;
  if (_widgetCollection)
    for (const Ref<Component>& widget : _widgetCollection->AllWidgets()) objects.push_back(widget->Object());
  return objects;
}

}  // namespace zr
