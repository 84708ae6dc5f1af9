// The course of a campaign race.
#include "meta/campaign/campaign_manager.h"
#include "meta/modes/mode_race.h"
#include "meta/modes/race_report.h"
#include "meta/modes/start_request.h"
#include "meta/upward/fuel_popup.h"
#include "race/session/definitions/race_event_utils.h"
#include "schema/types/campaign.h"
#include "schema/types/campaign_calls.h"
#include "server/calls/race_calls.h"
#include "services/events/economy/analytic_event_income.h"
#include "services/events/first_run/analytic_event_ftue_funnel.h"

namespace zr {

using schema::TStartCampaignRaceCode;

// A screen may still hold the race of a model that was rebuilt since; its successor is the one that follows the progress.
void CampaignManager::SetCurrentRace(const CampaignRacePtr& race) {
  // The race must not be null. One that the model doesn't have is taken as it is, with the chapter
  // it carries itself, and that may be null.
  CampaignRacePtr successor = GetActiveRaceById(race->Id());
  _currentRace = successor ? successor : race;
  _currentChapter = _currentRace->Chapter();
  _currentTier = _currentChapter ? _currentChapter->Tier() : nullptr;
}

// A reply that arrives after this finds no current race, so the handlers below check for one
// before they use it.
void CampaignManager::ForgetCurrentRace() {
  _currentRace = nullptr;
  _currentChapter = nullptr;
  _currentTier = nullptr;
}

void CampaignManager::StartRace(const CampaignRacePtr& race, bool fromDeveloperMenu) {
  // A second tap while an answer is awaited changes nothing, not even the current race.
  if (StartRequest::Current().IsAwaited()) return;
  raceStartedFromCampaignScreen = !fromDeveloperMenu;
  // The race becomes current before the server has agreed, and it stays so after a refusal.
  SetCurrentRace(race);
  // Wrapped in a function, so that the sending is left to StartRequest. The handler logs a failure
  // just while the start is still awaited.
  const auto send = [race] {
    return server::CampaignStartRace(race->Id(), SelectedCarBaseId(), true)
        .OnError([](const std::exception& error) {
          if (StartRequest::Current().IsAwaited())
            LogError("[CAMPAIGN] CampaignManager: Can't start race: server returned {0}",
                     FailureReason(error));
        });
  };
  const auto onReply = [this, race](const schema::TStartCampaignRaceResponse& reply) {
    LogInfo("CampaignManager: OnTryToStartRaceResponse: code = {0}", *reply.code);
    if (reply.code == TStartCampaignRaceCode::ok) {
      if (reply.serverProfile) SetServerHalf(reply.serverProfile);
      // The model may have been rebuilt while the answer was on its way, so the successor is
      // looked up again before the scene is made from it.
      SetCurrentRace(race);
      StartRaceScene();
    } else if (reply.code == TStartCampaignRaceCode::no_tickets) {
      // Running out of tickets is an ordinary answer and gets a popup instead of an error in the
      // log.
      Upward<FuelPopupOpener>::Get().Open(true);
    } else {
      LogError("===> Can't start campaign race: {0}", *reply.code);
    }
  };
  StartRequest::Current().Ask(this, race->Id(), send, onReply);
}

void CampaignManager::StartRaceScene() {
  StartLocalRace(RaceEventUtils::GenerateCampaignRaceEvent(_currentRace->Prefab()),
                 schema::TRaceMode::Campaign);
  // A win claimed for an earlier race must not carry over. CheatWin therefore has to be called
  // after the scene has been started.
  _cheatWin = false;
}

void CampaignManager::TryRestartRace(std::function<void()> onRestart) {
  if (!_currentRace) return LogError("===> Can't restart campaign race: there is none");
  // The server is asked just as for a first start. This method loads no scene itself; what follows
  // is up to onRestart.
  StartRequest::Current().AskAgain(
      this, _currentRace->Id(), "===> Can't restart campaign race",
      [this] { return server::CampaignStartRace(_currentRace->Id(), SelectedCarBaseId(), true); },
      std::move(onRestart));
}

void CampaignManager::EndCampaignRace(std::function<void()> onResult) {
  LogInfo("==== [CAMPAIGN] CampaignManager.EndCampaign Race here! =====");
  // The race can vanish while it is driven, through ForgetCurrentRace or a rebuild from a
  // configuration without it. There is nothing to report then, and onResult is dropped uncalled.
  if (!_currentRace) {
    LogError("[CAMPAIGN] The race that has ended is no longer in the campaign");
    StartRoutine(LeaveRaceForGarageAfterScreenHides());
    return;
  }
  _onEndRaceResult = std::move(onResult);
  schema::TCampaignRaceResultRequest request =
      _cheatWin ? _currentRace->GenerateCheatWinResult() : _currentRace->GenerateResult();
  // A race from RunCheatRace has no chapter, so this step is skipped for it.
  if (_currentChapter) request.chapterId = _currentChapter->Id();

  // Comes before the request, so that it runs ahead of whatever the reply changes.
  AnalyticEventIncome::BeforeIncome();
  ReportRace(server::CampaignEndRace, std::move(request), this,
             [this](const schema::TCampaignRaceResultResponse& reply) {
               // Set before OnRaceOver runs the callback, so that a result screen finds the
               // response. The race may have been forgotten since the report was sent.
               if (_currentRace)
                 _currentRace->resultResponse = std::make_shared<schema::TCampaignRaceResultResponse>(reply);
               AnalyticEventIncome::LogOnEndRace(reply);
               OnRaceOver(reply.campaignProgress);
             })
      .OnError(this, [this](const std::exception& error) {
        // The callback is dropped here, so no result is shown, and the player is led out to the
        // garage.
        OnReportFailed(error);
        StartRoutine(LeaveRaceForGarageAfterScreenHides());
      });
}

void CampaignManager::CompleteCampaignAutoRace(const CampaignRacePtr& race, std::function<void()> onResult) {
  LogInfo("==== [CAMPAIGN] CampaignManager.CompleteCampaignAuto Race here! =====");
  // A waiting callback doubles as the mark of a result that is still outstanding. It has to be
  // emptied after success and failure alike, or later auto races would be turned away.
  if (_onEndRaceResult || StartRequest::Current().IsAwaited()) return;  // a second request would pay again
  SetCurrentRace(race);
  _onEndRaceResult = std::move(onResult);
  server::CampaignEndAutoRace({.raceId = race->Id()})
      .OnResult(this,
                [this, race](const schema::TCampaignAutoraceResponse& reply) {
                  // The caller may hold an old object while the current race is its successor, so
                  // both get the response.
                  race->autoResultResponse = std::make_shared<schema::TCampaignAutoraceResponse>(reply);
                  if (_currentRace) _currentRace->autoResultResponse = race->autoResultResponse;
                  OnRaceOver(reply.campaignProgress);
                })
      .OnError(this, [this](const std::exception& error) { OnReportFailed(error); });
}

void CampaignManager::OnRaceOver(ProgressPtr progress) {
  // The progress goes in before the callback, so that the callback sees the new state. A null
  // record is skipped and the callback still runs. The pointer is copied, not moved, because it is
  // read again below.
  SetProgress(progress);
  if (progress && !progress->unlocks.empty()) {
    const schema::TCampaignUnlock& first = *progress->unlocks[0];
    LogInfo("====== Unlock is not empty: elem = {0}, id = {1}, type = {2}", *first.campaignElement,
            first.elementId, *first.unlockType);
  }
  InvokeOnce(_onEndRaceResult);
  // Checked after the callback, which is free to change the current race.
  if (!_currentRace) return;
  const CampaignRaceProgress& reached = _currentRace->Progress();
  AnalyticEventFtueFunnel::OnCampaignRaceEnd(_currentRace->RaceSerialId(), reached.numStars,
                                             reached.additionalGoalReached);
}

void CampaignManager::OnReportFailed(const std::exception& error) {
  // A failure that isn't a refusal leaves no line here; the callback is dropped in both cases.
  if (RefusalOf(error)) LogError("Campaign end race request failed!{0}", RefusalDetails(error));
  _onEndRaceResult = {};
}

bool CampaignManager::IsKeyGoalReached() const {
  return _currentRace && _currentRace->IsOneStarOrAdditionalGoalReached();
}

std::optional<int> CampaignManager::RecommendedRank() const {
  return _currentRace ? std::optional(*_currentRace->Prefab().recommendedRank) : std::nullopt;
}

void CampaignManager::RunCheatRace(std::shared_ptr<schema::TCampaignRacePrefab> record) {
  if (!AreCheatsAllowed()) return;
  // Built straight from the record instead of being looked up, so the object stands outside the
  // model and gets no chapter or tier. The scene is started directly, past StartRequest.
  _currentRace = std::make_shared<ActiveCampaignRace>(std::move(record));
  _currentChapter = nullptr;
  _currentTier = nullptr;
  _cheatRace = true;
  raceStartedFromCampaignScreen = false;
  StartRaceScene();
}

void CampaignManager::CheatWin() {
  // Where cheats aren't allowed this stores false, and the report is made by GenerateResult as
  // usual.
  if (_instance) _instance->_cheatWin = AreCheatsAllowed();
}

}  // namespace zr
