/*
 * Answers how much fuel or how many tickets there are now by reading the profile's curve at
 * UnbiasedTime. The amount itself isn't stored here, so a new server half shows in the next
 * answer.
 */
#include "server/profile/refillable_resource.h"

#include <algorithm>
#include <cmath>

#include "foundation/time/unbiased_time.h"
#include "platform/maths/maths.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/rules/refill.h"

namespace zr {

// The reference points into the current server half, which the next reply may replace, so it
// shouldn't be kept. Types other than Fuel read the tickets' curve.
const schema::LinearSpline& RefillableResource::GetLinearSpline() const {
  static const schema::LinearSpline none;
  Ref<Profile> profile = Profile::Instance();
  if (!profile) return none;
  const schema::CalculatedValuesForClient& values = *profile->profile.serverPart->clientValues;
  return _type == ResourceType::Fuel ? *values.fuel : *values.tickets;
}

double RefillableResource::GetRestoreIntervalMinutes() const {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  return (_type == ResourceType::Fuel ? prefabs.fuelPrefab : prefabs.ticketsPrefab)->restoreIntervalMinutes;
}

// An interval of 5 minutes gives 1 / 300 of a unit per second.
float RefillableResource::SpeedRestoreBySecond() const {
  return float(1 / (GetRestoreIntervalMinutes() * 60));
}

float RefillableResource::GetCurrentValue() const {
  return GetValueOnSpline(GetLinearSpline(), UnbiasedTime::ToUnixSeconds()).value;
}

int RefillableResource::Current() const { return ToInt(std::floor(GetCurrentValue())); }

// The curve's last point is the moment it is full; once that has passed, the difference is
// negative and becomes 0.
int RefillableResource::TimeRemain() const {
  const schema::LinearSpline& curve = GetLinearSpline();
  return curve.values.empty() ? 0
                              : std::max(0, curve.values->back()->timestamp - UnbiasedTime::ToUnixSeconds());
}

int RefillableResource::TimeRemainSingle() const {
  int32_t now = UnbiasedTime::ToUnixSeconds();
  return SecondsToNextUnit(GetValueOnSpline(GetLinearSpline(), now), now, _max);
}

}  // namespace zr
