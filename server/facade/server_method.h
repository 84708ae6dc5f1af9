#pragma once

#include <algorithm>
#include <concepts>
#include <cstddef>
#include <functional>
#include <string_view>
#include <vector>

#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/enumerations/rpc.h"
#include "schema/records.h"
#include "server/facade/behind_wait_popup.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/server_half.h"

// The server's calls are a table, one line each, in server/calls/:
//
//   inline constexpr ServerMethod<TRpcMethod::level_up_car, UseServerHalf> LevelUpCar;
//
// The line names the call and what the game does with every reply before the caller gets it. The caller gives the
// request's fields; those that it doesn't name aren't sent:
//
//   server::LevelUpCar({.carId = car}).OnResult(this, [this](const schema::TCarLevelUpResponse& reply) {...});

namespace zr::server {

using schema::TEventType;
using schema::TRpcMethod;

// The player has asked for it and looks on until the answer comes. The wait popup shows that he was heard, and a second
// tap sends nothing: its call never ends. Not for what the game asks by itself, nor where the caller has a wait popup.
struct PlayerWaits {};

template <TRpcMethod method, class... Rules>
struct ServerMethod {
  using Request = typename schema::RecordsOf<method>::Request;
  using Response = typename schema::RecordsOf<method>::Response;

  template <class R = Request>
  ServerCall<Response> operator()(R request = {}) const {
    std::function<void()> endWait;
    if constexpr ((std::same_as<Rules, PlayerWaits> || ...)) {
      std::vector<R>& asked = WorldState<Asked<R>>().requests;
      if (std::ranges::count(asked, request) > 0) return {};
      asked.push_back(request);
      endWait = [request, hidePopup = ShowWaitPopupIfSlow()] {
        std::erase(WorldState<Asked<R>>().requests, request);
        hidePopup();
      };
    }
    (Prepare<Rules>(request), ...);
    ServerCall<Response> call = NetworkServiceManager::Send<method>(std::move(request));
    (Add<Rules>(call), ...);
    // The screen below the popup is painted anew when that goes, and shows what the reply has changed.
    if (endWait) call.OnResult(endWait).OnError(endWait);
    return call;
  }

 private:
  template <class R>
  struct Asked {
    std::vector<R> requests;  // for which the player waits
  };
  template <class Rule, class R>
  static void Prepare(R& request) {
    if constexpr (requires { Rule::Prepare(request); }) Rule::Prepare(request);
  }
  template <class Rule>
  static void Add(const ServerCall<Response>& call) {
    if constexpr (requires(Response & reply) { Rule::Handle(reply); })
      call.OnResult([](Response& reply) { Rule::Handle(reply); });
  }
};

// A text as a template's argument.
template <size_t size>
struct RuleText {
  consteval RuleText(const char (&literal)[size]) {
    for (size_t i = 0; i < size; i++) text[i] = literal[i];
  }
  char text[size];
};

// --- what happens to a reply ---

// Its server half becomes the player's: always, only when there is one, only when the reply's code is ok or its result is success.
struct UseServerHalf {
  static void Handle(auto& reply) { SetServerHalf(reply.serverProfile); }
};
struct UseServerHalfIfSet {
  static void Handle(auto& reply) {
    if (reply.serverProfile) SetServerHalf(reply.serverProfile);
  }
};
struct UseServerHalfIfOk {
  static void Handle(auto& reply) {
    using Code = std::remove_cvref_t<decltype(*reply.code)>;  // ok is not 0 in all of them
    if (reply.code == Code::ok) UseServerHalfIfSet::Handle(reply);
  }
};
struct UseServerHalfOnSuccess {
  static void Handle(auto& reply) {
    using Result = std::remove_cvref_t<decltype(*reply.result)>;
    if (reply.result == Result::success) UseServerHalfIfSet::Handle(reply);
  }
};

// Its part of a server half is made a whole one, for the caller to use.
struct CompletePartialHalf {
  static void Handle(auto& reply) {
    if (reply.partialServerProfile) reply.partialServerProfile = WithPartialHalf(*reply.partialServerProfile);
  }
};

// A code that isn't the good one is logged; the text has a place for it.
template <RuleText text, int good = 0>
struct LogCode {
  static void Handle(auto& reply) {
    if (int(*reply.code) != good) LogError(text.text, reply.code);
  }
};
// The same, and the call counts as failed.
template <RuleText text>
struct RefuseCode {
  static void Handle(auto& reply) {
    if (int(*reply.code) == 0) return;
    LogError(text.text, reply.code);
    throw ReplyRefused();
  }
};

template <auto handle>
struct Then {
  static void Handle(auto& reply) requires requires { handle(reply); }
  { handle(reply); }
};

// --- what goes into a request ---

inline constexpr std::string_view raceServerVersion = "1.240";  // of the protocol that races are run with

template <auto prepare>
struct Before {
  static void Prepare(auto& request) { prepare(request); }
};
struct WithServerVersion {
  static void Prepare(auto& request) { request.gameServerVersion = std::string(raceServerVersion); }
};

}  // namespace zr::server
