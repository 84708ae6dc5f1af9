#include "gameserver/calls/shop/shop.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"
#include "schema/types/achievements.h"
#include "schema/types/cheats.h"
#include "schema/types/economy_calls.h"
#include "schema/types/offers.h"
#include "schema/types/offers_calls.h"
#include "schema/types/progress_calls.h"
#include "schema/types/sync.h"
#include "server/rules/car_upgrades.h"

// Offers, and the other rewards that a client claims once by their id. No call sells an offer, so only free ones can
// be taken. Each definition is offered to a player once; one that is to come again stands in a file that repeats.

namespace zr {
namespace {

using schema::TOffer;
using schema::TOfferState;
using schema::TOfferStatus;
using schema::TRpcMethod;

int32_t DayOfText(const std::string& date) { return DayOf(ParseDate(date).value()); }

// An offer with dates runs on those days; any other from the start of the day on which the player's level earns it.
std::optional<TOfferStatus> MakeOffer(Player& player, const TOffer& offer) {
  if (player.Server().level < offer.bottomBorderLvl) return std::nullopt;
  TOfferStatus status{.id = offer.id,
                      .time = TimestampOfDay(player.today),
                      .state = TOfferState::available,
                      .type = offer.type,
                      .activePeriod = *offer.activePeriod,
                      .rewards = *offer.rewards,
                      .offerPrefabId = offer.id};
  if (!offer.startDate.empty()) {
    if (player.today < DayOfText(offer.startDate) || player.today > DayOfText(offer.endDate))
      return std::nullopt;
    status.time = TimestampOfDay(DayOfText(offer.startDate));
    status.activePeriod = TimestampOfDay(DayOfText(offer.endDate) + 1 - DayOfText(offer.startDate));
  }
  status.carBaseId = schema::CarBaseId::None;
  for (const std::string& reward : offer.rewards)
    if (Item item = player.catalogue.ItemOf(reward); item.kind == ItemKind::Car)
      status.carBaseId = item.As<schema::CarBaseId>();
  if (offer.type == schema::TOfferType::upgrade_pack) {
    status.carBaseId = player.catalogue.FindBaseCar(player.Server().cars->back()->carModel)->carBaseId;
    status.upgradeLevels = *offer.upgradeLevels;
    status.upgradeStars = *offer.upgradeStars;
  }
  return status;
}

// Returns whether anything changed.
bool UpdateOffers(Player& player) {
  auto& offers = player.Server().offerStatusList;
  bool changed = std::erase_if(offers.Edit(), [&](const auto& status) {
    return !FindRecord(player.prefabs.offers, &TOffer::id, status->offerPrefabId);
  });
  for (const auto& status : FindRecords(offers, &TOfferStatus::state, TOfferState::available))
    if (status->activePeriod > 0 && status->time + status->activePeriod <= player.timestamp) {
      status->state = TOfferState::expired;
      changed = true;
    }
  for (const auto& offer : player.prefabs.offers)
    if (!FindRecord(offers, &TOfferStatus::offerPrefabId, offer->id))
      if (std::optional<TOfferStatus> status = MakeOffer(player, *offer)) {
        AddRow(offers, *status);
        changed = true;
      }
  return changed;
}

void GetAvailableOffers(Player& player, schema::TAvailableOffersResponse& reply) {
  UpdateOffers(player);
  reply.offers = player.Server().offerStatusList;
}

void TakeOffer(Player& player, const TOffer& offer) {
  UpdateOffers(player);
  auto status = FindRecord(player.Server().offerStatusList, &TOfferStatus::id, offer.id);
  if (!offer.free || !status || status->state != TOfferState::available)
    throw Refusal("This offer can't be taken");
  status->state = TOfferState::purchased;
  Grant(player, status->rewards);

  if (offer.type == schema::TOfferType::upgrade_pack) {
    auto& upgrades = UpgradesOf(player, player.catalogue.FindCar(status->carBaseId)->carModel);
    upgrades.level = std::min(upgrades.level + status->upgradeLevels, GetMaxCarLevel(player.prefabs));
    upgrades.stars = std::min(upgrades.stars + status->upgradeStars, maxStars);
  }
  if (!offer.dailyRewards.empty())
    AddRow(player.Server().dailyRewardSubscriptions,
           {.startTimeSec = TimestampOfDay(player.today),
            .expirationTimeSec = TimestampOfDay(player.today + offer.dailyRewardsDurationDays) - 1,
            .lastRewardReceivedSec = 0,
            .sourceType = schema::TDailyRewardType::VaziruruDelivery,
            .sourceId = offer.id,
            .rewards = offer.dailyRewards});
}

// Only the client knows when a lesson or an achievement is done, so its word counts, once for each id.
void AddOneTimeReward(Player& player, const schema::TAddRewardRequest& request) {
  const schema::Prefabs& prefabs = player.prefabs;
  if (!player.TakeOnce(request.rewardId)) throw Refusal("This reward was given before");
  if (auto group = FindRecord(prefabs.oneTimeRewards, &schema::TLeagueRewardGroup::id, request.rewardId))
    Grant(player, group->rewardPool);
  else if (auto achievement =
               FindRecord(prefabs.achievements, &schema::AchievementPrefab::id, request.rewardId))
    Grant(player, achievement->dropItemsIds);
  else if (auto offer = FindRecord(prefabs.offers, &TOffer::id, request.rewardId))
    TakeOffer(player, *offer);
  else if (!player.Server().notClaimedCards.Edit().erase(request.rewardId))
    throw Refusal("No such reward");
}

// Pays every day that is due. A subscription whose last day is paid is removed, so that the next one shows.
schema::TClaimDailyHcResponseCode ClaimDailyOfferReward(Player& player,
                                                        schema::TClaimDailyHcResponse& reply) {
  using enum schema::TClaimDailyHcResponseCode;
  auto& subscriptions = player.Server().dailyRewardSubscriptions.Edit();
  if (subscriptions.empty()) return not_available;
  schema::TDailyRewardSubscription& daily = *subscriptions.front();
  int32_t paidUpTo =
      daily.lastRewardReceivedSec > 0 ? DayOf(daily.lastRewardReceivedSec) : DayOf(daily.startTimeSec) - 1;
  int32_t due = std::min(player.today, DayOf(daily.expirationTimeSec)) - paidUpTo;
  if (due <= 0) return not_available;

  Items rewards;
  for (const std::string& text : daily.rewards) {
    Item item = player.catalogue.ItemOf(text);
    item.count *= due;
    rewards.push_back(item.Text());
  }
  daily.lastRewardReceivedSec = player.timestamp;
  if (player.today >= DayOf(daily.expirationTimeSec)) subscriptions.erase(subscriptions.begin());
  reply.rewards = Grant(player, rewards).Received();
  return ok;
}

void CheatSkipOfferDays(Player& player, const schema::TCheatHcOfferSkipDayRequest& request) {
  constexpr int mostDays = 365;
  int32_t seconds = std::clamp(*request.days, 0, mostDays) * secondsPerDay;
  for (const auto& daily : player.Server().dailyRewardSubscriptions)
    for (auto* moment : {&daily->startTimeSec, &daily->expirationTimeSec, &daily->lastRewardReceivedSec})
      *moment = std::max(*moment - seconds, 0);
}

[[maybe_unused]] const bool offerCalls[] = {
    Answer<TRpcMethod::available_offers, GetAvailableOffers>(),
    Answer<TRpcMethod::add_one_time_reward, AddOneTimeReward>(),
    Answer<TRpcMethod::claim_daily_hc_offer_reward, ClaimDailyOfferReward>(),
    AnswerDevelopers<TRpcMethod::cheat_hc_offer_skip_days, CheatSkipOfferDays>(),
};

}  // namespace

void RenewOffers(Player& player) {
  if (!UpdateOffers(player)) return;
  player.Push(schema::TEventType::offer_status_update,
              schema::TOfferStatusUpdateEvent{.offerStatusList = player.Server().offerStatusList});
}

}  // namespace zr
