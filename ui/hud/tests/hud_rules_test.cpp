#include <gtest/gtest.h>

#include "foundation/scenes/race_role.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_tree.h"
#include "platform/content/resources.h"
#include "race/upward/network/race_server_link.h"
#include "testing/world_test.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/hud/cars/hit_effects.h"
#include "ui/hud/gauges/warnings.h"
#include "ui/hud/goals/campaign_goals.h"
#include "ui/hud/goals/event_progress.h"
#include "ui/hud/standings/position_list.h"
#include "ui/hud/standings/standings.h"

namespace zr {
namespace {

using Places = std::vector<int>;

TEST(HudTexts, ClocksAndTimers) {
  EXPECT_EQ(ClockText(75.25f), "01:15.250");
  // 3725.5 seconds are 1 hour, 2 minutes and 5.5 seconds. The text has no field for hours, so the
  // full hour drops out.
  EXPECT_EQ(ClockText(3725.5f), "02:05.500");
  // The last field here holds hundredths after a colon, where ClockText writes thousandths after a
  // point.
  EXPECT_EQ(HUDStandingsLine::GetTimeString(75.25f), "01:15:25");
  EXPECT_EQ(HUDStandingsLine::GetTimeString(5.5f), "05:50");
  // At most two units appear: 104580 seconds are 1d 5h 3m, and the minutes are dropped. Exactly
  // one day still reads as hours, and 330 loses its 30 seconds while 270 keeps them.
  const std::pair<double, const char*> timers[] = {{104'580, "1d 5h"}, {86'400, "24h"}, {7800, "2h 10m"},
                                                   {270, "4m 30s"},    {330, "5m"},     {0, "0s"},
                                                   {-5, "s"}};
  for (const auto& [seconds, text] : timers)
    EXPECT_EQ(CommonScreensManager::GetShortTimerText(seconds), text);
}

TEST(HudStandings, WindowsFollowThePlayer) {
  // The top three stay listed, followed by the player and the place just ahead; at place 4 the two
  // parts join without a repeat.
  EXPECT_EQ(HUDStandings::PlacesToShow(8, 8), (Places{1, 2, 3, 7, 8}));
  EXPECT_EQ(HUDStandings::PlacesToShow(4, 8), (Places{1, 2, 3, 4}));
  // A place of -1 matches no racer, and the list ends at the number of racers.
  EXPECT_EQ(HUDStandings::PlacesToShow(-1, 2), (Places{1, 2}));
  // This window of three centres on the player and shifts inward at either end, so it keeps its
  // size. Without a player's place it is empty.
  EXPECT_EQ(HUDStandingsV2::PlacesToShow(4, 8, 3), (Places{3, 4, 5}));
  EXPECT_EQ(HUDStandingsV2::PlacesToShow(1, 8, 3), (Places{1, 2, 3}));
  EXPECT_EQ(HUDStandingsV2::PlacesToShow(8, 8, 3), (Places{6, 7, 8}));
  EXPECT_EQ(HUDStandingsV2::PlacesToShow(-1, 8, 3), Places{});
}

TEST(HudStandings, ThePositionListShowsThePlayersNeighboursAndTheLastGroup) {
  const auto shown = [](int playerPlace, const Places& scores) {
    UIParticipantGroupList groups;
    // Places are counted from the order of the scores, so the scores must be listed from first to
    // last.
    for (int place = 1; const int score : scores) groups.Add("", place == playerPlace, place, score), ++place;
    Places places;
    // An expulsion candidate is recorded as a negative place, so one list checks both the order
    // and the mark.
    for (const auto& row : groups.Rows())
      places.push_back(row.isExpulsionCandidate ? -row.group->position : row.group->position);
    return places;
  };
  const Places all{8, 7, 6, 5, 4, 3, 2, 1};
  EXPECT_EQ(shown(1, all), (Places{1, 2, 3, -8}));
  EXPECT_EQ(shown(4, all), (Places{3, 4, 5, -8}));
  EXPECT_EQ(shown(7, all), (Places{5, 6, 7, -8}));
  // The player's own group is the last one here, so the row marked for expulsion is his and three
  // others go before it.
  EXPECT_EQ(shown(8, all), (Places{5, 6, 7, -8}));
  // No place equals 0, so no group is the player's and only the first and last remain.
  EXPECT_EQ(shown(0, all), (Places{1, -8}));
  EXPECT_EQ(shown(1, {9, 5, 5, 0}), (Places{1, 3, -4}));  // a tie shows its worst place
}

TEST(HudGoals, FlagsStandByTheirGoals) {
  // The first flag stands at the given 0.2 and the rest share the remaining 0.8 by value: 0.2 +
  // 0.8 * (300 - 100) / (1000 - 100) is about 0.378.
  const std::vector<float> places = HUDEventRaceProgress::FlagPlaces({100, 300, 1000}, 0.2f, false);
  EXPECT_FLOAT_EQ(places[0], 0.2f);
  EXPECT_NEAR(places[1], 0.38f, 0.005f);
  EXPECT_FLOAT_EQ(places[2], 1);
  // The reversed bar mirrors each place: 0.25 becomes 0.75, and 1 becomes 0.
  EXPECT_EQ(HUDEventRaceProgress::FlagPlaces({60, 90}, 0.25f, true), (std::vector<float>{0.75f, 0}));
  EXPECT_EQ(HUDEventRaceProgress::FlagPlaces({5}, 0.2f, false), std::vector<float>{1});
}

TEST(HudGoals, TheCampaignLineNamesTheGoalToAimAt) {
  const auto relevant = [](GoalType type, int reached) {
    StarGoalsState state;
    for (int i = 0; i < 3; ++i) state.starGoals.push_back({type, false, i < reached, 0, 0, ""});
    return state.RelevantGoalIndex();
  };
  // With two goals reached the third is next; with all three reached the index stays on the last.
  EXPECT_EQ(relevant(GoalType::FinishTopNth, 2), 2);
  EXPECT_EQ(relevant(GoalType::FinishTopNth, 3), 2);
  // A time trial with two goals reached gives index 1, not the next one as above.
  EXPECT_EQ(relevant(GoalType::TimeTrial, 2), 1);
  EXPECT_EQ(relevant(GoalType::TimeTrial, 0), 0);
  // -1 means that no goal is left to name.
  EXPECT_EQ(relevant(GoalType::ScoreTrial, 3), -1);
}

TEST(HudHitEffects, FlashAtTheSideOfTheContact) {
  using enum HUDCollisionFX::FXType;
  // Only x and z choose the sector: positive z is the top and positive x the right. The height of
  // 5 in the first contact changes nothing.
  const std::pair<Vec3, HUDCollisionFX::FXType> contacts[] = {{{0, 5, 1}, Top},
                                                              {{1, 0, 1}, TopRight},
                                                              {{-1, 0, 0}, Left},
                                                              {{-1, 0, -1}, BottomLeft},
                                                              {{0, 0, -1}, Bottom}};
  for (const auto& [direction, sector] : contacts) EXPECT_EQ(HUDCollisionFX::SectorOf(direction), sector);
}

using HudWarnings = WorldTest;

TEST_F(HudWarnings, ABadConnectionShowsWhileItLastsAndIsForgottenWhenTheRacesScreenComesBack) {
  struct Link : Living, RaceServerLink::Absent {
    int RoundTripTime() const override { return roundTripTime; }
    int roundTripTime = 300;
  } link;
  Upward<RaceServerLink>::Offer(&link);
  RaceRole::Current().isConnected = true;
  SceneObject& warning = SceneObject::Create("warning");
  SceneObject& holder = SceneObject::Create("holder", warning);
  holder.Add<CanvasGroup>();
  // The object stays inactive until the holder and animator are set, so the component is not
  // activated without them.
  warning.SetActive(false);
  HUDWrongConnection& connection = warning.Add<HUDWrongConnection>();
  connection.holder = holder;
  connection.animator = warning.Add<Animator>();
  connection.animator->controller = Resources::Load<AnimatorController>("ui/hud/animations/connection");
  warning.SetActive(true);
  EXPECT_FALSE(holder.IsActive());

  // The warning has to come and go twice, which shows that it can appear again after it was
  // hidden. 300 counts as bad and 100 as good.
  for (const bool isBad : {true, false, true, false}) {
    link.roundTripTime = isBad ? 300 : 100;
    Frames(250);
    EXPECT_EQ(holder.IsActive(), isBad);
  }
}

}  // namespace
}  // namespace zr
