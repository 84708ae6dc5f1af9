/*
 * Gives each extra rear wheel the shared rear wheel settings, its attach point and a default state
 * when created, and from then on moves just its visible position on each frame.
 */
#include "race/car/physics/fake_wheels_controller.h"

#include "platform/core/time.h"
#include "race/car/physics/car_physics.h"
#include "race/car/physics/car_wheel_physics.h"

namespace zr {

void FakeWheelsController::OnCreated() {
  CarState::Wheel resting;
  for (const Ref<CarWheelPhysics>& wheel : _rearWheels) {
    wheel->SetupWheelParams(_wheelSettings->rearWheelSettings);
    wheel->SetupLocalAttachPoint(_physics->Object());
    wheel->SetupInitialState(resting);
  }
}

void FakeWheelsController::OnFrame() {
  // Share of the current step that has passed: 0.005 s into a step of 0.02 s gives 0.25.
  const auto factor = static_cast<float>((Time::Now() - Time::StepNow()) / Time::Step());
  for (const Ref<CarWheelPhysics>& wheel : _rearWheels) wheel->UpdateVisiblePosition({}, factor, 0);
}

void FakeWheelsController::Describe(FieldTable& table) {
  table.Field("physics", &FakeWheelsController::_physics);
  table.Field("wheelSettings", &FakeWheelsController::_wheelSettings);
  table.Field("rearWheels", &FakeWheelsController::_rearWheels);
}
template struct Registered<FakeWheelsController>;

}  // namespace zr
