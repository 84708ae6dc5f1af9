/*
 * Builds the requests for opening and buying lootboxes and tells the rest of the game about boxes
 * received. Successful pick-ups and purchases raise onPickUpLootbox, while StartOpenLootbox and
 * BuyOpenLootbox raise nothing here. Purchases of one box and of ten come back in different reply
 * types and are brought into one form before the callbacks run.
 */
#include "server/calls/lootbox_calls.h"

#include "schema/types/common.h"
#include "schema/types/economy.h"
#include "schema/types/lootboxes_calls.h"
#include "schema/types/sync.h"
#include "server/upward/pick_up_analytics.h"

namespace zr::server {

ServerCall<schema::TProfileResponse> StartOpenLootbox(int slot) {
  return ServerMethod<TRpcMethod::start_open_lootbox, UseServerHalfIfSet>()({.boxType = "", .boxIdx = slot});
}

namespace {

// Only code 0 counts as a pick-up; other codes raise no event.
void TellPickUp(const schema::TPickUpLootboxResponse& reply) {
  if (int(*reply.code) == 0) NetworkServiceManager::onPickUpLootbox.SafetyInvoke();
}

}  // namespace

ServerCall<schema::TPickUpLootboxResponse> PickUpLootbox(int slot, bool instant, bool withAds,
                                                         int alternative) {
  return NetworkServiceManager::Send<TRpcMethod::pick_up_lootbox>(
             {.boxIdx = slot,
              .attemptIndex = alternative,
              .instant = instant,
              .withAds = withAds,
              .methodVersion = schema::TPickUpLootboxMethodVersion::ver2})
      .OnResult([](const schema::TPickUpLootboxResponse& reply) {
        // The event is raised before the server half is used, so its listeners run before this
        // reply's server half is applied.
        TellPickUp(reply);
        UseServerHalfIfSet::Handle(reply);
      })
      .Afterwards([slot](const schema::TPickUpLootboxResponse& reply) {
        // A refused pick-up must not be counted in the analytics.
        if (int(*reply.code) != 0) return;
        Upward<PickUpAnalytics>::Get().PickUpLootbox(*reply.paid, slot);
      });
}

// The slot is fixed at 0 and the opening is always instant; the caller chooses only the
// alternative.
ServerCall<schema::TPickUpLootboxResponse> PickUpAuxiliaryLootbox(int alternative) {
  return ServerMethod<TRpcMethod::open_auxiliary_lootbox, Then<TellPickUp>, UseServerHalfIfSet>()(
      {.boxIdx = 0, .attemptIndex = alternative, .instant = true});
}

ServerCall<schema::TPickUpLootboxResponse> BuyOpenLootbox(int slot, bool payWithZodPoints) {
  schema::TPickUpLootboxRequest request{.boxIdx = slot};
  // payWith is set only for ZOD points; otherwise the field keeps its default.
  if (payWithZodPoints) request.payWith = schema::TCashType::ZODPoint;
  return ServerMethod<TRpcMethod::buy_open_lootbox, UseServerHalfIfSet>()(request);
}

void BuyLootbox(const std::string& shopItemId, int count, const Living* owner,
                std::function<void(const LootboxItems&, const LootboxItems&)> onSuccess,
                std::function<void()> onFail) {
  // Captures by copy, since the reply comes after BuyLootbox has returned. Both callbacks must
  // hold a function: calling an empty std::function throws.
  auto settle = [=](const auto& reply, const LootboxItems& drop, const LootboxItems& expectedDrop) {
    if (reply.code != schema::TBuyLootboxResponseCode::ok) {
      LogError("Cannot buy lootbox by id: {0} code: {1}", shopItemId, *reply.code);
      return onFail();
    }
    // One event for each box, so a purchase of ten with ten entries in the list raises ten, all
    // before onSuccess.
    for (size_t box = 0; box < drop.size(); box++) NetworkServiceManager::onPickUpLootbox.SafetyInvoke();
    onSuccess(drop, expectedDrop);
  };
  // Each count has its own server method. Any other count, such as 0 or 5, sends nothing and calls
  // onFail before this function returns.
  if (count == 1)
    ServerMethod<TRpcMethod::buy_lootbox, UseServerHalfIfOk>()({.shopItemId = shopItemId})
        .OnResult(owner,
                  [settle](const schema::TBuyLootboxResponse& reply) {
                    // The single drop is wrapped in a list of one, so that settle treats both
                    // purchases alike.
                    settle(reply, {reply.drop}, {reply.expectedDrop});
                  })
        .OnError(owner, onFail);
  else if (count == 10)
    ServerMethod<TRpcMethod::buy_lootbox_10, UseServerHalfIfOk>()({.shopItemId = shopItemId})
        .OnResult(owner,
                  [settle](const schema::TBuyLootbox10Response& reply) {
                    settle(reply, reply.dropList, reply.expectedDropList);
                  })
        .OnError(owner, onFail);
  else
    onFail();
}

}  // namespace zr::server
