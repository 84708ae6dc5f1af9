/*
 * Ties requests to their TRpcMethod values through constexpr callable objects, so that a caller
 * sends one by calling the object with the request's fields. The further template arguments name
 * what goes with the call: PlayerWaits, a log line with the response code, a function for the
 * reply, and one of the variants that deal with the reply's server half. Two operations are plain
 * functions instead, because they take something other than a request.
 */
#pragma once

#include "schema/enumerations/common.h"
#include "server/facade/server_method.h"

// Cars, collections and free material boxes.

namespace zr::server {

inline constexpr ServerMethod<TRpcMethod::level_up_car, UseServerHalf> LevelUpCar;
// Has to be declared before StarUpCar, which takes the function itself as a template argument.
void TellStarUp(const schema::TCarStarUpResponse& reply);
inline constexpr ServerMethod<TRpcMethod::star_up_car, PlayerWaits, UseServerHalf, Then<TellStarUp>>
    StarUpCar;
// Takes the bare car id, while the constants around it are called with a request.
ServerCall<schema::TUnlockCarResponse> CarUnlock(schema::CarBaseId carId);
void ConvertCarParts();  // old parts to new ones

inline constexpr ServerMethod<TRpcMethod::complete_collection, PlayerWaits> CompleteCollection;
inline constexpr ServerMethod<TRpcMethod::collections_claim_car_model, PlayerWaits, UseServerHalfIfSet>
    ClaimCarModel;
inline constexpr ServerMethod<TRpcMethod::collections_claim_car_skin, UseServerHalfIfSet> ClaimCarSkin;
inline constexpr ServerMethod<TRpcMethod::collections_claim_car_set_level, UseServerHalfIfSet>
    ClaimCarSetLevel;
inline constexpr ServerMethod<TRpcMethod::collections_claim_achievement_stage, PlayerWaits,
                              UseServerHalfIfSet>
    ClaimAchievementStage;
inline constexpr ServerMethod<TRpcMethod::collections_claim_collector_level, PlayerWaits,
                              LogCode<"ClaimCollectorLevel, return response code: {0}">, UseServerHalfIfSet>
    ClaimCollectorLevel;
inline constexpr ServerMethod<TRpcMethod::collections_claim_collector_level_ad_reward,
                              LogCode<"ClaimAdRewardForCollectorLevel, return response code: {0}">,
                              UseServerHalfIfSet>
    ClaimAdRewardForCollectorLevel;
inline constexpr ServerMethod<TRpcMethod::collections_leaderboard> GetCollectionsLeaderboard;

void RefuseMaterialBox(const schema::TClaimAdMaterialBoxResponse& reply);
// The function for the reply is listed ahead of UseServerHalf, the same order as in
// CollectTrialTask.
inline constexpr ServerMethod<TRpcMethod::claim_ad_material_box, Then<RefuseMaterialBox>, UseServerHalf>
    ClaimFreeMaterialBox;
void CountFreeMaterialBox(const schema::TMaterialBoxAdViewResponse& reply);
inline constexpr ServerMethod<TRpcMethod::material_box_ad_view, Then<CountFreeMaterialBox>,
                              UseServerHalfIfSet>
    WatchAdForFreeMaterialBox;

}  // namespace zr::server
