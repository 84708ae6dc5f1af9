/*
 * Turns requests and server messages into byte frames and back. Append and Take handle the header
 * fields in order, and a compressed body follows as its raw length and one LZ4 block.
 * RequestFrame::Read unpacks into its own string, while ServerFrame::Read leaves the body packed
 * until RpcMethodCall::Receive hands it to the ScratchBuffer. Malformed input ends in a
 * FrameError.
 */
#include "server/rpc/rpc_frames.h"

#include <lz4.h>

#include <bit>
#include <cstring>

#include "platform/core/log.h"

namespace zr {
namespace {

// Append and Take copy numbers as they lie in memory, so the host's byte order becomes the
// frame's.
static_assert(std::endian::native == std::endian::little);

template <class T>
void Append(std::string& frame, T number) {
  frame.append(reinterpret_cast<const char*>(&number), sizeof number);
}

template <class T>
T Take(std::string_view& frame) {
  // Checked before the copy, which would otherwise read past the end. Each call also shortens the
  // caller's view, so the order of calls is the order of fields.
  if (frame.size() < sizeof(T)) throw FrameError("The frame is cut short");
  T number;
  std::memcpy(&number, frame.data(), sizeof number);
  frame.remove_prefix(sizeof number);
  return number;
}

// The raw length, then one block that fills the rest.
void AppendCompressed(std::string& frame, std::string_view body) {
  Append(frame, static_cast<uint32_t>(body.size()));
  size_t start = frame.size();
  // Room for LZ4's worst case, so incompressible data fits too; the second resize cuts the unused
  // tail.
  frame.resize(start + size_t(LZ4_compressBound(int(body.size()))));
  int written =
      LZ4_compress_default(body.data(), frame.data() + start, int(body.size()), int(frame.size() - start));
  frame.resize(start + size_t(written));
}

// Writes at most length bytes and returns the real count, which may be smaller; callers must use
// that count.
size_t Unpack(std::string_view block, char* to, size_t length) {
  int written = LZ4_decompress_safe(block.data(), to, int(block.size()), int(length));
  if (written < 0) throw FrameError("The compressed body is damaged");
  return size_t(written);
}

}  // namespace

std::string RequestFrame::Write(bool compressed) const {
  std::string frame;
  // Five header bytes: one for the version, two for the sequence, two for the method.
  frame.reserve(5 + body.size());
  Append<uint8_t>(frame, compressed ? 3 : 2);
  Append(frame, sequence);
  Append(frame, static_cast<uint16_t>(method));
  if (compressed)
    AppendCompressed(frame, body);
  else
    frame += body;
  return frame;
}

RequestFrame RequestFrame::Read(std::string_view frame, size_t longestBody) {
  RequestFrame request;
  auto version = Take<uint8_t>(frame);
  request.sequence = Take<uint16_t>(frame);
  request.method = static_cast<schema::TRpcMethod>(Take<uint16_t>(frame));
  if (version == 3) {
    auto length = Take<uint32_t>(frame);
    // Must precede the resize, since the length is only what the frame claims.
    if (length > longestBody) throw FrameError("The body is too long");
    request.body.resize(length);
    request.body.resize(Unpack(frame, request.body.data(), length));
  } else if (version == 2) {
    if (frame.size() > longestBody) throw FrameError("The body is too long");
    request.body = frame;
  } else {
    throw FrameError("Unknown version of the request frame");
  }
  return request;
}

std::string ServerFrame::Write() const {
  std::string frame;
  frame.reserve(5 + body.size());
  Append(frame, flags);
  // A push answers no call, so its header takes three bytes instead of five.
  if (!IsPush()) Append(frame, sequence);
  Append(frame, code);
  if (IsCompressed())
    AppendCompressed(frame, body);
  else
    frame += body;
  return frame;
}

ServerFrame ServerFrame::Read(std::string_view frame) {
  ServerFrame read;
  read.flags = Take<uint8_t>(frame);
  if (!(read.flags & RpcAnyResponse)) throw FrameError("Unknown frame");
  if (!read.IsPush()) read.sequence = Take<uint16_t>(frame);
  read.code = Take<uint16_t>(frame);
  read.body = frame;
  return read;
}

std::string_view ScratchBuffer::Decompress(std::string_view body) {
  auto length = Take<uint32_t>(body);
  MakeRoomFor(length);
  return {_buffer.get(), Unpack(body, _buffer.get(), length)};
}

void ScratchBuffer::MakeRoomFor(size_t needed) {
  if (needed < _size) return;
  if (needed > maxBufferSize) {
    LogError("Cannot allocate buffer: max possible size exceeded ({0})!", needed);
    throw FrameError("The reply is too long");
  }
  // From 2,097,152 bytes, a need of 4,000,000 grows to 3,145,728 and then 4,718,592. The step
  // after 15,925,248 would overshoot and is cut to maxBufferSize.
  size_t size = _size;
  while (size <= needed && size < maxBufferSize) size = size_t(float(size) * reallocSizeCoefficient);
  size = std::min(size, maxBufferSize);
  // The old contents are dropped, not copied, so views from earlier calls dangle.
  _buffer = std::make_unique_for_overwrite<char[]>(size);
  _size = size;
  LogInfo("Data too big to fit in current buffer. Reallocating. New buffer size = {0}", _size);
}

}  // namespace zr
