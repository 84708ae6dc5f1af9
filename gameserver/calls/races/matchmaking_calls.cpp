#include "gameserver/calls/social/parties.h"
#include "gameserver/core/handlers.h"
#include "schema/types/matchmaking.h"

// The search for online races. This server knows no race servers, so it says so and every search fails at once.

namespace zr {
namespace {

using schema::TRpcMethod;

void GetOnlineRacesEnabled(Player&, schema::TOnlineRacesEnabledResponse& reply) {
  reply.onlineRacesEnabled = false;
}

void GetRaceServerRegions(Player&, schema::TGameLiftEndPointResponse& reply) { reply.endpoints.Edit(); }

void StartRaceSearch(Player&, schema::TStartRaceSearchResponse& reply) {
  reply.searchResult = schema::TRaceSearchResult::failed;
}

void StartMatching(Player& player, schema::TStartMatchingResponse& reply) {
  reply = {.ticketId = std::to_string(player.random.Bits()), .estimatedWaitTime = 0};
  schema::TStartRaceSearchResponse result{.searchResult = schema::TRaceSearchResult::failed,
                                          .ticketId = reply.ticketId};
  const Party* party = player.call.Memory<Parties>().Of(player.id);
  if (party && party->leader != player.id) throw Refusal("Only the leader searches for a group");
  for (const Party::Member& member : party ? party->members : std::vector<Party::Member>{{player.id}})
    player.call.Push(member.account, schema::TEventType::race_search_result, result);
}

auto StopRaceSearch(Player&, schema::TStopRaceSearchResponse& reply) {
  reply.isCancelled = true;
  return schema::TStopRaceSearchResult::success;
}

[[maybe_unused]] const bool matchmakingCalls[] = {
    Answer<TRpcMethod::online_races_enabled, GetOnlineRacesEnabled>(),
    Answer<TRpcMethod::get_gamelift_endpoints, GetRaceServerRegions>(),
    Answer<TRpcMethod::start_race_search, StartRaceSearch>(),
    Answer<TRpcMethod::start_matching, StartMatching>(),
    Answer<TRpcMethod::stop_race_search, StopRaceSearch>(),
};

}  // namespace
}  // namespace zr
