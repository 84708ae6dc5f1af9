#include "foundation/containers/lists.h"
#include "foundation/text/reward_strings.h"
#include "gameserver/calls/progress/mail.h"
#include "gameserver/calls/shop/shop.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"
#include "schema/enumerations/rpc.h"
#include "schema/enumerations/shop.h"
#include "schema/types/achievements.h"
#include "schema/types/cheats.h"
#include "schema/types/economy_calls.h"
#include "schema/types/offers.h"
#include "schema/types/offers_calls.h"
#include "schema/types/progress_calls.h"
#include "schema/types/sync.h"
#include "server/rules/car_upgrades.h"
#include "server/rules/offer_variants.h"

// Offers, and the other rewards that a client claims once by their id. No call sells an offer, so only free ones can
// be taken. Each definition is offered to a player once; one that is to come again stands in a file that repeats. Only
// a daily pack can be taken on every day of its run.

namespace zr {
namespace {

using schema::TOffer;
using schema::TOfferState;
using schema::TOfferStatus;
using schema::TRpcMethod;

int32_t DayOfText(const std::string& date) { return DayOf(ParseDate(date).value()); }

bool UpgradesCar(const TOffer& offer) {
  return offer.type == schema::TOfferType::upgrade_pack || offer.type == schema::TOfferType::campaign_new_car;
}

// The car that came last, of those below the level if there are any. A skin is no car, and may lie there without one.
schema::CarBaseId NewestCarOf(Player& player, int32_t level = INT32_MAX) {
  auto newest = schema::CarBaseId::None;
  for (const auto& car : player.Server().cars)
    if (car->baseId == player.catalogue.FindBaseCar(car->carModel)->carBaseId &&
        (newest == schema::CarBaseId::None || UpgradesOf(player, car->carModel).level < level))
      newest = car->baseId;
  return newest;
}

// Upgrades go to the newest car that still has levels ahead. Clients show their numbers, so none goes beyond what the car
// can take. Returns whether anything changed.
bool FitUpgrades(Player& player, const TOffer& offer, TOfferStatus& status) {
  const int32_t maxLevel = GetMaxCarLevel(player.prefabs);
  const schema::CarBaseId carId = NewestCarOf(player, maxLevel);
  const auto& upgrades = UpgradesOf(player, player.catalogue.FindCar(carId)->carModel);
  const auto set = [](auto& field, auto value) { return std::exchange(field.Edit(), value) != value; };
  return set(status.carBaseId, carId) |
         set(status.upgradeLevels, std::min(*offer.upgradeLevels, maxLevel - upgrades.level)) |
         set(status.upgradeStars, std::min(*offer.upgradeStars, maxStars - upgrades.stars));
}

// Clients announce a weekly pack's car as a new one, so whoever has it is offered the parts that he gets in its place.
Items WeeklyRewards(const Player& player, const TOffer& offer) {
  Items rewards = *offer.rewards;
  for (const std::string& reward : *offer.rewards) {
    const Item car = player.catalogue.ItemOf(reward);
    if (car.type != DropType::Car || !FindOwnedCar(player, car.As<schema::CarBaseId>())) continue;
    Item parts = player.catalogue.ItemOf(
        PartsForDuplicate(player, *player.catalogue.FindCar(car.As<schema::CarBaseId>())));
    std::erase_if(rewards, [&](const std::string& text) {
      const Item other = player.catalogue.ItemOf(text);
      if (other.id == parts.id) parts.count += other.count;
      return other.id == parts.id || other.id == car.id;
    });
    rewards.insert(rewards.begin(), parts.Text());
  }
  return rewards;
}

// An offer with dates runs on those days; any other from the start of the day on which the player's level, and the
// league if it names one, earn it.
std::optional<TOfferStatus> MakeOffer(Player& player, const TOffer& offer) {
  if (player.Server().level < offer.bottomBorderLvl) return std::nullopt;
  if (!offer.leagueId.empty() && *offer.leagueId != *player.Server().league->leagueId) return std::nullopt;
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
  // An offer is about the car that it brings, or else about the player's newest.
  status.carBaseId = NewestCarOf(player);
  for (const std::string& reward : offer.rewards)
    if (Item item = player.catalogue.ItemOf(reward); item.type == DropType::Car)
      status.carBaseId = item.As<schema::CarBaseId>();
  if (UpgradesCar(offer)) {
    FitUpgrades(player, offer, status);
    if (status.upgradeLevels == 0 && status.upgradeStars == 0)
      return std::nullopt;  // until there is another car
  }
  if (!offer.bonusRewards.empty()) {
    status.bonusRewardsRemaining = *offer.bonusRewards;
    status.bonusRewardsPerRace = Items{offer.bonusRewards->front()};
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
  return FitOffersToCars(player) || changed;
}

// Clients show a taken daily pack with the time until midnight. Then it can be taken again, until its run ends.
bool BringBackDailyPacks(Player& player) {
  const auto packs = FindRecords(player.Server().offerStatusList, &TOfferStatus::type,
                                 schema::TOfferType::daily_resource_pack);
  bool changed = false;
  for (const auto& status : FindRecords(packs, &TOfferStatus::state, TOfferState::purchased)) {
    status->state = TOfferState::available;
    for (std::string_view variant : {std::string_view(), optionalOfferSuffix})
      std::erase(player.Server().achievementRewardReceived.Edit(), *status->id + std::string(variant));
    changed = true;
  }
  return changed;
}

void GetAvailableOffers(Player& player, schema::TAvailableOffersResponse& reply) {
  UpdateOffers(player);
  reply.offers = player.Server().offerStatusList;
}

// Super offers that share a reward exclude each other: a bundle and its single cars.
void CloseRivalSuperOffers(Player& player, const TOfferStatus& taken) {
  for (const auto& rival :
       FindRecords(player.Server().offerStatusList, &TOfferStatus::type, schema::TOfferType::super_offer))
    if (rival->time == taken.time && std::ranges::any_of(*rival->rewards, [&](const std::string& item) {
          return Contains(*taken.rewards, item);
        }))
      rival->state = TOfferState::purchased;
}

// The daily delivery begins today and is claimed in the shop. Any other offer's days begin tomorrow and come as mail.
void StartDailyRewards(Player& player, const TOffer& offer) {
  const bool isDelivery = offer.type == schema::TOfferType::daily_hc;
  const int32_t firstDay = isDelivery ? player.today : player.today + 1;
  AddRow(player.Server().dailyRewardSubscriptions,
         {.startTimeSec = TimestampOfDay(firstDay),
          .expirationTimeSec = TimestampOfDay(firstDay + offer.dailyRewardsDurationDays) - 1,
          .lastRewardReceivedSec = 0,
          .sourceType =
              isDelivery ? schema::TDailyRewardType::VaziruruDelivery : schema::TDailyRewardType::Offer,
          .sourceId = offer.id,
          .rewards = offer.dailyRewards});
}

// An offer's car may come with levels: "Paceblade_V01#1@5".
void RaiseOfferedCars(Player& player, const Items& rewards) {
  for (const std::string& reward : rewards)
    if (Item item = player.catalogue.ItemOf(reward); item.type == DropType::Car) {
      auto& upgrades = UpgradesOf(player, player.catalogue.FindCar(item.As<schema::CarBaseId>())->carModel);
      upgrades.level = std::max(*upgrades.level, TryToParseIdCountString(reward)->level);
    }
}

// Of a daily resource pack, only the optional variant brings the daily rewards.
void TakeOffer(Player& player, const TOffer& offer, bool isOptional) {
  UpdateOffers(player);
  auto status = FindRecord(player.Server().offerStatusList, &TOfferStatus::id, offer.id);
  if (!offer.free || !status || status->state != TOfferState::available)
    throw Refusal("This offer can't be taken");
  status->state = TOfferState::purchased;
  // Clients forget an offer whose time is up, but this one goes on paying.
  if (!status->bonusRewardsRemaining.empty()) status->activePeriod = 0;
  Grant(player, status->rewards);
  RaiseOfferedCars(player, status->rewards);

  if (offer.type == schema::TOfferType::super_offer) CloseRivalSuperOffers(player, *status);
  if (UpgradesCar(offer)) {
    auto& upgrades = UpgradesOf(player, player.catalogue.FindCar(status->carBaseId)->carModel);
    upgrades.level.Edit() += status->upgradeLevels;
    upgrades.stars.Edit() += status->upgradeStars;
  }
  if (!offer.dailyRewards.empty() && (isOptional || offer.type != schema::TOfferType::daily_resource_pack))
    StartDailyRewards(player, offer);
}

std::shared_ptr<TOffer> FindOfferOfOptionalVariant(const schema::Prefabs& prefabs, std::string id) {
  if (!id.ends_with(optionalOfferSuffix)) return nullptr;
  id.resize(id.size() - optionalOfferSuffix.size());
  return FindRecord(prefabs.offers, &TOffer::id, id);
}

// Only the client knows when a lesson or an achievement is done, so its word counts, once for each id.
void AddOneTimeReward(Player& player, const schema::TAddRewardRequest& request) {
  const schema::Prefabs& prefabs = player.prefabs;
  const bool isFirst = player.TakeOnce(request.rewardId);
  // A card is new again when it comes back after its set was completed.
  if (player.Server().notClaimedCards.Edit().erase(request.rewardId)) return;
  if (!isFirst) throw Refusal("This reward was given before");
  if (auto group = FindRecord(prefabs.oneTimeRewards, &schema::TLeagueRewardGroup::id, request.rewardId))
    Grant(player, group->rewardPool);
  else if (auto achievement =
               FindRecord(prefabs.achievements, &schema::AchievementPrefab::id, request.rewardId))
    Grant(player, achievement->dropItemsIds);
  else if (auto offer = FindRecord(prefabs.offers, &TOffer::id, request.rewardId))
    TakeOffer(player, *offer, false);
  else if (auto variant = FindOfferOfOptionalVariant(prefabs, request.rewardId))
    TakeOffer(player, *variant, true);
  else
    throw Refusal("No such reward");
}

// The rewards of every day that is due, which count as paid from now on. A subscription whose last day is paid is
// removed, so that the next one shows.
Items TakeDueDays(Player& player, std::shared_ptr<schema::TDailyRewardSubscription> daily) {
  int32_t paidUpTo =
      daily->lastRewardReceivedSec > 0 ? DayOf(daily->lastRewardReceivedSec) : DayOf(daily->startTimeSec) - 1;
  int32_t due = std::min(player.today, DayOf(daily->expirationTimeSec)) - paidUpTo;
  if (due <= 0) return {};

  Items rewards;
  for (const std::string& text : daily->rewards) {
    Item item = player.catalogue.ItemOf(text);
    item.count *= due;
    rewards.push_back(item.Text());
  }
  daily->lastRewardReceivedSec = player.timestamp;
  if (player.today >= DayOf(daily->expirationTimeSec))
    std::erase(player.Server().dailyRewardSubscriptions.Edit(), daily);
  return rewards;
}

auto SubscriptionsOf(Player& player, schema::TDailyRewardType type) {
  return FindRecords(player.Server().dailyRewardSubscriptions, &schema::TDailyRewardSubscription::sourceType,
                     type);
}

// The letters of a weekly pack also tell how many days are left: in four bytes, the highest first.
void MailDueDays(Player& player, const schema::TDailyRewardSubscription& daily, const Items& rewards) {
  auto offer = FindRecord(player.prefabs.offers, &TOffer::id, daily.sourceId);
  Letter letter{schema::MailType::OfferDailyReward, rewards};
  if (offer && offer->type == schema::TOfferType::weekly_resource_pack) {
    letter.type = schema::MailType::WeeklyResourcePack;
    letter.templateKey = "DailyProgressionPack";
    const int32_t daysLeft = std::max(DayOf(daily.expirationTimeSec) - player.today, 0);
    for (int shift : {24, 16, 8, 0}) letter.content += char(daysLeft >> shift);
  }
  SendMail(player, letter);
}

schema::TClaimDailyHcResponseCode ClaimDailyOfferReward(Player& player,
                                                        schema::TClaimDailyHcResponse& reply) {
  using enum schema::TClaimDailyHcResponseCode;
  const auto deliveries = SubscriptionsOf(player, schema::TDailyRewardType::VaziruruDelivery);
  const Items rewards = deliveries.empty() ? Items() : TakeDueDays(player, deliveries.front());
  if (rewards.empty()) return not_available;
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

bool FitOffersToCars(Player& player) {
  bool changed = false;
  for (const auto& status :
       FindRecords(player.Server().offerStatusList, &TOfferStatus::state, TOfferState::available)) {
    const auto offer = FindRecord(player.prefabs.offers, &TOffer::id, status->offerPrefabId);
    if (offer && UpgradesCar(*offer)) changed |= FitUpgrades(player, *offer, *status);
    if (!offer || offer->type != schema::TOfferType::weekly_pack) continue;
    const Items rewards = WeeklyRewards(player, *offer);
    changed |= std::exchange(status->rewards.Edit(), rewards) != rewards;
  }
  return changed;
}

// The bonus is a list of equal shares, one for each race. Clients announce a race's share until the last one is paid.
Items PayCampaignBonus(Player& player) {
  for (const auto& status :
       FindRecords(player.Server().offerStatusList, &TOfferStatus::state, TOfferState::purchased)) {
    if (status->bonusRewardsRemaining.empty()) continue;
    const std::string share = status->bonusRewardsRemaining->back();
    status->bonusRewardsRemaining.Edit().pop_back();
    status->bonusRewardsReceived.Edit().push_back(share);
    if (status->bonusRewardsRemaining.empty()) status->bonusRewardsPerRace.Edit().clear();
    return Grant(player, {share}).Received();
  }
  return {};
}

void RenewOffers(Player& player) {
  for (const auto& daily : SubscriptionsOf(player, schema::TDailyRewardType::Offer))
    if (const Items rewards = TakeDueDays(player, daily); !rewards.empty())
      MailDueDays(player, *daily, rewards);

  const bool hasReturned = BringBackDailyPacks(player);
  if (!UpdateOffers(player) && !hasReturned) return;
  player.Push(schema::TEventType::offer_status_update,
              schema::TOfferStatusUpdateEvent{.offerStatusList = player.Server().offerStatusList});
}

}  // namespace zr
