#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/scene/routine.h"
#include "server/facade/server_call.h"

namespace zr {

// Lets a routine wait for a server call. It is safe to stop the routine meanwhile.
//
//   const auto mail = OutcomeOf(server::GetUnreadMail({.type = type}));
//   co_await For(mail);
//   if (mail->reply) ...
template <class Response>
struct CallOutcome : WaitObject {
  std::optional<Response> reply;  // null when the call has failed
  std::string error;
  bool isOver = false;

  bool KeepWaiting() override { return !isOver; }
};

template <class Response>
std::shared_ptr<CallOutcome<Response>> OutcomeOf(const ServerCall<Response>& call) {
  auto outcome = std::make_shared<CallOutcome<Response>>();
  call.OnResult([outcome](const Response& reply) { outcome->reply = reply; })
      .OnError([outcome](const std::exception& error) { outcome->error = error.what(); })
      .OnComplete([outcome] { outcome->isOver = true; });
  return outcome;
}

}  // namespace zr
