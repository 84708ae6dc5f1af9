/*
 * Turns taps on a box into animation stages and announces when it breaks open. A touch that hits
 * the box's collider goes to OnClick, which checks whether it counts, notifies the listeners and
 * starts the stage's routine. The third tap, or the first on a one-tap box, leads to onDestoyCube.
 * The static curve helpers serve interface elements and share no state with the box, and
 * InputClick is a separate component that sends touches to whatever object they hit.
 */
#include "ui/screens/unpack/gift/gift_cube.h"

#include <limits>

#include "platform/animation/animator.h"
#include "platform/canvas/rectangle.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/light.h"
#include "platform/physics/physics.h"
#include "rendering/post/post_processor.h"
#include "services/events/first_run/analytic_event_debug.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/unpack/camera/free_view_camera_controller.h"

namespace zr {

template struct Registered<GiftCube>;
template struct Registered<InputClick>;

void GiftCube::OnFrame() {
  constexpr float reach = 500;  // metres
  const Ref<Camera> camera = Camera::Main();
  RayHit hit;
  // Ends at the first touch that hits, so several fingers in one frame make one click at most. The
  // box needs a collider on its own object.
  for (const Touch& touch : Input::Touches())
    if (camera && touch.phase == Touch::Phase::Began &&
        Get<Collider>()->RayCast(camera->ScreenToRay(touch.position), reach, hit))
      return OnClick();
}

void GiftCube::OnClick() {
  // The checks are here and not in OnFrame because GiftManager::TapBox calls this directly. With
  // the default cooldown of 1 s, three taps take at least 2 s.
  if (!ScreensByName::IsTop("UnpackScreen") || _currentClicks >= clicksToDestroy ||
      Time::Now() < _nextClickTime)
    return;
  // Counted before the notification, so a listener that causes another click meets the new count
  // and the cooldown.
  _currentClicks++;
  _nextClickTime = Time::Now() + _clickCooldownSeconds;
  onBoxClick.SafetyInvoke();
  _tapSound.Play();

  if (_currentClicks == 1 && _oneClickOpen) {
    StartRoutine(PlayStage("Stage_OneTap"));
    // Announced as soon as the stage starts, whereas a box of three taps waits for its last stage
    // in FinalizeOpening.
    return onDestoyCube.SafetyInvoke();
  }
  // The first and the final tap are reported only while the tutorial's first car step is still
  // open.
  const bool isFirstCar = Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step3FirstCar);
  if (isFirstCar && _currentClicks == 1) AnalyticEventDebug::UnpackTapFirstTap();
  if (isFirstCar && _currentClicks == clicksToDestroy) AnalyticEventDebug::UnpackTapFinalTap();
  // The count after this tap names the stage, so the taps play Stage_1, Stage_2 and Stage_3.
  StartRoutine(PlayStage(Format("Stage_{0}", _currentClicks)));
  if (_currentClicks == clicksToDestroy) StartRoutine(FinalizeOpening());
}

// Renews the shadows for as long as the box moves, and once more when it has come to rest.
Routine GiftCube::PlayStage(std::string stage) {
  _animator->Play(stage);
  const double end = Time::Now() + GetAnimationStateTime(stage);
  // The wait comes before the time check, so even a stage of no length gets one renewal.
  do {
    co_await NextFrame();
    Sun::RenewShadows();
  } while (Time::Now() <= end);
}

Routine GiftCube::FinalizeOpening() {
  constexpr float pause = 0.1f;  // seconds
  // Lets the third tap's stage play out, plus 0.1 s, so that Stage_4 doesn't cut it off.
  co_await Seconds(GetAnimationStateTime("Stage_3") + pause);
  StartRoutine(PlayStage("Stage_4"));
  onDestoyCube.SafetyInvoke();
}

// Compares clip names with the state's name, so it finds a clip only where the two are the same.
std::shared_ptr<AnimationClip> GiftCube::GetAnimatioClipByStateName(std::string_view state) const {
  for (const auto& clip : _animator->Clips())
    if (clip->name == state) return clip;
  return nullptr;
}

float GiftCube::GetAnimationStateTime(std::string_view state) const { return _animator->ClipLength(state); }

void GiftCube::PlayAnimation(const AnimationCurvesRect& curves, AnchoredRect& rect, float time) {
  SceneObject& object = rect.Object();
  object.SetLocalRotation(Quat::Euler(curves.localEulerAnglesRawX.Evaluate(time),
                                      curves.localEulerAnglesRawY.Evaluate(time),
                                      curves.localEulerAnglesRawZ.Evaluate(time)));
  // The anchored position sets x and y, which is why the local position below reads them back and
  // replaces only z.
  rect.anchoredPosition = {curves.anchoredPositionX.Evaluate(time), curves.anchoredPositionY.Evaluate(time)};
  object.SetLocalScale({curves.localScaleX.Evaluate(time), curves.localScaleY.Evaluate(time),
                        curves.localScaleZ.Evaluate(time)});
  object.SetLocalPosition(
      {object.LocalPosition().x, object.LocalPosition().y, curves.localPositionZ.Evaluate(time)});
}

// Moves only the last keys of position and scale, so the start of the motion stays as authored.
// The rotation curves aren't touched.
void GiftCube::UpdateCurves(AnimationCurvesRect& curves, const AnchoredRect& rect) {
  const Vec3& scale = rect.Object().LocalScale();
  SetLastKeyFrameValue(curves.localPositionZ, rect.Object().LocalPosition().z);
  SetLastKeyFrameValue(curves.anchoredPositionX, rect.anchoredPosition.x);
  SetLastKeyFrameValue(curves.anchoredPositionY, rect.anchoredPosition.y);
  SetLastKeyFrameValue(curves.localScaleX, scale.x);
  SetLastKeyFrameValue(curves.localScaleY, scale.y);
  SetLastKeyFrameValue(curves.localScaleZ, scale.z);
}

void GiftCube::SetLastKeyFrameValue(Curve& curve, float value) {
  // Works on a copy of the keys and sets them as a whole. A curve without keys stays empty.
  std::vector<CurveKey> keys = curve.Keys();
  if (!keys.empty()) keys.back().value = value;
  curve.SetKeys(std::move(keys));
}

void GiftCube::Describe(FieldTable& table) {
  table.Field("animator", &GiftCube::_animator).Field("tapSound", &GiftCube::_tapSound);
  table.Field("clickCooldownSeconds", &GiftCube::_clickCooldownSeconds);
}

void InputClick::OnFrame() {
  if (!isEnable) return;
  _inputWrapper.Update();
  // Aims with the post processor's active camera, not the main one as the box does; without a post
  // processor there is no camera and the touch is dropped.
  const Ref<Camera> camera = PostProcessor::Instance() ? PostProcessor::Instance()->ActiveCamera() : nullptr;
  RayHit hit;
  // Only the first finger's start counts, and the ray has no limit of length.
  if (!_inputWrapper.inputStart1 || !camera ||
      !PhysicsWorld::Main().RayCast(camera->ScreenToRay(_inputWrapper.Finger1()),
                                    std::numeric_limits<float>::infinity(), Layers::allButIgnored, hit))
    return;
  // Looks for the listener on the hit collider's own object; a hit without one does nothing.
  if (const Ref<IClickListener> listener = hit.collider->Get<IClickListener>()) listener->OnClick();
}

}  // namespace zr
