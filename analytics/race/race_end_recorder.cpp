/*
 * Builds one "race_end" event across several callbacks. The start signal puts the opening fields
 * into a shared event, the finish signal adds the result, and a last step stops the meters once
 * the trophies are known. `_details` exists from the start until the event is sent or dropped, and
 * `_awaited` says which league signal may carry the work on. Sending is a routine that waits for
 * the "result" field, so Complete may also be called before the finish has been handled.
 */
#include "analytics/race/race_end_recorder.h"

#include "analytics/race/meters.h"
#include "analytics/race/mode_facts.h"
#include "analytics/race/race_fields.h"
#include "foundation/scenes/scene_name.h"
#include "meta/bonuses/bonus_manager.h"
#include "meta/leagues/league_manager.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "schema/types/collections.h"
#include "schema/types/leagues_calls.h"
#include "server/profile/owned_car.h"
#include "services/analytics/special_currency.h"
#include "services/events/race/race_events.h"

namespace zr {

namespace {

// Modes other than campaign, event and league give "unknown", as does a league race without a
// score manager. A league result comes from the lead of team 1: scores of 3 and 1 give 2 and
// "win", equal scores give "forfeit".
std::string_view RaceResultText() {
  if (Race::IsCampaign() || Race::IsEvent())
    return RaceEndController::Instance()->IsRaceWon() ? "win" : "lose";
  const Ref<RaceScoreManager> scores = RaceScoreManager::Instance();
  if (!Race::IsLeague() || !scores) return "unknown";
  const int lead = scores->GetTeamScore(1) - scores->GetTeamScore(2);
  return lead > 0 ? "win" : lead < 0 ? "lose" : "forfeit";
}

// The collection bonuses that the player's car has in this scene.
std::string BonusDetails() {
  const BonusManager& bonuses = BonusManager::Instance();
  const std::shared_ptr<OwnedCar> car = Analytics::SelectedCar();
  Json::Array details;
  // OnRaceEnd sets "bonuses_detail" in any case, so without a car the field holds an empty list.
  if (!car) return Analytics::JsonArray(details);
  const SceneName scene = GetSceneNameEnum(RaceEndController::TargetRaceEvent()->trackLocation.sceneName);
  for (const EnumInfo::Member& type : EnumOf<schema::TCollectionBonusType>().Members()) {
    if (type.value == 0) continue;
    const double value = Analytics::Round2(bonuses.GetBonus(car->ModelId(), scene, type.name));
    // The test uses the rounded value, so a bonus of 0.004 counts as 0 and is left out, as is a
    // negative one.
    if (value <= 0) continue;
    details.push_back(Json::Object{{"id", type.name},
                                   {"val", value},
                                   {"typ", bonuses.GetBonusData(type.name).isPercent ? "p" : "a"},
                                   {"tgt", ""},
                                   {"src", ""}});
  }
  return Analytics::JsonArray(std::move(details));
}

}  // namespace

void RaceEndRecorder::OnCreated() {
  Upward<RaceEndReport>::Offer(this);
  RaceEndController::onRaceStart.Add(this, &RaceEndRecorder::OnRaceStart);
  RaceEndController::onRaceFinish.Add(this, &RaceEndRecorder::OnRaceEnd);
  Race::onDisable.Add(this, &RaceEndRecorder::ResetEvent);
  // An offline league race passes two signals. This one moves the wait on to the league status, so
  // a status that arrives before the offline race has ended is ignored.
  LeagueManager::onEndOfflineRace.Add(this, [this] {
    if (_awaited == Awaited::OfflineRaceEnd) _awaited = Awaited::LeagueStatus;
  });
  LeagueManager::onUpdateLeagueStatus.Add(this, &RaceEndRecorder::OnLeagueStatus);
}

// A league race without a loaded status gives false. It then takes the path of the other modes and
// is completed with 0 trophies.
bool RaceEndRecorder::IsLeagueRace() {
  return LeagueManager::Instance() && LeagueManager::Instance()->LeagueStatus() && Race::IsLeague();
}

void RaceEndRecorder::OnRaceStart() {
  // Comes first, so that a send still waiting from the last race cannot go on with the fields of
  // the new one.
  ResetEvent();
  _details.emplace();
  _awaited = Awaited::Nothing;
  _wasSent = false;
  fpsMeter->StartMeter();
  pingMeter->Reset();  // an online race that the player has left keeps its samples
  if (UNetwork::IsConnected() && UNetwork::IsClient()) pingMeter->StartMeter();

  Json& event = FillBeforeAndGetEventParams();
  FillRaceData(event);
  FillRacerData(event);
  AnalyticSupportSpecialCurrency::FillOwnedData();
  // A league race counts its players in OnRaceEndComplete instead.
  if (!IsLeagueRace()) FillPlayersData(event);
  if (Race::IsCampaign()) FillCampaignRaceData(event);
  // The three saved states are the baseline for the "Obtained" fields in SendWhenFinished, so they
  // must be taken before the race brings anything in.
  Cache().SaveCarElements();
  Cache().SaveLootboxSlots();
  Cache().SaveTickets();
}

// A race that is given up during its countdown has not started, and is not reported.
void RaceEndRecorder::OnRaceEnd() {
  if (!_details) return;
  Json& event = *GetEventParams();
  const Participant& player = PlayerContext::Player();
  // FillTargetsData also writes into the event itself, so this line sets four fields: the slot,
  // the number of goals, their details and how many were reached.
  event.Set("targets_completed_count", FillTargetsData(event));
  // This releases a send that is already waiting. The routine looks again on a later frame, when
  // this function has added its other fields.
  event.Set("result", RaceResultText());
  event.Set("position", RaceLeaderBoard::PositionOf(player));
  event.Set("time_spent", Analytics::Float(player.stoppedTime));
  event.Set("race_uid", AnalyticEventRaceStart::GameSessionId());
  _details->Fill(event);
  event.Set("bonuses_detail", BonusDetails());

  if (!IsLeagueRace()) return OnRaceEndComplete(0);
  _awaited = LeagueManager::Instance()->IsOfflineRace() ? Awaited::OfflineRaceEnd : Awaited::LeagueStatus;
}

// Status updates outside a finished league race are ignored, and clearing `_awaited` lets one
// update count once. With 100 trophies at the start and 130 in the status, 30 are reported.
void RaceEndRecorder::OnLeagueStatus(const schema::TLeagueStatusResponse& status) {
  if (_awaited != Awaited::LeagueStatus) return;
  _awaited = Awaited::Nothing;
  OnRaceEndComplete(status.trophies - LeagueManager::Instance()->LeagueRaceStartTrophies());
}

void RaceEndRecorder::OnRaceEndComplete(int64_t trophiesEarned) {
  Json& event = *GetEventParams();
  event.Set("trophies_earned", trophiesEarned);
  fpsMeter->StopMeterAndFillFPS(event);
  pingMeter->StopMeterAndFillPing(event);
  if (IsLeagueRace()) FillPlayersData(event);
  const bool isTestTrack = Race::Instance() && Race::Instance()->Name() == "LevelTestRaceTrack";
  if (Race::IsEvent() || Race::IsCampaign() || Race::IsDailyChallenge() || isTestTrack) Complete();
}

void RaceEndRecorder::Complete() {
  // Repeated calls are expected. After the event has gone out they do nothing, and before that
  // they restart the waiting routine, so two never run side by side.
  if (_wasSent) return;
  _send.Stop();
  _send = StartRoutine(SendWhenFinished());
}

Routine RaceEndRecorder::SendWhenFinished() {
  if (!TryGetStartedEventParams()) co_return;
  while (!GetEventParams()->Has("result")) co_await NextFrame();

  // Fetched after the wait, so no reference to the event is held across frames.
  Json& event = *GetEventParams();
  Analytics::FillCurrencyObtainedData(event);
  Cache().FillCarElementObtained(event);
  Cache().FillLootboxSlotObtained(event);
  Cache().FillTicketsObtained(event);
  FillMaterialsOwned(event);
  if (Race::IsDailyChallenge() || GlobalEventOfGameEvent() != schema::UniqueEvent::None) {
    AnalyticSupportSpecialCurrency::FillRaceEventNameDict(event, GlobalEventOfGameEvent());
    AnalyticSupportSpecialCurrency::FillOwnedDict(event);
    AnalyticSupportSpecialCurrency::FillObtainedDict(event);
  }
  if (Race::IsCampaign()) {
    FillCampaignRaceCompleteData(event);
    FillCampaignStarsObtained(event);
    FillCampaignObjectiveDetails(event);
  }
  event.Set("car_rank", GetCarRatingInRace());
  // Set before logging, so that a call of Complete made during LogEvent returns at once.
  _wasSent = true;
  LogEvent("race_end", event);
  // Without the details a further finish signal ends early in OnRaceEnd.
  _details.reset();
}

// Race::onDisable calls this too. A race that is left before its finish therefore sends nothing:
// the waiting routine stops, and a late finish signal finds no details.
void RaceEndRecorder::ResetEvent() {
  _send.Stop();
  _details.reset();
}

void RaceEndRecorder::Describe(FieldTable& table) {
  table.Field("fpsMeter", &RaceEndRecorder::fpsMeter).Field("pingMeter", &RaceEndRecorder::pingMeter);
}
template struct Registered<RaceEndRecorder>;

}  // namespace zr
