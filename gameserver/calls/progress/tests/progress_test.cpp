/*
 * Plays through tasks, the season pass, letters, login rewards and the tutorial as a client would,
 * with a joined player who sends calls to a test server. A typical test acts, moves the server's
 * time on with PassDays or Pass, and then checks replies, pushes, letters and the player's
 * profile. Do expects a call to succeed and Refused expects the given code. After Start or
 * StartChanged the player has to join again before the next call. Many expected values depend on
 * the exact order of races, days and claims, so a step added in between can shift them.
 */
#include "foundation/containers/lists.h"
#include "gameserver/tests/server_test.h"
#include "schema/types/campaign_calls.h"
#include "schema/types/economy_calls.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/lootboxes_calls.h"
#include "schema/types/mail.h"
#include "schema/types/mail_calls.h"
#include "schema/types/matchmaking.h"
#include "schema/types/progress_calls.h"
#include "schema/types/seasons.h"
#include "schema/types/seasons_calls.h"
#include "schema/types/tasks.h"
#include "schema/types/tasks_calls.h"

namespace zr {
namespace {

using schema::MailType;
using schema::TCashType;
using schema::TEventType;
using schema::TRpcMethod;

class ProgressTest : public ServerTest {
 protected:
  // Runs one race from start to end and reports `counters` with it, so each call also adds one
  // race to the tasks that count races.
  void LoseRace(schema::TRaceTasksResult counters = {}) {
    player->Do<TRpcMethod::campaign_start_race>(
        {.raceId = "race_1_1", .carBaseId = schema::CarBaseId::Slugward_V02});
    player->Do<TRpcMethod::campaign_end_race>(
        {.raceId = "race_1_1", .oneStarParam = 6, .tasksResult = counters});
  }
  // The newest record. Once a new season begins this is another one, so a test that needs
  // something of the old season must copy it first.
  const schema::TSeasonProgress& Season() { return *player->half.seasonProgressList->back(); }
  // Asks the server anew each time. Looking doesn't mark a letter as read, so the same one can
  // turn up in several looks.
  Rows<schema::Mail> Unread(MailType type) {
    return player->Do<TRpcMethod::get_unread_mail_by_types>({.types = {type}}).mails;
  }
};

TEST_F(ProgressTest, RacesAdvanceAllThreeKindsOfTasks) {
  const schema::TGetDailyTaskRewardRequest daily{.id = "play_n_races_3"};
  const schema::TNutClaimTaskRewardRequest newUser{.day = 1, .taskId = "play_n_races_3"};
  const schema::TGetTrialTaskRewardRequest trial{.trialId = "Week 1", .taskId = "perform_takedowns_20"};
  // A negative counter must not leave the trial below 0. After this race and the next one the
  // trial stands at 19 of 20 and the race tasks at 2 of 3, so all three claims are refused.
  LoseRace({.performTakedowns = -5});
  LoseRace({.performTakedowns = 19});
  player->Refused<TRpcMethod::get_daily_task_reward>(daily, "not_available");
  player->Refused<TRpcMethod::nut_claim_task_reward>(newUser, "not_available");
  player->Refused<TRpcMethod::trial_task_reward>(trial, "not_available");

  // The third race completes all three tasks. AdvanceTask adds just the missing takedown of this
  // huge count, so the value stops at the goal.
  LoseRace({.performTakedowns = INT64_MAX});
  EXPECT_EQ(player->Do<TRpcMethod::get_daily_task_reward>(daily).reward, "SeasonExp#40,Coin#5");
  player->Do<TRpcMethod::nut_claim_task_reward>(newUser);
  player->Do<TRpcMethod::trial_task_reward>(trial);
  EXPECT_EQ(player->Pushes<TEventType::season_progress_update>().back().sourceId, trial.taskId);
  player->Refused<TRpcMethod::get_daily_task_reward>(daily, "already_collected");
  player->Refused<TRpcMethod::nut_claim_task_reward>(newUser, "already_claimed");
  player->Refused<TRpcMethod::trial_task_reward>(trial, "already_collected");

  // A reward in the reply means that one video was enough and that the task was claimed along with
  // it. The second call then meets a completed task.
  EXPECT_FALSE(player->Do<TRpcMethod::daily_tasks_progress_special_ad>().reward.empty());
  player->Refused<TRpcMethod::daily_tasks_progress_special_ad>({}, "already_completed");
  player->Refused<TRpcMethod::trial_progress_special_ad>({.trialId = "Week 1", .taskId = "special_ad_3"},
                                                         "not_available");
  // WatchTaskAd gives the same answer for a missing task and for one of another type, so a video
  // can't advance a task about upgrades.
  player->Refused<TRpcMethod::trial_progress_special_ad>({.trialId = "Week 1", .taskId = "upgrade_car_3"},
                                                         "not_available");
  // The second day's tasks aren't open yet. The same call succeeds below, after a day has passed.
  player->Refused<TRpcMethod::nut_progress_special_ad>({.day = 2}, "not_available");

  PassDays(1);
  // The list has been renewed, so the answer is no longer "already_collected": ClaimTask looks at
  // the completed flag before the rewarded one.
  player->Refused<TRpcMethod::get_daily_task_reward>(daily, "not_available");
  player->Do<TRpcMethod::nut_progress_special_ad>({.day = 2});
  // The points come from claiming. The login task of day 1 is done but not yet claimed, and its
  // claim is what brings the player to 30.
  player->Refused<TRpcMethod::nut_claim_points_reward>({.points = 30}, "not_available");
  player->Do<TRpcMethod::nut_claim_task_reward>({.day = 1, .taskId = "log_in_1"});
  player->Do<TRpcMethod::nut_claim_points_reward>({.points = 30});
  player->Refused<TRpcMethod::nut_claim_points_reward>({.points = 30}, "already_claimed");

  // Left completed but unclaimed on purpose, so that the letter sent when these tasks end has a
  // reward to carry.
  player->Do<TRpcMethod::cheat_nut_complete_task>({.day = 2, .taskId = "open_box_1"});
  PassDays(9);
  EXPECT_FALSE(player->Do<TRpcMethod::new_user_tasks_state>().newUserTasksState->available);
  EXPECT_EQ(Unread(MailType::NewUserTasksUnclaimedRewards).at(0)->attachment->itemIds, Items{"Ticket#2"});
}

TEST_F(ProgressTest, TheTimeInTheAirAddsUpOverRaces) {
  // Looks the record up on each call, because a new day can replace the list and the task isn't
  // drawn every day.
  const auto task = [&] {
    return FindRecord(player->half.dailyTasksState->currentProgresses, &schema::TDailyTaskProgress::id,
                      "spend_time_in_air_5");
  };
  for (int day = 0; day < 27 && !task(); day++) PassDays(1);  // until it is drawn
  ASSERT_TRUE(task());
  LoseRace({.spendTimeInAir = 190});
  EXPECT_EQ(task()->value, 1);
  // The two races make 380 together, which counts as 3. Rounding each race down by itself would
  // give 1 + 1 = 2, so the remainder of the first race has to be kept.
  LoseRace({.spendTimeInAir = 190});
  EXPECT_EQ(task()->value, 3);
}

TEST_F(ProgressTest, TheSeasonPassPaysWhatWasReachedAndBought) {
  const schema::TClaimSeasonLevelRewardRequest free{.level = 2, .reward = "Ticket#5"};
  const schema::TClaimSeasonLevelRewardRequest premium{.level = 2, .reward = "Gear#1000", .premium = true};
  player->Refused<TRpcMethod::claim_season_level_reward>(free, "not_available");
  // The experience brings level 2 within reach, and the coins are for the purchases below. Of the
  // 130, 10 remain afterwards: `exp` holds the rest that counts towards the next level, not the
  // total.
  player->Cheat({"SeasonExp#130", "Coin#3000"});
  EXPECT_TRUE(player->wire.TakePushes<schema::TSeasonProgressUpdateEvent>(TEventType::season_progress_update)
                  .size() == 1);
  EXPECT_EQ(Season().exp, 10);
  // The level is reached, but the reward named in the request must also be one that this level
  // offers.
  player->Refused<TRpcMethod::claim_season_level_reward>({.level = 2, .reward = "Coin#9999"},
                                                         "not_available");
  player->Refused<TRpcMethod::claim_season_level_reward>(premium, "premium_required");
  player->Do<TRpcMethod::claim_season_level_reward>(free);
  player->Refused<TRpcMethod::claim_season_level_reward>(free, "already_claimed");

  // The upgrade needs the plain pass first. Until then it is refused with the same code as a
  // second purchase, and no update is pushed.
  player->Refused<TRpcMethod::buy_funds>({.shopItemId = "season_pass_upgrade"}, "already_has");
  EXPECT_TRUE(player->Pushes<TEventType::season_progress_update>().empty());
  player->Do<TRpcMethod::buy_funds>({.shopItemId = "season_pass"});
  // The push follows the reply, whose profile the client needs for it.
  EXPECT_TRUE(player->wire.TakePushes<schema::TSeasonProgressUpdateEvent>(TEventType::season_progress_update)
                  .empty());
  EXPECT_EQ(player->Pushes<TEventType::season_progress_update>().at(0).type,
            schema::TSeasonProgressUpdateEventType::StatusUpdate);
  player->Refused<TRpcMethod::buy_funds>({.shopItemId = "season_pass"}, "already_has");
  player->Do<TRpcMethod::claim_season_level_reward>(premium);
  player->Do<TRpcMethod::buy_funds>({.shopItemId = "season_pass_upgrade"});
  // The upgrade pays the season's `vipReward`, whose first entry is the id of a car.
  const std::string car = catalogue.prefabs.seasonsConfig->at(0)->vipReward->at(0);
  EXPECT_TRUE(player->Owns(ParseEnum<schema::CarBaseId>(car).value())) << car;

  player->Do<TRpcMethod::buy_funds>({.shopItemId = "addSeasonLevels", .count = 4});
  EXPECT_EQ(Season().level, 22);
  EXPECT_EQ(player->Pushes<TEventType::season_progress_update>().back().rewards, Items{"Gear#1000"});

  // A copy, since Season() returns the next season's record after the 28 days.
  std::string first = Season().id;
  PassDays(28);
  EXPECT_EQ(player->Pushes<TEventType::season_status_update>().size(), 1u);
  EXPECT_NE(player->Do<TRpcMethod::get_season_status>().seasonId, first);
  EXPECT_EQ(Season().level, 1);
  EXPECT_EQ(player->half.seasonProgressList->at(0)->level, 22);  // the ended season's record stays
}

// The cars of the passes take turns, and an ended season's pass isn't in the configuration any more.
TEST_F(ProgressTest, ASeasonOwesItsOwnRewardsHoweverLateThePlayerComesBack) {
  const auto pass = FindRecords(prefabs.seasonPass, &schema::TSeasonReward::seasonId, Season().id);
  const auto buyPass = [&] {
    player->Cheat({"Coin#9000"});
    player->Do<TRpcMethod::buy_funds>({.shopItemId = "season_pass"});
    // Added to the level that a player starts with, these levels are enough for the whole pass:
    // the second player below claims every reward in it.
    player->Do<TRpcMethod::buy_funds>({.shopItemId = "addSeasonLevels", .count = 19});
  };
  buyPass();
  Items left;
  for (const auto& level : pass) {
    // Levels 3, 6, 9 and so on are claimed, and the others go to `left`. The letter is compared
    // with `left` item by item, so the order here matters: by level, with free rewards before
    // premium ones.
    const bool isClaimed = level->level % 3 == 0;
    for (const auto& [rewards, premium] :
         {std::pair(*level->freeReward, false), std::pair(*level->premiumReward, true)}) {
      if (!isClaimed) std::ranges::copy(rewards, std::back_inserter(left));
      for (const std::string& reward : isClaimed ? rewards : Items())
        player->Do<TRpcMethod::claim_season_level_reward>(
            {.level = level->level, .reward = reward, .premium = premium});
    }
  }
  // The first player is set aside with rewards unclaimed and doesn't join again until three
  // seasons have ended. The new player takes everything, as the contrast.
  const std::unique_ptr<TestPlayer> hasLeftSome = std::exchange(player, Join());
  buyPass();
  for (const auto& level : pass) {
    for (const std::string& reward : level->freeReward)
      player->Do<TRpcMethod::claim_season_level_reward>({.level = level->level, .reward = reward});
    for (const std::string& reward : level->premiumReward)
      player->Do<TRpcMethod::claim_season_level_reward>(
          {.level = level->level, .reward = reward, .premium = true});
  }
  // Whoever stays online gets a letter at each season's end, and the first one expires.
  Start();
  player = Join(player.get());
  PassDays(28);
  // Nothing was left unclaimed, so the season's end sends no such letter.
  EXPECT_TRUE(Unread(MailType::UnclaimedSeasonPassRewards).empty());

  // Together with the 28 days above this makes 84, so the first player's season is long over.
  PassDays(56);
  // A server of before the archive knows none of it.
  Database(folder.Path() / "accounts.sqlite").Execute("DELETE FROM seasons");
  Start();
  player = Join(hasLeftSome.get());
  const Rows<schema::Mail> mails = Unread(MailType::UnclaimedSeasonPassRewards);
  // A single letter, although several seasons have ended: the ones the player was away for add
  // none.
  ASSERT_EQ(mails.size(), 1u);
  EXPECT_EQ(*mails[0]->attachment->itemIds, left);
}

TEST_F(ProgressTest, TasksThatWereDonePayByMailWhenTheirTimeIsOver) {
  // The first race already completes the trial with its 20 takedowns, and the third completes the
  // daily task. Neither is claimed, so both have to be paid by letter.
  for (int i = 0; i < 3; i++) LoseRace({.performTakedowns = 20});
  auto mailed = [&](MailType type) {
    Items items;
    for (const auto& mail : Unread(type))
      std::ranges::copy(*mail->attachment->itemIds, std::back_inserter(items));
    // The items of all letters of the type are put in one list, so the tests below count a reward
    // wherever it was attached.
    return items;
  };
  PassDays(1);
  EXPECT_EQ(std::ranges::count(mailed(MailType::AdminResourcePack), "Coin#5"), 1);
  // A trial that the configuration no longer has pays, too.
  StartChanged(
      "tasks.json",
      R"({"trialId": "Week 1", "taskId": "perform_takedowns_20", "rewards": ["SeasonExp#150", "Gear#300"], "premium": false},)",
      "");
  player = Join(player.get());
  // Day 27 of the season. The races that follow complete the daily task again, just before the day
  // and the season end together.
  PassDays(26);
  for (int i = 0; i < 3; i++) LoseRace();
  PassDays(1);  // the season's last night
  // One from the first day, whose letter is still unread, and one from today. The days without
  // races in between paid nothing.
  EXPECT_EQ(std::ranges::count(mailed(MailType::AdminResourcePack), "Coin#5"), 2);
  EXPECT_TRUE(Contains(mailed(MailType::UnclaimedSeasonPassRewards), std::string("SeasonExp#150")));
  PassDays(56);  // a letter that nobody has read pays when it is thrown away
  // Nobody has raced in the season that runs by now. Its level rises through the experience in the
  // expired letters, which goes to the running season and not to the one that earned it.
  EXPECT_GT(Season().level, 1);
}

TEST_F(ProgressTest, ADoneTaskPaysWhatTheRunningConfigurationSaysOrElseWhatItSaid) {
  for (int i = 0; i < 3; i++) LoseRace();
  const auto restartWith = [&](const char* row) {
    StartChanged("season.json", R"({"id": "play_n_races_3", "rewards": ["SeasonExp#40", "Coin#5"]},)", row);
    player = Join(player.get());
  };
  const schema::TGetDailyTaskRewardRequest task{.id = "play_n_races_3"};
  // Two players complete the same task under the old rewards. One claims it after the change, and
  // the other leaves it until the task is gone.
  const std::unique_ptr<TestPlayer> other = std::exchange(player, Join());
  for (int i = 0; i < 3; i++) LoseRace();
  restartWith(R"({"id": "play_n_races_3", "rewards": ["Coin#7"]},)");
  EXPECT_EQ(player->Do<TRpcMethod::get_daily_task_reward>(task).reward, "Coin#7");
  player = Join(other.get());
  restartWith("");  // the game no longer shows the task
  const auto itemsOf = [](const auto& mail) { return *mail->attachment->itemIds; };
  // The letter carries Coin#7, from the last configuration that still had the task, and not the
  // SeasonExp#40 and Coin#5 of the day it was done.
  EXPECT_EQ(std::ranges::count(Unread(MailType::AdminResourcePack), Items{"Coin#7"}, itemsOf), 1);
  // Sending the letter also marked the task as rewarded, so it can't be paid twice.
  player->Refused<TRpcMethod::get_daily_task_reward>(task, "already_collected");
}

TEST_F(ProgressTest, MailThatExpiresUnreadGivesItsGoods) {
  player->Do<TRpcMethod::offline_end_race>(
      {.raceId = player->Do<TRpcMethod::start_league_race>().raceId, .positionInTeam = 8});
  // Taken after the race, so the reward that waits in the letter isn't part of this balance.
  const int64_t gears = player->Has(TCashType::Gear);
  PassDays(40);
  EXPECT_TRUE(Unread(MailType::OnlineRaceReward).empty());
  // A lower bound, so Gear from elsewhere during the forty days doesn't make the test fail.
  EXPECT_GE(player->Has(TCashType::Gear),
            gears + catalogue.ItemOf(catalogue.rules.leagueDefeatRewards->at(0)).count);
}

TEST_F(ProgressTest, ALetterGivesWhatTheConfigurationStillHas) {
  // Adds a pack to the configuration and makes it a reward of the daily task, next to plain coins.
  // The test later starts the server without the pack.
  StartChanged("season.json", R"("dailyTasks": [
    {"defaults": {"seasonId": "Season {round}", "permanent": true}},
    {"id": "play_n_races_3", "rewards": ["SeasonExp#40", "Coin#5"]},)",
               R"("cashPacks": [{"id": "pack of {round}", "cashType": "Gear", "count": 3}], "dailyTasks": [
    {"defaults": {"seasonId": "Season {round}", "permanent": true}},
    {"id": "play_n_races_3", "rewards": ["pack of {round}", "Coin#7"]},)");
  player = Join(player.get());
  // Two days with the task completed and unclaimed leave two letters: one to be read and one to
  // expire.
  for (int day = 0; day < 2; day++) {
    for (int i = 0; i < 3; i++) LoseRace();
    PassDays(1);
  }
  // From here on the pack's id is unknown. The letters must drop it and still give the coins
  // beside it.
  Start();
  player = Join(player.get());
  const int64_t coins = player->Has(TCashType::Coin);
  Rows<schema::Mail> mails = Unread(MailType::AdminResourcePack);
  // Other letters share this mail type, so the template key picks out those of the daily tasks.
  std::erase_if(mails, [](const auto& mail) { return mail->templateKey != "DailyTasks"; });
  ASSERT_EQ(mails.size(), 2u);
  EXPECT_EQ(mails[0]->attachment->itemIds, Items{"Coin#7"});
  EXPECT_EQ(player->Do<TRpcMethod::mark_mail_read>({.mailId = mails[0]->id}).attachmentReceived,
            Items{"Coin#7"});
  PassDays(40);  // the other one expires
  // 7 coins from the letter that was read and 7 from the one that expired make 14.
  EXPECT_GE(player->Has(TCashType::Coin), coins + 14);
}

TEST_F(ProgressTest, LoginRewardsComeOnceADay) {
  auto collect = [&] {
    // The check itself returns the new letters, and their number tells whether a login reward was
    // due. Reading them at once collects their goods.
    Rows<schema::Mail> mails = player->Do<TRpcMethod::check_daily_login_v2>().mails;
    for (const auto& mail : mails) player->Do<TRpcMethod::mark_mail_read>({.mailId = mail->id});
    return mails.size();
  };
  auto newest = [&] { return *player->half.dailyLogin->lastRewardedDay; };
  EXPECT_EQ(collect(), 1u);
  EXPECT_EQ(newest(), 0);
  EXPECT_EQ(player->half.dailyLogin->endIntervalDayOfYear, 10);  // the Sunday of this week, 10 January
  EXPECT_EQ(collect(), 0u);
  EXPECT_EQ(player->Do<TRpcMethod::claim_first_day_login_rewards>().rewards, Items{"Gear#500"});
  player->Refused<TRpcMethod::claim_first_day_login_rewards>({}, "failed");
  // The first claim is also what starts the run of these rewards.
  EXPECT_EQ(player->half.firstDayLoginInfo->startTimestamp,
            *player->half.firstDayLoginInfo->lastClaimTimestamp);

  EXPECT_TRUE(Unread(MailType::DailyTickets).empty());

  // Less than 24 hours, yet the next reward is due: the date counts, not the time since the last
  // claim.
  Pass(std::chrono::hours(23));  // the next day
  player->Sync();
  EXPECT_EQ(player->Do<TRpcMethod::claim_first_day_login_rewards>().info->progress, 2);

  auto join = [&] {
    player = Join(player.get());
    player->Do<TRpcMethod::get_time>();
  };
  Start();                               // ends the session
  Pass(std::chrono::hours(4 * 24 + 1));  // Saturday, where a quarter of an hour of play earns a second one
  join();
  EXPECT_EQ(collect(), 1u);
  Pass(std::chrono::minutes(10));
  join();  // a lost connection doesn't end it
  // Ten minutes of play aren't enough. With the five below they make the quarter of an hour,
  // counted across the new connection.
  EXPECT_EQ(collect(), 0u);
  Pass(std::chrono::minutes(5));
  EXPECT_EQ(collect(), 1u);
  // Rewards are numbered as they come and not by weekday: Monday's is 0, and Saturday's two are 1
  // and 2.
  EXPECT_EQ(newest(), 2);
  // The second look must find the same single letter and not bring another.
  for (int look = 0; look < 2; look++) EXPECT_EQ(Unread(MailType::DailyTickets).size(), 1u);
  // The third claim gives 3 although it is already Saturday, so missed days don't advance the
  // progress.
  EXPECT_EQ(player->Do<TRpcMethod::claim_first_day_login_rewards>().info->progress, 3);

  // Leads to the Monday after next. The numbering begins again at 0 with the new week, and the
  // first days' rewards are no longer offered.
  PassDays(9);
  EXPECT_EQ(collect(), 1u);
  EXPECT_EQ(newest(), 0);
  player->Refused<TRpcMethod::claim_first_day_login_rewards>({}, "failed");
}

TEST_F(ProgressTest, TheTutorialsLeagueRaceCountsOnce) {
  PassDays(3);  // until a new player's tasks ask for league races too
  player->Do<TRpcMethod::end_tutorial_race>();
  player->Refused<TRpcMethod::end_tutorial_race>({}, "already_received");
  const auto& days = *player->half.newUserTasksState->dailyTasksProgress;
  // One report has to advance three days' lists: as a race, as a league race and as a win. A value
  // of 1 also shows that the refused second call counted nothing.
  for (const auto& [day, id] :
       {std::pair(1, "play_n_races_3"), {2, "play_league_race_2"}, {4, "win_league_race_3"}})
    EXPECT_EQ(FindRecord(days[day], &schema::TDailyTaskProgress::id, id)->value, 1) << id;
  EXPECT_EQ(player->half.completedRaces, 1);  // which lead to the race pass
}

TEST_F(ProgressTest, TheTutorialBoxComesOnceAndIntoTheFirstSlot) {
  // Takes the first slot, so the tutorial box lands in another one and has to be swapped to the
  // front.
  player->Cheat({"small_box_1"});
  player->Do<TRpcMethod::end_tutorial_race>();
  EXPECT_EQ(player->half.leagueDailyReward->points, *prefabs.leagueDailyReward->winPoints);
  EXPECT_EQ(player->half.lootboxInventory->slots[0]->type, "tutorial_box");
  EXPECT_EQ(player->Has(TCashType::LeagueTrophies), *prefabs.trophyRoad[0]->trophy);
  // The box is still in its slot, so the repeated call finds it and grants no second one.
  player->Refused<TRpcMethod::end_tutorial_race>({}, "already_received");
  EXPECT_EQ(player->Do<TRpcMethod::buy_open_lootbox>({.boxIdx = 0}).paid->values[TCashType::Coin], 0);
  player->Do<TRpcMethod::pick_up_lootbox>({.boxIdx = 0});
  // The box has been opened by now, so its absence no longer makes a repeated call restore it,
  // even if the report claims an MVP.
  player->Refused<TRpcMethod::end_tutorial_race>({.mvp = true}, "already_received");
}

// Whoever has raced with friends before. What opens to make room gives its goods and the video's offer, begun or not.
TEST_F(ProgressTest, TheTutorialBoxMakesItselfRoomAmongFiveOthers) {
  for (const bool isBegun : {false, true}) {
    player = Join();
    // Five boxes fill the slots, so one has to make way before the tutorial box can be granted.
    player->Cheat({"small_box_1#5"});
    if (isBegun) player->Do<TRpcMethod::start_open_lootbox>({.boxIdx = 0});
    player->Do<TRpcMethod::end_tutorial_race>();
    const schema::LootboxInventory& held = *player->half.lootboxInventory;
    EXPECT_EQ(held.slots[0]->type, "tutorial_box");
    // Four of the five stay in their slots, and the one from the first slot is now the single
    // instant box.
    EXPECT_EQ(std::ranges::count(*held.slots, "small_box_1", [](const auto& slot) { return *slot->type; }),
              4);
    ASSERT_EQ(held.instantBoxes->size(), 1u);

    const int64_t gears = player->Has(TCashType::Gear);
    // The preview promises what the video adds. Picking the box up with the video must then pay
    // exactly this much Gear.
    const int32_t shown = player
                              ->Do<TRpcMethod::get_lootbox_preview>(
                                  {.attemptIndex = 1, .slotType = schema::TLootboxSlotType::instant})
                              .secondLootbox->gears;
    player->Do<TRpcMethod::pick_up_lootbox>({.instant = true, .withAds = true});
    EXPECT_EQ(player->Has(TCashType::Gear), gears + shown);
    EXPECT_TRUE(player->half.lootboxInventory->instantBoxes.empty());
  }
}

}  // namespace
}  // namespace zr
