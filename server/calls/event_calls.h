/*
 * Ties the requests of global events and of the seasonal event to callable constants. The template
 * arguments after the method show how much is done for the caller: PlayerWaits, a log line, and a
 * step for the reply's server half. Where no such step is named, the reply's content is left to
 * the caller, so look at the list before you rely on a call to update the profile.
 */
#pragma once

#include "server/facade/server_method.h"

// Events for a limited time: bingo, roulette, investments, their shops and currencies.

namespace zr::server {

// --- global events; each request names its event ---
inline constexpr ServerMethod<TRpcMethod::ge_update_bingo_rewards, UseServerHalf> GEUpdateBingoRewards;
inline constexpr ServerMethod<TRpcMethod::ge_bingo_reward, PlayerWaits, UseServerHalf> GEBingoCollectReward;
inline constexpr ServerMethod<TRpcMethod::ge_exchange> GEExchange;
// Uses the server half under the IfOk variant, while the bingo and roulette calls use the plain
// one.
inline constexpr ServerMethod<TRpcMethod::ge_buy, PlayerWaits, UseServerHalfIfOk> GEBuy;
inline constexpr ServerMethod<TRpcMethod::ge_reward, UseServerHalf> GEReward;
inline constexpr ServerMethod<TRpcMethod::ge_check_investment, UseServerHalf> GECheckInvestment;
// Neither investment reward names a step for the server half, unlike GEReward.
inline constexpr ServerMethod<TRpcMethod::ge_investment_daily_task_reward, PlayerWaits>
    GEInvestmentDailyTaskReward;
inline constexpr ServerMethod<TRpcMethod::ge_investment_reward, PlayerWaits> GEInvestmentReward;
inline constexpr ServerMethod<TRpcMethod::ge_draw_roulette, PlayerWaits, UseServerHalf> GEDrawRoulette;
inline constexpr ServerMethod<TRpcMethod::ge_get_shop_item> GEGetShopItems;

// --- the seasonal event ---
inline constexpr ServerMethod<TRpcMethod::halloween_status, UseServerHalf> UpdateHalloweenStatus;
inline constexpr ServerMethod<TRpcMethod::halloween_bingo, PlayerWaits, UseServerHalf>
    HalloweenBingoCollectReward;
inline constexpr ServerMethod<TRpcMethod::halloween_get_daily_reward, PlayerWaits,
                              LogCode<"HalloweenGetDailyReward Error: response.Code={0}">, UseServerHalfIfOk>
    HalloweenGetDailyReward;
inline constexpr ServerMethod<TRpcMethod::halloween_draw_roulette, PlayerWaits, UseServerHalf>
    HalloweenRouletteTryDraw;
inline constexpr ServerMethod<TRpcMethod::halloween_check_investment, UseServerHalf> HalloweenInvestCheck;
// Takes a mutable reference, like the other functions given to Before, though it only reads the
// request.
void AnnounceTask(schema::THalloweenRewardTaskRequest& request);
inline constexpr ServerMethod<TRpcMethod::halloween_reward_task, PlayerWaits, Before<AnnounceTask>>
    HalloweenInvestRewardTask;
void AnnounceInvestment(schema::THalloweenRewardInvestmentRequest& request);
inline constexpr ServerMethod<TRpcMethod::halloween_reward_investment, PlayerWaits,
                              Before<AnnounceInvestment>>
    HalloweenInvestRewardInvestment;
// None of these four shop and currency calls names a step for the server half.
inline constexpr ServerMethod<TRpcMethod::halloween_shop_get_items> RequestHalloweenShopItems;
inline constexpr ServerMethod<TRpcMethod::halloween_reward_adv> RequestHalloweenShopAdItem;
inline constexpr ServerMethod<TRpcMethod::halloween_shop_buy, PlayerWaits> HalloweenShopBuyItem;
inline constexpr ServerMethod<TRpcMethod::halloween_convert_cash> RequestHalloweenCashConvert;

}  // namespace zr::server
