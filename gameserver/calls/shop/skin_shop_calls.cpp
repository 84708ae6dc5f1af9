/*
 * Draws the skin shop's offer, stores it in the player's server half and sells from what is
 * stored. DrawSkinShop replaces the whole section, whether for a renewal, a watched video or a
 * developer's cheat, and the replies and the push then copy it from there. BuyShopSkin works on
 * the same section, so a slot index means a position in the latest draw. The table of calls near
 * the end ties these functions to their RPC methods, while RenewSkinShop is there for other code
 * to call.
 */
#include "foundation/containers/lists.h"
#include "foundation/text/reward_entries.h"
#include "gameserver/calls/shop/shop.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/ads_calls.h"
#include "schema/types/campaign.h"
#include "schema/types/shop_calls.h"

// The skin shop: one skin of each slot's rarity, drawn anew each day or after a video. Some slots need more cars.

namespace zr {
namespace {

using schema::TRpcMethod;

// Whether a chapter of the campaign gives the skin.
bool IsCampaignReward(const Player& player, const std::string& skin) {
  // Normal rewards are texts that pair an item with stars, so they are parsed first, and an entry
  // that doesn't parse counts as no match. The three other rewards are compared as plain ids.
  return std::ranges::any_of(player.prefabs.campaignChapters, [&](const auto& chapter) {
    const auto isForStars = [&](const std::string& text) {
      const std::optional<StarsItem> reward = TryToParseStarsItem(text);
      return reward && reward->item == skin;
    };
    return std::ranges::any_of(chapter->normalRewards, isForStars) ||
           Contains(*chapter->chapterCompletedReward, skin) ||
           Contains(*chapter->allHiddenObjectsReward, skin) || Contains(*chapter->allTricksReward, skin);
  });
}

// Skins that the player lacks come first, and among them those of the player's own cars. What the campaign still owes
// the player isn't for sale.
std::optional<schema::CarBaseId> DrawSkin(Player& player, const schema::TCarSkinSlotPrefab& slot,
                                          const Rows<schema::TCarSkinSlot>& drawn) {
  // With two skins in forOwnCars and thirty in owned, the draw is among the two only.
  std::vector<schema::CarBaseId> forOwnCars, forOthers, owned;
  for (const auto& skin : player.prefabs.carSkinList) {
    // Skins already drawn for this shop are passed over, or two slots of one rarity could show the
    // same skin.
    if (ToText(skin->rarity) != ToText(slot.type) ||
        FindRecord(drawn, &schema::TCarSkinSlot::carBaseId, skin->carBaseId))
      continue;
    const bool isOwned = FindOwnedCar(player, skin->carBaseId) != nullptr;
    // Only a skin still lacking is held back for the campaign. Once owned, it may fill a slot like
    // the others.
    if (!isOwned && IsCampaignReward(player, ToText(skin->carBaseId))) continue;
    const bool hasCar = OwnsModel(player, player.catalogue.FindCar(skin->carBaseId)->carModel);
    (isOwned ? owned : hasCar ? forOwnCars : forOthers).push_back(skin->carBaseId);
  }
  // The order in the braces is the priority: a later group is reached only when those before it
  // are empty.
  for (const auto& skins : {forOwnCars, forOthers, owned})
    if (!skins.empty()) return DrawOne(skins, player.random);
  // No skin of this rarity is left, and DrawSkinShop then leaves the slot out.
  return std::nullopt;
}

void DrawSkinShop(Player& player) {
  // The next update is the start of tomorrow even when a video renews the shop at noon, so an
  // extra draw doesn't move the daily one.
  schema::TSkinShopSection section{.slots = Rows<schema::TCarSkinSlot>(),
                                   .nextUpdateTimestamp = TimestampOfDay(player.today + 1),
                                   .lastUpdateTimestamp = player.timestamp};
  for (const auto& slot : player.prefabs.carSkinSlots) {
    // Locked slots add no row, so an index in the section can differ from the one in carSkinSlots.
    if (CountBaseCars(player) < slot->carsForUnlock) continue;
    if (std::optional<schema::CarBaseId> skin = DrawSkin(player, *slot, section.slots))
      AddRow(section.slots,
             {.type = slot->type, .price = slot->price, .carBaseId = *skin, .purchased = false});
  }
  player.Server().skinShopSection = section;
}

void UpdateShopSkins(Player& player, schema::TUpdateShopSkinsResponse& reply) {
  reply.skinShopSection = player.Server().skinShopSection;
}

void CheatUpdateShopSkins(Player& player, schema::TUpdateShopSkinsResponse& reply) {
  DrawSkinShop(player);
  UpdateShopSkins(player, reply);
}

// The video was claimed with claim_ads_rewards just before.
bool UpdateShopSkinsAfterAd(Player& player, schema::TAdUpdateShopSkinsResponse& reply) {
  // The permission is cleared as it is read, so one claimed video pays for one draw and a repeated
  // call gets false.
  if (!std::exchange(player.ledger.mayRenewSkinShop.Edit(), false)) return false;
  DrawSkinShop(player);
  reply.skinShopSection = player.Server().skinShopSection;
  reply.adsRewards = player.Server().adsRewards;
  return true;
}

schema::TBuyShopSkinResponseCode BuyShopSkin(Player& player, const schema::TBuyShopSkinRequest& request) {
  using enum schema::TBuyShopSkinResponseCode;
  auto slot = At(*player.Server().skinShopSection->slots, request.slotIdx);
  if (!slot) return invalid;
  // The second check catches a skin that the player got elsewhere after the draw.
  if (slot->purchased || FindOwnedCar(player, slot->carBaseId)) return already_purchased;
  // Charging comes before the slot is marked and the skin granted, so a player short of funds
  // leaves both untouched.
  if (!Charge(player, {slot->price})) return not_enough_funds;
  slot->purchased = true;
  Grant(player, {ToText(slot->carBaseId)});
  return ok;
}

// The array exists for its initialisers, which run at program start. Its values are not read.
[[maybe_unused]] const bool skinShopCalls[] = {
    Answer<TRpcMethod::update_shop_skins, UpdateShopSkins>(),
    Answer<TRpcMethod::ad_update_shop_skins, UpdateShopSkinsAfterAd>(),
    Answer<TRpcMethod::buy_shop_skin, BuyShopSkin>(),
    AnswerDevelopers<TRpcMethod::cheat_force_update_shop_skins, CheatUpdateShopSkins>(),
};

}  // namespace

// The client hasn't asked for this renewal, so the new section is pushed to it.
void RenewSkinShop(Player& player) {
  DrawSkinShop(player);
  player.Push(schema::TEventType::shop_skins_update,
              schema::TShopSkinsUpdateEvent{.skinShopSection = player.Server().skinShopSection});
}

}  // namespace zr
