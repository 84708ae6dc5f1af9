#pragma once

#include "schema/enumerations/common.h"
#include "server/facade/server_method.h"

// What the shop sells for the game's own currencies. The server decides about prices. A car model in a request is the one
// that gets parts which fit every car.

namespace zr::server {

ServerCall<schema::TBuyFundsResponse> BuyFunds(const std::string& shopItemId, schema::TCashType payWith,
                                               int count = 1);  // a refusal counts as a failed call
inline constexpr ServerMethod<TRpcMethod::buy_funds, PlayerWaits, UseServerHalfIfOk> BuyUVPItem;
inline constexpr ServerMethod<TRpcMethod::buy_crates_reward, PlayerWaits, UseServerHalfIfSet> BuyCrateReward;
inline constexpr ServerMethod<TRpcMethod::collect_zod_points> CollectZOD;

struct WithGameVersion {
  static void Prepare(auto& request) { request.version = NetworkServiceManager::GetClientInfo().version; }
};
inline constexpr ServerMethod<TRpcMethod::update_daily_items, WithGameVersion, UseServerHalf>
    UpdateDailyItems;
inline constexpr ServerMethod<TRpcMethod::buy_daily_item, UseServerHalfIfOk> BuyDailyItem;
inline constexpr ServerMethod<TRpcMethod::claim_daily_hc_offer_reward, PlayerWaits,
                              LogCode<"ClaimDailyVaziruruOfferReward, return response code: {0}">,
                              UseServerHalf>
    ClaimDailyVaziruruOfferReward;

inline constexpr ServerMethod<TRpcMethod::update_shop_skins> UpdateShopSkins;
void UseShopSkins(const schema::TAdUpdateShopSkinsResponse& reply);
inline constexpr ServerMethod<TRpcMethod::ad_update_shop_skins, Then<UseShopSkins>> UpdateShopSkinsAd;
inline constexpr ServerMethod<TRpcMethod::buy_shop_skin, PlayerWaits, UseServerHalfIfOk> BuyShopSkin;

inline constexpr ServerMethod<TRpcMethod::get_discounts> GetDiscounts;
inline constexpr ServerMethod<TRpcMethod::available_offers, UseServerHalf> GetAvailableOffers;
inline constexpr ServerMethod<TRpcMethod::use_promo_code> UsePromoCode;
ServerCall<schema::TProfileResponse> AddOneTimeReward(const std::string& rewardId);

// Every call has a token of its own, by which the server refuses a repeated one. 2 is this reply's ok.
void AddToken(schema::TRestoreTicketsRequest& request);
inline constexpr ServerMethod<TRpcMethod::restore_tickets, Before<AddToken>,
                              LogCode<"RestoreTickets, return response code: {0}", 2>, UseServerHalfIfSet>
    RestoreTickets;

}  // namespace zr::server
