#include "race/session/definitions/race_event_utils.h"

#include "platform/core/log.h"
#include "schema/types/campaign.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/rules/race_goals.h"

namespace zr {
namespace {

float Narrow(double value) { return static_cast<float>(value); }

// What the records of events and of campaign races have in common, under the same field names.
RaceEventPtr GenerateFromRecord(const auto& record, schema::TRaceGoalType goalType) {
  auto race = std::make_shared<RaceEvent>();
  race->trackLocation = {record.scene, record.track};
  race->stuffing = *record.stuffing;
  race->goal = RaceGoal::CreateEventRaceGeneralGoal(goalType, *record.scoreMask);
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
  race->statistSpawnSettings = {
      record.statistCarId, record.statistCountDesired, Narrow(record.statistSpawnRateLastToFirst),
      Narrow(record.statistStartDelay),
      Curve::Linear(0, Narrow(record.statistSpawnOffsetFirst), 1, Narrow(record.statistSpawnOffsetLast))};
  return race;
}

}  // namespace

RaceEventPtr RaceEventUtils::GenerateRaceEvent(const std::string& eventId,
                                               const schema::TGameEventPrefab& record) {
  RaceEventPtr race = GenerateFromRecord(record, record.raceGoalType);
  race->codeName = "EventRace";
  race->eventId = eventId;
  race->loadingScreenName = record.loadingScreen;
  race->followSpring = {record.usePlayerFollow, record.useFinishFollow, Narrow(record.desiredRaceTime),
                        Narrow(record.desiredTimeDelta), Narrow(record.desiredFollowRatio)};
  return race;
}

RaceEventPtr RaceEventUtils::GenerateCampaignRaceEvent(const schema::TCampaignRacePrefab& record) {
  const bool isMain = record.raceType == schema::TCampaignRaceType::Main;
  RaceEventPtr race = GenerateFromRecord(record, isMain ? record.oneStarGoalType : record.optionalRaceGoal);
  race->codeName = "Campaign Race";
  race->eventId = record.id;
  return race;
}

bool RaceEventUtils::IsRaceGoalReached(const RaceGoal& goal, double progress) {
  using enum schema::TRaceGoalType;
  switch (goal.type) {
    case FinishFirst:
    case TakedownAvoid: return goal.IsReached();
    case TutorialRace:
    case LastCoilerStandingGates:
    case RaceCup: break;
    default:
      if (goal.type >= FinishTopNth && goal.type <= StartPerfect)
        return zr::IsRaceGoalReached(goal.type, goal.need, progress);
  }
  LogError("No such race goal type: {0}", goal.type);
  return false;
}

}  // namespace zr
