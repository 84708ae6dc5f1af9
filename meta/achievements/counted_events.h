#pragma once

#include <functional>
#include <vector>

#include "race/car/controller/car_startup_rpm_manager.h"
#include "schema/enumerations/common.h"

namespace zr {
class Participant;
}

// Events that both kinds of achievement count. Each function passes amounts to `add` for as long as `listener` lives.
// Those of a race need its event bus, so they are called when it starts.
namespace zr::counted_events {

using Add = std::function<void(int amount)>;

void Coins(const Living* listener, Add add);  // in a Christmas event also the statists taken down
void AirTricks(const Living* listener, Add add);
// Racers whom the player wrecks, apart from team mates.
void OpponentTakedowns(const Living* listener, std::function<void(const Participant& victim)> count);
void FirstLaunchIn(std::vector<LaunchZone> zones, const Living* listener, Add add);
inline const std::vector<LaunchZone> perfectLaunch{LaunchZone::PerfectFall, LaunchZone::PerfectRise};
// Whole seconds. `uncountedSeconds` keeps the fraction for the next jump, and has to outlive the listener.
void AirTime(float& uncountedSeconds, const Living* listener, Add add);

// What the balance gains. A change for which `counts` says no is passed over.
void CashGains(schema::TCashType type, const Living* listener, Add add, std::function<bool()> counts = {});
void LootboxPickUps(const Living* listener, Add add, std::function<bool()> counts = {});

// Of the race that has just finished.
bool IsLeagueRace();  // not the driving school, which has the same mode
bool IsLeagueRaceWon();
bool IsChallenge();  // an event's race, or one of the daily or weekly challenge

}  // namespace zr::counted_events
