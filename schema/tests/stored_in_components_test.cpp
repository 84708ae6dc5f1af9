/*
 * Checks that copying a component also copies the records in it. RecordHolder describes three
 * fields, a record held by value, a shared one and a map, and the copy must match the holder in
 * all of them.
 */
#include <gtest/gtest.h>

#include "platform/scene/world.h"
#include "schema/records.h"
#include "schema/types/account.h"

namespace zr::schema {
namespace {

struct RecordHolder : Component {
  TAuthRequest request;
  std::shared_ptr<TAuthRequest> shared;
  Map<std::string, std::vector<int>> byName;
  static void Describe(FieldTable& table) {
    table.Field("request", &RecordHolder::request).Field("shared", &RecordHolder::shared);
    table.Field("byName", &RecordHolder::byName);
  }
};

TEST(Records, AreCopiedDeeplyWithTheirComponent) {
  World world;
  auto& holder = SceneObject::Create("holder").Add<RecordHolder>();
  holder.request.profileId = Bytes{7};
  holder.shared = std::make_shared<TAuthRequest>(holder.request);
  holder.byName["a"] = {1, 2};
  Ref<RecordHolder> copy = Copy(Ref(holder));
  EXPECT_EQ(Encode(copy->request), Encode(holder.request));
  EXPECT_EQ(Encode(*copy->shared), Encode(*holder.shared));
  // Equal contents but another pointer: the copy has a record of its own.
  EXPECT_NE(copy->shared, holder.shared);
  EXPECT_EQ(copy->byName, holder.byName);
}

}  // namespace
}  // namespace zr::schema
