#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "meta/modes/mode_race.h"
#include "meta/modes/race_report.h"
#include "meta/modes/start_request.h"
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
  bool IsAwaitingResult() const { return _onEndRaceResult != nullptr; }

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

  // `method` starts the race `id`.
  template <class Method>
  void AwaitStart(const Method& method, const std::string& id) {
    const auto send = [this, method, id] {
      return method({.eventId = id, .carId = SelectedCarBaseId()})
          .OnError(this, [this](const std::exception& error) {
            if (StartRequest::Current().IsAwaited())
              LogError("{0} Can't start race: server returned {1}", _names.tag, FailureReason(error));
          });
    };
    StartRequest::Current().Ask(this, id, send, [this](const auto& reply) {
      if (reply.state == schema::TGameEventStartRaceState::ok) {
        UsePartialHalf(reply);
        StartRaceInternal();
      } else if (reply.state == schema::TGameEventStartRaceState::no_tickets) {
        Upward<FuelPopupOpener>::Get().Open(true);
      } else {
        LogError("====> Can't start {0} challenge race: {1}", _names.lower, *reply.state);
        TellIfRaceHasEnded(reply.state);
      }
    });
  }

  template <class Method>
  void AwaitRestart(const Method& method, const std::string& id, std::function<void()> onRestart) {
    StartRequest::Current().AskAgain(
        this, id, Format("{0} Can't restart race", _names.tag),
        [method, id] { return method({.eventId = id, .carId = SelectedCarBaseId()}); }, std::move(onRestart));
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
};

}  // namespace zr
