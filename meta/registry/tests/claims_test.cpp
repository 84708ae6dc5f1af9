/*
 * Claims six kinds of reward and checks that each is granted exactly once, even if the connection
 * drops around the request. PrepareClaims makes the rewards claimable and returns each claim in
 * two forms, through its service and as a bare request. The tests compare snapshots from
 * Possessions before and after a claim, and ExpectNothingMore then claims again to see that
 * nothing is added. Further tests use the same game for ads, trial tasks, the race pass and the
 * change of day.
 */
#include <algorithm>

#include "meta/login/daily_reward_service.h"
#include "meta/login/first_days_login_reward_service.h"
#include "meta/new_user_tasks/new_user_tasks_manager.h"
#include "meta/registry/services_manager.h"
#include "meta/registry/text_service.h"
#include "meta/seasons/seasons_manager.h"
#include "meta/tasks/daily_tasks_manager.h"
#include "meta/tasks/daily_tasks_service.h"
#include "meta/tasks/trial_tasks_service.h"
#include "meta/tests/economy_fixture.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/cheats.h"
#include "schema/types/economy_calls.h"
#include "schema/types/mail_calls.h"
#include "schema/types/matchmaking.h"
#include "schema/types/sync.h"
#include "server/calls/developer_calls.h"
#include "server/calls/league_calls.h"
#include "server/calls/matchmaking_calls.h"
#include "server/calls/race_calls.h"
#include "server/calls/shop_calls.h"
#include "server/calls/social_calls.h"

namespace zr {

// The services together, in the whole game and against a real game server.

namespace {

using schema::TRpcMethod;

class ClaimsTest : public EconomyTest {
 protected:
  struct Claim {
    const char* name;
    std::function<void()> byService;
    std::function<void()> withLostReply;  // the same request, whose reply never reaches the profile
  };

  // A fatal failure in SetUp keeps the test body from running, so no test goes on with a game that
  // didn't start.
  void SetUp() override { ASSERT_NO_FATAL_FAILURE(StartMidGame()); }

  static DailyRewardService& DailyReward() { return *ServicesManager::GetDailyRewardService(); }
  static FirstDaysLoginRewardService& FirstDays() {
    return *ServicesManager::GetFirstDaysLoginRewardService();
  }
  static std::string Possessions() {
    const schema::ServerProfile& all = Profile::Server();
    // Only what the player owns is copied. Claim marks and times elsewhere in the profile may
    // change without making two snapshots differ.
    schema::ServerProfile owned{.fund = schema::TFund{},
                                .upgradeModelParts = all.upgradeModelParts,
                                .lootboxInventory = all.lootboxInventory,
                                .classMaterials = all.classMaterials,
                                .tierBlueprints = all.tierBlueprints,
                                .tools = all.tools};
    // The funds are rebuilt from their amounts, so that nothing else stored with them enters the
    // comparison.
    for (const auto& [type, amount] : Currencies::LoadFromFunds(*all.fund).ToCurrenciesDictionary())
      owned.fund.Edit().values.Edit()[type] = amount;
    // Of a season only the experience and the level count; a reward that is marked as collected
    // must not look like a grant.
    for (const auto& season : all.seasonProgressList)
      owned.seasonProgressList.Edit().push_back(
          Rows<schema::TSeasonProgress>({{.exp = season->exp, .level = season->level}})[0]);
    return schema::Encode(owned);
  }

  template <TRpcMethod method>
  static std::function<void()> Bare(typename schema::RecordsOf<method>::Request request) {
    // No handler is attached, so the reply changes nothing on this side. The request is copied
    // because the call is made long after Bare has returned.
    return [request] { NetworkServiceManager::Send<method>(request); };
  }

  // Gives the first task that is finished but not yet collected. Without one the test is marked as
  // failed but runs on with an empty id.
  static std::string ClaimableTask(const std::vector<std::shared_ptr<schema::TDailyTaskProgress>>& tasks) {
    for (const auto& task : tasks)
      if (TasksServiceHelper::AwaitsCollection(*task)) return task->id;
    ADD_FAILURE() << "No task waits to be claimed";
    return {};
  }

  // Makes a reward of each kind claimable.
  std::vector<Claim> PrepareClaims() {
    constexpr int racesOfDailyTask = 3;  // one task asks for them every day
    std::string loginMail;
    // The bare claim of the daily login marks this mail as read and so needs its id. The handler
    // writes to a local variable, which works because the replies are handled by the Settle calls
    // below, before the function ends.
    server::CheckDailyLoginV2().OnResult(
        [&](const schema::TUnreadMailResponse& reply) { loginMail = reply.mails->at(0)->id; });
    DailyReward().CheckDailyLogin([] {}, [] { ADD_FAILURE(); });
    // The tasks are completed but not claimed, so that one of them is left for the claim below.
    for (const NewUserTaskDescription& task : NewUserTasksManager::GetTasksForDay(1))
      server::CheatNUTCompleteTask({.day = 1, .taskId = task.Id()});
    // Finishing last is enough for the task that counts races. The 10 takedowns of each race add
    // up to 30, which also completes the trial task for 20.
    for (int i = 0; i < racesOfDailyTask; i++) {
      // The end of a race needs the id that the reply to its start brings, so it is sent from that
      // handler.
      server::OfflineLeagueRaceStartEx().OnResult([](const schema::TStartLeagueRaceResponse& grant) {
        server::OfflineLeagueRaceEnd({.raceId = grant.raceId,
                                      .positionInTeam = 8,
                                      .totalPlayers = 8,
                                      .tasksResult = schema::TRaceTasksResult{.performTakedowns = 10}});
      });
      // Lets a race end before the next one starts.
      Settle();
    }
    // The races have changed the tasks on the server, so the state is fetched anew before the
    // claimable ids are looked up.
    DailyTasksManager::UpdateDailyTasksState();
    Settle();
    const std::string task = ClaimableTask(NewUserTasksManager::State().dailyTasksProgress[1]);
    const std::string daily = ClaimableTask(DailyTasksService::DailyTasksProgress());
    const std::string trial = TrialTasksService::GetAllCurrentTrialPrefab().at(0)->id;
    const std::string trialTask = ClaimableTask(TrialTasksService::GetAllTaskProgress(trial));
    const std::string passReward = SeasonsManager::Instance()->LevelsInfo().GetRewardById(1, 0)->reward;
    // Both forms of a claim ask for the same reward, such as level 1 without premium for the race
    // pass. The functions hold their ids by value, since they run after the locals here are gone.
    return {
        {"race pass", [] { SeasonsManager::ClaimSeasonPassLevelRewards(1, 0, {}); },
         Bare<TRpcMethod::claim_season_level_reward>({.level = 1, .reward = passReward, .premium = false})},
        {"first days", [] { FirstDays().ClaimReward([](auto&) {}, [] {}); },
         Bare<TRpcMethod::claim_first_day_login_rewards>({})},
        {"daily login", [] { DailyReward().Collect([](auto&) {}, 0); },
         Bare<TRpcMethod::mark_mail_read>({.mailId = loginMail})},
        {"new player's task", [task] { NewUserTasksManager::Instance()->ClaimTaskReward(task, 1, {}); },
         Bare<TRpcMethod::nut_claim_task_reward>({.day = 1, .taskId = task})},
        {"daily task",
         [daily] {
           ServicesManager::GetDailyTasksService()->CollectTask(
               1, daily, {}, [](auto&) {}, [] {});
         },
         Bare<TRpcMethod::get_daily_task_reward>({.collectSet = false, .id = daily})},
        {"trial task",
         [=] {
           ServicesManager::GetTrialTasksService()->CollectTask(
               trial, trialTask, [](auto&) {}, [] {});
         },
         Bare<TRpcMethod::trial_task_reward>({.trialId = trial, .taskId = trialTask})},
    };
  }

  void DropConnection() {
    // The subscription belongs to this local object and ends with it; a later call would write to
    // a variable that no longer exists.
    Living listener;
    bool isSynchronised = false;
    // Subscribed before the reconnect, so that its synchronisation can't be missed.
    NetworkServiceManager::Instance()->onSyncSuccess.Add(&listener, [&] { isSynchronised = true; });
    NetworkServiceManager::Instance()->ForceReconnect();
    // A fatal assertion leaves only this function, which is why callers wrap it in
    // ASSERT_NO_FATAL_FAILURE.
    ASSERT_TRUE(FramesUntil([&] { return isSynchronised; }));
    Settle();
  }

  void ExpectNothingMore(const Claim& claim) {
    const std::string granted = Possessions();
    claim.byService();
    Settle();
    // A second grant that only the server knows about would show up after this synchronisation.
    NetworkServiceManager::Instance()->Sync();
    Settle();
    // Compared as a truth value, so that a failure names the claim instead of printing two whole
    // encoded profiles.
    EXPECT_TRUE(Possessions() == granted) << claim.name;
    // After a refusal the garage asks for the daily reward again. That reply would bring the next claim's reward too.
    if (!DailyReward().Checked()) DailyReward().CheckDailyLogin([] {});
    Settle();
    // Only some of the claims are refused with these messages, so the number taken isn't checked.
    log.Take("Cannot Claim First Days Login Reward!");
    log.Take("Can not Collect Trial Task! Code: already_collected");
  }
};

TEST_F(ClaimsTest, ARewardArrivesOnceWhenTheConnectionDropsBeforeTheClaimIsSent) {
  // The claims are all prepared once and then used in turn, so each needs a fresh snapshot to tell
  // its own reward from the earlier ones.
  for (const Claim& claim : PrepareClaims()) {
    const std::string before = Possessions();
    // There is no Settle before the drop, so the connection goes while the claim is still unsent.
    // The reward has to arrive after the reconnect.
    claim.byService();
    ASSERT_NO_FATAL_FAILURE(DropConnection());
    EXPECT_TRUE(Possessions() != before) << claim.name;
    ExpectNothingMore(claim);
  }
}

TEST_F(ClaimsTest, ARewardArrivesOnceWhenTheConnectionDropsBeforeTheReply) {
  for (const Claim& claim : PrepareClaims()) {
    const std::string before = Possessions();
    claim.withLostReply();
    // Here the request does reach the server before the drop. The profile stays as it was until
    // the new synchronisation brings the reward.
    Settle();
    EXPECT_TRUE(Possessions() == before) << claim.name;
    ASSERT_NO_FATAL_FAILURE(DropConnection());
    EXPECT_TRUE(Possessions() != before) << claim.name;
    ExpectNothingMore(claim);
  }
  // With all six rewards claimed, the services themselves must also stop offering them.
  EXPECT_FALSE(DailyReward().HasReward());
  EXPECT_FALSE(FirstDays().IsRewardAvailable());
  EXPECT_TRUE(SeasonsManager::Instance()->LevelsInfo().GetRewardById(1, 0)->collected);
}

TEST_F(ClaimsTest, AnAdCompletesADailyTaskOnceAndTasksEarnPointRewards) {
  std::string outcomes;
  const TasksServiceHelper::AdCallbacks callbacks{[&](const ItemList&) { outcomes += "reward "; },
                                                  [&] { outcomes += "success "; },
                                                  [&](const std::exception*) { outcomes += "refused "; }};
  // Both ads are reported before a reply is handled, so the second one reaches the server too and
  // is refused there. The expected outcome is therefore one reward, one success and one refusal.
  for (int i = 0; i < 2; i++)
    ServicesManager::GetDailyTasksService()->ProgressTaskAd(1, "special_ad_1", "special_ad", callbacks);
  Settle();
  EXPECT_EQ(outcomes, "reward success refused ");
  EXPECT_EQ(log.Take("ProgressDailyTaskAd, return response code"), 1);

  NewUserTasksManager& tasks = *NewUserTasksManager::Instance();
  // Claiming the tasks earns the points that the first points reward asks for, so the whole day is
  // worked through before.
  for (const NewUserTaskDescription& task : tasks.GetTasksForDay(1)) {
    server::CheatNUTCompleteTask({.day = 1, .taskId = task.Id()});
    tasks.ClaimTaskReward(task.Id(), 1, {});
    Settle();
  }
  // A points reward is identified by its threshold, not by its place in the list.
  const int points = tasks.GetRewardsList().at(0)->points;
  const std::string before = Possessions();
  tasks.ClaimPointsReward(points, {});
  Settle();
  EXPECT_TRUE(tasks.IsRewardTaken(points));
  EXPECT_TRUE(Possessions() != before);
}

TEST_F(ClaimsTest, ATrialPaysItsTasksAndKeepsThePremiumOnesForPassHolders) {
  TrialTasksService& trials = *ServicesManager::GetTrialTasksService();
  const SeasonProgress& season = SeasonsManager::Instance()->Progress();
  // The claims themselves aren't used here; the call is made for its races, whose takedowns finish
  // the task collected below.
  PrepareClaims();
  // Read after the preparation, so that the collection alone accounts for one notification less
  // and 300 gears more.
  const int waiting = season.TrialTasksNotificationsCount(), gears = Profile::Gears();
  ItemList rewards;
  trials.CollectTask(
      "Week 1", "perform_takedowns_20", [&](const ItemList& items) { rewards = items; },
      [] { ADD_FAILURE(); });
  Settle();
  EXPECT_EQ(rewards, (ItemList{"SeasonExp#150", "Gear#300"}));
  EXPECT_EQ(Profile::Gears(), gears + 300);
  EXPECT_EQ(season.TrialTasksNotificationsCount(), waiting - 1);

  // The flag stays false when the server refuses, because only the success callback sets it.
  auto watchAd = [&] {
    bool hasCounted = false;
    trials.ProgressTaskAd("Week 1", 3, "special_ad_3", "special_ad",
                          {.onSuccess = [&] { hasCounted = true; }});
    Settle();
    return hasCounted;
  };
  // Without the race pass the ad is refused and logged; after the purchase the very same call
  // succeeds.
  EXPECT_FALSE(watchAd());
  EXPECT_EQ(log.Take("ProgressTrialTaskAd, return response code"), 1);
  const ShopItemPtr pass = SeasonsManager::Instance()->GetStandardPassShopItem();
  const CashAmount price = *ShopItemPrice::GetPrice(pass).TryExtractSingleCurrency();
  // Grants exactly the price, in the currency of the pass. The server has to handle the funds, the
  // purchase and the ad in the order in which they are sent.
  server::CheatAdd(ToText(price.type), price.amount);
  server::BuyFunds(pass->id, price.type);
  EXPECT_TRUE(watchAd());
  EXPECT_EQ(*trials.GetAllTaskPrefabData("Week 1").front().taskPrefab->id, "special_ad_3");
}

TEST_F(ClaimsTest, ANewDayRenewsTasksAndLoginRewards) {
  EXPECT_FALSE(ServicesManager::GetTextService()->GetRandomHint().empty());
  EXPECT_FALSE(
      TrialTasksService::GetAllTaskPrefabData(TrialTasksService::GetAllCurrentTrialPrefab().at(0)->id)
          .empty());
  // All claims are made before any reply is handled, unlike in the tests above, where each one
  // settles first.
  for (const Claim& claim : PrepareClaims()) claim.byService();
  Settle();
  Frames(5);
  EXPECT_FALSE(DailyReward().HasReward());
  EXPECT_FALSE(FirstDays().IsRewardAvailable());
  const int lastDay = NewUserTasksManager::GetLastUnlockedDay();
  auto isRewarded = [](const DailyTasksService::Task& task) { return *task.progress->rewarded; };
  // At least one task has to be rewarded today, or the check for none tomorrow would prove
  // nothing.
  EXPECT_TRUE(std::ranges::any_of(DailyTasksService::GetTasks(), isRewarded));

  ASSERT_NO_FATAL_FAILURE(MoveServerClock(1));
  // Checked separately, since none_of is also true for an empty list.
  EXPECT_FALSE(DailyTasksService::GetTasks().empty());
  EXPECT_TRUE(std::ranges::none_of(DailyTasksService::GetTasks(), isRewarded));
  // Compared with the day read before the clock moved, so the test doesn't depend on how far the
  // player had got.
  EXPECT_EQ(NewUserTasksManager::GetLastUnlockedDay(), lastDay + 1);
  EXPECT_EQ(FirstDays().ClaimDayNumber(), 2);
  DailyReward().CheckDailyLogin([] {}, [] { ADD_FAILURE(); });
  Settle();
  ItemList collected;
  DailyReward().Collect([&](const ItemList& items) { collected = items; }, 0);
  // The items arrive with a later reply, so frames are run until the callback has filled the list.
  ASSERT_TRUE(FramesUntil([&] { return !collected.empty(); }));
  // Both sides have to follow the moved clock: the login reward must be the one for the new day.
  EXPECT_EQ(*DailyReward().CurrentDailyLoginPrefab()->date, ToDateText(UnbiasedTime::Now()));
}

}  // namespace

}  // namespace zr
