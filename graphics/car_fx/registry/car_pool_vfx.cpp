/*
 * Times pooled car effects, telling the listeners of the end while the car is still known.
 */
#include "graphics/car_fx/registry/car_pool_vfx.h"

#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"

namespace zr {

template struct Registered<CarPoolVfx>;
template struct Registered<CarPoolVfxWithTimer>;
template struct Registered<CarMinigameVfx>;

Random& EffectsRandom() {
  struct Generator {
    Random random{1};
  };
  return WorldState<Generator>().random;
}

void CarPoolVfxWithTimer::Setup(CarController& car, float seconds) {
  _timer = seconds;
  _car = car;
}

void CarPoolVfxWithTimer::Setup(float seconds) {
  _timer = seconds;
  _car = {};
}

void CarPoolVfxWithTimer::Deactivate() {
  // Car and listeners belong to one use, and the next user of the instance must not inherit them.
  _car = {};
  OnTimerDeactivate.RemoveAll();
  _timer = -1;
  CarPoolVfx::Deactivate();
}

void CarPoolVfxWithTimer::OnCreated() { _extensions.animation = Get<ClipPlayer>(); }

void CarPoolVfxWithTimer::OnFrame() {
  // The frame that uses up the time only counts: 0.01 left less 0.02 gives -0.01, and the next
  // frame ends the effect.
  if (_timer >= 0) {
    _timer -= Time::Delta();
    return;
  }
  if (_car) OnTimerDeactivate.SafetyInvoke(*this, *_car);
  Deactivate();
}

void CarPoolVfxWithTimer::OnDisabled() { OnDisableVfx.SafetyInvoke(*this, _car); }

}  // namespace zr
