#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "platform/network/web_socket.h"
#include "schema/enumerations/rpc.h"
#include "schema/records.h"

namespace zr {

// A bare connection to the game server that sends frames exactly as told and waits for their replies. It stands for
// any client, also one that cheats.
class Wire {
 public:
  explicit Wire(uint16_t port);  // waits until the connection is open

  struct Reply {
    bool failed = false;  // then the body is a TRpcException
    std::string body;
  };
  void Send(schema::TRpcMethod method, const std::string& body);
  Reply Receive();  // the next reply; throws when none comes
  Reply Exchange(schema::TRpcMethod method, const std::string& body) {
    Send(method, body);
    return Receive();
  }
  bool WaitUntilClosed();

  // Removes and returns the pushes of the type that arrived before the last reply.
  template <class Record>
  std::vector<Record> TakePushes(schema::TEventType type) {
    std::vector<Record> taken;
    std::erase_if(_pushes, [&](const auto& push) {
      if (push.first == type) taken.push_back(schema::Decode<Record>(push.second));
      return push.first == type;
    });
    return taken;
  }

  uint16_t nextSequence = 1;

 private:
  void Notice(const std::function<void()>& change);
  bool Wait(std::unique_lock<std::mutex>& lock, const std::function<bool()>& condition);

  std::mutex _mutex;
  std::condition_variable _changed;
  std::deque<std::string> _frames;
  bool _isOpen = false, _isClosed = false;
  std::vector<std::pair<schema::TEventType, std::string>> _pushes;
  WebSocket _socket;  // last, because its events use the rest
};

}  // namespace zr
