/*
 * Checks the running order with cars held at chosen spots of a track, and the places given to
 * racers whose cars fail. Put moves a car, and the test then updates the board by hand and
 * compares the positions.
 */
#include "race/session/flow/race_end_collider.h"
#include "race/tests/session_test.h"

namespace zr {
namespace {

class LeaderBoard : public SessionTest {
 protected:
  // Holds the racer's car there: metres along the segment, and 0..1 from its left lane to its right one.
  static void Put(Participant& racer, std::string_view segmentName, float distance, float side = 0.5f) {
    const CurvePointFast point = Road::FindSegment(segmentName)->Surfaces().front().Evaluate(distance, side);
    CarController& car = *racer.currentCarController;
    car.Object().SetPose(point.position, point.rotation);
    car.ResetState(true);
    car.Init(car.RoadState());
    car.Freeze(false);
  }
  static float LengthOf(std::string_view segment) {
    return Road::FindSegment(segment)->Lanes().front().Length();
  }
};

TEST_F(LeaderBoard, RanksCarsSideBySideAndAcrossTheFork) {
  Start("finish_first");
  Participant& rival = *Opponents().front();
  struct Spot {
    const char* segment;
    float distance, side = 0.5f;
  };
  // The pair in the last stretch has to stay at the end of the list: a racer that has reached it
  // stays marked and would no longer be ranked along the road.
  const std::pair<Spot, Spot> aheadAndBehind[] = {
      {{"1 grid", 141, 0}, {"1 grid", 140, 1}},
      {{"2 sweep", 81, 1}, {"2 sweep", 79, 0}},  // in a bend
      {{"5 gap", 20}, {"3 esses", LengthOf("3 esses") - 20}},
      {{"4 terrace", 60}, {"3 esses", LengthOf("3 esses") - 20}},  // the longer branch
      {{"5 gap", LengthOf("5 gap") - 50}, {"4 terrace", LengthOf("4 terrace") - 55}},
      {{"4 terrace", LengthOf("4 terrace") - 50}, {"5 gap", LengthOf("5 gap") - 55}},
      {{"6 bend", 3}, {"5 gap", LengthOf("5 gap") - 3}},
      {{"8 hook", 141, 0}, {"8 hook", 139, 1}},  // in the last stretch
  };
  for (const auto& [ahead, behind] : aheadAndBehind) {
    // Each pair is tried both ways round, so a result can't be right just because the order was
    // left over from before.
    for (const auto& [first, second] : {std::pair(&Player(), &rival), std::pair(&rival, &Player())}) {
      Put(*first, ahead.segment, ahead.distance, ahead.side);
      Put(*second, behind.segment, behind.distance, behind.side);
      for (int i = 0; i < 2; ++i) Board().UpdateLeaderboard();  // the last stretch begins with the second
      EXPECT_EQ(Board().GetPosition(*first), 1) << ahead.segment;
      EXPECT_EQ(Board().GetPosition(*second), 2) << behind.segment;
    }
  }
  // The player was last put at 139 on the final segment, inside the last stretch, where progress
  // starts at 98 or more.
  EXPECT_GE(Board().GetTotalDistancePercent(Player()), 98);
}

TEST_F(LeaderBoard, FailedRacersFillThePlacesFromTheBottom) {
  Start("race_cup_MP");
  Frames(1);
  Participant &first = *Opponents()[0], &second = *Opponents()[1];
  Board().OnCarFailed(first);
  Board().OnCarFailed(second);
  EXPECT_EQ(first.positionOnFinish, 8);
  EXPECT_EQ(second.positionOnFinish, 7);
  // Failed racers still count: 6 that drive and 2 that failed.
  EXPECT_EQ(Board().GetCount(), 8);
  EXPECT_EQ(Board().SortedParticipants().size(), 6u);

  // This racer never had an entry, so it has no place, and asking for its distance logs an error.
  Participant stranger;
  EXPECT_EQ(Board().GetPosition(stranger), -1);
  EXPECT_EQ(Board().GetDistance(stranger), 0);
  EXPECT_EQ(log.Take("GetDistance: NOT FOUND!"), 1);
}

}  // namespace
}  // namespace zr
