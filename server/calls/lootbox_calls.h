#pragma once

#include "server/facade/server_method.h"

// Lootboxes: their slots, what is in them, opening and buying. Slots count from 0. The server half of
// each reply is applied before the caller hears of it, also when the caller has gone.

namespace zr::server {

// Requests of today's form; the server still answers older games.
struct WithNewForm {
  static void Prepare(auto& request) {
    request.methodVersion = static_cast<std::remove_cvref_t<decltype(*request.methodVersion)>>(1);
  }
};

inline constexpr ServerMethod<TRpcMethod::get_lootbox_season_slots> GetLootboxSeasonSlots;
inline constexpr ServerMethod<TRpcMethod::get_lootbox_preview, WithNewForm> PreviewLootbox;
ServerCall<schema::TProfileResponse> StartOpenLootbox(int slot);

// `alternative` is the reward that the player has chosen of the two in the preview.
ServerCall<schema::TPickUpLootboxResponse> PickUpLootbox(int slot, bool instant, bool withAds,
                                                         int alternative = 0);
ServerCall<schema::TPickUpLootboxResponse> PickUpAuxiliaryLootbox(int alternative = 0);
ServerCall<schema::TPickUpLootboxResponse> BuyOpenLootbox(int slot, bool payWithZodPoints);
inline constexpr ServerMethod<TRpcMethod::speed_up_lootbox, WithNewForm, UseServerHalfIfSet>
    SpeedupLootboxForAds;
inline constexpr ServerMethod<TRpcMethod::open_instant_lootbox, UseServerHalfIfSet> OpenInstantLootbox;

// One box or ten, no other count. Both lists have an entry for each box.
using LootboxItems = std::vector<std::shared_ptr<schema::TItems>>;
void BuyLootbox(const std::string& shopItemId, int count, const Living* owner,
                std::function<void(const LootboxItems& drop, const LootboxItems& expectedDrop)> onSuccess,
                std::function<void()> onFail);

}  // namespace zr::server
