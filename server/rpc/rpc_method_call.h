#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/core/log.h"
#include "platform/core/promise.h"
#include "schema/records.h"
#include "server/rpc/rpc_errors.h"
#include "server/rpc/rpc_frames.h"

namespace zr {

// One server call from the moment it is queued until its reply or failure. Sent again under the same number after a
// lost connection.
class IRpcMethodCall {
 public:
  IRpcMethodCall(schema::TRpcMethod method, uint16_t sequence) : _method(method), _sequence(sequence) {}
  virtual ~IRpcMethodCall() = default;

  uint16_t Sequence() const { return _sequence; }
  schema::TRpcMethod Method() const { return _method; }
  bool Matches(uint16_t sequence, schema::TRpcMethod method) const {
    return sequence == _sequence && method == _method;
  }
  // Begins another attempt.
  void Retry() {
    _timer = 0;
    _retries++;
  }
  int Retries() const { return _retries; }  // attempts apart from the first
  // Lets the seconds pass and gives how long the reply has been awaited.
  float Time(float seconds) { return _timer += seconds; }

  virtual std::string Send(bool compressed) const = 0;  // the whole frame
  virtual void Receive(const ServerFrame& reply, ScratchBuffer& scratch) = 0;
  virtual void Abort(std::exception_ptr error) = 0;

 private:
  schema::TRpcMethod _method;
  uint16_t _sequence;
  int _retries = 0;
  float _timer = 0;
};

template <schema::RecordType Request, schema::RecordType Response>
class RpcMethodCall final : public IRpcMethodCall {
 public:
  RpcMethodCall(schema::TRpcMethod method, uint16_t sequence, Request request, Promise<Response> promise)
      : IRpcMethodCall(method, sequence), _request(std::move(request)), _promise(std::move(promise)) {}

  std::string Send(bool compressed) const override {
    return RequestFrame{Sequence(), Method(), schema::Encode(_request)}.Write(compressed);
  }

  void Receive(const ServerFrame& reply, ScratchBuffer& scratch) override {
    Response response;
    try {
      std::string_view body = reply.IsCompressed() ? scratch.Decompress(reply.body) : reply.body;
      if (!(reply.flags & ServerFrame::Success)) {
        _promise.Reject(ServerRefusal(schema::Decode<schema::TRpcException>(body)));
        return;
      }
      schema::Decode(body, response);
    } catch (const std::exception& error) {
      LogError("Failed to read {0} [{1}]:\n{2}\n", TypeOf<Response>().name, Method(), error.what());
      _promise.Reject(ClientException(ClientException::Code::ReceiveFailed, std::current_exception()));
      return;
    }
    _promise.Resolve(std::move(response));
  }

  void Abort(std::exception_ptr error) override { _promise.Reject(std::move(error)); }

 private:
  Request _request;
  Promise<Response> _promise;
};

}  // namespace zr
