#include <gtest/gtest.h>
#include <thrift/protocol/TBinaryProtocol.h>
#include <thrift/protocol/TCompactProtocol.h>
#include <thrift/transport/TBufferTransports.h>

#include "peer/events_types.h"
#include "peer/global_events_types.h"
#include "peer/lootboxes_types.h"
#include "peer/mail_types.h"
#include "peer/packets_types.h"
#include "peer/progress_types.h"
#include "peer/seasons_types.h"
#include "schema/records.h"
#include "schema/tests/sample.h"
#include "schema/types/events.h"
#include "schema/types/global_events.h"
#include "schema/types/lootboxes.h"
#include "schema/types/mail.h"
#include "schema/types/packets.h"
#include "schema/types/progress.h"
#include "schema/types/seasons.h"

namespace zr::schema {
namespace {

using apache::thrift::transport::TMemoryBuffer;

// What the stock compiler's record writes after it has read the bytes.
template <class Peer, class P>
std::string ThroughPeer(const std::string& bytes) {
  auto in = std::make_shared<TMemoryBuffer>(reinterpret_cast<uint8_t*>(const_cast<char*>(bytes.data())),
                                            static_cast<uint32_t>(bytes.size()));
  auto out = std::make_shared<TMemoryBuffer>();
  Peer record;
  P reader(in), writer(out);
  EXPECT_EQ(record.read(&reader), bytes.size());
  record.write(&writer);
  return out->getBufferAsString();
}

template <class R, class Peer>
void ExpectSameBytes() {
  // One entry a container: the stock records sort their sets and maps.
  R record;
  Sample(7, 1, 1).Fill(record);
  std::string compact = Encode(record), binary = Encode(record, Protocol::Binary);
  EXPECT_EQ((ThroughPeer<Peer, apache::thrift::protocol::TCompactProtocol>(compact)), compact);
  EXPECT_EQ((ThroughPeer<Peer, apache::thrift::protocol::TBinaryProtocol>(binary)), binary);
  // A new record carries the same defaults.
  std::string defaults = Encode(R());
  EXPECT_EQ((ThroughPeer<Peer, apache::thrift::protocol::TCompactProtocol>(defaults)), defaults);
}

TEST(Peer, ReadsAndWritesTheSameBytes) {
  ExpectSameBytes<TGameEventPrefab, peer::TGameEventPrefab>();  // defaults, enumerations, doubles
  ExpectSameBytes<Mail, peer::Mail>();                          // bytes, nested records, maps
  ExpectSameBytes<TSeasonProgress, peer::TSeasonProgress>();    // maps of records with sets
  ExpectSameBytes<TPlayerEventState, peer::TPlayerEventState>();
  ExpectSameBytes<TVehicleBoxConfig, peer::TVehicleBoxConfig>();
  ExpectSameBytes<UPacketTeams, peer::UPacketTeams>();              // i8 keys, lists in a map
  ExpectSameBytes<UPacketUpdateStats, peer::UPacketUpdateStats>();  // a map in a map
}

TEST(Peer, AgreesOnRequiredFields) {
  std::string bytes = Encode(PlayerLevel{.number = 3, .experience = 100});
  EXPECT_EQ((ThroughPeer<peer::PlayerLevel, apache::thrift::protocol::TCompactProtocol>(bytes)), bytes);
}

}  // namespace
}  // namespace zr::schema
