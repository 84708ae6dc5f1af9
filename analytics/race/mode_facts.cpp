/*
 * Answers what is being raced, for which goals and at what cost, by asking RaceEndController for
 * the mode and then the manager that belongs to it. The helpers at the top turn a missing manager
 * or a missing race into null, and the functions below turn that null into an empty or neutral
 * value. The campaign functions add their fields to an event that the caller owns, and one of them
 * reads back what another has written.
 */
#include "analytics/race/mode_facts.h"

#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/game_events_manager.h"
#include "race/session/flow/race_end_controller.h"
#include "schema/types/campaign.h"
#include "schema/types/events.h"
#include "server/calls/matchmaking_calls.h"
#include "server/cars/rating_manager.h"
#include "server/profile/owned_car.h"
#include "services/analytics/base_analytic_event.h"

namespace zr {

namespace {

using schema::TRaceMode;

CampaignRacePtr CampaignRace() {
  return CampaignManager::Instance() ? CampaignManager::Instance()->CurrentRace() : nullptr;
}

GameEventPtr GameEvent() {
  return GameEventsManager::Instance() ? GameEventsManager::Instance()->CurrentEvent() : nullptr;
}

// A weekly challenge runs in the mode of the game events.
GameEventPtr EventOrWeeklyRace() {
  // A started weekly race takes precedence over the current game event.
  const Ref<WeeklyChallengeManager> weekly = WeeklyChallengeManager::Instance();
  return weekly && weekly->IsRaceActive() ? weekly->StartedRace() : GameEvent();
}

const schema::TGameEventPrefab* PrefabOf(const GameEventPtr& event) {
  // The pointer doesn't own the prefab, so it mustn't be stored; the callers read from it at once.
  return event ? event->EventPrefab().get() : nullptr;
}

const schema::TGameEventPrefab* DailyChallengePrefab() {
  const DailyRacePtr race =
      DailyChallengeManager::Instance() ? DailyChallengeManager::Instance()->CurrentRace() : nullptr;
  return race ? race->gameEventPrefab.get() : nullptr;
}

// Serves any prefab type with a name and a costInTickets. Null gives an empty name and 0 tickets.
template <class Prefab>
RaceNameAndCost NameAndCostOf(const Prefab* prefab) {
  return prefab ? RaceNameAndCost{prefab->name, prefab->costInTickets} : RaceNameAndCost();
}

// The numbers are rounded for the event, but "done" asks the goal itself, so progress that is
// merely rounded up to the need doesn't count as reached.
Json ObjectiveDetail(std::string_view type, const RaceGoal& goal) {
  return Json::Object{{"type", type},
                      {"id", ToText(goal.type)},
                      {"val", Analytics::Round2(goal.need)},
                      {"prog", Analytics::Round2(goal.Have())},
                      {"done", goal.IsReached() ? 1 : 0}};
}

}  // namespace

RaceNameAndCost GetCurrentRace() {
  switch (RaceEndController::CurrentMode()) {
    case TRaceMode::Campaign: return NameAndCostOf(CampaignRace() ? &CampaignRace()->Prefab() : nullptr);
    case TRaceMode::Event: return NameAndCostOf(PrefabOf(EventOrWeeklyRace()));
    case TRaceMode::DailyChallenge: return NameAndCostOf(DailyChallengePrefab());
    default: return {};
  }
}

std::string GetRaceDataGameMode() {
  const TRaceMode mode = RaceEndController::CurrentMode();
  // Only the league mode can get the suffix, and only while OfflineStartLeague() holds.
  return ToText(mode) + (mode == TRaceMode::League && server::OfflineStartLeague() ? "_fake" : "");
}

Json GetRaceDataGameModeType() {
  const TRaceMode mode = RaceEndController::CurrentMode();
  // Outside game events and daily challenges the type is that of the controller's goal; in those
  // two it is the prefab's event type.
  if (mode != TRaceMode::DailyChallenge && mode != TRaceMode::Event)
    return RaceEndController::Goal() ? Json(ToText(RaceEndController::Goal()->type)) : Json();
  const schema::TGameEventPrefab* prefab =
      mode == TRaceMode::Event ? PrefabOf(GameEvent()) : DailyChallengePrefab();
  return prefab ? Json(ToText(prefab->eventType)) : Json();
}

std::vector<RaceGoal> GetRaceGoals() {
  const TRaceMode mode = RaceEndController::CurrentMode();
  std::vector<RaceGoal> goals;
  // A main race gives three goals in the order of the stars, another campaign race just one. If
  // the mode's manager has no race, the controller's goal steps in, and without that the list
  // stays empty.
  if (const CampaignRacePtr race = CampaignRace(); race && mode == TRaceMode::Campaign) {
    if (!race->IsMainRace()) return {race->AdditionalRaceGoal()->raceGoal};
    return {race->OneStarGoal()->raceGoal, race->TwoStarGoal()->raceGoal, race->ThreeStarGoal()->raceGoal};
  }
  if (const GameEventPtr event = EventOrWeeklyRace(); event && mode == TRaceMode::Event) {
    for (const auto& goal : event->Goals()) goals.push_back(goal.raceGoal);
  } else if (RaceEndController::Goal()) {
    goals.push_back(*RaceEndController::Goal());
  }
  return goals;
}

schema::UniqueEvent GlobalEventOfGameEvent() {
  return GameEvent() ? *GameEvent()->EventPrefab()->globalEvent : schema::UniqueEvent::None;
}

int GetCarRatingInRace() {
  const std::shared_ptr<OwnedCar> car = Analytics::SelectedCar();
  // A rating of 0 stands for no selected car.
  if (!car) return 0;
  return RatingManager::GetRating(car->ModelId(), car->Level(), car->Stars(),
                                  GameEvent() ? GameEvent()->ClassRecommendation() : schema::CarClass::None);
}

// --- the campaign ---

void FillCampaignRaceData(Json& event) {
  // The test is for a current campaign race, not for the campaign mode, here and in the functions
  // below.
  const CampaignRacePtr race = CampaignRace();
  if (!race) return;
  const CampaignChapterPtr chapter = race->Chapter();
  const CampaignTierPtr tier = chapter ? chapter->Tier() : nullptr;
  const int specialGoals = race->IsMainRace() ? 1 : 0;
  // The tier is sent as carTier plus 1, so 2 becomes 3, while -1 and "undefined" mark a missing
  // tier or chapter.
  UpdateFrom(event, {{"campaign_tier", tier ? static_cast<int>(*tier->Prefab().carTier) + 1 : -1},
                     {"campaign_class", chapter ? ToText(chapter->Class()) : "undefined"},
                     {"campaign_chapter", chapter ? chapter->Number() : -1},
                     {"campaign_race_id", race->RaceSerialId()},
                     {"campaign_difficulty", "normal"},  // the campaign has no pro races
                     {"campaign_hidden_object_total", specialGoals},
                     {"campaign_tricks_total", specialGoals},
                     {"campaign_stars_owned", race->Progress().numStars}});
}

void FillCampaignStarsObtained(Json& event) {
  // With 1 star owned before and 3 now, this writes 2. It needs the event that
  // FillCampaignRaceData filled before the race changed the progress.
  if (const CampaignRacePtr race = CampaignRace())
    event.Set("campaign_stars_obtained",
              race->Progress().numStars - event["campaign_stars_owned"].AsInteger());
}

void FillCampaignRaceCompleteData(Json& event) {
  const CampaignRacePtr race = CampaignRace();
  if (!race) return;
  const CampaignRaceProgress& progress = race->Progress();
  // A single star is enough for the main goal to count as complete.
  UpdateFrom(event, {{"campaign_main_goal_complete", progress.numStars > 0 ? 1 : 0},
                     {"campaign_additional_goal_complete", progress.additionalGoalReached ? 1 : 0},
                     {"campaign_hidden_object", progress.hiddenGoalReached ? 1 : 0},
                     {"campaign_tricks", progress.tricksGoalReached ? 1 : 0}});
}

void FillCampaignObjectiveDetails(Json& event) {
  const CampaignRacePtr race = CampaignRace();
  if (!race) return;
  Json::Array details;
  // Only a main race has these two goals; another race writes an empty array.
  if (race->IsMainRace())
    details = {ObjectiveDetail("hiddenobj", race->HiddenObjectGoal()->raceGoal),
               ObjectiveDetail("trick", race->TricksGoal()->raceGoal)};
  event.Set("campaign_objective_detail", Analytics::JsonArray(std::move(details)));
}

std::string CurrentCampaignRaceSerialId() { return CampaignRace() ? CampaignRace()->RaceSerialId() : ""; }

}  // namespace zr
