/*
 * Turns game events into a number in a shared AchievementState and reads a level's progress back
 * from it. Init works out what the chain's earlier levels take up, then picks one of two ways to
 * listen: ListenAlways for facts outside the race's events, or a RaceWatch that is handed
 * ListenInRace and CountAtFinish. Race counts go through AddInRace, the others straight to the
 * state. The subscriptions hang on _listener, so dropping it ends the counting. Init has to run
 * before Current and Success are right for a later level of a chain.
 */
#include "meta/achievements/achievement_mechanic.h"

#include <set>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "meta/achievements/counted_events.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_result.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scoring/race_stats.h"
#include "schema/rows.h"
#include "schema/types/achievements.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/progress/analytic_event_content_unlock.h"

namespace zr {
namespace {

bool IsMechanicSupported(schema::AchievementMechanicType type) {
  using enum schema::AchievementMechanicType;
  // Goes by the numeric order of the enumerators: whatever has a value between these two counts as
  // a mechanic of collections only, so a new one put there is refused here.
  const bool isOfCollectionsOnly = type >= CAR_UPGRADE && type <= VAZIRURU_COUNT;
  return EnumOf<schema::AchievementMechanicType>().Find(int32_t(type)) && !isOfCollectionsOnly &&
         type != RACE_COMPLETE && type != DISTANCE && type != DISTANCE_NITRO;
}

// A chain that leads back into itself ends there.
int SumEarlierTargets(const schema::AchievementPrefab& level) {
  // Only earlier levels count, not the level itself. With targets of 10, 20 and 30 in a chain, the
  // third level gets 20 + 10 = 30. An id without a row ends the walk with the sum so far.
  int sum = 0;
  std::set<std::string> seen{*level.id};
  for (std::string id = level.previousAchievementId; seen.insert(id).second;) {
    auto earlier = FindRow(RemotePrefabsManager::Prefabs().achievements, &schema::AchievementPrefab::id, id);
    if (!earlier) break;
    sum += earlier->count;
    id = earlier->previousAchievementId;
  }
  return sum;
}

bool HasWonFirstPosition() {
  // A beaten boss ends the race without a place, 0. Whoever races him alone and lets him go is first, but hasn't won.
  if (RaceEndController::CurrentMode() == schema::TRaceMode::Event)
    return PlayerContext::Player().positionOnFinish <= 1 && RaceEndController::Instance()->IsRaceWon();
  if (RaceEndController::CurrentMode() != schema::TRaceMode::League) return false;
  const TeamCompetitionManager& lineUp = *TeamCompetitionManager::Instance();
  // The league place comes from the rows made for this race; without a row of the player's own
  // there is no win.
  const auto rows = lineUp.PopulateListForCurrentRace(lineUp.Players());
  const auto* own = FindEntry(rows, &TeamCompetitionManager::RewardItemData::isPlayer, true);
  return own && own->place == GameplaySettings::TeamCompetition().firstPosition;
}

}  // namespace

AchievementMechanic::AchievementMechanic(std::shared_ptr<schema::AchievementPrefab> data,
                                         std::shared_ptr<schema::AchievementState> state)
    : _data(std::move(data)), _state(std::move(state)) {
  if (!IsMechanicSupported(MechanicType())) LogError("Can't support mechanic type = {0}", MechanicType());
}

const std::string& AchievementMechanic::Id() const { return _data->id; }
schema::AchievementMechanicType AchievementMechanic::MechanicType() const { return _data->mechanicType; }
const std::string& AchievementMechanic::Name() const { return _data->name; }
std::string AchievementMechanic::Description() const { return Localize(_data->description); }
const std::string& AchievementMechanic::Icon() const { return _data->iconName; }
int AchievementMechanic::Count() const { return _data->count; }
int AchievementMechanic::Current() const {
  // With a running count of 35 and targets of 10, 20 and 30, the second level shows min(35 - 10,
  // 20) = 20 and has succeeded, while the third shows 35 - 30 = 5. Before the chain reaches a
  // level the difference is negative and becomes 0.
  return std::max(0, std::min(_state->current - _prevAchievValue, Count()));
}

void AchievementMechanic::Init() {
  // The number of cars is a state, not a running count, so each of its levels names the whole number.
  _prevAchievValue =
      MechanicType() == schema::AchievementMechanicType::COLLECTION_COUNT ? 0 : SumEarlierTargets(*_data);
  // Drops the earlier subscriptions first, so a second Init doesn't count each event twice.
  // Success depends on _prevAchievValue, which is why that is set above.
  DeInit();
  _isFinished = Success();
  if (_isFinished) return;
  // ListenAlways ties its subscriptions to this object. When it returns false it has made none, so
  // a RaceWatch can take its place.
  _listener = std::make_unique<Living>();
  if (ListenAlways()) return;
  _listener = std::make_unique<RaceWatch>(
      [this](const Living* listener) { ListenInRace(listener); }, [this] { AddInRace(CountAtFinish()); },
      MechanicType() == schema::AchievementMechanicType::LEAGUE_WIN_COUNT);
}

void AchievementMechanic::FinishConfirm() {
  if (!Success()) return;
  AnalyticEventContentUnlock::SpecialEvent::Global::BeforeBingoTaskPickUp();
  AnalyticEventContentUnlock::SpecialEvent::Global::BingoTaskPickUp(Id());
  _isFinished = true;
  DeInit();
}

void AchievementMechanic::DeInit() { _listener = nullptr; }

void AchievementMechanic::Add(int amount) { _state->current.Edit() += amount; }

void AchievementMechanic::AddInRace(int amount) {
  _raceCount += amount;
  // With inOneRace, races of 3, 5 and 4 leave 5 in the state; otherwise the same races add up to
  // 12.
  if (_data->inOneRace)
    _state->current = std::max(*_state->current, _raceCount);
  else
    Add(amount);
}

bool AchievementMechanic::ListenAlways() {
  using enum schema::AchievementMechanicType;
  const Living* listener = _listener.get();
  auto add = [this](int amount) { Add(amount); };
  switch (MechanicType()) {
    case COINS_COUNT: counted_events::CashGains(schema::TCashType::Coin, listener, add); break;
    case GEARS_COUNT: counted_events::CashGains(schema::TCashType::Gear, listener, add); break;
    case OPEN_BOX_COUNT: counted_events::LootboxPickUps(listener, add); break;
    case COLLECTION_COUNT:
      // Replaces the count instead of adding to it, so repeated profile updates don't count the
      // same cars again.
      Profile::onProfileUpdate.Add(listener, [this] {
        _state->current = Profile::Instance()->CarsCount();
        Profile::Instance()->SaveProfile();
      });
      break;
    case INSTANST_WIN:
      RaceResult::onEndRaceInstantWin.Add(listener, [this] {
        Add(1);
        Profile::Instance()->SaveProfile();
      });
      break;
    default: return false;
  }
  return true;
}

void AchievementMechanic::ListenInRace(const Living* listener) {
  using enum schema::AchievementMechanicType;
  // Starts each race from 0, or inOneRace would compare the sum of several races with the best
  // one.
  _raceCount = 0;
  RaceEventsMediator& bus = *RaceEventsMediator::Instance();
  auto add = [this](int amount) { AddInRace(amount); };
  // Each hit is turned into a whole number by itself; fractions aren't carried to the next hit.
  auto addDamage = [this](const Vec3&, float damage) { AddInRace(ToInt(damage)); };
  // For the events whose first participant has to be the player.
  auto addIfPlayer = [this](Participant& participant, auto&&...) {
    if (PlayerContext::IsPlayer(participant)) AddInRace(1);
  };
  switch (MechanicType()) {
    case COLLECT_COIN: counted_events::Coins(listener, add); break;
    case BARREL_ROLLS: counted_events::AirTricks(listener, add); break;
    case TIME_IN_AIR: counted_events::AirTime(_uncountedAirSeconds, listener, add); break;
    case MAKE_PERFECT_START:
      counted_events::FirstLaunchIn(counted_events::perfectLaunch, listener, add);
      break;
    case KNOCKDOWNS:
    // Takes add by value, since the subscription outlives this method's local variables.
    case KILL_OPPONENT: counted_events::OpponentTakedowns(listener, [add](auto&) { add(1); }); break;
    case KILL_LEADER: bus.onLeaderTakedownByPlayer.Add(listener, addIfPlayer); break;
    case DAMAGE: bus.onDamageInflictedByPlayer.Add(listener, addDamage); break;
    case DAMAGE_TAKEN: bus.onDamageInflictedByOpponent.Add(listener, addDamage); break;
    case PIT_STOP: bus.onPitStopEnter.Add(listener, addIfPlayer); break;
    case TRAP_ACTIVATED: bus.onActivateTrap.Add(listener, addIfPlayer); break;
    case TRAP_TRAPPED: bus.onDamagedByTrap.Add(listener, addIfPlayer); break;
    case TRAP_KILL_PLAYER:
      bus.onDestructedByTrap.Add(
          listener, [addIfPlayer](TrapTypes, Participant& victim, Ref<Participant>) { addIfPlayer(victim); });
      break;
    default: break;  // counted at the finish; USE_ABILITY, KILL_BOSS and JOIN_CLAN count nothing
  }
}

// Gives one number for the whole race: 1 or 0 from the yes-or-no tests, or a total from the race's
// statistics. Mechanics counted by ListenInRace get 0 here, and adding 0 leaves the state as it
// is, so they aren't counted twice.
int AchievementMechanic::CountAtFinish() const {
  using enum schema::AchievementMechanicType;
  auto countOf = [](RaceStatsType type) {
    return RaceStats::GetCountByAllCars(PlayerContext::PlayerId(), type);
  };
  switch (MechanicType()) {
    case WIN_FIST_POSITION: return HasWonFirstPosition();
    case RACE_IN_LEAGUE: return counted_events::IsLeagueRace();
    case TAKE_UP_CHALLENGE: return counted_events::IsChallenge();
    case LEAGUE_WIN_COUNT: return counted_events::IsLeagueRaceWon();
    case GOOD_DRIFT: return countOf(RaceStatsType::DriftNice);
    case GREAT_DRIFT: return countOf(RaceStatsType::DriftGreat);
    case PERFECT_DRIFT: return countOf(RaceStatsType::DriftPerfect);
    case NITRO_FLASH: return countOf(RaceStatsType::NitroFlash);
    case TRIPLE_NITRO: return countOf(RaceStatsType::TripleNitro);
    default: return 0;
  }
}

}  // namespace zr
