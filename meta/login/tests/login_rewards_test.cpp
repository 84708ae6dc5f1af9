/*
 * Checks the date arithmetic of both login services at its borders by setting the clock and
 * calling them. The daily service gets a small calendar, while the first days get hand-made
 * records in place of server answers. The last test starts a new player and watches whether the
 * popup takes its turn.
 */
#include "foundation/dev/automatic_popups.h"
#include "meta/login/daily_reward_service.h"
#include "meta/login/first_days_login_reward_service.h"
#include "meta/registry/services_manager.h"
#include "meta/tests/economy_fixture.h"

namespace zr {

namespace {

using LoginRewardsTest = EconomyTest;

TEST_F(LoginRewardsTest, FindsTodaysInterval) {
  StartOffline();
  Config().dailyLoginRewards.Clear();
  // Days 3 and 9 end intervals, which makes them 1 to 3, 4 to 9 and 10 to 11, the last closed only
  // by the end of the list. Day 12 is missing on purpose.
  for (int day = 1; day <= 11; day++)
    Config().dailyLoginRewards.Edit().push_back(Rows<schema::TDailyLoginPrefab>(
        {{.date = Format("{0:00}.03.2021", day), .endOfInterval = day == 3 || day == 9}})[0]);
  DailyRewardService& service = *ServicesManager::GetDailyRewardService();
  for (const auto& [day, length, remaining] : {std::tuple(1, 3, 2), std::tuple(3, 3, 0), std::tuple(5, 6, 4),
                                               std::tuple(10, 2, 1), std::tuple(12, 0, 0)}) {
    SetTime(Format("{0:00}.03.2021 10:00:00", day));
    // Without force, each Init after the first would return at once and keep the old interval.
    service.Init(true);
    EXPECT_EQ(std::ssize(service.DailyLoginPrefabs()), length) << day;
    EXPECT_EQ(service.DaysRemain(), remaining) << day;
  }
  // Only day 12 may log the error, and exactly once.
  EXPECT_EQ(log.Take("Daily login prefab not found"), 1);
}

TEST_F(LoginRewardsTest, FirstDaysComeOnceOnEachDate) {
  StartOffline();
  Config().firstDayLogin = schema::TFirstDayLoginPrefab{.days = 7, .rewards = ItemList(7, "Coin")};
  FirstDaysLoginRewardService& service = *ServicesManager::GetFirstDaysLoginRewardService();
  // There is no record yet, so nothing can be shown.
  EXPECT_FALSE(service.CanShow());
  // This creates an empty record, whose start of 0 means that nothing was claimed. The first
  // reward is then due at once, so the claim day is 0 + 1.
  service.info.Edit();
  EXPECT_EQ(service.ClaimDayNumber(), 1);
  // The cases are the last second of the claim's day, the midnight right after it, and one second
  // past the window, which runs 7 days from 1 March at 15:00. In the last case the midnight has
  // long passed, so only the closed window can refuse the reward.
  for (const auto& [claimed, lastClaim, now, isAvailable] :
       {std::tuple(1, "01.03.2021 15:00:00", "01.03.2021 23:59:59", false),
        std::tuple(1, "01.03.2021 15:00:00", "02.03.2021 00:00:00", true),
        std::tuple(2, "04.03.2021 00:30:00", "08.03.2021 15:00:01", false)}) {
    service.info = schema::TFirstDayLoginInfo{.progress = claimed,
                                              .startTimestamp = Timestamp("01.03.2021 15:00:00"),
                                              .lastClaimTimestamp = Timestamp(lastClaim)};
    SetTime(now);
    EXPECT_EQ(service.IsRewardAvailable(), isAvailable) << now;
  }
}

TEST_F(LoginRewardsTest, WhoPutsARewardOffIsAskedAgainOnTheNextDay) {
  ASSERT_NO_FATAL_FAILURE(StartNewPlayer());
  FirstDaysLoginRewardService& service = *ServicesManager::GetFirstDaysLoginRewardService();
  // No reward is claimed in between, so only the date of the last showing can silence the second
  // case, and the new date brings the popup back.
  for (const auto& [now, isAsked] : {std::pair("01.03.2021 15:00:00", true),
                                     {"01.03.2021 23:59:59", false},
                                     {"02.03.2021 00:00:01", true}}) {
    SetTime(now);
    AutomaticPopups::SetOn(true);  // after a race
    service.ShowPopupIfNeeded();
    // The popup is seen through its turn: once it has taken it, an offer may no longer take one.
    EXPECT_EQ(!AutomaticPopups::MayTakeTurn("Offer"), isAsked) << now;
  }
}

}  // namespace

}  // namespace zr
