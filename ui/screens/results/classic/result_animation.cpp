/*
 * Times and moves the pieces of the classic result: small helpers wait, measure a clip and restart
 * an object, one component bends authored clips to the markers of the real layout, and another
 * walks an object through a list of points. The clips are replaced shortly after the start, and
 * the animator then carries on with its own copy of the controller. A walk is a routine that
 * advances frame by frame; it shares its point index with the sum of the legs that are left, from
 * which it derives speed and scale.
 */
#include "ui/screens/results/classic/result_animation.h"

#include <utility>

#include "foundation/time/coroutine_starter.h"
#include "platform/animation/animator.h"
#include "platform/content/fields.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/maths/curve.h"
#include "platform/maths/maths.h"

namespace zr {

// The flag is read again each frame through the reference, so a skip in the middle of the wait
// ends it too. With zero seconds, or the flag already set, it returns without giving up a frame.
Routine WaitUnlessSkipped(float seconds, const bool& skip) {
  for (const double end = Time::Now() + seconds; !skip && Time::Now() < end;) co_await NextFrame();
}

// The object needs an animator. It is switched on to look up the current state and then hidden,
// whatever it was before; a state that isn't found, or that has no clip, counts as 0 seconds.
float CurrentClipLength(SceneObject& animated) {
  animated.SetActive(true);
  const Animator& animator = *animated.Get<Animator>();
  const AnimatorController::State* state = animator.controller->Find(animator.CurrentState());
  animated.SetActive(false);
  return state && state->clip ? state->clip->Length() : 0;
}

// Switching it off first makes even a visible object go through its activation again. Without an
// animator only the switching happens.
void ShowAnew(SceneObject& animated) {
  animated.SetActive(false);
  animated.SetActive(true);
  if (const Ref<Animator> animator = animated.Get<Animator>())
    animator->Play(std::string(animator->CurrentState()));
}

// --- clips between markers ---

void ResultScreenFixAnimation::OnStarted() {
  constexpr float layoutSeconds = 0.1f;  // until the markers stand in their places
  CoroutineStarter::InvokeAfterDelay(this, layoutSeconds, [this] { OverrideAnimationClips(); });
}

// The authored controller is shared with other animators, so this one gets a copy.
void ResultScreenFixAnimation::OverrideAnimationClips() {
  const auto controller = std::make_shared<AnimatorController>();
  controller->triggers = _animator->controller->triggers;
  controller->states = _animator->controller->states;
  controller->transitions = _animator->controller->transitions;
  // States are matched by the clip's name, which the shifted clip keeps, so each state that plays
  // the authored clip gets the shifted one, and a later call can still find them.
  for (AnimationClipData& data : _clips) {
    const std::shared_ptr<AnimationClip> shifted = OverrideAnimationClip(data);
    for (AnimatorController::State& state : controller->states)
      if (state.clip && state.clip->name == shifted->name) state.clip = shifted;
  }
  _animator->controller = controller;
  // Playing the state from the time it had already reached keeps the animation from jumping back
  // to its beginning after the swap.
  _animator->Play(std::string(_animator->CurrentState()), _animator->NormalizedTime());
}

// The new clip holds only the listed curves; other tracks of the authored clip aren't taken over.
// Shifted curves are stored back in `data`, so a later call starts from them, and their ends still
// land on the markers' new places.
std::shared_ptr<AnimationClip> ResultScreenFixAnimation::OverrideAnimationClip(AnimationClipData& data) {
  const auto clip = std::make_shared<AnimationClip>();
  clip->name = data.clip->name;
  // The curves are relative to the target's parent, so both markers are brought into its space
  // first; the target must have a parent.
  const Matrix toParent = data.target->Parent()->WorldToLocal();
  const Vec3 from = (toParent * data.from->LocalToWorld()).Translation(),
             to = (toParent * data.to->LocalToWorld()).Translation();
  for (CurveBinding& binding : data.curves) {
    if (binding.isPositionX) binding.curve = FixCurve(binding.curve, from.x, to.x);
    if (binding.isPositionY) binding.curve = FixCurve(binding.curve, from.y, to.y);
    const std::string owner = binding.qualifiedName.empty() ? "" : binding.qualifiedName + ".";
    clip->tracks.push_back({binding.path, owner + binding.propertyName, binding.curve, false});
  }
  return clip;
}

Curve ResultScreenFixAnimation::FixCurve(const Curve& curve, float start, float end) {
  if (curve.Keys().empty()) return curve;
  const CurveKey &first = curve.Keys().front(), &last = curve.Keys().back();
  std::vector<CurveKey> keys;
  for (const CurveKey& key : curve.Keys()) {
    const float shift =
        Lerp(start - first.value, end - last.value, InverseLerp(first.time, last.time, key.time));
    keys.push_back({key.time, key.value + shift, 0, 0});
  }
  return Curve(std::move(keys));
}

void ResultScreenFixAnimation::CurveBinding::Describe(FieldTable& table) {
  using T = ResultScreenFixAnimation::CurveBinding;
  table.Field("path", &T::path).Field("propertyName", &T::propertyName);
  table.Field("qualifiedName", &T::qualifiedName).Field("curve", &T::curve);
  table.Field("isPositionX", &T::isPositionX).Field("isPositionY", &T::isPositionY);
}
void ResultScreenFixAnimation::AnimationClipData::Describe(FieldTable& table) {
  using T = ResultScreenFixAnimation::AnimationClipData;
  table.Field("clip", &T::clip).Field("from", &T::from).Field("to", &T::to).Field("target", &T::target);
  table.Field("curves", &T::curves);
}
void ResultScreenFixAnimation::Describe(FieldTable& table) {
  table.Field("animator", &ResultScreenFixAnimation::_animator);
  table.Field("clips", &ResultScreenFixAnimation::_clips);
}
template struct Registered<ResultScreenFixAnimation>;

// --- a path ---

void MoveByPoints::StartAnimation(OnPoint onReachPoint, std::function<void()> onFinish) {
  // Nothing starts without a target. Without points the error is logged, but the run still starts,
  // moves nothing and calls onFinish.
  if (!target) return LogError("Target is null!");
  if (points.empty()) LogError("Points count = 0!");
  StopAnimation();
  _routine = StartRoutine(Move(std::move(onReachPoint), std::move(onFinish)));
}

Routine MoveByPoints::Move(OnPoint onReachPoint, std::function<void()> onFinish) {
  // It is compared with a squared distance, so a point counts as reached within about 0.03 units.
  constexpr float arrivedSquared = 0.001f;
  _pointIdx = 0;
  if (fromFistPoint && !points.empty()) target->SetPosition(points.front()->Position());
  // Saved after the jump, so with fromFistPoint a reset leads to the first point, not to where the
  // target stood before.
  _savePosition = target->Position();
  _saveScale = target->LocalScale();
  _animationStarted = true;
  // Progress is measured in squared lengths: with legs of 3 and 4 units `full` is 25, and at the
  // first point 16 are left, which gives 0.36. A sum of 0 skips the loop and so avoids dividing by
  // it.
  for (const float full = GetLenght2(); full > 0 && _pointIdx < points.size(); ++_pointIdx) {
    const Ref<SceneObject> point = points[_pointIdx];
    while (LengthSquared(point->Position() - target->Position()) > arrivedSquared) {
      const float progress = (full - GetLenght2()) / full;
      target->SetPosition(MoveTowards(target->Position(), point->Position(),
                                      speed * speedCoeff.Evaluate(progress) * Time::Delta()));
      target->SetLocalScale(Vec3::One() * scale.Evaluate(progress));
      co_await NextFrame();
    }
    if (onReachPoint) onReachPoint(*point);
  }
  if (onFinish) onFinish();
}

void MoveByPoints::Reset() {
  // Works once for each start, also after the walk has ended; further calls leave the target where
  // it is.
  if (!std::exchange(_animationStarted, false)) return;
  StopAnimation();
  target->SetPosition(_savePosition);
  target->SetLocalScale(_saveScale);
}

// The first leg begins at the target's present position and ends at the point it is heading for.
// Past the last point the sum is 0.
float MoveByPoints::GetLenght2() const {
  if (!target) return 0;
  float sum = 0;
  Vec3 from = target->Position();
  for (size_t i = _pointIdx; i < points.size(); ++i) {
    sum += LengthSquared(points[i]->Position() - from);
    from = points[i]->Position();
  }
  return sum;
}

void MoveByPoints::Describe(FieldTable& table) {
  using T = MoveByPoints;
  table.Field("target", &T::target).Field("points", &T::points).Field("speed", &T::speed);
  table.Field("speedCoeff", &T::speedCoeff).Field("scale", &T::scale);
  table.Field("fromFistPoint", &T::fromFistPoint);
}
template struct Registered<MoveByPoints>;

}  // namespace zr
