#include "race/net/session/players_state.h"
#include "race/net/session/race_network_link.h"

// Where the network players meet the cars on the network.
// PENDING: the lookups by car and the calls into UNetworkCars come with UNetworkCarSync.
namespace zr {

void players::ResetCarProtocols() {}
void players::SendServerCarSync(const UPlayer&, const UPlayer&) {}
void UNetworkPlayers::SendSyncPlayerCar(const UPlayer&) {}
void RaceNetworkLink::ServerOpponentRespawn(Participant& participant) {
  UNetworkPlayers::AddOpponent(participant);
}
void RaceNetworkLink::ServerUpdateCarRespawn(Participant&) {}

}  // namespace zr
