/*
 * Keeps a player's progress through the seasons: experience, levels, the pass and the trials. The
 * profile has one progress record for each season, and the running season's id selects the one
 * that calls work on. Experience and bought levels both end in RaiseSeasonLevel, which pays and
 * announces the new level. RenewSeason is the boundary between seasons: it adds the record that
 * the other functions need, closes the records of ended seasons by mail, and opens trials that
 * have started. The rewards of an ended season come from the archive, as the running configuration
 * may have dropped them.
 */
#include "foundation/containers/lists.h"
#include "gameserver/calls/progress/mail.h"
#include "gameserver/calls/progress/seasons.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/calls/races/races.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/wallet.h"
#include "gameserver/store/season_archive.h"
#include "schema/enumerations/rpc.h"
#include "schema/enumerations/seasons.h"
#include "schema/types/seasons_calls.h"

namespace zr {
namespace {

using schema::TRpcMethod;
using schema::TSeasonPassStatus;
using schema::TSeasonProgress;
using schema::TSeasonProgressUpdateEventType;

constexpr int32_t firstLevel = 1;
constexpr int64_t mostLevelsAtOnce = 100;  // each level is one push

int32_t SeasonTimestamp(const std::string& text) { return ToUnixTimestamp(ParseDateTime(text).value()); }

// The number of rows is taken as the pass's highest level, and AddSeasonExp picks a row by its
// position. A season's rows must therefore stand in the order of their levels, from 1 and without
// gaps.
Rows<schema::TSeasonReward> PassLevels(const Player& player, const std::string& seasonId) {
  return FindRecords(player.prefabs.seasonPass, &schema::TSeasonReward::seasonId, seasonId);
}

bool HasPass(const TSeasonProgress& progress) {
  return progress.status != TSeasonPassStatus::SeasonPassBasic;
}

// Notes the reward as claimed. False when it was already.
bool ClaimLevelReward(TSeasonProgress& progress, int32_t level, const std::string& reward, bool premium) {
  // The claims are kept by level and by track, so a reward that stands on both tracks of a level
  // can be claimed once from each.
  schema::TSeasonRewardInfo& info = EntryFor(progress.rewardsInfo, level);
  auto &ofFreeTrack = info.claimedFreeRewards.Edit(), &ofPremiumTrack = info.claimedPremiumRewards.Edit();
  return (premium ? ofPremiumTrack : ofFreeTrack).insert(reward);
}

// Needs a running season with progress, since the lookup's result is used unchecked. `sourceId` is
// what the call noted in `seasonExpSource` before it granted anything.
void PushSeasonProgress(Player& player, TSeasonProgressUpdateEventType type, const Items& rewards,
                        int64_t exp, bool paid) {
  player.Push(schema::TEventType::season_progress_update,
              schema::TSeasonProgressUpdateEvent{.type = type,
                                                 .seasonId = FindSeasonProgress(player)->id,
                                                 .rewards = rewards,
                                                 .expChange = int32_t(exp),
                                                 .paid = paid,
                                                 .sourceId = player.seasonExpSource});
}

// Levels beyond the pass pay at once; the others are claimed reward by reward.
void RaiseSeasonLevel(Player& player, TSeasonProgress& progress, int64_t exp, bool paid) {
  // With a pass of 50 levels, the step from 49 to 50 pays nothing here, while the one from 50 to
  // 51 pays the extra reward. The running season is used unchecked, so callers must have found its
  // progress first.
  bool beyondPass = ++progress.level.Edit() > std::ssize(PassLevels(player, progress.id));
  Items rewards =
      Grant(player, beyondPass ? *FindRunningSeason(player)->extraLevelReward : Items()).Received();
  PushSeasonProgress(player, TSeasonProgressUpdateEventType::LevelUp, rewards, exp, paid);
}

// Mails what the player has left of the rewards of a season that is over, and marks its levels as done. False when that
// was done before.
bool CloseSeason(Player& player, TSeasonProgress& ended) {
  // The entry of level 1 doubles as the mark for the whole season. It is set before anything is
  // collected, so a second closing ends here even if the first had nothing to mail.
  if (std::exchange(EntryFor(ended.rewardsInfo, firstLevel).allRewardsClaimed.Edit(), true)) return false;
  Items items;
  const schema::SeasonRewards rewards = SeasonArchive(player.call.database).RewardsOf(ended.id);
  for (const auto& level : rewards.levels) {
    // Relies on the archive's levels being in ascending order: at level 12, the first row above 12
    // ends the loop.
    if (level->level > ended.level) break;
    for (const std::string& reward : level->freeReward)
      if (ClaimLevelReward(ended, level->level, reward, false)) items.push_back(reward);
    // The premium track counts only for a player who has the pass at the time of closing.
    for (const std::string& reward : level->premiumReward)
      if (HasPass(ended) && ClaimLevelReward(ended, level->level, reward, true)) items.push_back(reward);
    // Replaces the whole entry, so the lists of single claims go and only the mark stays. For
    // level 1 this keeps the mark that was set at the top.
    EntryFor(ended.rewardsInfo, level->level) = {.allRewardsClaimed = true};
  }
  // An archive from before it kept trials leaves them to the running configuration.
  const Rows<schema::TSeasonTrialTaskPrefab>& trialTasks =
      rewards.trialTasks.empty() ? player.prefabs.seasonTrialTaskPrefab : rewards.trialTasks;
  for (const auto& trial : ended.trialProgress)
    for (const auto& row :
         FindRecords(trialTasks, &schema::TSeasonTrialTaskPrefab::trialId, trial->trialId)) {
      auto task = FindRecord(trial->currentProgresses, &schema::TDailyTaskProgress::id, row->taskId);
      // The pass is checked first because ClaimTask marks a finished task as taken. Trials that
      // were never opened for the player have no progress and bring nothing.
      if ((!row->premium || HasPass(ended)) && ClaimTask(task.get()) == TaskClaim::Granted)
        items.insert(items.end(), row->rewards.begin(), row->rewards.end());
    }
  if (!items.empty())
    SendMail(player, {.type = schema::MailType::UnclaimedSeasonPassRewards,
                      .items = items,
                      .templateKey = "SeasonEnd",
                      .content = ended.id});
  // True even without a letter, as the caller has to announce the end of the season in either
  // case.
  return true;
}

// Trials have start times of their own within the season. One that starts later is skipped now and
// opens with the first RenewSeason after its start, not at that very moment.
void OpenTrials(Player& player, TSeasonProgress& progress) {
  for (const auto& trial :
       FindRecords(player.prefabs.seasonTrialPrefab, &schema::TSeasonTrialPrefab::seasonId, progress.id)) {
    if (SeasonTimestamp(trial->startTime) > player.timestamp) continue;
    TaskList& tasks =
        RowFor(progress.trialProgress, &schema::TTrialProgress::trialId, *trial->id).currentProgresses;
    for (const auto& row : player.prefabs.seasonTrialTaskPrefab)
      if (row->trialId == trial->id) AddTask(player, tasks, row->taskId);
  }
}

void GetSeasonStatus(Player& player, schema::TGetSeasonStatusResponse& reply) {
  auto season = FindRunningSeason(player);
  reply.seasonId = season ? *season->seasonId : "";
  reply.startTime = season ? SeasonTimestamp(season->startTime) : 0;
  // Between seasons the id is empty and the start 0, but there is still an end, for which
  // SeasonEnd takes the next Monday.
  reply.endTime = SeasonEnd(player);
}

schema::TClaimSeasonLevelRewardResponseCode ClaimSeasonLevelReward(
    Player& player, const schema::TClaimSeasonLevelRewardRequest& request,
    schema::TClaimSeasonLevelRewardResponse& reply) {
  using enum schema::TClaimSeasonLevelRewardResponseCode;
  auto progress = FindSeasonProgress(player);
  if (!progress || request.level > progress->level) return not_available;
  auto level = FindRecord(PassLevels(player, progress->id), &schema::TSeasonReward::level, request.level);
  // The reward is a text from the request that goes on to Grant as it is, so it must be one that
  // this level lists on the requested track.
  if (!level || !Contains(request.premium ? *level->premiumReward : *level->freeReward, *request.reward))
    return not_available;
  if (request.premium && !HasPass(*progress)) return premium_required;
  // The last check, because it notes the claim. Any earlier, a player without the pass would lose
  // the reward by asking for it.
  if (!ClaimLevelReward(*progress, request.level, request.reward, request.premium)) return already_claimed;
  reply.rewards = Grant(player, {request.reward}).Received();
  return ok;
}

struct TrialTask {
  // Null when there is no such task, or the player lacks its pass.
  schema::TDailyTaskProgress* progress = nullptr;
  // May be filled although `progress` is null, when the configuration has the task but the
  // player's list doesn't.
  Items rewards;
};

// The trial is looked for in the player's progress, so one that has not been opened gives an empty
// result. A premium task without the pass does too, which the caller can't tell from a task that
// doesn't exist.
TrialTask FindTrialTask(Player& player, const std::string& trialId, const std::string& taskId) {
  auto season = FindSeasonProgress(player);
  auto trial =
      season ? FindRecord(season->trialProgress, &schema::TTrialProgress::trialId, trialId) : nullptr;
  for (const auto& row : player.prefabs.seasonTrialTaskPrefab)
    if (trial && row->trialId == trialId && row->taskId == taskId && (!row->premium || HasPass(*season)))
      return {FindRecord(trial->currentProgresses, &schema::TDailyTaskProgress::id, taskId).get(),
              row->rewards};
  return {};
}

schema::TTrialTaskRewardResult ClaimTrialTask(Player& player,
                                              const schema::TGetTrialTaskRewardRequest& request,
                                              schema::TGetTrialTaskRewardResponse& reply) {
  using enum schema::TTrialTaskRewardResult;
  TrialTask task = FindTrialTask(player, request.trialId, request.taskId);
  TaskClaim claim = ClaimTask(task.progress);
  if (claim != TaskClaim::Granted)
    return claim == TaskClaim::AlreadyTaken ? already_collected : not_available;
  // Must be set before the grant: season experience among the rewards is announced with this
  // source.
  player.seasonExpSource = request.taskId;
  reply.reward = Grant(player, task.rewards).ReceivedText();
  return success;
}

auto ProgressTrialAd(Player& player, const schema::TTrialTasksProgressSpecialAdRequest& request,
                     schema::TProgressSpecialAdResponse& reply) {
  TrialTask task = FindTrialTask(player, request.trialId, request.taskId);
  player.seasonExpSource = request.taskId;
  return WatchTaskAd(player, task.progress, AdLimit::TrialTask, task.rewards, reply);
}

[[maybe_unused]] const bool seasonCalls[] = {
    Answer<TRpcMethod::get_season_status, GetSeasonStatus>(),
    Answer<TRpcMethod::claim_season_level_reward, ClaimSeasonLevelReward>(),
    Answer<TRpcMethod::trial_task_reward, ClaimTrialTask>(),
    Answer<TRpcMethod::trial_progress_special_ad, ProgressTrialAd>(),
};

}  // namespace

// The start belongs to the season and the end doesn't, so when one season ends at the second in
// which the next starts, just one is running. If two overlap, the first in the configuration
// counts.
std::shared_ptr<const schema::TSeasonConfig> FindRunningSeason(const Player& player) {
  for (const auto& season : player.prefabs.seasonsConfig)
    if (SeasonTimestamp(season->startTime) <= player.timestamp &&
        player.timestamp < SeasonTimestamp(season->endTime))
      return season;
  return nullptr;
}

// Null in two cases: no season is running, or one is but RenewSeason has not added its record yet.
// Callers must be ready for both.
std::shared_ptr<TSeasonProgress> FindSeasonProgress(const Player& player) {
  auto season = FindRunningSeason(player);
  return season ? FindRecord(player.Server().seasonProgressList, &TSeasonProgress::id, season->seasonId)
                : nullptr;
}

int32_t SeasonEnd(const Player& player) {
  auto season = FindRunningSeason(player);
  // Without a season, the Monday after today: on a Wednesday that is five days ahead.
  return season ? SeasonTimestamp(season->endTime) : TimestampOfDay(MondayOf(player.today) + daysPerWeek);
}

// Turns experience into levels and keeps the rest. At level 3 with 50 held, a gain of 200 and a
// cost of 100 for each level, 250 pay for levels 4 and 5 and 50 remain. Without a season's
// progress the experience is lost.
void AddSeasonExp(Player& player, int64_t exp) {
  auto progress = FindSeasonProgress(player);
  if (!progress) return;
  Rows<schema::TSeasonReward> levels = PassLevels(player, progress->id);
  int32_t startLevel = progress->level;
  int64_t held = progress->exp + exp;
  for (;;) {
    // Positions count from 0 and levels from 1, so the row at the current level's number is the
    // next level's. Past the pass there is none, and the season's extra cost applies.
    auto next = At(levels, progress->level);
    int32_t needed = next ? *next->exp : *FindRunningSeason(player)->extraLevelExp;
    // A cost of zero would be met again and again, so it ends the climb. At the limit of 100
    // levels the unspent experience is kept, and the next gain goes on from there.
    if (needed <= 0 || held < needed || progress->level - startLevel == mostLevelsAtOnce) break;
    held -= needed;
    // Only the first push carries the gain, so a game that adds up the changes doesn't count it
    // once for each level.
    RaiseSeasonLevel(player, *progress, progress->level == startLevel ? exp : 0, false);
  }
  progress->exp = int32_t(std::min<int64_t>(held, INT32_MAX));
  // Each level gained has had its own push, so this one is for a gain that reached none.
  if (progress->level == startLevel)
    PushSeasonProgress(player, TSeasonProgressUpdateEventType::ExpUpdate, {}, exp, false);
}

// Refuses before the first level is raised, so a purchase isn't given in part. The held experience
// stays as it is.
void AddSeasonLevels(Player& player, int64_t levels) {
  if (levels > mostLevelsAtOnce) throw Refusal("Too many levels at once");
  if (auto progress = FindSeasonProgress(player))
    for (int64_t i = 0; i < levels; i++) RaiseSeasonLevel(player, *progress, 0, true);
}

bool ApplySeasonPass(Player& player, const std::string& shopItemId) {
  using enum TSeasonPassStatus;
  auto sells = [&](const auto& season) {
    return season->standardShopItemId == shopItemId || season->vipShopItemId == shopItemId ||
           season->upgradeShopItemId == shopItemId;
  };
  // An item that no season sells as a pass needs nothing from here and counts as a success. False
  // is for a pass that can't be applied now.
  if (std::ranges::none_of(player.prefabs.seasonsConfig, sells)) return true;
  auto season = FindRunningSeason(player);
  auto progress = FindSeasonProgress(player);
  // The item may be the pass of another season than the running one.
  if (!progress || !sells(season)) return false;
  // The upgrade needs the standard pass, and the other two need a player without one. This also
  // stops the same pass from being applied twice.
  if (progress->status != (season->upgradeShopItemId == shopItemId ? SeasonPassStandard : SeasonPassBasic))
    return false;
  // The VIP pass and the upgrade both lead to the VIP status, and both bring its reward.
  progress->status = season->standardShopItemId == shopItemId ? SeasonPassStandard : SeasonPassVip;
  Items rewards = Grant(player, progress->status == SeasonPassVip ? *season->vipReward : Items()).Received();
  PushSeasonProgress(player, TSeasonProgressUpdateEventType::StatusUpdate, rewards, 0, true);
  return true;
}

// The new season begins before the old one is closed, because each letter throws away old ones, whose experience is for it.
void RenewSeason(Player& player) {
  auto season = FindRunningSeason(player);
  auto& seasons = player.Server().seasonProgressList;
  const bool begins = season && !FindSeasonProgress(player);
  if (begins)
    AddRow(seasons, {.id = season->seasonId,
                     .status = TSeasonPassStatus::SeasonPassBasic,
                     .exp = 0,
                     .rewardsInfo = decltype(TSeasonProgress::rewardsInfo)::FieldValue(),
                     .level = firstLevel,
                     .trialProgress = Rows<schema::TTrialProgress>()});
  bool hasEnded = false;
  // Without a running season, each record is one to close. `|=` still calls CloseSeason after an
  // earlier one was true, where `||` would skip the rest.
  for (const auto& progress : seasons)
    if (!season || progress->id != season->seasonId) hasEnded |= CloseSeason(player, *progress);
  if (hasEnded) MailLeagueSeasonReward(player);
  if (begins || hasEnded) player.Push(schema::TEventType::season_status_update, schema::TDummyStruct());
  // Runs on each renewal and not just when a season begins, because trials start at different
  // times.
  if (auto progress = FindSeasonProgress(player)) OpenTrials(player, *progress);
}

}  // namespace zr
