#pragma once

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include "schema/enumerations/rpc.h"

// The frames of the game server's WebSocket. Every message is one frame, every body one record in the compact protocol.
// Numbers are little-endian.

namespace zr {

class FrameError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// From the game: version (2 plain, 3 compressed), sequence, method, body.
struct RequestFrame {
  uint16_t sequence = 0;  // comes back with the reply
  schema::TRpcMethod method = {};
  std::string body;

  std::string Write(bool compressed) const;
  static RequestFrame Read(std::string_view frame, size_t longestBody);  // throws FrameError
};

// From the server: flags, then sequence and method of the call answered, or the type of a push, and the body.
struct ServerFrame {
  enum Flag : uint8_t {
    Compressed = 0x01,
    Success = 0x04,
    Failure = 0x08,
    Push = 0x10,
    RpcAnyResponse = 0x1C
  };

  uint8_t flags = 0;
  uint16_t sequence = 0;  // of replies
  uint16_t code = 0;      // TRpcMethod of a reply, TEventType of a push
  std::string_view body;  // points into the frame

  bool IsPush() const { return flags & Push; }
  bool IsCompressed() const { return (flags & Compressed) && !IsPush(); }
  schema::TRpcMethod Method() const { return static_cast<schema::TRpcMethod>(code); }
  schema::TEventType Event() const { return static_cast<schema::TEventType>(code); }

  std::string Write() const;                        // the body is compressed when the flag says so
  static ServerFrame Read(std::string_view frame);  // throws FrameError
};

// Where compressed replies are unpacked. It grows when a reply doesn't fit and never shrinks.
class ScratchBuffer {
 public:
  static constexpr size_t DefaultBufferSize = 2'097'152;  // bytes
  static constexpr size_t maxBufferSize = 20'971'520;
  static constexpr float reallocSizeCoefficient = 1.5f;

  // The unpacked bytes, valid until the next call. Throws FrameError for damaged and for oversized bodies.
  std::string_view Decompress(std::string_view body);
  size_t Size() const { return _size; }

 private:
  void MakeRoomFor(size_t needed);

  size_t _size = DefaultBufferSize;
  std::unique_ptr<char[]> _buffer = std::make_unique_for_overwrite<char[]>(DefaultBufferSize);
};

}  // namespace zr
