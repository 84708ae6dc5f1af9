/*
 * Turns the socket's events into blocking calls for a test. The events change the shared state
 * under the mutex through Notice, which wakes whoever sleeps in Wait. Receive takes frames in the
 * order of arrival and sets pushes aside until it meets a reply, so TakePushes finds only what
 * some Receive has already read.
 */
#include "gameserver/tests/wire.h"

#include "platform/core/format.h"
#include "server/rpc/rpc_frames.h"

namespace zr {

Wire::Wire(uint16_t port)
    : _socket(Format("ws://127.0.0.1:{0}/api", port),
              {.onOpen = [this] { Notice([&] { _isOpen = true; }); },
               .onMessage = [this](std::string frame,
                                   bool) { Notice([&] { _frames.push_back(std::move(frame)); }); },
               .onClose = [this](int, bool) { Notice([&] { _isClosed = true; }); }}) {
  _socket.Connect();
  std::unique_lock lock(_mutex);
  Wait(lock, [this] { return _isOpen; });
}

void Wire::Notice(const std::function<void()>& change) {
  std::lock_guard lock(_mutex);
  change();
  _changed.notify_all();
}

bool Wire::Wait(std::unique_lock<std::mutex>& lock, const std::function<bool()>& condition) {
  // A closed connection ends the wait early too. The condition is then asked once more, so frames
  // that came before the closing are still delivered, and false means closed or 60 seconds gone.
  _changed.wait_for(lock, std::chrono::seconds(60), [&] { return _isClosed || condition(); });
  return condition();
}

void Wire::Send(schema::TRpcMethod method, const std::string& body) {
  _socket.Send(RequestFrame{nextSequence++, method, body}.Write(false));
}

Wire::Reply Wire::Receive() {
  thread_local ScratchBuffer buffer;
  for (std::unique_lock lock(_mutex);;) {
    if (!Wait(lock, [this] { return !_frames.empty(); }))
      throw std::runtime_error("The server doesn't answer");
    std::string bytes = std::move(_frames.front());
    _frames.pop_front();
    ServerFrame frame = ServerFrame::Read(bytes);
    std::string body(frame.IsCompressed() ? buffer.Decompress(frame.body) : frame.body);
    if (!frame.IsPush()) return {(frame.flags & ServerFrame::Failure) != 0, std::move(body)};
    _pushes.emplace_back(frame.Event(), std::move(body));
  }
}

bool Wire::WaitUntilClosed() {
  std::unique_lock lock(_mutex);
  return Wait(lock, [this] { return _isClosed; });
}

}  // namespace zr
