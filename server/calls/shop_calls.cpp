/*
 * Sends shop requests to the server and carries the replies into the profile's server half and the
 * skin shop's section. Replies are checked before they are used, so a refused purchase or skin
 * update changes neither.
 */
#include "server/calls/shop_calls.h"

#include "foundation/text/text.h"
#include "schema/enumerations/economy.h"
#include "schema/types/ads_calls.h"
#include "schema/types/economy_calls.h"
#include "schema/types/progress_calls.h"
#include "schema/types/sync.h"
#include "server/profile/profile.h"
#include "server/upward/skin_shop_updates.h"

namespace zr::server {

ServerCall<schema::TBuyFundsResponse> BuyFunds(const std::string& shopItemId, schema::TCashType payWith,
                                               int count) {
  return NetworkServiceManager::Send<TRpcMethod::buy_funds>(
             {.shopItemId = shopItemId, .payWith = payWith, .count = count})
      .OnResult([shopItemId](const schema::TBuyFundsResponse& reply) {
        if (reply.code != schema::TBuyResult::ok) {
          LogError("Cannot buy item by id: {0} code: {1}", shopItemId, *reply.code);
          throw ReplyRefused();
        }
        SetServerHalf(reply.serverProfile);
      });
}

void UseShopSkins(const schema::TAdUpdateShopSkinsResponse& reply) {
  if (!reply.ok) return LogError("UpdateShopSkinsAd, return response code: NOT Ok");
  // A reply without rewards leaves the earlier ones in place.
  if (reply.adsRewards) Profile::Server().adsRewards = reply.adsRewards;
  Upward<SkinShopUpdates>::Get().UpdateSection(reply.skinShopSection);
}

ServerCall<schema::TProfileResponse> AddOneTimeReward(const std::string& rewardId) {
  return ServerMethod<TRpcMethod::add_one_time_reward, UseServerHalfIfSet>()({.rewardId = rewardId});
}

void AddToken(schema::TRestoreTicketsRequest& request) { request.token = NewGuid(); }

}  // namespace zr::server
