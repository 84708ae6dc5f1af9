#pragma once

#include <cstdint>
#include <functional>

#include "platform/scene/routine.h"

// When the challenges ask the game server for their next state, and when they open to the player. The waits are in
// real time, so that a paused game doesn't delay the new day.
namespace zr {

int32_t SecondsUntil(int32_t timestamp);  // by the server's clock

Routine RequestWhenDue(int32_t timestamp, std::function<void()> request);
// After a request that failed, or an answer whose next state lies in the past already.
Routine RequestAfterPause(std::function<void()> request);

bool HasCarOfLevel(int level);  // or a higher one

}  // namespace zr
