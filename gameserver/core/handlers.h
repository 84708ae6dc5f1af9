#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "gameserver/core/player.h"
#include "schema/records.h"
#include "schema/types/calls.h"
#include "schema/types/rpc.h"

// Each call is answered by one function in the file of its feature, which lists it in a table:
//
//   TUnlockCarResponseCode UnlockCar(Player& player, const TUnlockCarRequest& request, TUnlockCarResponse& reply);
//   const bool carCalls[] = {Answer<TRpcMethod::unlock_car, UnlockCar>()};
//
// - The function leaves out the request or the reply if it has no use for it.
// - What it returns becomes the reply's result: `code`, `result`, `rez`, `ok` or `state`. Any result but `ok`,
//   `success` or true takes back all that the function has done. Throwing a Refusal does so too, and fails the call.
// - `serverProfile` and `partialServerProfile` are filled in afterwards, unless the function has set them.

namespace zr {

struct Handler {
  std::string (*answer)(Player& player, std::string_view request);  // gives the reply's body
  bool isForDevelopers;
};
const Handler* FindHandler(schema::TRpcMethod method);        // null for what the server doesn't answer
bool AddHandler(schema::TRpcMethod method, Handler handler);  // a second one stops the program

// Features that keep state in the server's memory are told of these, each time within a call. They are listed in the
// feature's table beside its answers.
struct Hooks {
  std::vector<void (*)(Player& player)> answered;  // after each answer to a player's call
  std::vector<void (*)(Call&call, const std::string&account)> login, disconnect;
  std::vector<void (*)(Call& call)> tick;  // about once a second, for time-outs
};
const Hooks& AllHooks();
bool OnAnswered(void (*hook)(Player&));
bool OnLogin(void (*hook)(Call&, const std::string& account));
bool OnDisconnect(void (*hook)(Call&, const std::string& account));  // the account may have been erased
bool OnTick(void (*hook)(Call&));

template <schema::RecordType Request>
Request DecodeRequest(std::string_view body) {
  try {
    return schema::Decode<Request>(body);
  } catch (const std::exception& error) {
    throw Refusal(error.what());
  }
}

namespace detail {

template <auto answer>
auto InvokeAnswer(Player& player, const auto& request, auto& reply) {
  if constexpr (requires { answer(player, request, reply); })
    return answer(player, request, reply);
  else if constexpr (requires { answer(player, request); })
    return answer(player, request);
  else if constexpr (requires { answer(player, reply); })
    return answer(player, reply);
  else
    return answer(player);
}

auto& OutcomeOf(auto& reply) {
  if constexpr (requires { reply.code; })
    return reply.code;
  else if constexpr (requires { reply.result; })
    return reply.result;
  else if constexpr (requires { reply.rez; })
    return reply.rez;
  else if constexpr (requires { reply.ok; })
    return reply.ok;
  else
    return reply.state;
}

template <class Result>
bool IsSuccess(Result result) {
  if constexpr (requires { Result::ok; })
    return result == Result::ok;
  else if constexpr (requires { Result::success; })
    return result == Result::success;
  else
    return result;
}

template <schema::TRpcMethod method, auto answer>
std::string Handle(Player& player, std::string_view body) {
  const auto request = DecodeRequest<typename schema::RecordsOf<method>::Request>(body);
  typename schema::RecordsOf<method>::Response reply;
  if constexpr (std::is_void_v<decltype(InvokeAnswer<answer>(player, request, reply))>) {
    InvokeAnswer<answer>(player, request, reply);
  } else {
    auto result = InvokeAnswer<answer>(player, request, reply);
    OutcomeOf(reply) = result;
    if (!IsSuccess(result)) player.call.Undo();
  }
  if constexpr (requires { reply.serverProfile; }) {
    if (!reply.serverProfile.IsSet()) reply.serverProfile = player.WholeServerProfile();
  } else if constexpr (requires { reply.partialServerProfile; }) {
    reply.partialServerProfile = player.ChangedServerFields();
  }
  return schema::Encode(reply);
}

}  // namespace detail

template <schema::TRpcMethod method, auto answer>
bool Answer() {
  return AddHandler(method, {detail::Handle<method, answer>, false});
}

// For cheats and test calls, which only a server started with --developer answers.
template <schema::TRpcMethod method, auto answer>
bool AnswerDevelopers() {
  return AddHandler(method, {detail::Handle<method, answer>, true});
}

}  // namespace zr
