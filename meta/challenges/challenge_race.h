#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "meta/modes/mode_race.h"
#include "meta/modes/race_report.h"
#include "meta/upward/fuel_popup.h"
#include "platform/core/log.h"
#include "server/profile/server_half.h"

namespace zr {

// Runs one race of the daily or the weekly challenge against the game server. Their calls differ, but all replies carry
// a state code or goal results and a part of the profile, so the steps are the same. The manager keeps the object until
// it starts the next race. A callback runs only when the server has agreed or answered.
class ChallengeRace : public Living {
 public:
  virtual void StartRace() = 0;
  virtual void Restart(std::function<void()> onRestart) = 0;
  virtual void EndRace(std::function<void()> onResult) = 0;

  void CheatWin() { _cheatWinResult = AreCheatsAllowed(); }
  bool IsSelectedRace() const;  // its race is the one that was launched last

 protected:
  // How the log calls the challenge.
  struct Names {
    std::string_view tag;    // "[DailyChallenges]"
    std::string_view lower;  // "daily"
    std::string_view upper;  // "Daily"
  };
  explicit ChallengeRace(Names names) : _names(names) {}

  virtual void StartRaceInternal() = 0;  // the server has agreed
  void Launch(std::shared_ptr<RaceEvent> race, schema::TRaceMode mode, std::string_view nameInGame);

  template <class Reply>
  void AwaitStart(const ServerCall<Reply>& call) {
    BehindWaitPopup(call)
        .OnResult(this,
                  [this](const Reply& reply) {
                    if (reply.state == schema::TGameEventStartRaceState::ok) {
                      UsePartialHalf(reply);
                      StartRaceInternal();
                    } else if (reply.state == schema::TGameEventStartRaceState::no_tickets) {
                      Upward<FuelPopupOpener>::Get().Open(true);
                    } else {
                      LogError("====> Can't start {0} challenge race: {1}", _names.lower, *reply.state);
                      TellIfRaceHasEnded(reply.state);
                    }
                  })
        .OnError(this, [this](const std::exception& error) {
          LogError("{0} Can't start race: server returned {1}", _names.tag, FailureReason(error));
        });
  }

  // `sendRequest` returns the call.
  template <class SendRequest>
  void AwaitRestart(SendRequest sendRequest, std::function<void()> onRestart) {
    if (_onRestartCallback) return;  // a second request would take the tickets twice
    _onRestartCallback = std::move(onRestart);
    sendRequest()
        .OnResult(this,
                  [this](const auto& reply) {
                    if (reply.state != schema::TGameEventStartRaceState::ok) {
                      LogError("{0} Can't restart race: {1}", _names.tag, *reply.state);
                      _onRestartCallback = {};
                      return;
                    }
                    UsePartialHalf(reply);
                    InvokeOnce(_onRestartCallback);
                  })
        .OnError(this, [this] { _onRestartCallback = {}; });
  }

  void BeginEnd(std::function<void()> onResult);

  // `take` stores the reply on the race and hands its state to the manager.
  template <class Method, class Take>
  void Report(const Method& method, typename Method::Request request, Take take) {
    ReportRace(method, std::move(request), this, [this, take](const typename Method::Response& reply) {
      UsePartialHalf(reply);
      take(reply);
      InvokeOnce(_onEndRaceResult);
    }).OnError(this, [this](const std::exception& error) {
      LogError("{0} challenge end race request failed!{1}", _names.upper, RefusalDetails(error));
      _onEndRaceResult = {};
      LeaveRaceForGarage();
    });
  }

  std::function<void()> _onEndRaceResult;
  bool _cheatWinResult = false;

 private:
  // The facade has made it a whole one.
  static void UsePartialHalf(const auto& reply) {
    if (reply.partialServerProfile) SetServerHalf(reply.partialServerProfile);
  }

  Names _names;
  std::shared_ptr<RaceEvent> _currentRaceEvent;
  std::function<void()> _onRestartCallback;
};

}  // namespace zr
