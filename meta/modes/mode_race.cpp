/*
 * Gathers steps that race modes share: starting a local race, leaving for the garage and judging a
 * failed call. The helpers for failures all ask RefusalOf, whose null stands for a failure without
 * a refusal from the server, and so tell a lost answer from a real no.
 */
#include "meta/modes/mode_race.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "foundation/upward/screen_stack.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_result.h"
#include "race/session/scene/race_starter.h"
#include "race/session/scoring/race_stats.h"
#include "schema/records.h"
#include "server/facade/server_call.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "services/upward/task_toasts.h"

namespace zr {

bool AreCheatsAllowed() {
  return NetworkSettings::Instance().serverType != NetworkSettings::ServerType::Prod;
}

schema::CarBaseId SelectedCarBaseId() {
  Profile::CarPtr car = Profile::Instance()->GetPlayerSelectedCar();
  return car ? car->BaseId() : schema::CarBaseId::None;
}

// The mode is set first, so that whatever asks for CurrentMode during the start gets this race's
// and not the last one's.
void StartLocalRace(const std::shared_ptr<RaceEvent>& race, schema::TRaceMode mode) {
  RaceEndController::SetMode(mode);
  RaceStarter::StartLocalRace(race);
}

void LeaveRaceForGarage() {
  RaceResult::EndFinishedRace();  // its achievements count also without its result
  RaceStats::ResetStatsForAllParticipants();
  // A start request that is still awaited is given up when loading begins, since StartRequest
  // listens for that.
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
}

Routine LeaveRaceForGarageAfterScreenHides() {
  co_await Upward<ScreenStack>::Get().AnimationBeforeHideOfTop();
  LeaveRaceForGarage();
}

void TellIfRaceHasEnded(schema::TGameEventStartRaceState refusal) {
  if (refusal == schema::TGameEventStartRaceState::event_not_active)
    Upward<TaskToasts>::Get().ShowMessage("This race has ended.", true);
}

std::string FailureReason(const std::exception& error) {
  const schema::TRpcException* refusal = RefusalOf(error);
  return refusal ? *refusal->errorMessage : error.what();
}

// ReportRace keeps a report to send later when this is true and settles it when false. An error
// without a refusal gives true; INVALID_REQUEST is the one code that is final.
bool MayStillCount(const std::exception& error) {
  const schema::TRpcException* refusal = RefusalOf(error);
  return !refusal || refusal->errorCode != schema::TRpcErrorCode::INVALID_REQUEST;
}

std::string RefusalDetails(const std::exception& error) {
  const schema::TRpcException* refusal = RefusalOf(error);
  if (!refusal) return {};
  return Format(" Data: {0}\nError code: {1}\nError message: {2}\nMessage: {3}", schema::ToText(*refusal),
                *refusal->errorCode, refusal->errorMessage, error.what());
}

}  // namespace zr
