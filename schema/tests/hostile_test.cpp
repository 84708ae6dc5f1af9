#include <gtest/gtest.h>

#include "schema/records.h"
#include "schema/tests/sample.h"
#include "schema/types/account.h"
#include "schema/types/all.h"
#include "schema/types/common.h"
#include "schema/types/economy.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "schema/types/progress.h"
#include "schema/types/rpc.h"

namespace zr::schema {
namespace {

std::string Repeat(std::string_view text, int times) {
  std::string repeated;
  for (int i = 0; i < times; ++i) repeated += text;
  return repeated;
}

template <class R>
std::string ErrorOf(std::string_view bytes, Protocol protocol = Protocol::Compact) {
  try {
    R record;
    Decode(bytes, record, protocol);
    return "";
  } catch (const std::exception& error) {
    return error.what();
  }
}

TEST(Hostile, DamageEndsInAnError) {
  using namespace std::literals;
  // A list that announces 2,147,483,647 records; a text and bytes of that length; the same in the binary protocol.
  EXPECT_NE(ErrorOf<Prefabs>("\x29\xfc\xff\xff\xff\xff\x07\0\0"s), "");
  EXPECT_NE(ErrorOf<TClientInfo>("\x18\xff\xff\xff\xff\x07zz"s), "");
  EXPECT_NE(ErrorOf<TAuthRequest>("\x28\xff\xff\xff\xff\x07zz"s), "");
  EXPECT_NE(ErrorOf<Prefabs>("\x0f\0\x02\x0c\x7f\xff\xff\xff\0\0"s, Protocol::Binary), "");
  EXPECT_NE(ErrorOf<TClientInfo>("\x0b\0\x01\x7f\xff\xff\xffzz"s, Protocol::Binary), "");
  // Unknown fields nest as deep as known ones may: the record and 63 structs, then one more.
  EXPECT_EQ(ErrorOf<TDummyStruct>(Repeat("\x1c", 63) + Repeat("\0"s, 64)), "");
  EXPECT_EQ(ErrorOf<TDummyStruct>(Repeat("\x1c", 64) + Repeat("\0"s, 65)), "Depth limit exceeded");
  // A required field that is missing, and one of another type.
  EXPECT_EQ(ErrorOf<PlayerLevel>("\x14\x02\x15\x04\0"s), "");
  EXPECT_NE(ErrorOf<PlayerLevel>("\x14\x02\0"s), "");
  EXPECT_NE(ErrorOf<PlayerLevel>("\x15\x02\x15\x04\0"s), "");
  // A megabyte of empty events, 1 byte each, which would take gigabytes.
  EXPECT_NE(ErrorOf<Prefabs>("\x09\x4a\xfc\x80\x80\x40"s + std::string(1 << 20, '\0') + "\0"s), "");
}

TEST(Hostile, ReadsWhatItKnowsAndPassesOverTheRest) {
  using namespace std::literals;
  // Field 1 with the wrong type, unknown field 7, field 2 twice.
  auto request = Decode<TAuthRequest>(
      "\x15\x02\x68\x01x\x08\x04\x01"
      "A\x08\x04\x01"
      "B\0"s);
  EXPECT_FALSE(request.clientInfo.IsSet());
  EXPECT_EQ(request.profileId, Bytes{'B'});
  // A repeated key keeps its place and takes the later value; a repeated element of a set is kept once.
  auto map = Decode<TFund>("\x1b\x03\x56\x02\x02\x04\x04\x02\x06\0"s);
  EXPECT_EQ(map.values, (Map<TCashType, int64_t>{{TCashType::Gear, 3}, {TCashType::Money, 2}}));
  // An enumeration's unknown number survives.
  auto network = Decode<TSocialNetwork>("\x15\xc8\x01\0"s);
  EXPECT_EQ(Encode(network), "\x15\xc8\x01\0"s);
}

// Records of every type, damaged at random. For the long run, in a build with sanitizers:
//   cmake -B build/sanitize -G Ninja -DSANITIZE=ON && cmake --build build/sanitize --target schema_tests
//   HOSTILE_INPUTS=10000000 ASAN_OPTIONS=max_allocation_size_mb=300 build/sanitize/schema_tests --gtest_filter=Hostile.*
TEST(Hostile, RandomDamage) {
  const char* wanted = getenv("HOSTILE_INPUTS");
  int inputs = wanted ? atoi(wanted) : 20000;
  std::mt19937 random(inputs);  // another number gives other inputs
  auto number = [&](size_t below) { return below ? random() % below : 0; };
  int refused = 0;
  for (int i = 0; i < inputs;) {
    const TypeInfo& type = AllRecords()[number(AllRecords().size())]();
    if (&type == &TypeOf<Prefabs>()) continue;  // too large to be made often; its parts are all here
    auto create = [&] { return std::unique_ptr<void, void (*)(void*)>(type.create(), type.destroy); };
    auto sample = create();
    Sample(random(), 2, 1).Fill(sample.get(), type);
    Protocol protocol = number(2) ? Protocol::Compact : Protocol::Binary;
    const std::string good = detail::Encode(sample.get(), type, protocol);
    for (int variant = 0; variant < 20; ++variant, ++i) {
      std::string bytes = good;
      for (size_t changes = number(4); changes > 0; --changes) {
        size_t at = number(bytes.size());
        switch (number(5)) {
          case 0: bytes.resize(at); break;
          case 1: bytes.insert(at, bytes.substr(number(bytes.size()), number(40))); break;
          case 2: bytes.erase(at, number(10)); break;
          case 3: bytes.insert(at, 1 + number(5), number(2) ? '\xff' : '\x7f'); break;
          default:
            if (!bytes.empty()) bytes[at] = static_cast<char>(random());
        }
      }
      auto record = create();
      try {
        detail::Decode(bytes, record.get(), type, protocol);
        // What was accepted is a record like any other.
        auto again = create();
        detail::Decode(detail::Encode(record.get(), type, protocol), again.get(), type, protocol);
        EXPECT_TRUE(detail::Equal(record.get(), again.get(), type)) << type.name;
      } catch (const std::exception&) {
        ++refused;
      }
    }
  }
  EXPECT_GT(refused, inputs / 10);
}

}  // namespace
}  // namespace zr::schema
