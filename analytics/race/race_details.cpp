/*
 * Records the player's crashes, drifts and nitro refills during a race and writes them into an
 * event at its end. The constructor subscribes to the notifications, whose handlers fill the lists
 * and the counter; Fill adds totals from RaceStats to them. Fill changes nothing and can be
 * repeated, and nothing here clears the records, so a new race needs a new object. The object has
 * to be created after the race's event bus, or it will miss the crashes.
 */
#include "analytics/race/race_details.h"

#include "foundation/containers/lists.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/collidable_types.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_stats.h"
#include "services/analytics/base_analytic_event.h"
#include "services/events/race/race_events.h"

namespace zr {

namespace {

std::string DriftMinigameResult(const DriftApplyData& drift) {
  // Without a bonus the time decides: longer than maxDriftTime is an overdrift, anything else a
  // collision. Bonus stages count from 1, so stage 2 reads index 1, "yellow_zone"; "none" is the
  // fallback.
  if (!drift.bonusData)
    return drift.time > CarDriftManager::Instance()->maxDriftTime ? "overdrift" : "collision";
  return At<std::string>({"red_zone", "yellow_zone", "green_zone"}, drift.bonusData->stage - 1, "none");
}

}  // namespace

RaceDetails::RaceDetails() {
  AnalyticEventRaceEnd::onRefillNitroBar.Add(this, [this] { _nitroBarRefillCount++; });
  CarDriftManager::onStopDrift.Add(this, &RaceDetails::OnStopDrift);

  const Ref<RaceEventsMediator> bus = RaceEventsMediator::Instance();
  // Without the bus crashes go unrecorded, but nitro refills and drifts still count.
  if (!bus) return;
  const auto onDestructed = [this](Collidable& victim, Ref<Collidable> attacker) {
    OnCrash(victim.GetCarController(), ReasonOf(attacker));
  };
  bus->onDestructed.Add(this, onDestructed);
  bus->onTakedownByEvironment.Add(this, onDestructed);
  bus->onDestructedByTrap.Add(this, [this](TrapTypes, Participant& victim, Ref<Participant>) {
    OnCrash(victim.currentCarController, CrashReason::undefined);
  });
  bus->onTakedownByCar.Add(this, [this](Ref<CarController> attacker, Ref<CarController> victim) {
    OnCrash(victim, ReasonOf(attacker ? attacker->GetCollidable() : nullptr));
  });
}

RaceDetails::CrashReason RaceDetails::ReasonOf(Ref<Collidable> attacker) {
  // The wall has to be tested first, since the next line turns whatever isn't a car into
  // undefined.
  if (attacker && attacker->type == CollidableType::BounceWall) return CrashReason::wall;
  if (!attacker || !attacker->IsCar() || attacker->IsPlayerCar()) return CrashReason::undefined;
  // A car without a driver counts as a player's.
  return attacker->Driver() && attacker->Driver()->isBot ? CrashReason::bot : CrashReason::player;
}

// The bus tells of one crash in several ways, and the last one knows the reason best.
void RaceDetails::OnCrash(Ref<CarController> victim, CrashReason reason) {
  if (!victim || !victim->IsPlayer()) return;
  // Rounding lets the messages of one crash share a time, which serves as its key. If the first
  // says undefined and the next bot, one record remains, with bot as its reason and the position
  // from the first.
  const double time = Analytics::Round2(RaceEndController::RaceTime());
  if (const auto same = std::ranges::find(_crashes, time, &Crash::time); same != _crashes.end())
    same->reason = reason;
  else
    _crashes.push_back({time, reason, victim->Object().Position()});
}

void RaceDetails::OnStopDrift(CarController& car, const DriftApplyData& drift) {
  if (!car.IsPlayer() || !drift.isByInput) return;
  // The number is worked out before the record is added: with two drifts in the list, the next one
  // gets 3.
  _drifts.push_back(Json::Object{{"num", static_cast<int>(_drifts.size()) + 1},
                                 {"drift_time", Analytics::Round2(drift.time)},
                                 {"drift_minigame", DriftMinigameResult(drift)}});
}

void RaceDetails::Fill(Json& event) const {
  auto value = [](RaceStatsType type) {
    return RaceStats::GetValueByAllCars(PlayerContext::PlayerId(), type);
  };
  auto count = [](RaceStatsType type) {
    return RaceStats::GetCountByAllCars(PlayerContext::PlayerId(), type);
  };
  const int speedSamples = count(RaceStatsType::Speed);
  // The Speed value is a sum: 900 over 3 samples gives 300. Without samples the division is
  // skipped and 0 is sent.
  UpdateFrom(event, {{"speed_avg", speedSamples < 1 ? 0 : value(RaceStatsType::Speed) / speedSamples},
                     {"wallcollision_time", value(RaceStatsType::WallCollisions)},
                     {"nitro_bars", _nitroBarRefillCount},
                     {"nitro_used", count(RaceStatsType::SingleNitro)},
                     {"flashnitro_uses", count(RaceStatsType::NitroFlash)},
                     {"doublenitro_uses", count(RaceStatsType::DoubleNitro)},
                     {"triplenitro_uses", count(RaceStatsType::TripleNitro)},
                     {"drift_uses", static_cast<int>(_drifts.size())},
                     {"drift_data", Analytics::JsonArray(_drifts)}});
  FillCrashes(event);
}

void RaceDetails::FillCrashes(Json& event) const {
  // Crashes with an undefined reason are in "died_data" but in none of the three counts, so 4
  // records may go with counts that add up to 3.
  auto diedBy = [this](CrashReason reason) { return std::ranges::count(_crashes, reason, &Crash::reason); };
  Json::Array records;
  for (const Crash& crash : _crashes)
    records.push_back(Json::Object{{"time", crash.time},
                                   {"reason", ToText(crash.reason)},
                                   {"x", Analytics::Round2(crash.position.x)},
                                   {"y", Analytics::Round2(crash.position.y)},
                                   {"z", Analytics::Round2(crash.position.z)}});
  UpdateFrom(event, {{"died_by_bots", diedBy(CrashReason::bot)},
                     {"died_by_players", diedBy(CrashReason::player)},
                     {"died_by_walls", diedBy(CrashReason::wall)},
                     {"died_data", Analytics::JsonArray(std::move(records))}});
}

}  // namespace zr
