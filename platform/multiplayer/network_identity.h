#pragma once

#include <cstdint>

#include "platform/multiplayer/message_buffer.h"
#include "platform/scene/object.h"

namespace zr {

class NetworkManager;

// Marks an object that the server has spawned on its clients. When the server destroys it, their copies go too.
class NetworkIdentity : public Component {
 public:
  uint32_t NetId() const { return _netId; }  // 0 until it is spawned

 private:
  friend class NetworkManager;

  uint32_t _netId = 0;
};

// The component of a networked object whose state travels from the server to the clients: whole when the object is
// spawned for a client, and afterwards once in each send interval for as long as it is marked as changed.
class NetworkBehaviour : public Component {
 public:
  virtual int GetNetworkChannel() const { return 0; }
  virtual float GetNetworkSendInterval() const { return 0.1f; }  // seconds
  // False when there is nothing to send; the mark then stays. A client gets no call for an empty state.
  virtual bool OnSerialize(MessageWriter& writer, bool initialState) = 0;
  virtual void OnDeserialize(MessageReader& reader, bool initialState) = 0;  // may throw for a damaged one

  void MarkChanged() { _isChanged = true; }

 private:
  friend class NetworkManager;

  bool _isChanged = false;
  double _nextSendTime = 0;  // game time
};

}  // namespace zr
