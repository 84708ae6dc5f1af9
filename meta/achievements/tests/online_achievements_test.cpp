#include <gtest/gtest.h>

#include "meta/achievements/collection_achievement.h"
#include "race/session/scoring/race_stats.h"
#include "race/tests/online_race.h"
#include "schema/types/achievements.h"

namespace zr {
namespace {

// A race server knocks one racer out after the other. Points at the gates keep the winner in.
TEST(OnlineAchievements, OnlyTheLastOneStandingHasFinishedFirst) {
  constexpr int winner = 0, loser = 1, plentyOfPoints = 100000;
  const auto afterFrame = [isFavoured = false, achievement = AchievementPtr()](int peer,
                                                                               Json& notes) mutable {
    if (peer == OnlineRace::server) {
      if (RaceEndController::RaceTime() <= 0 || std::exchange(isFavoured, true)) return;
      const auto& row = TeamCompetitionManager::Instance()->Players().at(winner);
      return RaceStats::AddStatsForCar(*row->participant, RaceStatsType::GateScore, plentyOfPoints);
    }
    if (!achievement)
      achievement = std::make_shared<CollectionAchievement>(
          std::make_shared<schema::AchievementsTableItem>(schema::AchievementsTableItem{
              .id = "wins", .mechanicType = schema::AchievementMechanicType::WIN_FIST_POSITION}),
          std::vector{std::make_shared<schema::AchievementStage>()}, nullptr);
    notes.Set("wins", achievement->Count());
  };
  // On a shorter track somebody would reach the finish line before the last one is knocked out.
  OnlineRace race(
      {.link = {.delay = 0.02}, .race = "last_standing", .track = "Tokyo_Neon", .afterFrame = afterFrame});
  ASSERT_TRUE(race.RunToTheEnd());
  EXPECT_TRUE(race.RunTo(race.RaceTime() + 5));  // until the winner's car has rolled out
  EXPECT_EQ(race.Report(winner)["notes"]["wins"].AsInteger(), 1);
  EXPECT_EQ(race.Report(loser)["notes"]["wins"].AsInteger(), 0);
}

}  // namespace
}  // namespace zr
