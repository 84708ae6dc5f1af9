// The mechanics of the collections' achievements that count in races.
#include <map>

#include "foundation/containers/lists.h"
#include "meta/achievements/achievement_processor.h"
#include "meta/achievements/collection_achievement.h"
#include "meta/achievements/counted_events.h"
#include "meta/achievements/race_watch.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/gameplay/obstacles/obstacle_manager.h"
#include "race/gameplay/obstacles/replace_obstacle.h"
#include "race/gameplay/obstacles/simple_obstacle.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "schema/types/achievements.h"
#include "server/upward/friend_party.h"

namespace zr {
namespace {

class RaceProcessor;

// A mechanic listens during the race, or counts one for a finished race that meets its condition.
struct RaceMechanicRule {
  // The listener lives from the start of a race to its end, so what is subscribed with it needs no
  // removal.
  std::function<void(RaceProcessor& processor, const Living* listener)> listen;
  // Asked once per finished race. A rule may leave either function empty, so both are checked
  // before a call.
  std::function<bool()> countsAtFinish;
};

// Counts one achievement by handing the two halves of its rule to a RaceWatch. The rule is held by
// reference and has to outlive the processor, which the static table in CreateForRaces ensures.
// What a rule counts goes through CountIfPasses, so the filter is judged at the moment of the
// event and not at the start of the race.
class RaceProcessor : public BaseAchievementProcessor {
 public:
  // A league race may be one of teams, whose winner can still be open when the player finishes. So
  // a league win waits for the result, and the other mechanics count at the player's finish.
  RaceProcessor(CollectionAchievement& achievement, const RaceMechanicRule& rule)
      : BaseAchievementProcessor(achievement),
        _watch(
            [this, &rule](const Living* listener) {
              if (rule.listen) rule.listen(*this, listener);
            },
            [this, &rule] {
              if (rule.countsAtFinish && rule.countsAtFinish()) CountIfPasses(1);
            },
            achievement.MechanicType() == schema::AchievementMechanicType::LEAGUE_WIN_COUNT) {}

  float uncountedAirSeconds = 0;  // carried over to the next race

  // A filter that names an opponent or an obstacle passes only events that are about that one.
  void CountIfPasses(int amount, schema::CarModel opponent = schema::CarModel::None,
                     ObstacleType obstacle = ObstacleType::None) {
    if (IsPassRaceFilter(opponent, obstacle)) _achievement.IncreaseCount(amount);
  }
  counted_events::Add Counter() {
    return [this](int amount) { CountIfPasses(amount); };
  }

 private:
  bool IsPassRaceFilter(schema::CarModel opponent, ObstacleType obstacle) const {
    const schema::AchievementFilter* filter = _achievement.Filter();
    if (!filter) return true;
    const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
    // The conditions must hold together. None as a model, mode or goal, or an empty city, accepts
    // anything. A filter with a city fails when there is no target race to compare it with.
    return IsPassFilter(Upward<FriendParty>::Get().OccupiedSlots()) &&
           (filter->opponentCarModel == schema::CarModel::None || filter->opponentCarModel == opponent) &&
           (filter->city.empty() || (race && filter->city == race->trackLocation.sceneName)) &&
           (filter->raceMode == schema::TRaceMode::None ||
            filter->raceMode == RaceEndController::CurrentMode()) &&
           (filter->raceGoal == schema::TRaceGoalType::None ||
            filter->raceGoal == RaceEndController::GetRaceType()) &&
           obstacle == ParseEnum<ObstacleType>(filter->obstacleType).value_or(ObstacleType::None);
  }

  // Has to stay below `uncountedAirSeconds`. If a race is on already, its constructor calls
  // `listen` at once, which may take a reference to that field. Members are destroyed in reverse
  // order, so the subscriptions also end before the field does.
  RaceWatch _watch;
};

// A participant without car data gives None, which passes only a filter that names no opponent.
schema::CarModel ModelDrivenBy(const Participant& participant) {
  return participant.carData ? participant.carData->model : schema::CarModel::None;
}

// Props break under other racers' cars too, and a car may have no driver.
bool IsPlayersCar(Ref<CarController> car) {
  return car && car->Player() && PlayerContext::IsPlayer(*car->Player());
}

// --- during the race ---

RaceMechanicRule CountsEvents(std::function<void(const Living*, counted_events::Add)> events) {
  // Makes a rule of a function from counted_events. The function knows nothing of filters:
  // Counter() puts the achievement's own between the event and the count.
  return {.listen = [events](RaceProcessor& processor, const Living* listener) {
    events(listener, processor.Counter());
  }};
}

RaceMechanicRule CountsStats(std::vector<RaceStatsType> types) {
  return CountsEvents([types](const Living* listener, counted_events::Add add) {
    // This event is shared by all participants, hence the check of the id. A distance of 120 adds
    // 120, while a drift with a score of 120 adds 1. With several types, as for COMMON_DRIFT, an
    // event of any of them counts.
    RaceStats::onStatsChange.Add(
        listener, [types, add](const std::string& participantId, RaceStatsType type, int amount) {
          // The amount of a stunt is its score, but an achievement counts stunts.
          if (participantId == PlayerContext::PlayerId() && Contains(types, type))
            add(type == RaceStatsType::DriveDistance ? amount : 1);
        });
  });
}

// The seconds are passed by reference and belong to the processor, not to the race's listener, so
// a fraction left at the finish isn't lost.
void ListenToAirTime(RaceProcessor& processor, const Living* listener) {
  counted_events::AirTime(processor.uncountedAirSeconds, listener, processor.Counter());
}

void ListenToStatistTakedowns(RaceProcessor& processor, const Living* listener) {
  RaceEventsMediator::Instance()->onBotTakedownByPlayer.Add(
      listener, [&processor](Participant& attacker, Participant& victim) {
        // Takes just the victims that OpponentTakedowns leaves out, so that a wreck is either a
        // statist's or an opponent's.
        if (PlayerContext::IsPlayer(attacker) && victim.isNotPlayable) processor.CountIfPasses(1);
      });
}

void ListenToOpponentTakedowns(RaceProcessor& processor, const Living* listener) {
  counted_events::OpponentTakedowns(listener, [&processor](const Participant& victim) {
    // The victim's model goes along, so that a filter can ask for wrecks of one particular car.
    processor.CountIfPasses(1, ModelDrivenBy(victim));
  });
}

void ListenToDestruction(RaceProcessor& processor, const Living* listener) {
  // The three events below describe the car and the prop in different ways. This brings them to
  // one form and drops what the player didn't break.
  auto count = [&processor](Ref<CarController> car, ObstacleType type) {
    if (IsPlayersCar(car)) processor.CountIfPasses(1, schema::CarModel::None, type);
  };
  // A prop is destroyed only seconds after its break, often behind the finish, and on a race server's client never.
  DestructibleObstacle::onObstacleBreakByCar.Add(
      listener,
      [count](CarController& car, DestructibleObstacleType type) { count(car, ToObstacleType(type)); });
  ObstacleManager::onObstacleDestructByCar.Add(
      listener,
      [count](CarController& car, SimpleObstacleTrigger& prop) { count(car, prop.GetObstacleType()); });
  // Windows carry no obstacle type of their own, so it is given here. What hits one is any
  // collidable and may have no car, which IsPlayersCar turns down.
  DestructibleWindows::onDestroyWindow.Add(
      listener, [count](Collidable& car) { count(car.GetCarController(), ObstacleType::Window); });
}

// --- at the finish ---

bool HasPlayerFinishedFirst() {
  // The entry with place 1 settles it, wherever it stands in the list. Entries without a
  // participant are skipped, and if nobody has that place the answer is no.
  for (const auto& [participant, score] : RaceScoreManager::Instance()->Standings())
    if (participant && participant->positionOnFinish == 1) return PlayerContext::IsPlayer(*participant);
  return false;
}

bool IsPlayerMvp() {
  const TeamCompetitionManager& lineUp = *TeamCompetitionManager::Instance();
  const auto rows = lineUp.PopulateListForCurrentRace(lineUp.Players(), true);
  // The player may have no row in the list, and then isn't the MVP.
  const auto* own = FindEntry(rows, &TeamCompetitionManager::RewardItemData::isPlayer, true);
  return own && own->isMvp;
}

}  // namespace

std::unique_ptr<BaseAchievementProcessor> BaseAchievementProcessor::CreateForRaces(
    CollectionAchievement& achievement) {
  using enum schema::AchievementMechanicType;
  using Stat = RaceStatsType;
  // Built at the first call and not changed after it, so the references that processors keep to
  // its rules stay valid. One rule serves all achievements of its mechanic; that is why `listen`
  // is given the processor and the rule itself holds no state of an achievement.
  static const std::map<schema::AchievementMechanicType, RaceMechanicRule> rules{
      {COLLECT_COIN, CountsEvents(counted_events::Coins)},
      {BARREL_ROLLS, CountsEvents(counted_events::AirTricks)},
      {MAKE_PERFECT_START,
       CountsEvents(std::bind_front(counted_events::FirstLaunchIn, counted_events::perfectLaunch))},
      {TIRE_KILLER,
       CountsEvents(std::bind_front(counted_events::FirstLaunchIn, std::vector{LaunchZone::Overrev}))},
      {DISTANCE, CountsStats({Stat::DriveDistance})},
      {GOOD_DRIFT, CountsStats({Stat::DriftNice})},
      {GREAT_DRIFT, CountsStats({Stat::DriftGreat})},
      {PERFECT_DRIFT, CountsStats({Stat::DriftPerfect})},
      {COMMON_DRIFT, CountsStats({Stat::DriftNice, Stat::DriftGreat, Stat::DriftPerfect})},
      {NITRO_FLASH, CountsStats({Stat::NitroFlash})},
      {TRIPLE_NITRO, CountsStats({Stat::TripleNitro})},
      {TIME_IN_AIR, {.listen = ListenToAirTime}},
      {KNOCKDOWNS, {.listen = ListenToOpponentTakedowns}},
      {DESTROY_STATISTS, {.listen = ListenToStatistTakedowns}},
      {DESTROY_OPPONENTS, {.listen = ListenToOpponentTakedowns}},
      {DESTROY_ON_RACE, {.listen = ListenToDestruction}},
      {FINISH_RACE, {.countsAtFinish = [] { return true; }}},
      {WIN_FIST_POSITION, {.countsAtFinish = HasPlayerFinishedFirst}},
      {MVP_COUNT, {.countsAtFinish = IsPlayerMvp}},
      {LEAGUE_WIN_COUNT, {.countsAtFinish = counted_events::IsLeagueRaceWon}},
      {RACE_IN_LEAGUE, {.countsAtFinish = counted_events::IsLeagueRace}},
      {TAKE_UP_CHALLENGE, {.countsAtFinish = counted_events::IsChallenge}},
  };
  // A mechanic that isn't in the table gets no processor, as with CreateForProfile.
  auto rule = rules.find(achievement.MechanicType());
  return rule == rules.end() ? nullptr : std::make_unique<RaceProcessor>(achievement, rule->second);
}

}  // namespace zr
