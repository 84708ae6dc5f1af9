#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "foundation/time/late_callback.h"
#include "meta/modes/mode_race.h"
#include "meta/modes/unanswered_reports.h"
#include "platform/core/life.h"
#include "platform/core/log.h"
#include "race/session/scene/race_trial.h"
#include "schema/types/matchmaking.h"
#include "server/facade/server_call.h"
#include "server/profile/server_half.h"

namespace zr {

// The player's request to start a race, for the first time or again. The game server takes tickets for every start, so
// there is one at a time, for all modes.
//
// An answer that comes after the player has given up, or has come to another scene, changes nothing here. The server then
// takes the start back: the tickets return, and the run that the player still drives goes on counting.
class StartRequest : public Living {
 public:
  static StartRequest& Current();
  StartRequest();

  // `send` makes the mode's call. `onReply` hears an answer that comes in time.
  template <class Send, class Handler>
  void Ask(const Living* owner, const std::string& raceId, const Send& send, Handler onReply) {
    if (IsAwaited()) return;  // a second request would take the tickets twice
    if (UnansweredReports::Current().AreDue())
      return ReportFirst(LateCallback<>(owner, [=, this] { Ask(owner, raceId, send, onReply); }));
    Begin(raceId);
    const auto call = send();
    _endCall = [call](const std::exception& reason) { call.Fail(reason); };
    call.OnResult(owner,
                  [this, onReply, number = _number](const auto& reply) {
                    if (!IsAwaited() || number != _number) return;
                    _state = int(OutcomeOf(reply)) == 0 ? State::Granted : State::Refused;
                    onReply(reply);
                  })
        .OnError(this, [this, number = _number] {
          if ((IsAwaited() || _state == State::GivenUp) && number == _number) Lose();
        });
    if (RaceTrial::IsRunning()) call.Succeed({});  // it has no game server that could refuse
  }

  // For the race that runs or has just ended. `onGranted` runs once its tickets are paid. A refusal is logged with `label`
  // before its reason.
  template <class Send>
  void AskAgain(const Living* owner, const std::string& raceId, const std::string& label, const Send& send,
                std::function<void()> onGranted) {
    Ask(owner, raceId, send, [this, label, onGranted = std::move(onGranted)](const auto& reply) {
      if (!IsGranted()) return LogError("{0}: {1}", label, OutcomeOf(reply));
      if (const auto half = ServerHalfOf(reply)) SetServerHalf(half);
      if (onGranted) onGranted();
    });
  }

  bool IsAwaited() const { return _state == State::Awaited; }
  bool IsGranted() const { return _state == State::Granted; }
  bool IsRefused() const { return _state == State::Refused; }
  void GiveUp();  // unless the answer is there; the call fails, but without a reason for the log

  // Has the server take back a start that it may have granted in vain. Reports of races and further starts have to come
  // after this.
  void Withdraw();

 private:
  enum class State { None, Awaited, GivenUp, Granted, Refused, Lost };

  static const auto& OutcomeOf(const auto& reply) {
    if constexpr (requires { reply.code; })
      return *reply.code;
    else
      return *reply.state;
  }

  // The server knows only the last race, so a report that got no answer has to get one before the next starts.
  void ReportFirst(std::function<void()> start);
  void Begin(const std::string& raceId);
  void Lose();

  State _state = State::None;
  int _number = 0;  // of the request, since an old one's answer may come during the next
  schema::TTimeoutOfflineStartRaceRequest _start;
  std::function<void(const std::exception&)> _endCall;  // for whoever shows that it is awaited

  // The last one, until the server has taken it back.
  std::optional<schema::TTimeoutOfflineStartRaceRequest> _startInVain;
  int _withdrawals = 0;  // the last one alone counts
  bool _isWithdrawing = false;
};

}  // namespace zr
