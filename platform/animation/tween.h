#pragma once

#include <functional>
#include <memory>

#include "platform/animation/ease.h"
#include "platform/core/life.h"
#include "platform/maths/maths.h"
#include "platform/scene/routine.h"

namespace zr {

// Moves a value from a start to an end over some time:
//
//   _fade = Tween::Run(this, 0.0f, 1.0f, 0.35f, [this](float alpha) { SetAlpha(alpha); })
//               .SetEase(Ease::Linear).OnComplete([this] { Close(); });
//   _fade.Kill();  // stays where it is; nothing is called any more
//
// It gets the start value with the value animations of this frame, and runs on from the next one. It ends silently with
// its owner. Copies stand for the same run; an empty one is harmless. An error in a callback is logged and ends it.
class Tween {
 public:
  // T: a number, vector, colour or rotation.
  template <class T, class Apply>
  static Tween Run(const Living* owner, T from, T to, float seconds, Apply apply) {
    return Start(LifeOf(owner), seconds, [from, to, apply = std::move(apply)](float way) {
      apply(way == 0 ? from : way == 1 ? to : Between(from, to, way));
    });
  }

  Tween& SetEase(Ease ease);  // starts as OutQuad
  Tween& SetDelay(float seconds);
  Tween& UseRealTime(bool real = true);  // keeps running at time scale 0
  // -1: for ever; every second run goes backwards if wanted.
  Tween& SetLoops(int count, bool backwards = false);
  Tween& OnStart(std::function<void()> action);     // after the delay, before the first value
  Tween& OnComplete(std::function<void()> action);  // after the last value; not when killed

  bool IsRunning() const;
  void Kill();
  void Complete();   // jumps to the end of its last run
  Wait End() const;  // for co_await: waits until the tween has completed or was killed

 private:
  struct State;
  friend class Tweens;
  static Tween Start(LifeId owner, float seconds, std::function<void(float way)> apply);

  static float Between(float a, float b, float way) { return LerpUnclamped(a, b, way); }
  static Vec2 Between(Vec2 a, Vec2 b, float way) { return LerpUnclamped(a, b, way); }
  static Vec3 Between(const Vec3& a, const Vec3& b, float way) { return LerpUnclamped(a, b, way); }
  static Quat Between(const Quat& a, const Quat& b, float way) { return Slerp(a, b, way); }
  static Color Between(const Color& a, const Color& b, float way) { return Lerp(a, b, way); }

  std::shared_ptr<State> _state;
};

}  // namespace zr
