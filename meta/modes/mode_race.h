#pragma once

#include <exception>
#include <memory>
#include <string>
#include <utility>

#include "platform/scene/routine.h"
#include "schema/enumerations/achievements.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/events.h"

// What the campaign, the challenges and the game events have in common. Each asks the game server before a race starts,
// runs the race locally, reports it when it is over, and shows the result only once the server has answered.
namespace zr {

namespace schema {
struct ServerProfile;
}
struct RaceEvent;

bool AreCheatsAllowed();  // not in the game that players get, which talks to the production server
schema::CarBaseId SelectedCarBaseId();  // None while the profile has no car

void StartLocalRace(const std::shared_ptr<RaceEvent>& race, schema::TRaceMode mode);

// After a report that failed there is no result to show: the player goes back to the garage.
void LeaveRaceForGarage();
Routine LeaveRaceForGarageAfterScreenHides();

// Tells the player when a race was refused because it is no longer on offer: midnight may have passed meanwhile.
void TellIfRaceHasEnded(schema::TGameEventStartRaceState refusal);

// For the log. The first is the server's reason or, when the failure was on this side, what went wrong here. The
// second is all that the server said, on several lines, and empty when it said nothing.
std::string FailureReason(const std::exception& error);
std::string RefusalDetails(const std::exception& error);

// Whether the game server may still carry out a call that has failed: it got no answer, or was turned away for a reason that
// passes, such as maintenance, a full disk, or another device that plays on the account.
bool MayStillCount(const std::exception& error);

// Null when the reply carries none.
inline std::shared_ptr<schema::ServerProfile> ServerHalfOf(const auto& reply) {
  if constexpr (requires { reply.serverProfile; })
    return reply.serverProfile;
  else
    return reply.partialServerProfile;  // the facade has made it a whole one
}

// Runs a callback that was kept for one use.
inline void InvokeOnce(std::function<void()>& callback) {
  if (const std::function<void()> taken = std::exchange(callback, {})) taken();
}

}  // namespace zr
