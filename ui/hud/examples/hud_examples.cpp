#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_table.h"
#include "meta/events/game_events_manager.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/drive_buttons.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/damage_types.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "race/upward/race_screen_buttons.h"
#include "ui/examples/screen_examples.h"
#include "ui/hud/screen/hud_screen.h"

#include "race/gameplay/collisions/collision_processor.h"

namespace zr {

namespace {

Routine UntilRaceTime(float seconds) {
  RaceStarter::SetAutopilot(true);
  co_await While([seconds] { return !HUDScreen::Instance() || RaceEndController::RaceTime() < seconds; });
}

Routine LeagueRace(std::string name, float seconds) {
  RaceEndController::SetMode(schema::TRaceMode::League);
  RaceStarter::StartLocalRace(
      RaceListAsset::AllRaces().GetRaceByCodeName("NY_Bridge_multi_end_to_City_start_" + name));
  co_await UntilRaceTime(seconds);
}

Routine CampaignRace(float seconds) {
  CampaignManager& campaign = *CampaignManager::Instance();
  co_await While([&campaign] { return !campaign.GetActiveRaceById("race_1_1"); });
  campaign.StartRace(campaign.GetActiveRaceById("race_1_1"));
  co_await UntilRaceTime(seconds);
}

Routine Countdown() {
  co_await LeagueRace("race_cup", -2.5f);
  DriveButtons::Press(DriveButton::Accelerate);
}

Routine NitroAndTakedown() {
  co_await LeagueRace("race_cup", 6);
  const Ref<CarController> car = PlayerContext::Car();
  car->AddBoostCharge(2);
  co_await Seconds(0.2f);
  car->BoostManager().Apply(3);
  const Ref<CarController> victim = Race::Instance()->Opponents().front()->currentCarController;
  CollisionProcessor::Instance()->DoDamage(car->GetCollidable(), *victim->GetCollidable(),
                                           DamageType::BooostCollision, victim->Destructible()->maxHp * 10);
}

Routine Drift() {
  co_await LeagueRace("race_cup", 4);
  co_await While([] { return !PlayerContext::Car() || !PlayerContext::Car()->IsDrifting(); });
}

Routine Finish() {
  co_await LeagueRace("race_cup", 0);
  co_await While([] { return !PlayerContext::Player().isRaceEnded; });
}

Routine GameEvent() {
  GameEventsManager& events = *GameEventsManager::Instance();
  co_await While([&events] { return events.EventsList().empty(); });
  events.TryToStartRace(events.GetUpdatedActiveGameEvent("city_sprint"));
  co_await UntilRaceTime(8);
}

Routine Paused() {
  co_await CampaignRace(3);
  HUDScreen::Pause(true);
}

constexpr const char* hud = "HUD_VantorRuner_V6";

[[maybe_unused]] const bool hudExamplesAdded = AddScreenExamples({
    {hud, "countdown", Countdown},
    {hud, "takedown", NitroAndTakedown},
    {hud, "drift", Drift},
    {hud, "teams", [] { return LeagueRace("gate_time_cup_MP", 9); }},
    {hud, "knockout", [] { return LeagueRace("last_standing", 11); }},
    {hud, "campaign", [] { return CampaignRace(8); }},
    {hud, "event", GameEvent},
    {hud, "pause", Paused},
    {hud, "finish", Finish},
});

}  // namespace

}  // namespace zr
