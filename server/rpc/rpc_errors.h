#pragma once

#include <exception>
#include <stdexcept>
#include <string>
#include <utility>

#include "platform/core/enumeration.h"
#include "schema/records.h"
#include "schema/types/rpc.h"

namespace zr {

// A server call that failed on this side of the connection.
class ClientException : public std::runtime_error {
 public:
  enum class Code {
    ConnectionFailed,
    ConnectionTimeout,
    AuthenticationFailed,
    AuthenticationTimeout,
    Timeout,
    TooManyRetries,
    ReceiveFailed,
    Close,
  };

  explicit ClientException(Code code, std::exception_ptr cause = {})
      : std::runtime_error(ToText(code)), cause(std::move(cause)), _code(code) {}
  ClientException(Code code, const std::string& reason)  // for the log; may be empty
      : std::runtime_error(ToText(code) + (reason.empty() ? "" : ": " + reason)), _code(code) {}

  Code ErrorCode() const { return _code; }
  std::exception_ptr cause;

 private:
  Code _code;
};

// A server call that the server refused.
class ServerRefusal : public std::runtime_error {
 public:
  explicit ServerRefusal(schema::TRpcException refusal)
      : std::runtime_error(schema::ToText(refusal)), refusal(std::move(refusal)) {}

  schema::TRpcException refusal;
};

}  // namespace zr
