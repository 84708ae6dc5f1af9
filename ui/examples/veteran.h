#pragma once

#include "foundation/time/coroutine_starter.h"
#include "platform/scene/routine.h"
#include "server/calls/developer_calls.h"
#include "server/profile/profile.h"
#include "server/upward/car_unpacking.h"

namespace zr {

// For examples of lists whose length depends on the player: makes him one who owns every car, with all its stars.
inline Routine BecomeVeteran() {
  co_await WaitForCallback([](std::function<void()> done) { server::CheatAdd("veteran").OnResult(done); });
  // He has unboxed those cars long ago, so no plea for a rating follows either.
  Profile::Client().wasRated = true;
  Upward<CarUnpacking>::Get().ClearQueueCars();
  co_await NextFrame();
  Profile::Client().wasRated = false;
  while (Profile::IsNewCarExists()) Profile::Instance()->RemoveNewCarMark(Profile::GetFirstNewCar());
}

}  // namespace zr
