#include "meta/modes/start_request.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/upward/current_race.h"
#include "foundation/upward/game_server_link.h"
#include "platform/core/world_state.h"
#include "platform/scene/world.h"
#include "schema/types/sync.h"
#include "server/calls/race_calls.h"
#include "server/facade/behind_wait_popup.h"

namespace zr {

StartRequest& StartRequest::Current() { return WorldState<StartRequest>(); }

StartRequest::StartRequest() {
  GameServerLink::onSyncSuccess.Add(this, [this] {
    if (!_isWithdrawing) Withdraw();
  });
  LoadingSceneManager::onLoadStart.Add(this, &StartRequest::GiveUp);
  World::Current().onActiveSceneChanged.Add(this, [this](Scene&) { GiveUp(); });
}

void StartRequest::ReportFirst(std::function<void()> start) {
  _state = State::Awaited;
  const auto hideWaitPopup = ShowWaitPopupIfSlow();
  _endCall = [=, this](const std::exception&) {
    _state = State::Lost;
    hideWaitPopup();
  };
  UnansweredReports::Current().Send([=, this, number = ++_number](bool areAnswered) {
    hideWaitPopup();
    if (!IsAwaited() || number != _number) return;
    _state = areAnswered ? State::None : State::Lost;
    if (areAnswered) start();
  });
}

void StartRequest::Begin(const std::string& raceId) {
  Withdraw();
  _state = State::Awaited;
  _number++;
  _start = {.raceId = raceId, .isDriving = Upward<CurrentRace>::Get().IsRaceActive()};
}

void StartRequest::GiveUp() {
  if (!IsAwaited()) return;
  _state = State::GivenUp;
  _endCall(ClientException(ClientException::Code::Close));
}

// The server may have carried out a call that has failed here, or may still do so.
void StartRequest::Lose() {
  _state = State::Lost;
  _startInVain = _start;
  Withdraw();
}

// An earlier call for the same may still fail, and would come after what the caller sends next if it were repeated then.
void StartRequest::Withdraw() {
  if (!_startInVain) return;
  _isWithdrawing = true;
  const auto end = [this, withdrawal = ++_withdrawals](bool isSettled) {
    if (withdrawal != _withdrawals) return;
    _isWithdrawing = false;
    if (isSettled) _startInVain.reset();
  };
  server::WithdrawRaceStart(*_startInVain)
      .OnResult(this, [end] { end(true); })
      .OnError(this, [end](const std::exception& error) { end(!MayStillCount(error)); });
}

}  // namespace zr
