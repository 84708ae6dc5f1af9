/*
 * Times the requests for the next challenge state and tells whether the player owns a car of high
 * enough level.
 */
#include "meta/challenges/challenge_schedule.h"

#include <algorithm>

#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {

int32_t SecondsUntil(int32_t timestamp) { return timestamp - UnbiasedTime::ToUnixSeconds(); }

// Checks the clock again each second; a timestamp already reached sends the request without
// waiting.
Routine RequestWhenDue(int32_t timestamp, std::function<void()> request) {
  while (SecondsUntil(timestamp) >= 1) co_await RealSeconds(1);
  request();
}

Routine RequestAfterPause(std::function<void()> request) {
  constexpr float pauseSeconds = 120;
  co_await RealSeconds(pauseSeconds);
  request();
}

bool HasCarOfLevel(int level) {
  Ref<Profile> profile = Profile::Instance();
  return profile && std::ranges::any_of(profile->CarList(),
                                        [&](const Profile::CarPtr& car) { return car->Level() >= level; });
}

}  // namespace zr
