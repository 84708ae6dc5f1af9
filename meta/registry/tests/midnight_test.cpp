/*
 * Plays the whole game through midnight and checks that the day, the week and the season roll over
 * while the connection stays up. The fixture keeps two clocks in step: the game's own, and a file
 * from which the server takes its time. StartAt has to come first; then JumpTo skips quiet hours
 * in one step, and RunUntil plays frame by frame across the moment that matters. The test notes
 * the state before midnight, compares it after each of two nights, and permits a new sync only at
 * the end.
 */
#include <algorithm>

#include "meta/login/daily_reward_service.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/mail/mail_service.h"
#include "meta/new_user_tasks/new_user_tasks_manager.h"
#include "meta/offers/offers_helper.h"
#include "meta/registry/services_manager.h"
#include "meta/seasons/seasons_manager.h"
#include "meta/shop/buy_skins_manager.h"
#include "meta/tasks/daily_tasks_service.h"
#include "meta/tasks/trial_tasks_service.h"
#include "meta/tests/economy_fixture.h"
#include "meta/timers/timer_kinds.h"
#include "server/calls/developer_calls.h"
#include "server/calls/lootbox_calls.h"

namespace zr {

namespace {

// The whole game against a game server whose clock follows the game's, so that both pass midnight together.
class MidnightTest : public EconomyTest {
 protected:
  // The clock file has to exist before StartGame passes its path on. The time is written day
  // first, as ParseDateTime reads it.
  void StartAt(std::string_view time) {
    SetServerClock(*ParseDateTime(time));
    ASSERT_NO_FATAL_FAILURE(StartGame({"--clock", (_clock.Path() / "now").string()}));
    server::SetAccountAgeType({.accountType = schema::TAccountType::Adult});
    server::CheatAdd("mid_game");
    Settle();
    NetworkServiceManager::Instance()->Sync();
    Settle();
  }

  // The game's clock moves first, because the server's is then copied from it.
  void JumpTo(std::string_view time) {
    SetTime(time);
    SetServerClock(UnbiasedTime::Now());
  }

  // The server's clock leads by a frame, as a real one leads by the time that its reply took.
  void RunUntil(std::string_view time) {
    // From 23:58:00 to 00:00:05 are 125 seconds, so about 500 steps of a quarter second. While a
    // reply is awaited the frames are of the usual length, so that little game time passes before
    // it arrives.
    constexpr double longFrameSeconds = 0.25;
    while (UnbiasedTime::Now() < *ParseDateTime(time)) {
      SetServerClock(UnbiasedTime::Now() + FromSeconds(longFrameSeconds));
      Frames(1, NetworkServiceManager::IsAwaitingServer() ? frameSeconds : longFrameSeconds);
    }
    server::GetTime();  // its reply follows the pushes that are on their way
    Settle();
  }

 private:
  void SetServerClock(DateTime time) {
    // The new time is written beside the old one and renamed over it, so that a reader never meets
    // a half-written number.
    _clock.Write("next", std::to_string(ToUnixTimestampMilliseconds(time)));
    std::filesystem::rename(_clock.Path() / "next", _clock.Path() / "now");
  }

  TemporaryFolder _clock;
};

TEST_F(MidnightTest, TheDayTheWeekAndTheSeasonRollOverWithoutAReconnect) {
  ASSERT_NO_FATAL_FAILURE(StartAt("03.01.2027 06:00:00"));  // a Sunday, and the last day of the first season
  SeasonsManager& seasons = *SeasonsManager::Instance();
  DailyRewardService& login = *ServicesManager::GetDailyRewardService();
  LootboxService& boxes = *ServicesManager::GetLootboxService();
  // Asks anew each time and waits for the answer, so the result tells whether a reward is open at
  // the current time of both clocks.
  auto checkLogin = [&] {
    login.CheckDailyLogin([] {}, [] {});
    Settle();
    return login.HasReward();
  };
  auto isRewarded = [](const DailyTasksService::Task& task) { return *task.progress->rewarded; };
  auto superOfferId = [] {
    const OfferPtr offer = OffersHelper::Instance()->GetSuperOffers().GetSuperOffer();
    return offer ? offer->Id() : "none";
  };

  JumpTo("03.01.2027 23:58:00");
  const int box = LootboxStatus::GetLootboxWithState(LootboxStatus::State::NewBox).index;
  ASSERT_GE(box, 0);
  // Uses up what the new day has to renew: a task is rewarded, the login reward collected, a box
  // set to open. The asserts prove it, as the checks after midnight would otherwise pass with
  // nothing changed.
  ServicesManager::GetDailyTasksService()->ProgressTaskAd(1, "special_ad_1", "special_ad", {});
  ASSERT_TRUE(checkLogin());
  login.Collect([](auto&) {}, 0);
  ASSERT_TRUE(FramesUntil([&] { return !login.HasReward(); }));
  server::StartOpenLootbox(box);
  ASSERT_FALSE(checkLogin());
  ASSERT_TRUE(std::ranges::any_of(DailyTasksService::GetTasks(), isRewarded));
  const std::string season = seasons.Progress().SeasonId(), superOffer = superOfferId();
  const int taskDay = NewUserTasksManager::GetLastUnlockedDay();
  Living listener;
  int finishedTimers = 0;
  TimerShopDailyPack::GetTimer()->onFinish.Add(&listener, [&](TimerAbstract&) { finishedTimers++; });
  bool mayReconnect = false;
  // Any sync before mayReconnect is set fails the test, which is how it proves that the rollover
  // came over the open connection.
  NetworkServiceManager::Instance()->onSyncSuccess.Add(
      &listener, [&] { EXPECT_TRUE(mayReconnect) << "It reconnected"; });

  RunUntil("04.01.2027 00:00:05");
  EXPECT_NE(seasons.Progress().SeasonId(), season);
  EXPECT_EQ(seasons.PassLevel(), 1);
  EXPECT_FALSE(seasons.LevelsInfo().Levels().empty());
  EXPECT_FALSE(TrialTasksService::GetAllTaskProgress("Week 1").empty());
  EXPECT_FALSE(DailyTasksService::GetTasks().empty());
  // An empty list would pass this too, hence the check for tasks just above.
  EXPECT_TRUE(std::ranges::none_of(DailyTasksService::GetTasks(), isRewarded));
  EXPECT_EQ(NewUserTasksManager::GetLastUnlockedDay(), taskDay + 1);
  // Exactly one letter: the season's end is neither missed nor told twice.
  EXPECT_EQ(std::ranges::count(ServicesManager::GetMailService()->Letters(), "SeasonEnd",
                               [](const Letter& letter) { return *letter->Mail().templateKey; }),
            1);
  EXPECT_NE(superOfferId(), superOffer);
  // Without this, an offer that merely vanished would count as a new one.
  EXPECT_NE(superOfferId(), "none");
  EXPECT_GT(boxes.GetRotationTime(0), UnbiasedTime::Now());
  EXPECT_FALSE(BuySkinsManager::Instance()->IsTimeToUpdate());
  EXPECT_EQ(finishedTimers, 1);
  EXPECT_TRUE(login.IsNewDay());
  EXPECT_TRUE(checkLogin());
  EXPECT_EQ(*login.CurrentDailyLoginPrefab()->date, "04.01.2027");
  EXPECT_TRUE(TimerShopDailyPack::GetTimer());
  EXPECT_EQ(LootboxStatus::StatusFor(box).state, LootboxStatus::State::InProgress);

  // On an ordinary night no season ends, so the new player's tasks have to ask for their next day by themselves.
  JumpTo("04.01.2027 23:59:55");
  RunUntil("05.01.2027 00:03:00");
  EXPECT_EQ(NewUserTasksManager::GetLastUnlockedDay(), taskDay + 2);
  // The box was started at 23:58 on the 3rd, was still in progress two minutes later, and is ready
  // on the second night without another call.
  EXPECT_EQ(LootboxStatus::StatusFor(box).state, LootboxStatus::State::ReadyToLoot);
  EXPECT_TRUE(checkLogin());

  mayReconnect = true;
  JumpTo("06.01.2027 00:03:00");
  NetworkServiceManager::Instance()->Sync();  // as after a login
  Settle();
  EXPECT_TRUE(login.IsNewDay());
}

}  // namespace

}  // namespace zr
