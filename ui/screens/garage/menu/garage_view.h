/*
 * Declares the component that poses the main menu's camera and shows or hides its widgets.
 */
#pragma once

#include <string>

#include "platform/scene/object.h"

namespace zr {

class Animator;
class CameraState;
class RacePassWidgetController;
struct GarageViewModel;

// The main menu's camera pose, and the widgets that appear with their features.
class GarageView : public Component {
 public:
  void Repaint(const GarageViewModel& model);
  // With immediate the platform jumps to the garage angle; otherwise it turns there over time.
  void SetPlatformAndCamera(bool immediate);
  // Leaves camera and platform alone, so it suits a change of features while the menu is open.
  void RepaintWidgetsActivity(const GarageViewModel& model);
  Ref<CameraState> GetCameraState() const { return _cameraState; }

  void OnEnabled() override { StartRoutine(PlayShowAnimation()); }
  static void Describe(FieldTable& table);

 private:
  Routine PlayShowAnimation();

  Ref<CameraState> _cameraState;
  Ref<SceneObject> _dailyRewardWidget, _collectionsButton, _newUserTasksWidget, _inboxButton,
      _dailyLogin7DaysWidget, _adsRewardWidget, _leagueBox, _carListButton, _limitedEvents;
  // Asked to repaint its own activity, unlike the plain objects above, which are given a flag.
  Ref<RacePassWidgetController> _racePassWidgetController;
  Ref<Animator> _animator;
  // Has to name a state of _animator, since PlayShowAnimation plays it by this name.
  std::string _showAnimStateName = "GarageScreenV2_ON";
  float _showAnimDleay = 0.1f;  // seconds
};

}  // namespace zr
