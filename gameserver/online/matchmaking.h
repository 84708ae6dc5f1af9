#pragma once

#include <optional>
#include <string>
#include <vector>

#include "gameserver/core/player.h"

// Online league races:
// 1. A search joins the match that is gathering players for its track, or opens one. A party stays in one team. Its search ends
//    as soon as one of its members isn't ready any more.
// 2. When the match is full or its time is up, a race server is started for it, which fills the grid with bots.
// 3. When that is ready, each player is pushed its address and a reservation. If it never is, they are told so.
// 4. Each result that it reports is booked once. A player without one has lost nothing.
namespace zr {

bool AreOnlineRacesEnabled(const Call& call, const std::string& account);  // for him: they use IPv4 only

// Searches a race for the accounts, of which the player's is one. Gives the ticket, or none when there is no race
// server to be had, or when earlier races of these accounts still keep some busy. An earlier search of theirs ends. A player
// who has not come to the race that was found for him is sent there again. Throws a Refusal for another version than the
// servers'.
std::optional<std::string> StartSearch(Player& player, const std::vector<std::string>& accounts,
                                       const std::string& raceMap, const std::string& version);
void StopSearch(Player& player, const std::string& ticket);
void StopSearches(Call& call, const std::string& account);  // also for the friends who wait with him
// The same for a player who won't come, either. The race server to which he has been sent stops waiting for him.
void GiveUpRace(Call& call, const std::string& account);
void TellOfWaitingRaces(Call& call, const std::string& account);  // once more, if he hasn't come
bool IsRacingOnline(Call& call, const std::string& account);      // or the AI for him
int SearchSeconds(const Call& call);                              // that a search takes at most
std::string RaceHostFor(const Call& call,
                        const std::string& account);  // where the player finds the race servers
// Ends the player's search. Gives whether an offline race may take its place: no race server is free or starts, or none
// was found in the time that the game waits for one. A player who keeps some busy himself has to wait.
bool EndSearchForOfflineRace(Player& player);

void BookOnlineResults(Call& call);  // that have been reported by now; also happens by itself

}  // namespace zr
