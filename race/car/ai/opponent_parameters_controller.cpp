/*
 * Gives each bot a speed factor that depends on its standing. Init chooses a table of bonuses by
 * race mode, from a remote spring or from default assets, keyed either by absolute standing or by
 * places ahead of the player. UpdateTick then evaluates the tracked bots about once a second and
 * marks those whose bonus has changed; GetBonuses hands each change over to the car once. Cars
 * enter and leave the tracked list through the controller events, except for those already present
 * when balancing begins, which the first active tick collects.
 */
#include "race/car/ai/opponent_parameters_controller.h"

#include <algorithm>
#include <ranges>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/standings/race_leader_board.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

template struct Registered<OpponentParametersControllerSettings>;
template struct Registered<OpponentParametersControllerSettingsRelative>;
template struct Registered<OpponentParametersController>;

// Assets and springs hold percentages while the table holds shares: 20 becomes 0.2.
static constexpr float percent = 0.01f;
static constexpr float firstSeconds = 5;  // of race time, in which nothing is balanced

void OpponentParametersControllerSettings::Settings::Describe(FieldTable& table) {
  table.Field("positionBonus", &Settings::positionBonus).Field("timeBonusMax", &Settings::timeBonusMax);
}

void OpponentParametersControllerSettings::Describe(FieldTable& table) {
  using Own = OpponentParametersControllerSettings;
  table.Field("settings", &Own::settings);
  table.Field("timeBonusPerSecond", &Own::timeBonusPerSecond);
  table.Field("timeBonusDropOnPositionIncrease", &Own::timeBonusDropOnPositionIncrease);
}

void OpponentParametersControllerSettingsRelative::Describe(FieldTable& table) {
  using Own = OpponentParametersControllerSettingsRelative;
  table.Field("positionBonus", &Own::positionBonus).Field("timeBonusMax", &Own::timeBonusMax);
  table.Field("timeBonusPerSecond", &Own::timeBonusPerSecond);
  table.Field("timeBonusDropOnPositionIncrease", &Own::timeBonusDropOnPositionIncrease);
}

void OpponentParametersController::Describe(FieldTable& table) {
  table.Field("settings", &OpponentParametersController::_settings);
  table.Field("settingsNetwork", &OpponentParametersController::_settingsNetwork);
  table.Field("settingsRelative", &OpponentParametersController::_settingsRelative);
}

void OpponentParametersController::Init() {
  SingletonDestructible::Init();
  if (UNetwork::IsPureClient()) {
    Object().SetActive(false);
    return;
  }
  // Without a choice no events are hooked up and the table stays empty, which makes UpdateTick
  // return at once.
  if (!ChooseSettings()) return;
  _previousUpdateTime = Time::StepNow();
  // A bot that has crashed comes back in any car of the pool, and without its bonus.
  CarController::onRelease.Add(this, &OpponentParametersController::RemoveCar);
  CarController::onCompleteInitialization.Add(this, &OpponentParametersController::AddCar);
}

void OpponentParametersController::OnDisabled() {
  CarController::onRelease.Remove(this, &OpponentParametersController::RemoveCar);
  CarController::onCompleteInitialization.Remove(this, &OpponentParametersController::AddCar);
}

// --- the table ---

bool OpponentParametersController::ChooseSettings() {
  // League goes by absolute standing. The next three modes try the configured spring first and
  // fall back to the relative defaults, so they succeed either way.
  switch (RaceEndController::CurrentMode()) {
    case schema::TRaceMode::League: UseAbsoluteDefaults(); return true;
    case schema::TRaceMode::Campaign:
    case schema::TRaceMode::Event:
    case schema::TRaceMode::DailyChallenge: {
      const RaceSprings::Choice choice = Upward<RaceSprings>::Get().CurrentSpring();
      if (UseSpring(choice)) return true;
      LogInfo("{0} race spring cant be initialized from remote prefab!", choice.kind);
      UseRelativeDefaults();
      return true;
    }
    default:
      LogError("OpponentParametesController.Init(). Spring can't be initialized: unknown race mode: {0}",
               RaceEndController::CurrentMode());
      return false;
  }
}

void OpponentParametersController::UseAbsoluteDefaults() {
  // The network settings alone aren't enough: without `_settings` the table stays empty.
  if (!_settings) return;
  LogInfo("Using default absolute settings");
  const OpponentParametersControllerSettings& settings =
      UNetwork::IsConnected() && _settingsNetwork ? *_settingsNetwork : *_settings;
  _table = {
      false, settings.timeBonusPerSecond * percent, settings.timeBonusDropOnPositionIncrease * percent, {}};
  constexpr size_t places = 8;  // those behind get no bonus
  // The current size serves as the key, so the entries get 0 to 7 and the leader, standing 1,
  // finds entry 0.
  for (const OpponentParametersControllerSettings::Settings& entry :
       settings.settings | std::views::take(places))
    _table.entries.push_back({static_cast<int>(_table.entries.size()), entry.positionBonus * percent,
                              entry.timeBonusMax * percent});
}

void OpponentParametersController::UseRelativeDefaults() {
  if (!_settingsRelative) return;
  constexpr int farthest = 7;
  const OpponentParametersControllerSettingsRelative& settings = *_settingsRelative;
  _table = {
      true, settings.timeBonusPerSecond * percent, settings.timeBonusDropOnPositionIncrease * percent, {}};
  // Samples the curves at whole places from -7 to 7, 15 entries, which covers each gap possible
  // among eight cars. Negative places mean that the bot is behind the player.
  for (int places = -farthest; places <= farthest; ++places)
    _table.entries.push_back({places, settings.positionBonus.Evaluate(static_cast<float>(places)) * percent,
                              settings.timeBonusMax.Evaluate(static_cast<float>(places)) * percent});
  LogInfo("Using default relative settings");
}

bool OpponentParametersController::UseSpring(const RaceSprings::Choice& choice) {
  std::shared_ptr<schema::RaceSpringSettings> spring;
  for (const auto& candidate : RemotePrefabsManager::Prefabs().spring)
    if (candidate && *candidate->id == choice.springId) spring = candidate;  // the last one counts
  if (!spring) {
    LogInfo("Cant find spring {0} for {1} [{2}].", choice.springId, choice.kind, choice.raceName);
    return false;
  }
  const size_t count = spring->position.size();
  // The three lists are read with one index below, so they must be equally long. The check stands
  // before the table is touched; on failure the caller can still fill in the defaults.
  if (spring->positionBonus.size() != count || spring->maxTimeBonus.size() != count) {
    LogError("Error during spring initialization {0}", choice.springId);
    return false;
  }
  _table = {spring->isRelative,
            static_cast<float>(spring->timeBonusPerSecond * 0.01),
            static_cast<float>(spring->timeBonusDrop * 0.01),
            {}};
  // Positions are taken over as keys unchanged. In a spring that isn't relative they therefore
  // have to count from 0 for the leader, as KeyOf does.
  for (size_t i = 0; i < count; ++i)
    _table.entries.push_back({spring->position[i], static_cast<float>(spring->positionBonus[i] * 0.01),
                              static_cast<float>(spring->maxTimeBonus[i] * 0.01)});
  LogInfo("Successfully generated spring settings for {0}", choice.springId);
  return true;
}

// Where a bot's standing, 1 leading, is found in the table.
int OpponentParametersController::KeyOf(int standing) const {
  // Absolute: the second car has key 1. Relative: with the player fifth and the bot second the key
  // is 5 - 2 = 3, three places ahead.
  if (!_table.isRelative) return standing - 1;
  return RaceLeaderBoard::PositionOf(PlayerContext::Player()) - standing;
}

const OpponentParametersController::Entry* OpponentParametersController::Find(int key) const {
  // The first entry with the key wins. The pointer refers into the table's vector and is lost when
  // the table is filled again.
  const auto found = std::ranges::find(_table.entries, key, &Entry::position);
  if (found != _table.entries.end()) return &*found;
  LogError("incorrect target position! requested: {0} total: {1}", key, _table.entries.size());
  return nullptr;
}

// --- the bots ---

void OpponentParametersController::AddCar(CarController& car) {
  const Ref<Participant> driver = car.Player();
  // Cars that are ready within the first seconds are turned away here and picked up later by
  // UpdateTick. Human drivers and participants that aren't playable are never tracked.
  if (RaceEndController::RaceTime() <= firstSeconds || !driver || driver->isNotPlayable || !driver->isBot)
    return;
  // Keeps one record per car. A car that comes in again starts with no bonus and an unknown
  // standing.
  std::erase_if(_participantData, [&](const Data& data) { return data.car == &car; });
  _participantData.push_back({car});
}

void OpponentParametersController::RemoveCar(CarController& car) {
  std::erase_if(_participantData, [&](const Data& data) { return data.car == &car; });
}

void OpponentParametersController::UpdateTick() {
  if (!_settings || _table.entries.empty() || UNetwork::IsPureClient() || UNetwork::IsSimulation() ||
      RaceEndController::RaceTime() <= firstSeconds)
    return;
  // Runs once, on the first tick past the opening seconds, for the cars that AddCar refused until
  // then. Later arrivals come through onCompleteInitialization.
  if (!std::exchange(_hasBegun, true))
    for (CarController* car : CarController::Instances()) AddCar(*car);
  // Called on each physics step, but lets the evaluation through only after a full period.
  // Evaluate counts on this: it adds the bonus per second without multiplying by a time.
  if (Time::StepNow() - _previousUpdateTime < processingPeriodSeconds) return;
  _previousUpdateTime = Time::StepNow();
  // A wrecked car keeps its record but stands still until it is released or alive again.
  for (Data& data : _participantData)
    if (data.car && data.car->Destructible() && data.car->Destructible()->IsAlive()) Evaluate(data);
}

void OpponentParametersController::Evaluate(Data& data) const {
  const int standing = RaceLeaderBoard::PositionOf(*data.car->Player());
  const int key = KeyOf(standing);
  const Entry* entry = Find(key);
  // The place bonus is looked up only when the standing changes. In a new record the previous
  // standing is -1, which no standing undercuts, so its time bonus doesn't grow until the bot
  // first moves up.
  if (standing != data.previousPosition) {
    data.growingBonus = standing < data.previousPosition;
    data.previousPosition = standing;
    const float bonus = entry ? entry->positionBonus : 0;
    // Or-ed in, so that a change that the car hasn't fetched yet isn't lost when the next
    // evaluation finds nothing new.
    data.bonusChanged |= bonus != data.positionBonus;
    data.positionBonus = bonus;
  }
  // A missing entry gives a limit of 0, and the clamp below then wipes out any time bonus.
  const float limit = entry ? entry->maxTimeBonus : 0;
  float perSecond = _table.timeBonusPerSecond;
  // Where the defaults go below zero a bot is held back, and more with time; configured springs rely on that, too.
  if (_table.isRelative && _settingsRelative)
    perSecond *= Sign(_settingsRelative->timeBonusMax.Evaluate(static_cast<float>(key)));
  // With 0.02 per second and a limit of 0.1 the bonus reaches its limit after five evaluations.
  // After a lost place the drop is taken off on every evaluation, not just once; a drop of 0 keeps
  // what has been gained.
  const float moved = data.timeBonus + (data.growingBonus ? perSecond : -_table.timeBonusDrop);
  // The range always spans from zero to the limit, whatever its sign: 0.1 allows 0 to 0.1, and
  // -0.1 allows -0.1 to 0.
  const float bonus = Clamp(moved, std::min(limit, 0.0f), std::max(limit, 0.0f));
  data.bonusChanged |= bonus != data.timeBonus;
  data.timeBonus = bonus;
}

void OpponentParametersController::GetBonuses(CarController& car, CarState::ParametersMutator& mutator) {
  if (!car.Player() || car.Player()->isRaceEnded || UNetwork::IsPureClient()) return;
  for (Data& data : _participantData) {
    // The flag is cleared only for the car that asks, so each change is delivered once. With
    // nothing new the mutator is left as it came.
    if (data.car != &car || !std::exchange(data.bonusChanged, false)) continue;
    mutator.tickDelay = bonusApplyDelayTicks;
    // A factor around 1: a place bonus of 0.05 and a time bonus of 0.1 give 1.15. The clamp keeps
    // large negative percentages from stopping or reversing the car.
    mutator.desiredValue = Clamp(1 + data.positionBonus + data.timeBonus, 0.1f, 2);
  }
}

}  // namespace zr
