/*
 * Decides in the late frame which opponents' name plates may show, by handing out screen space in
 * order. OnLateFrame gathers the plates being drawn, sorts them nearest first and fills _taken
 * with the rectangles of the race screen's visible texts. Each plate then shows only if its own
 * rectangle meets none taken so far, and the rectangle of a plate that shows is added in turn.
 */
#include "ui/hud/cars/plate_arranger.h"

#include <algorithm>

#include "platform/canvas/canvas.h"
#include "platform/canvas/rectangle.h"
#include "platform/canvas/text/label.h"
#include "platform/drawing/camera.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/effects/active_camera.h"
#include "race/session/participants/participant.h"
#include "race/session/scene/race.h"
#include "rendering/ui_batching/ui_batch.h"
#include "ui/hud/cars/car_plate.h"
#include "ui/hud/screen/hud_helpers.h"
#include "ui/hud/screen/hud_screen.h"

namespace zr {

template struct Registered<CarPlateArranger>;

namespace {

// A label's rectangle is often much wider than its text.
Rect ScreenRectOfText(const Label& label) {
  constexpr int alignmentsInRow = 3;  // left, centre and right
  Rect area = label.Area().ScreenRect();
  const float unused = area.width * (1 - InverseLerp(0, label.Area().Size().x, label.PreferredSize().x));
  // The remainder of the alignment picks the column: 0 shifts nothing, 1 half of the unused width,
  // 2 all of it. With 100 of 300 pixels unused, a centred text starts 50 pixels further right.
  area.x += unused * float(int(label.alignment) % alignmentsInRow) / 2;
  area.width -= unused;
  return area;
}

Rect ScreenRectOfPlate(const CarHUDPlace& plate, const Camera& camera) {
  const SceneObject &group = plate.uiBatch->Object(), &eye = camera.Object();
  const Vec2 half = group.Get<AnchoredRect>()->Size() * (group.WorldScale().x / 2);
  // The corners are built from the camera's axes, so the result holds only for a plate that
  // already faces the camera. The x scale serves both directions, which takes a uniform scale for
  // granted.
  const Vec3 toCorner = eye.Right() * half.x + eye.Up() * half.y;
  const Vec3 low = camera.WorldToScreen(group.Position() - toCorner),
             high = camera.WorldToScreen(group.Position() + toCorner);
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// The others are set to fade in when they come back, for instance after the player's crash.
std::vector<Ref<CarHUDPlace>> DrawnPlates() {
  std::vector<Ref<CarHUDPlace>> plates;
  for (const ParticipantPtr& opponent : Race::Instance()->Opponents()) {
    const Ref<CarSceneIntegratedHUD> hud = CarSceneIntegratedHUD::Of(opponent->currentCarController);
    if (!hud) continue;
    if (hud->carHUDPlace->uiBatch->IsActiveAndEnabled())
      plates.push_back(hud->carHUDPlace);
    else
      hud->carHUDPlace->fade->SetState(false);
  }
  return plates;
}

}  // namespace

void CarPlateArranger::OnLateFrame() {
  const Ref<Camera> camera = ActiveRenderingCamera();
  if (!camera || !Race::Instance()) return;
  std::vector<Ref<CarHUDPlace>> plates = DrawnPlates();
  if (plates.empty()) return;
  std::ranges::sort(plates, {}, [&](const Ref<CarHUDPlace>& plate) {
    return Distance(plate->Object().Position(), camera->Object().Position());
  });

  _taken.clear();
  if (const Ref<HUDScreen> screen = HUDScreen::Instance()) AddTextsBelow(screen->Object());
  for (const Ref<CarHUDPlace>& plate : plates) {
    const Rect area = ScreenRectOfPlate(*plate, *camera);
    const bool isFree =
        std::ranges::none_of(_taken, [&](const Rect& other) { return DoRectsMeet(area, other); });
    // A plate that fades out takes no room, so a farther one may still show across the same spot.
    plate->fade->SetState(isFree);
    if (isFree) _taken.push_back(area);
  }
}

void CarPlateArranger::AddTextsBelow(SceneObject& object) {
  if (!object.IsActive()) return;
  // A fully transparent group ends the walk for its whole subtree, while a label that is off,
  // clear or empty is merely left out and its children are still visited.
  if (const Ref<CanvasGroup> group = object.Get<CanvasGroup>(); group && group->alpha <= 0) return;
  if (const Ref<Label> label = object.Get<Label>();
      label && label->IsEnabled() && label->color.a > 0 && !label->text.empty())
    _taken.push_back(ScreenRectOfText(*label));
  for (SceneObject* child : object.Children()) AddTextsBelow(*child);
}

void CarPlateArranger::Describe(FieldTable& table) {
  table.Priority(110);  // After the plates have turned to the camera.
}

}  // namespace zr
