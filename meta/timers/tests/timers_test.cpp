/*
 * Checks how timers step, finish and get replaced, and how durations are written. Time is driven
 * by hand, through frames of a fixed length or jumps of the server's clock, so the expected values
 * are exact.
 */
#include "meta/tests/economy_fixture.h"
#include "meta/timers/timer_kinds.h"
#include "meta/timers/timer_manager.h"

namespace zr {

namespace {

using TimersTest = EconomyTest;

TEST_F(TimersTest, StepsKeepTheirRhythm) {
  SetTime("01.03.2021 00:00:00");
  const auto timer = TimerManager::Instance().AddTimer<TimerShopCustomPack>(1, 20);
  std::vector<int> stepFrames;
  int frame = 0, finishes = 0;
  timer->onTimeElapsed.Add(timer.get(), [&](auto&) { stepFrames.push_back(frame); });
  timer->onFinish.Add(timer.get(), [&](auto&) { finishes++; });
  TimerManager::Instance().OnFrame();
  for (frame = 1; frame <= 12; frame++) Frames(1, 0.31);
  // Steps fall due at whole seconds from the start, not one second after the last step. Frames of
  // 0.31 pass 1 at frame 4 (1.24), 2 at frame 7 (2.17) and 3 at frame 10 (3.10); counting from
  // 1.24 would give frame 8.
  EXPECT_EQ(stepFrames, (std::vector{4, 7, 10}));

  // The jump passes the timer's end: it brings a single further step, not one per missed second,
  // then one finish and the removal.
  SetTime("01.03.2021 00:05:00");
  Frames(2);
  EXPECT_EQ(stepFrames.size(), 4u);
  EXPECT_EQ(finishes, 1);
  EXPECT_TRUE(TimerManager::Instance().GetTimers().empty());
}

TEST_F(TimersTest, TheShopsTimersEndAtMidnightAndTheMonthlyPacksRotate) {
  StartOffline("31.03.2021 23:00:00");
  Config().monthlyPacks = Rows<schema::MonthlyPack>({{.id = "first"}, {.id = "second"}});
  ASSERT_TRUE(TimerShopDailyPack::GetTimer());
  EXPECT_FLOAT_EQ(TimerShopDailyPack::GetTimer()->TimeLeft(), 3600);
  Frames(1);
  // With two packs, the second month boundary wraps back to the first.
  for (const auto& [time, pack] :
       {std::pair("01.04.2021 00:00:01", "second"), std::pair("01.05.2021 00:00:01", "first")}) {
    SetTime(time);
    Frames(2);
    EXPECT_FALSE(TimerShopDailyPack::GetTimer());
    EXPECT_EQ(*TimerShopMonthlyPack::GetTimer()->CurrentPack()->id, pack);
  }
  // Even an unchanged profile from the server brings the daily timer back.
  ChangeProfile([](auto&) {});
  EXPECT_TRUE(TimerShopDailyPack::GetTimer());
}

TEST_F(TimersTest, WritesDurations) {
  using View = TimerManager::ViewType;
  EXPECT_EQ(TimerManager::GetTimeString(3725, View::Hour), "01:02:05");
  EXPECT_EQ(TimerManager::GetTimeString(3725, View::Sec), "05");
  // Rounding 59.5 gives 60 seconds, which aren't carried into the minutes.
  EXPECT_EQ(TimerManager::GetTimeString(59.5f, View::Min, TimerManager::RoundType::Round, "."), "00.60");
  // Days are rounded up: 90000 seconds are 25 hours and give 2d.
  EXPECT_EQ(TimerManager::GetTimeString(86400, View::Min) + TimerManager::GetTimeString(90000, View::Min),
            "1d2d");
  // Hundredths are cut, not rounded: 0.456 gives 45.
  EXPECT_EQ(TimerManager::GetRaceTimeString(83.456f), "01:23:45");
}

}  // namespace

}  // namespace zr
