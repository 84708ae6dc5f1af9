/*
 * Brings the race HUD into the situations that its example screens show: each routine starts a
 * race, waits for a moment in it and then provokes what is to be seen. Most begin with LeagueRace
 * or CampaignRace, and both of these end in UntilRaceTime, which turns the autopilot on and waits
 * for the race clock. Steps after a co_await rely on what it waited for, such as a car, an event
 * or an active challenge. The table at the end ties screen and state names to the routines and is
 * handed over during static initialization.
 */
#include "foundation/upward.h"
#include "graphics/cameras/car_cameras_asset.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/daily_challenge_table.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/game_events_manager.h"
#include "platform/content/resources.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/drive_buttons.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/damage_types.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/challenges/chalenge_abstract.h"
#include "race/session/definitions/race_list.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/modes/competition_manager.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "race/session/tasks/instant_tasks_manager.h"
#include "race/traps/effects/effects_manager.h"
#include "race/upward/car_emotions.h"
#include "race/upward/race_screen_buttons.h"
#include "ui/examples/screen_examples.h"
#include "ui/hud/cars/car_marks.h"
#include "ui/hud/cars/health_bar.h"
#include "ui/hud/goals/chapter_info.h"
#include "ui/hud/screen/hud_controller.h"
#include "ui/hud/screen/hud_helpers.h"
#include "ui/hud/screen/hud_screen.h"
#include "ui/screens/results/examples/example_races.h"

namespace zr {

namespace {

Routine UntilRaceTime(float seconds) {
  RaceStarter::SetAutopilot(true);
  co_await While([seconds] { return !HUDScreen::Instance() || RaceEndController::RaceTime() < seconds; });
}

// The name is only the tail of the race's code name: "race_cup" looks up
// "NY_Bridge_multi_end_to_City_start_race_cup". It is taken by value so that the coroutine owns
// its copy. The mode is set before the race is started.
Routine LeagueRace(std::string name, float seconds) {
  RaceEndController::SetMode(schema::TRaceMode::League);
  RaceStarter::StartLocalRace(
      RaceListAsset::AllRaces().GetRaceByCodeName("NY_Bridge_multi_end_to_City_start_" + name));
  co_await UntilRaceTime(seconds);
}

Routine CampaignRace(float seconds) {
  CampaignManager& campaign = *CampaignManager::Instance();
  // StartRace is given the result of this same lookup, so the routine first waits until the lookup
  // finds something.
  co_await While([&campaign] { return !campaign.GetActiveRaceById("race_1_1"); });
  campaign.StartRace(campaign.GetActiveRaceById("race_1_1"));
  co_await UntilRaceTime(seconds);
}

Routine Countdown() {
  co_await LeagueRace("race_cup", -2.5f);
  // Pressed with 2.5 seconds of the countdown left, and not released here.
  DriveButtons::Press(DriveButton::Accelerate);
}

Routine NitroAndTakedown() {
  co_await LeagueRace("race_cup", 6);
  const Ref<CarController> car = PlayerContext::Car();
  car->AddBoostCharge(2);
  // The added charge gets 0.2 seconds before the boost is applied.
  co_await Seconds(0.2f);
  car->BoostManager().Apply(3);
  const Ref<CarController> victim = Race::Instance()->Opponents().front()->currentCarController;
  // Ten times the victim's full health, so that one hit is enough: with a maxHp of 100 it deals
  // 1000.
  CollisionProcessor::Instance()->DoDamage(car->GetCollidable(), *victim->GetCollidable(),
                                           DamageType::BooostCollision, victim->Destructible()->maxHp * 10);
}

Routine Drift() {
  co_await LeagueRace("race_cup", 4);
  // The car is looked up anew at each check and may be null, so null counts as not drifting yet.
  co_await While([] { return !PlayerContext::Car() || !PlayerContext::Car()->IsDrifting(); });
}

// The races have no laps, so this is what the end of one looks like.
Routine LastStretch() {
  // Being constexpr, it can be read in the lambda below without a capture.
  constexpr float percent = 92;
  co_await LeagueRace("race_cup", 1);
  co_await While([] { return CoveredPercent(PlayerContext::Player()) < percent; });
}

Routine Finish() {
  co_await LeagueRace("race_cup", 0);
  // Nothing ends the race by force: the autopilot that LeagueRace turned on has to bring the
  // player to the finish.
  co_await While([] { return !PlayerContext::Player().isRaceEnded; });
}

Routine GameEvent() {
  GameEventsManager& events = *GameEventsManager::Instance();
  // front() below needs at least one event in the list.
  co_await While([&events] { return events.EventsList().empty(); });
  events.TryToStartRace(events.EventsList().front());  // the one that has no dates
  co_await UntilRaceTime(8);
}

Routine Paused() {
  co_await CampaignRace(3);
  HUDScreen::Pause(true);
}

Routine Crash() {
  co_await LeagueRace("race_cup", 6);
  PlayerContext::Car()->DestroyCar();
}

// What comes and goes in a race, all at once: a task, an ability, a fire, a hit and the rivals' feelings.
Routine Incidents() {
  co_await LeagueRace("race_cup", 6);
  CarController& car = *PlayerContext::Car();
  InstantTaskTrigger::onEnter.SafetyInvoke(InstantTaskType::CollectCoins, PlayerContext::Player());
  car.NetworkProcessor().Ability_TryPickup(CarAbilityType::Mines);
  EffectsManager::ApplyEffect(car, EffectsManager::EffectType::Burner);
  // Only the event is raised, without the DoDamage call that NitroAndTakedown makes. Subtracting
  // Right() puts the source of the hit on the car's left: a car at x = 10 that faces along z gives
  // x = 9.
  RaceEventsMediator::Instance()->onDamageInflictedByOpponent.SafetyInvoke(
      car.Object().Position() - car.Object().Right(), car.Destructible()->maxHp);
  for (const ParticipantPtr& bot : Race::Instance()->Opponents())
    Upward<CarEmotions>::Get().ActivateEmotion(*bot, CarEmotions::Situation::CompetitionWin);
}

Routine Gestures() {
  // Set before the race starts, so that the HUD comes up with this input type already chosen.
  InputManager::SetCurrentInputType(InputType::InputF);
  co_await LeagueRace("race_cup", 3);
}

Routine DailyChallengePaused() {
  DailyChallengeManager& challenges = *DailyChallengeManager::Instance();
  co_await While([&challenges] { return !challenges.GetDefaultRace(); });
  // The car must suit the race's class, so the change of car is awaited before the start. The
  // default race is asked for again afterwards instead of being kept across the wait.
  co_await ExampleRaces::DriveCarOfClass(challenges.GetDefaultRace()->Class());
  challenges.StartRace(challenges.GetDefaultRace());
  co_await UntilRaceTime(3);
  HUDScreen::Pause(true);
}

Routine WeeklyChallengePaused() {
  WeeklyChallengeManager& challenge = *WeeklyChallengeManager::Instance();
  // The tier is read only after a challenge is active, and the matching car is in place before
  // StartRace.
  co_await While([&challenge] { return !challenge.IsChallengeActive(); });
  co_await ExampleRaces::DriveCarOfTier(challenge.ActiveTier());
  challenge.StartRace();
  co_await UntilRaceTime(3);
  HUDScreen::Pause(true);
}

// --- the screens of modes that aren't shipped, put over an ordinary race ---

void PutMarksOn(CarController& car) {
  // The copy becomes a child of the car. The template has to contain all four components, since
  // each lookup is dereferenced without a test.
  const Ref<SceneObject> marks = Copy(Resources::LoadTemplate("ui/hud/other_modes/car_extras"), car.Object());
  marks->GetInChildren<CarHUDScore>()->Init(car);
  marks->GetInChildren<CarHUDGetPoints>()->Init(car);
  marks->GetInChildren<CarHUDLeaderMark>()->Init(car);
  marks->GetInChildren<CarHUDNemesisMark>()->Init(car);
}

Routine Contest() {
  co_await LeagueRace("race_cup", 1);
  CarController& car = *PlayerContext::Car();
  CompetitionManager::Instance()->Activate(0);
  const Ref<SceneObject> screen = HUDController::Open()->Object();
  // The health bar is looked up and given its target only after the opened screen is active
  // together with its parents. The lambda holds its own reference to the screen.
  co_await While([screen] { return !screen->IsActiveInHierarchy(); });
  screen->GetInChildren<CarHealthBarController>()->SetTarget(car);
  HUDCampaignInfo::Instance()->Setup(World::Current().FindAll<ChalengeAbstract>(), {});
  // The race has been running since second 1, so this second wait gives the added screen the time
  // up to second 6.
  co_await UntilRaceTime(6);
}

Routine LapRunner(std::string race) {
  co_await LeagueRace(std::move(race), 8.5f);
  // The mirror flag is on only while the screen opens and OnRaceStart runs. No co_await lies
  // between the two assignments, so this routine never suspends with the flag set.
  CarCamerasAsset::ShowRearMirror = true;
  HUDVantorRunerController::Open()->OnRaceStart();
  CarCamerasAsset::ShowRearMirror = false;
  PutMarksOn(*PlayerContext::Car());
  for (const ParticipantPtr& opponent : Race::Instance()->Opponents())
    PutMarksOn(*opponent->currentCarController);
  // Half a second more, from 8.5 to 9, with the marks on the player's car and on each opponent's.
  co_await UntilRaceTime(9);
}

constexpr const char* hud = "HUD_VantorRuner_V6";

// The variable exists only so that its initializer runs and adds the table. Routines that take
// arguments are wrapped in lambdas, because an entry is called without any; each lambda just
// returns the routine that it creates.
[[maybe_unused]] const bool hudExamplesAdded = AddScreenExamples({
    {hud, "countdown", Countdown},
    {hud, "takedown", NitroAndTakedown},
    {hud, "drift", Drift},
    {hud, "teams", [] { return LeagueRace("gate_time_cup_MP", 9); }},
    {hud, "knockout", [] { return LeagueRace("last_standing", 11); }},
    {hud, "campaign", [] { return CampaignRace(8); }},
    {hud, "event", GameEvent},
    {hud, "pause", Paused},
    {hud, "last_stretch", LastStretch},
    {hud, "start", [] { return LeagueRace("race_cup", 0); }},
    {hud, "finish", Finish},
    {hud, "intro", [] { return LeagueRace("race_cup", -6); }},
    {hud, "crash", Crash},
    {hud, "incidents", Incidents},
    {hud, "gestures", Gestures},
    {hud, "daily", DailyChallengePaused},
    {hud, "weekly", WeeklyChallengePaused},
    {"HUD_Contest", "", Contest},
    {"HUD_LapRunner", "knockout", [] { return LapRunner("last_standing"); }},
    {"HUD_LapRunner", "teams", [] { return LapRunner("gate_cup_MP"); }},
});

}  // namespace

}  // namespace zr
