/*
 * Converts the server's records of events and campaign races into race definitions, and judges a
 * progress that the server reported. GenerateFromRecord fills what both kinds share; the two
 * public generators then add the names and ids, and for events also the loading screen, the follow
 * spring and a difficulty that suits the player's car. The amount needed for the goal is worked
 * out by the callers: an event takes it from its reward goals, a campaign race straight from its
 * record.
 */
#include "race/session/definitions/race_event_utils.h"

#include <algorithm>

#include "platform/core/log.h"
#include "race/session/scene/race_starter.h"
#include "schema/rows.h"
#include "schema/types/campaign.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "server/rules/race_goals.h"

namespace zr {
namespace {

// Inside the braced lists below a double can't become a float without an explicit cast.
float Narrow(double value) { return static_cast<float>(value); }

// What the records of events and of campaign races have in common, under the same field names.
RaceEventPtr GenerateFromRecord(const auto& record, schema::TRaceGoalType goalType, float need) {
  auto race = std::make_shared<RaceEvent>();
  race->trackLocation = {record.scene, record.track};
  race->stuffing = *record.stuffing;
  race->goal = RaceGoal::CreateEventRaceGeneralGoal(goalType, *record.scoreMask);
  // The factory has just set `need` to 1, so this has to come after it.
  race->goal.need = need;
  // A limit of zero or less means that the race is not timed.
  race->timedRace = record.raceTimeLimit > 0;
  race->timeLimitInSeconds = static_cast<float>(record.raceTimeLimit);

  race->withoutOpponents = record.botsNumber == 0;
  race->opponentsLimit = record.botsNumber;
  race->opponentBotSettings =
      OpponentCarMatchingSettings::Convert(*record.id, *RemotePrefabsManager::Prefabs().gameEventBotMatching);
  race->aiDifficulty = {Clamp01(Narrow(record.aiDifficulty)), Clamp01(Narrow(record.aiDifficultyGate))};
  race->aiDifficultyTeammate = {Clamp01(Narrow(record.aiDifficultyTeammate)),
                                Clamp01(Narrow(record.aiDifficultyGateTeammate))};

  race->withoutStatists = record.noStatists;
  // The values go by position and must follow the order in which StatistSpawnSettings declares its
  // members. The curve runs straight from the offset at the first racer to the one at the last.
  race->statistSpawnSettings = {
      record.statistCarId, record.statistCountDesired, Narrow(record.statistSpawnRateLastToFirst),
      Narrow(record.statistStartDelay),
      Curve::Linear(0, Narrow(record.statistSpawnOffsetFirst), 1, Narrow(record.statistSpawnOffsetLast))};
  return race;
}

// Where the opponents drive cars like the player's, they have to be as good as he is, and nitro is worth more in faster cars.
float DifficultyFor(schema::CarTier tier, double inThirdTier) {
  // With 0.5 for the third tier, a car two tiers higher gives 0.5 + 2 * 0.125 = 0.75 and one two
  // tiers lower gives 0.25. The result is kept between 0 and 1.
  constexpr float changePerTier = 0.125f;
  const int tiersAbove = int(tier) - int(schema::CarTier::Tier3);
  return Clamp01(Narrow(inThirdTier) + changePerTier * float(tiersAbove));
}

// What earns the event's first reward. A boss has to last until the last one.
float NeedOf(const schema::TGameEventPrefab& event) {
  using enum schema::TRaceGoalType;
  std::vector<float> needs;
  for (const std::string& id : *event.raceGoalIds) {
    const auto goal =
        FindRow(RemotePrefabsManager::Prefabs().gameEventGoals, &schema::TGameEventRaceGoal::id, id);
    // Ids without a row and goals of another type than the event's are skipped. If nothing
    // remains, the need is 1.
    if (goal && goal->type == event.raceGoalType) needs.push_back(RaceEventUtils::NeedOf(*goal));
  }
  if (needs.empty()) return 1;
  const schema::TRaceGoalType type = event.raceGoalType;
  // For places, times and own wrecks a higher number is easier: of rewards for places 1, 3 and 5
  // the first one earned is that for place 5. For scores of 100 and 200 it is the lower, 100.
  const bool isHighestFirst = type == FinishTopNth || type == TimeTrial || type == TakedownAvoid;
  return isHighestFirst || type == BossTrial ? std::ranges::max(needs) : std::ranges::min(needs);
}

}  // namespace

float RaceEventUtils::NeedOf(const schema::TGameEventRaceGoal& goal) {
  // `paramD` takes precedence when it is positive; otherwise `param` counts.
  return goal.paramD > 0 ? Narrow(goal.paramD) : static_cast<float>(goal.param);
}

RaceEventPtr RaceEventUtils::GenerateRaceEvent(const std::string& eventId,
                                               const schema::TGameEventPrefab& record) {
  // The qualification is needed: inside this class the plain name finds the member NeedOf, which
  // takes a single goal, and hides the function for a whole event.
  RaceEventPtr race = GenerateFromRecord(record, record.raceGoalType, zr::NeedOf(record));
  race->codeName = "EventRace";
  race->eventId = eventId;
  // Replaces just the common difficulty from the shared part; the one for gates keeps the record's
  // value. Without a car of the player the record's value stays for both.
  if (const auto car = RaceStarter::PlayersCar(); car && race->opponentBotSettings.matchByPlayer)
    race->aiDifficulty.common = DifficultyFor(car->data->tier, record.aiDifficulty);
  race->loadingScreenName = record.loadingScreen;
  // Given by position, in the order in which FollowSpringSettings declares its members.
  race->followSpring = {record.usePlayerFollow, record.useFinishFollow, Narrow(record.desiredRaceTime),
                        Narrow(record.desiredTimeDelta), Narrow(record.desiredFollowRatio)};
  return race;
}

RaceEventPtr RaceEventUtils::GenerateCampaignRaceEvent(const schema::TCampaignRacePrefab& record) {
  // A main race is driven for its one-star goal, the other kinds for their optional goal.
  const bool isMain = record.raceType == schema::TCampaignRaceType::Main;
  RaceEventPtr race = isMain
                          ? GenerateFromRecord(record, record.oneStarGoalType, record.oneStarGoalParam)
                          : GenerateFromRecord(record, record.optionalRaceGoal, record.optionalRaceGoalParam);
  race->codeName = "Campaign Race";
  race->eventId = record.id;
  return race;
}

bool RaceEventUtils::IsRaceGoalReached(const RaceGoal& goal, double progress) {
  using enum schema::TRaceGoalType;
  switch (goal.type) {
    case FinishFirst:
    // These two ignore `progress` and ask the goal itself, which measures the local player's race.
    case TakedownAvoid: return goal.IsReached();
    case TutorialRace:
    case LastCoilerStandingGates:
    // Leaving the switch here leads to the error below, even if one of these values lies within
    // the range tested under `default`.
    case RaceCup: break;
    default:
      // The range rests on the order of the enumerators. The qualified name reaches the free
      // function, which the member of the same name hides here.
      if (goal.type >= FinishTopNth && goal.type <= StartPerfect)
        return zr::IsRaceGoalReached(goal.type, goal.need, progress);
  }
  LogError("No such race goal type: {0}", goal.type);
  return false;
}

}  // namespace zr
