#include "foundation/containers/lists.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/calls/races/races.h"
#include "gameserver/calls/shop/shop.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/ad_limits.h"
#include "gameserver/goods/boxes.h"
#include "gameserver/goods/wallet.h"
#include "schema/enumerations/ads.h"
#include "schema/types/ads_calls.h"
#include "schema/types/progress_calls.h"
#include "schema/types/sync.h"

// Rewards for watching videos. The server can't see a video, so it only keeps each reward within its limit.

namespace zr {
namespace {

using schema::TRpcMethod;

constexpr size_t rememberedTokens = 32, longestToken = 64;

void GetAdsInfo(Player& player, schema::TGetAdsInfoResponse& reply) {
  reply.adsInfoList = *player.ledger.ads;
}

// The day's last claim also brings the bonus.
schema::TClaimAdsRewardsResponseCode ClaimAdsRewards(Player& player,
                                                     const schema::TClaimAdsRewardsRequest& request,
                                                     schema::TClaimAdsRewardsResponse& reply) {
  using enum schema::TClaimAdsRewardsResponseCode;
  reply.adsInfoList = *player.ledger.ads;
  // A client that then failed to fetch its new skins begins again here, without another video.
  if (request.type == schema::AdsType::ShopSkins && player.ledger.mayRenewSkinShop) return ok;
  auto settings = FindRecord(player.prefabs.adsSettings, &schema::TAdsSettings::type, request.type);
  auto info = FindRecord(player.ledger.ads, &schema::TAdsInfo::type, request.type);
  if (!settings || !info || !settings->active || info->claimsCount >= settings->count ||
      player.timestamp < info->lastClaimAt + settings->cooldownMinutes * 60)
    return failed;
  info->lastClaimAt = player.timestamp;
  bool isLast = ++info->claimsCount.Edit() == settings->count;
  reply.rewards = Grant(player, settings->rewards).Received();
  reply.bonusRewards = Grant(player, isLast ? *settings->bonusRewards : Items()).Received();
  if (request.type == schema::AdsType::ShopSkins) player.ledger.mayRenewSkinShop = true;
  CountForTasks(player, schema::TDailyTaskType::watch_ad);
  return ok;
}

schema::TClaimRaceAdRewardsResponseCode ClaimRaceAdRewards(Player& player,
                                                           const schema::TClaimRaceAdRewardsRequest& request,
                                                           schema::TClaimRaceAdRewardsResponse& reply) {
  using enum schema::TClaimRaceAdRewardsResponseCode;
  schema::RaceAdReward& offer = player.ledger.raceAdReward.Edit();
  if (offer.rewards.empty()) return no_race_reward;
  if (offer.raceId != request.raceId) return incorrect_race_id;
  if (std::exchange(offer.claimed.Edit(), true)) return reward_already_claimed;
  if (offer.isTriple) {
    player.ledger.dailyChallenge.Edit().tripleRewardsLeft.Edit()--;
    reply.dailyChallegeState = player.ledger.dailyChallenge;
  }
  reply.dailyChallengeTripleReward = *offer.isTriple;
  reply.rewards = Grant(player, offer.rewards).Received();
  CountForTasks(player, schema::TDailyTaskType::watch_ad);
  return ok;
}

schema::TRestoreTicketsResult RestoreTickets(Player& player, const schema::TRestoreTicketsRequest& request) {
  using enum schema::TRestoreTicketsResult;
  Items& tokens = player.ledger.ticketTokens.Edit();
  if (request.token.empty() || request.token.size() > longestToken || !AddOnce(tokens, *request.token))
    return not_unique_token;
  if (tokens.size() > rememberedTokens) tokens.erase(tokens.begin());
  if (!UseAdAttempt(player, AdLimit::Tickets)) return attempts_exhausted;
  Grant(player, {Amount(schema::TCashType::Ticket, player.prefabs.adsRewardsSettings->ticketsToRestore)});
  return ok;
}

// The last view that a window allows earns the box. The client takes a profile in the reply as the sign of that.
void ViewMaterialBoxAd(Player& player, const schema::TMaterialBoxAdViewRequest& request,
                       schema::TMaterialBoxAdViewResponse& reply) {
  if (request.boxId != player.rules.adMaterialBox) throw Refusal("Videos don't earn this box");
  bool counted = UseAdAttempt(player, AdLimit::MaterialBox);
  reply.adViewCount = *player.Server().materialBoxShopAdViewCount;
  if (!counted || reply.adViewCount < player.prefabs.adsRewardsSettings->materialBoxAdCountToClaim) {
    reply.serverProfile = nullptr;
    return;
  }
  OpenedBox box = OpenShopBox(player, request.boxId);
  reply.drop = box.received;
  reply.expectedDrop = box.rolled;
}

// The box comes with the last view, so there is never one left to claim.
bool ClaimAdMaterialBox(Player&) { return false; }

// Reports of watched videos are for an analytics service, which this server doesn't have.
void IgnoreAnalyticsAction(Player&) {}

[[maybe_unused]] const bool adCalls[] = {
    Answer<TRpcMethod::get_ads_info, GetAdsInfo>(),
    Answer<TRpcMethod::claim_ads_rewards, ClaimAdsRewards>(),
    Answer<TRpcMethod::claim_race_ad_rewards, ClaimRaceAdRewards>(),
    Answer<TRpcMethod::restore_tickets, RestoreTickets>(),
    Answer<TRpcMethod::material_box_ad_view, ViewMaterialBoxAd>(),
    Answer<TRpcMethod::claim_ad_material_box, ClaimAdMaterialBox>(),
    Answer<TRpcMethod::analytics_action, IgnoreAnalyticsAction>(),
};

}  // namespace

void RenewAds(Player& player) {
  for (const auto& settings : player.prefabs.adsSettings)
    RowFor(player.ledger.ads, &schema::TAdsInfo::type, *settings->type).claimsCount = 0;
}

}  // namespace zr
