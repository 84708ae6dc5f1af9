#include "meta/shop/pending_purchase.h"

#include "platform/canvas/quick_taps.h"
#include "platform/core/world_state.h"

namespace zr {
namespace {

struct BoughtNow {
  std::string id;  // empty: nothing
};

void SetBoughtNow(const std::string& id) {
  WorldState<BoughtNow>().id = id;
  PendingPurchase::onChanged.SafetyInvoke();
}

}  // namespace

bool PendingPurchase::Exists() { return !WorldState<BoughtNow>().id.empty(); }

bool PendingPurchase::IsOf(const std::string& id) { return !id.empty() && WorldState<BoughtNow>().id == id; }

std::function<void()> PendingPurchase::Begin(const std::string& id) {
  QuickTaps::End();  // they would pay again once the answer is there
  SetBoughtNow(id);
  return [id] {
    if (IsOf(id)) SetBoughtNow("");
  };
}

}  // namespace zr
