/*
 * Answers the campaign's calls: starting, ending and skipping races, claiming rewards, and
 * shortcuts for developers. StartCampaignRace opens a race and EndCampaignRace closes it, judges
 * its goals, sets their flags in the race's progress entry and pays; the Update that follows turns
 * those flags into newly opened races, chapters and tiers. Both kinds of claim work out whether a
 * reward is earned and leave the checks and the payment to Claim. All of them share the player's
 * ledger, so separate CampaignPath objects see each other's changes.
 */
#include "schema/types/campaign_calls.h"
#include "foundation/text/reward_entries.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/calls/races/campaign.h"
#include "gameserver/calls/races/races.h"
#include "gameserver/calls/shop/shop.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "schema/enumerations/campaign.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/cheats.h"
#include "server/rules/currencies.h"

// The campaign's races and the rewards of its chapters and tiers.

namespace zr {
namespace {

using schema::TCampaignRacePrefab;
using schema::TCampaignRaceProgress;
using schema::TClaimChapterRewardResponseCode;
using schema::TRpcMethod;

bool IsMain(const TCampaignRacePrefab& race) { return race.raceType == schema::TCampaignRaceType::Main; }

// The counter is valid only for the day of the last play, so nothing has to reset it at midnight.
// A counter of 3 from yesterday reads as 0 today.
int32_t ReplaysToday(const Player& player, const TCampaignRaceProgress& progress) {
  return DayOf(progress.lastPlayTime) == player.today ? *progress.replayRewardsReceivedCounter : 0;
}

bool HasReplaysLeft(const Player& player, const TCampaignRacePrefab& race,
                    const TCampaignRaceProgress& progress) {
  return ReplaysToday(player, progress) < race.oneStarGoalTimesPerDay;
}

void NotePlay(Player& player, const TCampaignRacePrefab& race, TCampaignRaceProgress& progress,
              bool isRewardedReplay) {
  // Must come before lastPlayTime is set, because ReplaysToday looks at the old time. With 3
  // replays from yesterday, a rewarded one today gives 0 + 1 = 1; in the other order it would give
  // 4.
  progress.replayRewardsReceivedCounter = ReplaysToday(player, progress) + isRewardedReplay;
  progress.lastPlayTime = player.timestamp;
  player.ledger.campaign.Edit().lastRaceId = race.id;
}

// Sets the flag of a goal that was reached, and gives its rewards the first time.
Items RewardOnce(Player& player, bool reached, schema::Field<bool>& flag, Items rewards) {
  // The flag is touched only when the goal was reached, as the exchange is skipped otherwise. A
  // goal whose flag was set before pays nothing.
  if (!reached || std::exchange(flag.Edit(), true)) return {};
  std::erase(rewards, "");
  return Grant(player, rewards).Received();
}

// The booster raises the prize money among the rewards of a race.
void AddBoosterPrize(Player& player, Items& rewards) {
  auto booster = FindActiveBooster(player, schema::BoosterType::Vaziruru);
  if (!booster) return;
  // Taken before anything is appended, so that the bonus is not raised by itself. With 1000 in the
  // rewards and 20 percent, the extra is 200; fractions are dropped.
  int64_t gears = Currencies::FromItemsList(rewards, true).glintgold;
  // The extra is granted right here and also appended to the caller's list, so that the reply, and
  // an ad offer made from that list, include it.
  for (const std::string& extra :
       Grant(player, {Amount(schema::TCashType::Gear, gears * booster->vaziruruPercentForCampaign / 100)})
           .Received())
    rewards.push_back(extra);
}

void GetCampaignProgress(Player& player, schema::TGetCampaignProgressResponse& reply) {
  reply.campaignProgress = CampaignPath(player).Update();
}

schema::TStartCampaignRaceCode StartCampaignRace(Player& player,
                                                 const schema::TStartCampaignRaceRequest& request) {
  using enum schema::TStartCampaignRaceCode;
  CampaignPath campaign(player);
  // Brings the unlocked flags up to date before one of them is tested below.
  campaign.Update();
  auto race = campaign.FindRace(request.raceId);
  if (!race || !campaign.OfRace(race->id).unlocked) return race_locked;
  std::optional<CarTraits> car = TraitsOfOwnCar(player, request.carBaseId);
  if (!car || car->carClass != campaign.FindChapter(race->chapterId)->carClass) return wrong_car_class;
  // An optional race ends with its first win. A main race can be started again while rewarded
  // replays are left for today.
  if (!IsMain(*race) && campaign.IsWon(race->id)) return already_completed;
  // Before the first win this counter stays at 0, because only replays of a won race raise it.
  // Lost attempts therefore never use up the day's limit.
  if (IsMain(*race) && !HasReplaysLeft(player, *race, campaign.OfRace(race->id))) return all_rewards_received;
  // Stands after all other checks, since it is given the ticket cost. Its failure is reported as a
  // lack of tickets.
  bool opened =
      OpenRace(player, RaceKind::Campaign, race->id, race->track, request.carBaseId, race->costInTickets);
  return opened ? ok : no_tickets;
}

// Each star needs the one before it. Hidden object and trick count also in a race that was lost.
void JudgeMainRace(Player& player, const TCampaignRacePrefab& race, TCampaignRaceProgress& progress,
                   const CarTraits& car, const schema::TCampaignRaceResultRequest& request,
                   schema::TCampaignRaceResultResponse& reply) {
  // The three results form a chain. If the second and third goals are met but the first is not,
  // all three end up false.
  reply.oneStarReached = JudgeGoal(race.oneStarGoalType, race.oneStarGoalParam, request.oneStarParam);
  reply.twoStarsReached =
      JudgeGoal(race.twoStarsGoalType, race.twoStarsGoalParam, request.twoStarsParam) && reply.oneStarReached;
  reply.threeStarsReached =
      JudgeGoal(race.threeStarsGoalType, race.threeStarsGoalParam, request.threeStarsParam) &&
      reply.twoStarsReached;
  reply.hiddenReached = JudgeGoal(schema::TRaceGoalType::CollectHiddenObject, 1, request.hiddenParam);
  // The trick also depends on the car: a race may limit which cars can reach this goal, whatever
  // the reported number is.
  reply.tricksReached = JudgeGoal(race.tricksGoalType, race.tricksGoalParam, request.tricksParam) &&
                        InternalCarLimitation::ForTricksGoal(race).IsCarAllowed(car);

  // Has to be decided before RewardOnce sets oneStarGoalReached, or a first win would be paid as a
  // replay too. It also precedes NotePlay: with a limit of 3 and 2 used, this replay still counts,
  // but after noting it 3 < 3 would fail.
  bool isReplay =
      reply.oneStarReached && progress.oneStarGoalReached && HasReplaysLeft(player, race, progress);
  NotePlay(player, race, progress, isReplay);
  reply.replayRewards =
      Grant(player, isReplay ? WithCollectorBonus(player, race.oneStarRepeatableRewards) : Items())
          .Received();
  reply.firstTimeRewards =
      RewardOnce(player, reply.oneStarReached, progress.oneStarGoalReached, race.oneStarGoalRewards);
  reply.hiddenRewards =
      RewardOnce(player, reply.hiddenReached, progress.hiddenGoalReached, {race.hiddenReward});
  reply.tricksRewards =
      RewardOnce(player, reply.tricksReached, progress.tricksGoalReached, {race.tricksReward});
  // Or-ing keeps what earlier runs have reached, so a worse replay takes no star away. These two
  // goals pay nothing here; their stars count towards chapter rewards and unlocks.
  progress.twoStarsGoalReached.Edit() |= reply.twoStarsReached;
  progress.threeStarsGoalReached.Edit() |= reply.threeStarsReached;
}

schema::TCampaignRaceResultResponseCode EndCampaignRace(Player& player,
                                                        const schema::TCampaignRaceResultRequest& request,
                                                        schema::TCampaignRaceResultResponse& reply) {
  using enum schema::TCampaignRaceResultResponseCode;
  for (auto* list : {&reply.firstTimeRewards, &reply.replayRewards, &reply.hiddenRewards,
                     &reply.tricksRewards, &reply.additionalRewards, &reply.bonusGrowInvestRewards})
    list->Edit();
  CampaignPath campaign(player);
  auto race = campaign.FindRace(request.raceId);
  // A result is accepted only for the campaign race that is open for this player. The refusal
  // still carries the current progress.
  if (!race || !IsRaceOpen(player, RaceKind::Campaign, race->id)) {
    reply.campaignProgress = campaign.Update();
    return race_locked;
  }
  // The car comes from the race being closed, not from the report, so the trick's car limit is
  // checked against what CloseRace returns.
  CarTraits car =
      TraitsOfOwnCar(player, CloseRace(player, RaceKind::Campaign, race->id, *request.tasksResult)).value();
  TCampaignRaceProgress& progress = campaign.OfRace(race->id);
  if (IsMain(*race)) {
    JudgeMainRace(player, *race, progress, car, request, reply);
  } else {
    reply.additionalReached =
        JudgeGoal(race->optionalRaceGoal, race->optionalRaceGoalParam, request.additionalGoalParam);
    // Optional races have no rewarded replays, so the play is noted without raising the counter.
    NotePlay(player, *race, progress, false);
    reply.additionalRewards = RewardOnce(player, reply.additionalReached, progress.additionalGoalReached,
                                         race->optionalRaceGoalRewards);
  }
  Items paid;
  // Hidden object and trick rewards are left out on purpose of both steps: they get no booster
  // prize and are not part of what the video doubles. The booster goes first, so that its extra is
  // in the paid list.
  for (auto* list : {&reply.firstTimeRewards, &reply.replayRewards, &reply.additionalRewards}) {
    AddBoosterPrize(player, list->Edit());
    paid.insert(paid.end(), list->begin(), list->end());
  }
  OfferRaceAd(player, race->id, paid);  // a video doubles the reward, as the button promises
  bool won = reply.oneStarReached || reply.additionalReached;
  // Only a win counts for the daily task and pays the bonus. A lost race that found the hidden
  // object or made the trick does not.
  if (won) {
    CountForTasks(player, schema::TDailyTaskType::win_campaign_race);
    reply.bonusGrowInvestRewards = PayCampaignBonus(player);
  }
  // Must stay after the judging, because the goals just set can open the next race, chapter or
  // tier, and the reply should show it.
  reply.campaignProgress = campaign.Update();
  return ok;
}

schema::TCampaignAutoraceResponseCode CampaignAutorace(Player& player,
                                                       const schema::TCampaignAutoraceRequest& request,
                                                       schema::TCampaignAutoraceResponse& reply) {
  using enum schema::TCampaignAutoraceResponseCode;
  CampaignPath campaign(player);
  reply.campaignProgress = campaign.Update();  // shares the race's entry, which changes below
  auto race = campaign.FindRace(request.raceId);
  // Autorace repeats a main race that is already won, and draws on the same daily limit as replays
  // driven by hand.
  if (!race || !IsMain(*race) || !campaign.IsWon(race->id) ||
      !HasReplaysLeft(player, *race, campaign.OfRace(race->id)))
    return not_available;
  // The charge is the last check, so that no refusal above costs a ticket.
  if (!Charge(player, {Amount(schema::TCashType::AutoraceTicket, race->costInAutoTickets)}))
    return no_autorace_tickets;
  NotePlay(player, *race, campaign.OfRace(race->id), true);
  // NotePlay wrote this id to the ledger after the reply's copy was taken. It is a plain value in
  // that copy, so it has to be set again here.
  reply.campaignProgress.Edit().lastRaceId = race->id;
  reply.rewards = Grant(player, WithCollectorBonus(player, race->oneStarRepeatableRewards)).Received();
  AddBoosterPrize(player, reply.rewards.Edit());
  OfferRaceAd(player, race->id, *reply.rewards);
  return ok;
}

// One claimable reward, as found for a request. isClaimed refers to the flag in the ledger, so
// Claim marks the reward there directly, and the object must not outlive that progress entry.
struct CampaignReward {
  bool isEarned;
  schema::Field<bool>& isClaimed;
  Items items;
};

// The progress in a claim's reply is taken before this, because clients read no notices there. What a claimed car opens
// is pushed after the reply.
TClaimChapterRewardResponseCode Claim(Player& player, const CampaignReward& reward,
                                      schema::CarModel carForParts, Rows<schema::TConvertibleItem>& granted) {
  using enum TClaimChapterRewardResponseCode;
  // The order decides which answer the client gets: a reward that was claimed before is reported
  // as such even if its condition no longer holds.
  if (reward.items.empty()) return unavailable;
  if (reward.isClaimed) return already_received;
  if (!reward.isEarned) return not_enough_stars;
  // Stands before the flag is set, so that a claim refused for an unfitting car can be sent again
  // with another one.
  if (!PartsFit(player.catalogue, reward.items, carForParts)) return uvp_car_not_set;
  reward.isClaimed = true;
  // Each entry pairs the configured item with what was given in its place, and the client is told
  // both.
  for (const auto& [item, instead] : Grant(player, reward.items, carForParts).entries)
    granted.push_back(std::make_shared<schema::TConvertibleItem>(
        schema::TConvertibleItem{.original = item, .converted = instead}));
  return ok;
}

// A star reward is written as its stars, "#" and the item.
TClaimChapterRewardResponseCode ClaimChapterReward(Player& player,
                                                   const schema::TClaimChapterRewardRequest& request,
                                                   schema::TClaimChapterRewardResponse& reply) {
  using enum TClaimChapterRewardResponseCode;
  CampaignPath campaign(player);
  auto chapter = campaign.FindChapter(request.chapterId);
  if (!chapter) return incorrect_chapter_id;
  schema::TCampaignChapterProgress& progress = campaign.OfChapter(chapter->id);
  if (!progress.unlocked) return chapter_is_locked;
  // The index from the request picks both the claimed flag and the configured reward. If either
  // lookup finds nothing, the answer is unavailable.
  auto* flag = At<schema::Field<bool>*>(
      {&progress.firstRewardReceived, &progress.secondRewardReceived, &progress.thirdRewardReceived},
      request.rewardIndex);
  const auto reward = TryToParseStarsItem(At(*chapter->normalRewards, request.rewardIndex));
  if (!flag || !reward) return unavailable;

  // Counted afresh from the race flags rather than taken from numStarsReceived, which the Update
  // below refreshes. A reward for 10 stars is earned with exactly 10.
  bool isEarned = campaign.Count(*chapter).stars >= reward->stars;
  reply.campaignProgress = campaign.Update();
  Rows<schema::TConvertibleItem> granted;
  auto code = Claim(player, {isEarned, *flag, {reward->item}}, request.carForUVP, granted);
  if (code != ok) return code;
  reply.reward = granted.front()->original;
  reply.convertibleReward = granted.front();
  return ok;
}

// A chapter is tried first and then a tier, with the reward type choosing within each. If the
// chapter is known but the type belongs to a tier, the search goes on to the tier. No match at all
// gives nullopt, which the caller reports as incorrect_chapter_id.
std::optional<CampaignReward> FindProgressReward(Player& player, CampaignPath& campaign,
                                                 const schema::TClaimCampaignProgressRewardRequest& request) {
  using enum schema::CampaignProgressRewardType;
  if (auto chapter = campaign.FindChapter(request.chapterId)) {
    schema::TCampaignChapterProgress& progress = campaign.OfChapter(chapter->id);
    CampaignPath::Tally tally = campaign.Count(*chapter);
    if (request.rewardType == chapter_complete)
      return {{campaign.IsComplete(*chapter), progress.chapterCompletedRewardClaimed,
               chapter->chapterCompletedReward}};
    // The tally covers main races only, so a chapter with 8 of them needs 8 tricks, whatever
    // optional races it has.
    if (request.rewardType == all_tricks)
      return {{tally.tricks == tally.races, progress.allTricksRewardClaimed, chapter->allTricksReward}};
    if (request.rewardType == all_hidden)
      return {{tally.hiddenObjects == tally.races, progress.allHiddenObjectsRewardClaimed,
               chapter->allHiddenObjectsReward}};
  }
  if (auto tier = campaign.FindTier(request.tierId)) {
    schema::TCampaignTierProgress& progress = campaign.OfTier(tier->id);
    // One settings record holds the percentages for all tiers.
    const schema::CampaignProgressSettings& needs = *player.prefabs.campaignProgressSettings->at(0);
    // Compares the whole percentage that Update stored. As it is rounded down, 13 of 40 goals
    // count as 32 and do not meet a threshold of 33.
    if (request.rewardType == tier_progress_1)
      return {{progress.progress >= needs.tierProgressFirstRewardPercent, progress.firstRewardReceived,
               tier->firstProgressReward}};
    if (request.rewardType == tier_progress_2)
      return {{progress.progress >= needs.tierProgressSecondRewardPercent, progress.secondRewardReceived,
               tier->secondProgressReward}};
    if (request.rewardType == tier_progress_3)
      return {{progress.progress >= needs.tierProgressThirdRewardPercent, progress.thirdRewardReceived,
               tier->thirdProgressReward}};
  }
  return std::nullopt;
}

TClaimChapterRewardResponseCode ClaimProgressReward(
    Player& player, const schema::TClaimCampaignProgressRewardRequest& request,
    schema::TClaimCampaignProgressRewardResponse& reply) {
  CampaignPath campaign(player);
  std::optional<CampaignReward> reward = FindProgressReward(player, campaign, request);
  reply.campaignProgress = campaign.Update();
  return reward ? Claim(player, *reward, request.carForUVP, reply.reward.Edit())
                : TClaimChapterRewardResponseCode::incorrect_chapter_id;
}

void CheatUnlockRace(Player& player, const schema::TCheatUnlockCampaignRaceRequest& request,
                     schema::TCheatUnlockCampaignRaceResponse& reply) {
  CampaignPath campaign(player);
  auto race = campaign.FindRace(request.raceId);
  if (!race) throw Refusal("No such race");
  // The flags are set directly, without Unlock, so these three give no notice. Update closes
  // nothing, so they last, and with tier and chapter open it can go on to open whatever else now
  // meets its rule.
  campaign.OfTier(race->tierId).unlocked = true;
  campaign.OfChapter(race->chapterId).unlocked = true;
  campaign.OfRace(race->id).unlocked = true;
  reply.campaignProgress = campaign.Update();
}

void CheatUnlockTier(Player& player, const schema::TCheatUnlockTierRequest& request,
                     schema::TCheatUnlockTierResponse& reply) {
  CampaignPath campaign(player);
  if (!campaign.FindTier(request.tierId)) throw Refusal("No such tier");
  // Only the star threshold of the tier is skipped. Its chapters still open by their own rules in
  // the Update below.
  campaign.OfTier(request.tierId).unlocked = true;
  reply.campaignProgress = campaign.Update();
}

void CheatCompleteChapter(Player& player, const schema::TCheatCompleteChapterRacesRequest& request,
                          schema::TCheatCompleteChapterRacesResponse& reply) {
  CompleteChapter(player, request.chapterId);
  // CompleteChapter leaves the following elements closed; this Update opens them.
  reply.campaignProgress = CampaignPath(player).Update();
}

// A car can open the chapters of its class, and most cars come from calls that have nothing to do with the campaign.
void AnnounceOpenedChapters(Player& player) {
  // This runs after answered calls of every kind, so the walk through the whole campaign is
  // skipped when no chapter depends on a car class.
  if (!FindRecord(player.prefabs.campaignChapters, &schema::TCampaignChapter::unlockType,
                  schema::TChapterUnlockType::CarClassObtained))
    return;
  const schema::TCampaignProgress progress = CampaignPath(player).Update();
  // Unlock reports each element once, so whatever an earlier Update has opened is not pushed
  // again. The list can hold tiers and races besides chapters.
  if (!progress.unlocks.empty())
    player.Push(schema::TEventType::campaign_chapter_unlocked,
                schema::TChapterUnlockedEvent{.campaignProgress = progress, .unlocks = progress.unlocks});
}

// The array exists for its initialisers, which register the handlers when the program starts. Its
// values are not read.
[[maybe_unused]] const bool campaignCalls[] = {
    OnAnswered(AnnounceOpenedChapters),
    Answer<TRpcMethod::get_campaign_progress, GetCampaignProgress>(),
    Answer<TRpcMethod::campaign_start_race, StartCampaignRace>(),
    AnswerReport<TRpcMethod::campaign_end_race, EndCampaignRace>(),
    Answer<TRpcMethod::campaign_autorace, CampaignAutorace>(),
    Answer<TRpcMethod::claim_campaign_chapter_reward, ClaimChapterReward>(),
    Answer<TRpcMethod::claim_campaign_progress_reward, ClaimProgressReward>(),
    AnswerDevelopers<TRpcMethod::cheat_unlock_campaign_race, CheatUnlockRace>(),
    AnswerDevelopers<TRpcMethod::cheat_unlock_tier, CheatUnlockTier>(),
    AnswerDevelopers<TRpcMethod::cheat_complete_chapter_races, CheatCompleteChapter>(),
};

}  // namespace

// Marks the goals without granting their rewards, and since RewardOnce pays only for unset flags,
// later runs will not pay them either. The caller has to run Update to open what follows and to
// refresh stars and percentages.
void CompleteChapter(Player& player, const std::string& chapterId) {
  CampaignPath campaign(player);
  auto chapter = campaign.FindChapter(chapterId);
  if (!chapter) throw Refusal("No such chapter");
  campaign.OfChapter(chapterId).unlocked = true;
  for (const std::string& id : chapter->normalRaces) {
    const TCampaignRacePrefab& race = *campaign.FindRace(id);
    TCampaignRaceProgress& progress = campaign.OfRace(id);
    progress.unlocked = true;
    // The flags are assigned, not or-ed: a main race gets its stars, hidden object and trick, an
    // optional race just its additional goal, and flags of the other kind become false.
    progress.oneStarGoalReached = progress.twoStarsGoalReached = progress.threeStarsGoalReached =
        IsMain(race);
    progress.hiddenGoalReached = progress.tricksGoalReached = IsMain(race);
    progress.additionalGoalReached = !IsMain(race);
    NotePlay(player, race, progress, false);
  }
}

}  // namespace zr
