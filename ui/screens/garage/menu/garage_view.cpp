/*
 * Poses the menu's camera, turns the car platform to its garage angle and switches the menu's
 * widgets by the flags of a view model. Repaint does all of this, while its two halves can also be
 * called alone, for instance to refresh the widgets without moving the camera. The show animation
 * runs apart from them: it starts when the component is enabled and plays after a short delay.
 */
#include "ui/screens/garage/menu/garage_view.h"

#include "foundation/objects/object_extensions.h"
#include "graphics/cameras/menu/camera_state.h"
#include "platform/drawing/camera.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/race_pass/race_pass_widget.h"

namespace zr {

template struct Registered<GarageView>;

void GarageView::Repaint(const GarageViewModel& model) {
  SetPlatformAndCamera(true);
  RepaintWidgetsActivity(model);
}

void GarageView::SetPlatformAndCamera(bool immediate) {
  // The camera state may be missing; then the camera stays where it is and the platform still
  // turns.
  if (_cameraState) _cameraState->MoveToState(Camera::Main());
  GarageCarPlatform& platform = *GarageMainPlatform::Current()->CurrentCarPlatform();
  // Once the angle is set, the turn below starts where it ends, so no motion is seen. Without this
  // step the platform sweeps from its present angle.
  if (immediate) platform.SetGarageAngle();
  platform.RotateToGarageAngle();
}

// The race pass widget takes nothing from the model and works out its own activity.
void GarageView::RepaintWidgetsActivity(const GarageViewModel& model) {
  _racePassWidgetController->RepaintActivity();
  SetActiveSafe(_dailyRewardWidget, model.isDailyRewardsUnlocked);
  SetActiveSafe(_collectionsButton, model.isCollectionsUnlocked);
  SetActiveSafe(_newUserTasksWidget, model.isNewUserTasksUnlocked);
  SetActiveSafe(_inboxButton, model.isInboxUnlocked);
  SetActiveSafe(_dailyLogin7DaysWidget, model.isDailyLogin7DaysUnlocked);
  SetActiveSafe(_adsRewardWidget, model.isAdsButtonUnlocked);
  SetActiveSafe(_leagueBox, model.isLeagueBoxUnlocked);
  SetActiveSafe(_carListButton, model.isCarListUnlocked);
  // The first day has enough new things. The daily rewards open on the second.
  SetActiveSafe(_limitedEvents, model.isDailyRewardsUnlocked);
}

Routine GarageView::PlayShowAnimation() {
  // Each enabling starts a new run of this wait, so the animation plays again when the menu comes
  // back.
  co_await Seconds(_showAnimDleay);
  _animator->Play(_showAnimStateName);
}

void GarageView::Describe(FieldTable& table) {
  using T = GarageView;
  table.Field("cameraState", &T::_cameraState).Field("dailyRewardWidget", &T::_dailyRewardWidget);
  table.Field("collectionsButton", &T::_collectionsButton)
      .Field("newUserTasksWidget", &T::_newUserTasksWidget);
  table.Field("inboxButton", &T::_inboxButton).Field("dailyLogin7DaysWidget", &T::_dailyLogin7DaysWidget);
  table.Field("adsRewardWidget", &T::_adsRewardWidget).Field("leagueBox", &T::_leagueBox);
  table.Field("carListButton", &T::_carListButton).Field("animator", &T::_animator);
  table.Field("limitedEvents", &T::_limitedEvents);
  table.Field("racePassWidgetController", &T::_racePassWidgetController);
  table.Field("showAnimStateName", &T::_showAnimStateName).Field("showAnimDleay", &T::_showAnimDleay);
}

}  // namespace zr
