#include "race/net/packets/u_packet_input_pull.h"

#include "race/net/packets/packet_fields.h"

namespace zr {

void UPacketInputPull::Serialize(MessageWriter& writer) const { writer.WriteBytesAndSize(buffer); }

void UPacketInputPull::Deserialize(MessageReader& reader) { ReadBlock(reader, buffer); }

}  // namespace zr
