#include "server/calls/developer_calls.h"

#include "foundation/reward_strings.h"
#include "schema/types/cheats.h"
#include "schema/types/sync.h"

namespace zr::server {

ServerCall<schema::TProfileResponse> CheatAdd(const std::string& item, bool hasDoubleBonus) {
  static constexpr ServerMethod<TRpcMethod::cheat_add, UseServerHalf> add;
  return add({.itemId = item, .doublingOnFirstBuy = hasDoubleBonus});
}

ServerCall<schema::TProfileResponse> CheatAdd(const std::string& id, int count) {
  return CheatAdd(ComposeIdCountString(id, count));
}

}  // namespace zr::server
