/*
 * Packs and unpacks byte blocks as raw deflate streams with zlib, each in a single call over
 * buffers that are large enough from the start. A stream that doesn't reach its end in that call
 * counts as a failure and throws.
 */
#include "race/net/blocks/data_packer.h"

#include <zlib.h>

#include <stdexcept>

namespace zr {
namespace {

constexpr int rawWindow = -MAX_WBITS;  // negative: no header
// The library's defaults would have it clear and free 400 kB for each block, which costs more than the packing itself.
constexpr int packingWindowBits = 14, packingMemoryLevel = 6;
// A block of 10,000 bytes fits into the window of 16,384, so the smaller window still reaches back
// to the start of the block.
static_assert(DataPacker::maxUnpackedSize < 1 << packingWindowBits);

// The zeroed fields make zlib use its own allocator. It takes the input through a pointer that
// isn't const, but only reads it.
z_stream StreamOver(std::span<const uint8_t> from, std::span<uint8_t> to) {
  z_stream stream{};
  stream.next_in = const_cast<Bytef*>(from.data());
  stream.avail_in = static_cast<uInt>(from.size());
  stream.next_out = to.data();
  stream.avail_out = static_cast<uInt>(to.size());
  return stream;
}

}  // namespace

std::vector<uint8_t> DataPacker::Pack(std::span<const uint8_t> data) {
  std::vector<uint8_t> packed(compressBound(static_cast<uLong>(data.size())));
  z_stream stream = StreamOver(data, packed);
  deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, -packingWindowBits, packingMemoryLevel,
               Z_DEFAULT_STRATEGY);
  const int result = deflate(&stream, Z_FINISH);
  // The stream is released before the result is checked, so the throw leaks nothing.
  deflateEnd(&stream);
  if (result != Z_STREAM_END) throw std::runtime_error("deflate failed");
  packed.resize(stream.total_out);
  return packed;
}

std::vector<uint8_t> DataPacker::Unpack(std::span<const uint8_t> data) {
  std::vector<uint8_t> unpacked(maxUnpackedSize);
  z_stream stream = StreamOver(data, unpacked);
  // The largest window also reads streams packed with a smaller one, here 15 bits against 14.
  inflateInit2(&stream, rawWindow);
  const int result = inflate(&stream, Z_FINISH);
  inflateEnd(&stream);
  // Cut data and data that would outgrow the buffer both end here, as neither reaches the end of
  // the stream.
  if (result != Z_STREAM_END) throw std::runtime_error("damaged deflate data");
  unpacked.resize(stream.total_out);
  return unpacked;
}

}  // namespace zr
